#include "host/Xml.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "host/Digest.h"

using testing::ElementsAre;

TEST(XmlTest, givesEventsInOrder) {
    std::vector<std::string> events;
    XmlHandler log{
        .start =
            [&](auto& name, auto& attributes) {
                events.push_back("<" + name);
                for (auto& [key, value] : attributes) events.push_back(key + "=" + value);
            },
        .end = [&](auto& name) { events.push_back(name + ">"); },
        .text = [&](auto& text) { events.push_back(text); },
    };
    EXPECT_EQ(parseXml("<?xml version='1.0'?><Frame Width='3'>a &amp; b<i/>&#20840;</Frame>", log), "");
    EXPECT_THAT(events, ElementsAre("<Frame", "width=3", "a & b", "<i", "i>", "全", "Frame>"));
    EXPECT_EQ(parseXml("<a>\n</b>", log), "line 2: mismatched tag");
    log.start = [](auto&, auto&) { throw std::runtime_error("no"); };
    EXPECT_THROW(parseXml("<a/>", log), std::runtime_error);
}

TEST(DigestTest, isTheWellKnownOne) {
    EXPECT_EQ(sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}
