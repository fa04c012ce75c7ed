// Whatever a file holds, reading it ends with a value or an error: each reader gets its own valid files with
// random damage, always the same.

#include <chrono>
#include <random>
#include <thread>

#include "host/Audio.h"
#include "host/Bitmap.h"
#include "host/Display.h"
#include "host/FontFace.h"
#include "host/Record.h"
#include "support/ToolkitTest.h"
#include "toolkit/gameui/converter.h"
#include "toolkit/sprites/plist.h"
#include "toolkit/text/BitmapFont.h"

// Holds the way to damage: damageOften() reads a valid file once and hands the reader a freshly
// damaged copy for every round. A test passes when no reader crashes or throws, so most results
// are not looked at. Each test gets its own fixture and with it the same seed, so a failing round
// comes back on the next run.
class CorruptionTest : public AppTest {
protected:
    std::mt19937 random{8};

    // Gives 0 up to limit - 1; an empty range counts as 1, so the remainder is never taken by
    // zero.
    size_t below(size_t limit) { return random() % std::max<size_t>(limit, 1); }

    std::string damage(std::string bytes) {
        // One to four wounds, fewer if erasing has left nothing to pick a position from.
        for (size_t wounds = 1 + below(4); wounds > 0 && !bytes.empty(); --wounds) {
            size_t at = below(bytes.size());
            switch (below(4)) {
                case 0:
                    bytes[at] = static_cast<char>(random());
                    break;
                case 1:
                    bytes[at] ^= static_cast<char>(1 << below(8));
                    break;
                case 2:
                    // Takes out up to a quarter of what is left, at least one byte; erase() stops
                    // at the end by itself.
                    bytes.erase(at, 1 + below(bytes.size() / 4));
                    break;
                case 3:
                    // Repeats a piece of up to 63 bytes from elsewhere, which can leave lengths
                    // and nesting wrong while the bytes look genuine.
                    bytes.insert(at, bytes.substr(below(bytes.size()), below(64)));
                    break;
            }
        }
        return bytes;
    }

    void damageOften(int times, const std::string& uri, const std::function<void(const std::string&)>& read) {
        auto whole = files.read(uri);
        // The assertion leaves just this function; a test that calls it goes on.
        ASSERT_TRUE(whole) << whole.error();
        for (int i = 0; i < times; ++i) read(damage(*whole));
    }
};

TEST_F(CorruptionTest, texts) {
    damageOften(2000, "res://data/programData/audio/sound_ani_motion.rec",
                [](auto& text) { readRecord(text); });
    // The JSON reader needs a valid file to start from, so the undamaged record is written out as
    // one.
    auto record = readRecord(*files.read("res://data/programData/audio/sound_ani_motion.rec"));
    files.write("data://sample.json", writeJson(*record));
    damageOften(2000, "data://sample.json", [](auto& text) { readJson(text); });
}

TEST_F(CorruptionTest, pictures) {
    damageOften(300, "res://prelauncher/prelauncher_1.png", [](auto& bytes) { decodePicture(bytes); });
    damageOften(30, "res://prelauncher/img_flash_creen.jpg", [](auto& bytes) { decodePicture(bytes); });
}

TEST_F(CorruptionTest, soundsAndFonts) {
    Audio& audio = app.add<Audio>(true);
    testing::internal::CaptureStderr(); // each broken file is named
    damageOften(60, "res://audio/sound/sound_collision_ballwithball.ogg", [&](auto& bytes) {
        files.write("data://broken.ogg", bytes);
        audio.play("data://broken.ogg");
        audio.unload("data://broken.ogg");
        audio.music("data://broken.ogg")->play(false);
    });
    damageOften(10, "res://font/font_sys.ttf", [&](auto& bytes) {
        files.write("data://broken.ttf", bytes);
        FontFace face("data://broken.ttf");
        face.setPixelSize(22, 22);
        face.lineMetrics();
        // A range over a literal takes in its closing zero, so code 0 is drawn as well as the 8
        // and the other character.
        for (char32_t code : U"8球") face.bitmap(code);
    });
    testing::internal::GetCapturedStderr();
}

// These are read by readers of records and XML, which then trust nothing of what they find.
TEST_F(CorruptionTest, documents) {
    app.add<Display>(Display::Options{.window = false});
    app.add<Textures>();
    damageOften(300, "res://image/kit.plist", [](auto& text) { plist::parse(text); });
    testing::internal::CaptureStderr();
    damageOften(100, "res://font/number.fnt", [&](auto& text) {
        files.write("data://broken.fnt", text);
        BitmapFont("data://broken.fnt").generateRenderer("0123", {});
    });
    damageOften(300, "res://ani/data/general/pop_frameIcon.rec", [&](auto& text) {
        auto layout = readRecord(text);
        if (layout) guarded(loop, "layout", [&] { gameui::procData(*layout, "data://broken.rec"); });
    });
    testing::internal::GetCapturedStderr();
    takeErrors(); // a layout that makes no sense is a mistake that is told, not a crash
}

using UpdatedFilesTest = ToolkitTest;

TEST_F(UpdatedFilesTest, ofADamagedOneTheShippedOneCounts) {
    Textures& textures = the<Textures>();
    files.setFilter([this](std::string_view uri) -> Files::Found {
        const std::string updated = "data://cache/" + std::string(uri.substr(6));
        return {files.exists("@" + updated) ? updated : std::string(uri), 1};
    });
    auto damaged = [this](const std::string& path) {
        files.write("@data://cache/" + path, "too many requests");
        // Returns the shipped address, not the broken copy's: the filter is what leads a reader to
        // the copy.
        return "res://" + path;
    };
    testing::internal::CaptureStderr();
    const std::string picture = damaged("prelauncher/prelauncher_1.png");
    const Bitmap shipped = *decodePicture(*files.read("@" + picture));
    EXPECT_EQ(textures.get(picture)->width(), shipped.width);
    auto later = textures.get(damaged("prelauncher/img_flash_creen.jpg"));
    later->startLoad();
    // Loading goes on beside the test and update() brings the result in; the loop waits at least
    // 10 seconds before it gives up.
    for (int frames = 0; !later->loaded() && frames < 10000; ++frames) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        textures.update();
    }
    EXPECT_GT(later->width(), 64) << "more than the mark of a missing one";
    EXPECT_TRUE(plist::parseUri(damaged("image/kit.plist")));
    EXPECT_NO_THROW(BitmapFont(damaged("font/number.fnt")));
    FontFace face(damaged("font/font_sys.ttf"));
    face.setPixelSize(22, 22);
    EXPECT_GT(face.lineMetrics().lineHeight, 0);
    the<Audio>().play(damaged("audio/sound/sound_collision_ballwithball.ogg"));
    // Falling back to the shipped file must be silent.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}
