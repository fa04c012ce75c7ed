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
        {"res://x/../a.zip##b//../../c", "res://a.zip##/c"},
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
    EXPECT_EQ(uri::join({"res://a.zip##/b", "/c"}), "res://a.zip##/c");
    EXPECT_EQ(uri::join({"b", "res://a.zip##/c"}), "res://a.zip##/c");
    EXPECT_EQ(uri::absolute("a.zip##/b"), "res://a.zip##/b");
    EXPECT_FALSE(uri::isabs("@data://x"));
    EXPECT_FALSE(uri::isabs("a.zip##/b"));
}

// A root stays whole in the head. An extension needs something after its dot: c. has none, while
// .png is nothing else.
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
        {"/a.zip##/b/c", {"/a.zip##/b", "c"}, {"/a.zip##/b/c", ""}},
        {"a.zip##b", {"a.zip##", "b"}, {"a.zip##b", ""}},
    };
    for (auto& c : cases) {
        EXPECT_EQ(uri::split(c.uri), c.split) << c.uri;
        EXPECT_EQ(uri::splitext(c.uri), c.splitext) << c.uri;
    }
}

TEST(Uri, knowsSchemesAndArchives) {
    EXPECT_EQ(uri::splitprotocol("@data://a/b"), Pair("@data", "a/b"));
    EXPECT_EQ(uri::splitprotocol("a/b"), std::nullopt);
    // The last ## divides, so an archive within an archive stays on the left.
    EXPECT_EQ(uri::splitarchieve("a.zip##b.zip##/c"), Pair("a.zip##b.zip", "/c"));
    EXPECT_EQ(uri::splitarchieve("a#b"), std::nullopt);
}

TEST(Uri, findsTheWayFromOneToAnother) {
    EXPECT_EQ(uri::reluri("res://a/b"), "a/b");
    EXPECT_EQ(uri::reluri("res://"), ".");
    EXPECT_EQ(uri::reluri("data://a"), "data://a");
    // The second address counts as a folder: from a/c one goes up to a and then down to b.
    EXPECT_EQ(uri::reluri("res://a/b", "res://a/c"), "../b");
    EXPECT_EQ(uri::reluri("res://a", "res://a"), ".");
}
