#include "support/DisplayTest.h"
#include "toolkit/core/uri.h"
#include "toolkit/sprites/Animation.h"
#include "toolkit/sprites/DSprite.h"
#include "toolkit/sprites/SheetCache.h"
#include "toolkit/sprites/plist.h"

class SheetTest : public DisplayTest {
protected:
    SheetTest() { app.add<SheetCache>(); }

    // The value goes in as it is: callers escape their own text, and may pass none, two or an
    // unclosed one to get a broken document.
    static std::string document(const std::string& value) {
        return "<?xml version=\"1.0\" encoding=\"UTF-8\"?><!DOCTYPE plist SYSTEM \"PropertyList-1.0.dtd\">"
               "<plist version=\"1.0\">" +
               value + "</plist>";
    }
    // Without trimmed, the picture fills its whole source: size "{2,2}" gives the rect
    // "{{0,0},{2,2}}". For a rotated frame, area still states the size before the turn.
    static std::string frame(const std::string& key, const std::string& area, const std::string& size,
                             const std::string& trimmed = "", bool rotated = false) {
        return "<key>" + key + "</key><dict><key>frame</key><string>" + area +
               "</string><key>rotated</key><" + (rotated ? "true" : "false") +
               "/><key>sourceColorRect</key><string>" + (trimmed.empty() ? "{{0,0}," + size + "}" : trimmed) +
               "</string><key>sourceSize</key><string>" + size + "</string></dict>";
    }
    void writeSheet(const std::string& name, const std::string& frames) {
        files.write("data://" + name + ".plist", document("<dict><key>frames</key><dict>" + frames +
                                                          "</dict><key>metadata</key><dict/></dict>"));
    }
};

TEST_F(SheetTest, readsPropertyLists) {
    auto value = plist::parse(
        document("<dict><key>a &amp; b</key><array><integer>-3</integer><real>2.5</real><true/><string/>"
                 "</array><key>day</key><date>2014-01-02</date></dict>"));
    ASSERT_TRUE(value) << value.error();
    EXPECT_EQ(writeRecord((*value)["a & b"]), writeRecord(Record::list({-3, 2.5, true, ""})));
    EXPECT_EQ((*value)["day"].text(), "2014-01-02");

    // In turn: a number without digits, one with a letter, a type that is refused, a value without
    // a key, two roots, no root, and an unclosed array.
    for (const char* broken : {"<integer/>", "<integer>x</integer>", "<data>aa</data>",
                               "<dict><integer>1</integer></dict>", "<true/><true/>", "", "<array>"})
        EXPECT_FALSE(plist::parse(document(broken))) << broken;
    EXPECT_FALSE(plist::parse("<plist><true/></plist>"));
    std::string latin = document("<true/>");
    // The case of the encoding's name counts: small letters are enough to be refused.
    EXPECT_EQ(plist::parse(latin.replace(latin.find("UTF-8"), 5, "utf-8")).error(),
              "plist was not encoded as UTF-8");
}

// Every byte of a binary one may lie: its sizes, counts and offsets all come from the file.
TEST_F(SheetTest, readsBinaryPropertyListsWithoutTrust) {
    using namespace std::string_literals;
    // {"a": [1, -2, 0.5, true], "me": the dictionary itself}
    std::string good = "bplist00"s + "\xd2\x01\x02\x03\x00"s +
                       "\x51"
                       "a"s +
                       "\x52me"s + "\xa4\x04\x05\x06\x07"s + "\x10\x01"s +
                       "\x13\xff\xff\xff\xff\xff\xff\xff\xfe"s + "\x22\x3f\x00\x00\x00"s + "\x09"s;
    // Offsets count from the start of the file, in the order of the objects in good. An object
    // that changes its length there moves the offsets of those after it.
    std::string offsets = "\x08\x0d\x0f\x12\x17\x19\x22\x27"s;
    // The last byte says where the offsets begin, which is the length of good, so that length must
    // fit into one byte.
    std::string trailer = "\0\0\0\0\0\0\x01\x01"s + "\0\0\0\0\0\0\0\x08"s + "\0\0\0\0\0\0\0\0"s +
                          "\0\0\0\0\0\0\0"s + char(good.size());
    std::string whole = good + offsets + trailer;
    auto value = plist::parse(whole);
    ASSERT_TRUE(value) << value.error();
    EXPECT_EQ(writeRecord((*value)["a"]), writeRecord(Record::list({1, -2, 0.5, true})));

    // The results are dropped on purpose: these loops only ask that parse returns, whatever it
    // makes of the input.
    for (size_t size = 0; size < whole.size(); ++size) (void)plist::parse(whole.substr(0, size));
    // Starts at 8 to keep the mark at the front, and bends one byte at a time in a fresh copy.
    for (size_t at = 8; at < whole.size(); ++at)
        for (int wrong : {0, 1, 0x5f, 0x7f, 0xaf, 0xdf, 0xff}) {
            std::string bent = whole;
            bent[at] = char(wrong);
            (void)plist::parse(bent);
        }
    EXPECT_EQ(plist::parse("bplist00 short").error(), "not a valid plist file.");
}

TEST_F(SheetTest, groupsFramesIntoActions) {
    writeSheet("hero", frame("hero_run_2.png", "{{0,0},{1,1}}", "{1,1}") +
                           frame("hero_run_10.png", "{{0,0},{1,1}}", "{2,2}") +
                           frame("glow.png", "{{0,0},{1,1}}", "{1,1}") +
                           frame("bg_01_02.png", "{{0,0},{1,1}}", "{1,1}"));
    Animation hero = Animation::newWithPlist("data://hero.plist", Rates({{"run", 12}}));
    // The sheet's own name and the last number fall away: hero_run_2.png belongs to "run",
    // bg_01_02.png to "bg_01".
    EXPECT_EQ(hero.getActionsList(), (std::vector<std::string>{"bg_01", "glow", "run"}));
    const SpriteSet::Action& run = *hero.set()->find("run");
    EXPECT_EQ(run.frames[0].size.w, 2); // byte order: 10 before 2
    EXPECT_EQ(run.frameTime, 1.0 / 12);
    // Rates named only "run", so "glow" gets the default of 24 frames a second.
    EXPECT_EQ(hero.set()->find("glow")->frameTime, 1.0 / 24);
    // The first request for a sheet fixes its rates.
    EXPECT_EQ(Animation::newWithPlist("data://hero.plist", 50).set()->find("run")->frameTime, 1.0 / 12);

    // Grouped per frame, the whole key with its extension is the name, which is why "glow" alone
    // throws below.
    Animation frames = Animation::newWithPlist("data://hero.plist", {}, Grouping::perFrame);
    EXPECT_TRUE(frames.checkAction("glow.png"));
    EXPECT_EQ(frames.getSize("hero_run_10.png").w, 2);
    EXPECT_THROW(frames.frame("glow"), std::runtime_error);
    EXPECT_THROW(Animation::newWithPlist("data://none.plist"), std::runtime_error);
}

// A frame that is trimmed and lies turned in its sheet looks like its picture: 3 x 4, with red above blue in
// the left column and the rest empty.
TEST_F(SheetTest, drawsTurnedAndTrimmedFrames) {
    // Turned by a quarter clockwise, the column is a row that begins with its lower end.
    files.write("data://turned.png", encodePng({2, 1, std::string("\x00\x00\xff\xff\xff\x00\x00\xff", 8)}));
    writeSheet("turned", frame("a.png", "{{0,0},{1,2}}", "{3,4}", "{{0,1},{1,2}}", true));
    DisplayNode node;
    // The node's position is the middle of the picture: 3 x 4 around (11.5, 12) covers x from 10
    // and y from 10. The trimmed column starts one row down, so red lies at (10, 11).
    node.setPosition(11.5, 12);
    newSpriteWith(node, RtAgent::root(),
                  Animation::newWithPlist("data://turned.plist", {}, Grouping::perFrame), "a.png");
    draw([&](Canvas& canvas) { node.drawTree(canvas); });
    expectPixel(10, 10, 0);
    expectPixel(10, 11, 0xff0000);
    expectPixel(10, 12, 0x0000ff);
    expectPixel(11, 11, 0);
}

TEST_F(SheetTest, aFinerVariantIsAsLargeAsThePlainOne) {
    files.setFilter([&](std::string_view uri) {
        const auto [base, extension] = uri::splitext(uri);
        const std::string finer = base + "@2x" + extension;
        return files.exists("@" + finer) ? Files::Found{finer, 2} : Files::Found{std::string(uri), 1};
    });
    std::string pixels;
    // The pixels contain zero bytes, so their length is given; each is doubled to make a row of
    // red, red, blue, blue.
    for (const char* pixel : {"\xff\0\0\xff", "\0\0\xff\xff"}) pixels.append(pixel, 4).append(pixel, 4);
    files.write("data://fine@2x.png", encodePng({4, 2, pixels + pixels}));
    writeSheet("fine@2x", frame("a.png", "{{2,0},{2,2}}", "{2,2}"));
    EXPECT_EQ(Image("data://fine.png").getSize().w, 2);
    DisplayNode node;
    // The frame has 2 x 2 pixels at scale 2, so it covers the single pixel (10, 10), and its
    // neighbour stays empty.
    node.setPosition(10.5, 10.5);
    newSpriteWith(node, RtAgent::root(), Animation::newWithPlist("data://fine.plist", {}, Grouping::perFrame),
                  "a.png");
    draw([&](Canvas& canvas) { node.drawTree(canvas); });
    expectPixel(10, 10, 0x0000ff);
    expectPixel(11, 10, 0);
}

TEST_F(SheetTest, looksWhereItGoes) {
    // Each look has its own size, so the width tells which one shows: 1 for left, 2 for up, 3 for
    // the jump.
    writeSheet("walker", frame("go_left_1.png", "{{0,0},{1,1}}", "{1,1}") +
                             frame("go_left_2.png", "{{0,0},{1,1}}", "{1,1}") +
                             frame("go_up_1.png", "{{0,0},{1,1}}", "{2,2}") +
                             frame("jump_1.png", "{{0,0},{1,1}}", "{3,3}"));
    Animation animation = Animation::newWithPlist("data://walker.plist")
                              .WithDirections({{-1, 0, "left"}, {0, -1, "up"}, {1, 0, "left", true}});
    DSprite sprite(animation, "go", RtAgent::root());
    EXPECT_EQ(sprite.getSize().w, 1);
    // About 3.6 frames at 24 a second, so the second of the two steps shows; a restart would go
    // back to the first.
    play(0.15);
    const auto* step = sprite.frame();
    sprite.setDirection(-1, 0);
    EXPECT_EQ(sprite.frame(), step) << "the walk goes on";
    sprite.setDirection(0.2, -3);
    EXPECT_EQ(sprite.getSize().w, 2);

    int ends = 0;
    // The jump is not broken off by the new direction, but the direction is kept: afterwards the
    // sprite goes left (1), no longer up (2).
    sprite.playAction("jump", [&] { ++ends; });
    sprite.setDirection(-1, 0); // in the air
    EXPECT_EQ(sprite.getSize().w, 3);
    play(0.2);
    EXPECT_EQ(sprite.getSize().w, 1);
    EXPECT_EQ(ends, 1);
}
