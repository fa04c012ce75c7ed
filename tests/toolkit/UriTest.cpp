#include "toolkit/core/uri.h"

#include <gtest/gtest.h>

using Pair = std::pair<std::string, std::string>;

TEST(Uri, normalizes) {
    const Pair cases[] = {
        {"", "."},
        {".", "."},
        {"./", "."},
        {"a//b/", "a/b"},
        {"a/b/../c", "a/c"},
        {"../a", "../a"},
        {"a/../..", ".."},
        {"a/..", "."},
        {"/..", "/"},
        {"res://", "res://"},
        {"res://a/../../b", "res://b"},
        {"res:///a", "res://a"},
        {"@data://x/./y", "@data://x/y"},
        {"http://host/a/../b", "http://host/b"},
    };
    for (auto& [given, expected] : cases) EXPECT_EQ(uri::normalize(given), expected) << given;
}

TEST(Uri, joins) {
    EXPECT_EQ(uri::join({}), ".");
    EXPECT_EQ(uri::join({"a", "b"}), "./a/b");
    EXPECT_EQ(uri::join({"res://a/b", "/c"}), "res://c");
    EXPECT_EQ(uri::join({"a", "/c"}), "c");
    EXPECT_EQ(uri::join({"res://a", "data://b", "c"}), "data://b/c");
    EXPECT_EQ(uri::normjoin({"data://cache", ""}), "data://cache");
    EXPECT_EQ(uri::normjoin({"res://ani", "../x.png"}), "res://x.png");
    EXPECT_EQ(uri::absolute("img/x.png"), "res://img/x.png");
    EXPECT_EQ(uri::absolute("/x"), "res://x");
    EXPECT_EQ(uri::absolute("data://x/"), "data://x");
    EXPECT_FALSE(uri::isabs("@data://x"));
}

TEST(Uri, takesApart) {
    struct Case {
        std::string uri;
        Pair split, splitext;
    };
    const Case cases[] = {
        {"a//b", {"a", "b"}, {"a//b", ""}},
        {"/a", {"/", "a"}, {"/a", ""}},
        {"a", {"", "a"}, {"a", ""}},
        {"res://a/b/", {"res://a/b", ""}, {"res://a/b/", ""}},
        {"res://", {"res://", ""}, {"res://", ""}},
        {"res://a.b.c", {"res://", "a.b.c"}, {"res://a.b", ".c"}},
        {"a.b/c.", {"a.b", "c."}, {"a.b/c.", ""}},
        {".png", {"", ".png"}, {"", ".png"}},
    };
    for (auto& c : cases) {
        EXPECT_EQ(uri::split(c.uri), c.split) << c.uri;
        EXPECT_EQ(uri::splitext(c.uri), c.splitext) << c.uri;
    }
}

TEST(Uri, findsTheWayFromOneToAnother) {
    EXPECT_EQ(uri::reluri("res://a/b"), "a/b");
    EXPECT_EQ(uri::reluri("res://"), ".");
    EXPECT_EQ(uri::reluri("data://a"), "data://a");
    EXPECT_EQ(uri::reluri("res://a/b", "res://a/c"), "../b");
    EXPECT_EQ(uri::reluri("res://a", "res://a"), ".");
}
