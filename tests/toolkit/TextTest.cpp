#include <cmath>

#include "support/DisplayTest.h"
#include "toolkit/text/BitmapFont.h"
#include "toolkit/text/Text.h"
#include "toolkit/text/TrueTypeFont.h"

class TextTest : public DisplayTest {
protected:
    static constexpr const char* face = "res://launcher/fnt/font_sys.ttf";
    std::shared_ptr<TrueTypeFont> font = std::make_shared<TrueTypeFont>(TrueTypeFont::Args{face, 0, 20});
    double advance = font->getCharInfo(U'球').metrics.advance; // of any Chinese character
    double line = font->getLineHeight().lineHeight;

    // The columns that a text covers, drawn from the left edge.
    Point extent(Text& text) {
        draw([&](Canvas& canvas) { text.drawTree(canvas); });
        Point found{1e9, -1};
        for (int x = 0; x < seen.width; ++x)
            for (int y = 0; y < seen.height; ++y)
                if (seen.pixels[(size_t(y) * seen.width + x) * 4 + 1])
                    found = {std::min(found.x, double(x)), double(x)};
        return found;
    }
};

TEST_F(TextTest, laysOutTrueTypeTexts) {
    struct Case {
        const char* text;
        double characters, lines; // width in Chinese characters
    };
    const Case cases[] = {
        {"", 0, 1},
        {"球球球", 3, 1},
        {"球\n球球", 2, 2},
        {"球\n\n球", 1, 3},
        {"球球球球球球", 5, 2},   // wraps at five
        {"|cff14ff00球球", 2, 1}, // marks take no room
        {"球|xx球", 2, 1},        // an unknown mark is dropped with its character
        {"球|", 1, 1},
        {"球|cff14", 1, 1}, // a mark that is none ends the text
        {"球|czzzzzzzz球", 1, 1},
        {"球|c一二三四五六七八球", 1, 1},
        // A mark hangs over the end of a line, but only one.
        {"球球球球球。球", 6, 2},
        {"球球球球球！！！！！！！", 6, 2},
    };
    for (const Case& each : cases) {
        auto layout = font->generateRenderer(each.text, {.maxWidth = advance * 5.5});
        EXPECT_NEAR(layout->size.w,
                    each.text == std::string("球|xx球") ? 2 * advance + font->getCharInfo('x').metrics.advance
                                                        : each.characters * advance,
                    1e-9)
            << each.text;
        const LineMetrics& metrics = font->getLineHeight();
        EXPECT_NEAR(layout->size.h, metrics.ascender - metrics.descender + (each.lines - 1) * line, 1e-9)
            << each.text;
    }
    // A line too narrow for anything leaves the first one empty.
    EXPECT_NEAR(font->generateRenderer("球球", {.maxWidth = 1})->size.h,
                font->generateRenderer("\n\n", {})->size.h, 1e-9);
    // A bar at the start must not send the text back to it.
    EXPECT_GT(font->generateRenderer("||0123456789", {})->size.w,
              10 * font->getCharInfo('0').metrics.advance);
}

TEST_F(TextTest, alignsAndAnchors) {
    Text text(font, "球\n球球球", 2);
    text.setAnchor(-0.5, -0.5);
    Point whole = extent(text);
    EXPECT_NEAR(whole.x, 0, 3);
    EXPECT_NEAR(whole.y, 3 * advance, 3);
    text.setText("球\n 　 "); // only the first line shows, at the right end of the widest
    EXPECT_GT(extent(text).x, advance / 2);

    text.setMaxWidth(advance * 1.5);
    EXPECT_EQ(text.getSize().h, Text(font, "一\n二").getSize().h); // counts from the next text on
    text.setText("球球球");
    EXPECT_EQ(text.getSize().h, Text(font, "一\n二\n三").getSize().h);
}

TEST_F(TextTest, marksReplaceTheColourAndFade) {
    Text text(font, "█|cff00ff00█");
    text.setAnchor(-0.5, -0.5);
    text.textColor = {1, 0, 0, 1};
    text.setAlpha(0.5);
    draw([&](Canvas& canvas) { text.drawTree(canvas); });
    int middle = int(text.getSize().h / 2), width = int(text.getSize().w / 2);
    expectPixel(width / 2, middle, 0x800000);
    expectPixel(width + width / 2, middle, 0x008000);
}

// An atlas with room for four glyphs draws any text right, also after the graphics memory was lost.
TEST_F(TextTest, glyphsMakeRoomForOthers) {
    auto box = [&](int scale) {
        FontFace measured(face);
        Box all = measured.boundingBox();
        return std::pair{int(std::ceil(all.width() * 20 / measured.emSize())) * scale,
                         int(std::ceil(all.height() * 20 / measured.emSize())) * scale};
    };
    auto [w, h] = box(2);
    auto small = std::make_shared<TrueTypeFont>(TrueTypeFont::Args{face, 0, 20, w, h});
    auto picture = [&](std::shared_ptr<Font> with) {
        Text text(std::move(with), "一二三四五六");
        text.setAnchor(-0.5, -0.5);
        draw([&](Canvas& canvas) { text.drawTree(canvas); });
        return seen.pixels;
    };
    std::string right = picture(font);
    EXPECT_TRUE(picture(small) == right);
    EXPECT_TRUE(picture(small) == right);
    display.loseContext();
    EXPECT_TRUE(picture(small) == right);

    auto tiny = std::make_shared<TrueTypeFont>(TrueTypeFont::Args{face, 0, 20, 8, 512});
    DisplayNode node;
    node.add<Text>(tiny, "一");
    EXPECT_THROW(node.drawTree(display.canvas()), std::logic_error);
}

TEST_F(TextTest, bitmapFonts) {
    files.write("data://page.png", encodePng({4, 4, std::string(64, '\xff')}));
    files.write("data://text.fnt",
                "info face=\"x\" size=3\ncommon lineHeight=5 base=4 pages=1\npage id=0 file=\"page.png\"\n"
                "char id=65 x=0 y=0 width=2 height=3 xoffset=1 yoffset=1 xadvance=4 page=0 chnl=15\r\n"
                "kerning first=65 second=65 amount=-1\n");
    files.write(
        "data://xml.fnt",
        "<?xml version=\"1.0\"?>\n<font>\n<common lineHeight=\"5\" base=\"4\" pages=\"1\"/>"
        "<pages><page id=\"0\" file=\"page.png\"/></pages><chars><char id=\"65\" x=\"0\" y=\"0\" width=\"2\" "
        "height=\"3\" xoffset=\"1\" yoffset=\"1\" xadvance=\"4\" page=\"0\"/></chars></font>");
    for (const char* uri : {"data://text.fnt", "data://xml.fnt"}) {
        auto layout = std::make_shared<BitmapFont>(uri)->generateRenderer("AA\nA中", {});
        EXPECT_EQ(layout->size.w, 8) << uri; // no kerning, and what the font lacks takes no room
        EXPECT_EQ(layout->size.h, 10) << uri;
        Text text(std::make_shared<BitmapFont>(uri), "A");
        text.setAnchor(-0.5, -0.5);
        draw([&](Canvas& canvas) { text.drawTree(canvas); });
        expectPixel(0, 1, 0);
        expectPixel(1, 0, 0);
        expectPixel(1, 1, 0xffffff);
        expectPixel(2, 3, 0xffffff);
        expectPixel(3, 3, 0);
    }
    EXPECT_THROW(BitmapFont("data://none.fnt"), std::runtime_error);
    EXPECT_THROW(BitmapFont("data://page.png"), std::logic_error);
}
