#include "toolkit/effects/loading.h"

#include <thread>

#include "support/ToolkitTest.h"

struct LoadingTest : ToolkitTest {
    std::vector<std::string> story;
    std::function<void()> done = [this] { story.push_back("done"); };
    loading::Each each = [this](const std::string& uri) { story.push_back(uri); };

    void waitFor(size_t events) {
        for (int i = 0; i < 500 && story.size() < events; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            frame();
        }
    }
};

TEST_F(LoadingTest, tellsFilesInTheirOrder) {
    std::vector<std::string> files{"image/club.jpg", "res://image/no_such.png", "audio/sound/no_such.ogg",
                                   "res://image/bar_back.png"};
    loading::startLoad(files, done, each);
    EXPECT_TRUE(story.empty());
    waitFor(5);
    EXPECT_EQ(story, (std::vector<std::string>{"res://image/club.jpg", "res://image/no_such.png",
                                               "res://audio/sound/no_such.ogg", "res://image/bar_back.png",
                                               "done"}));
    auto picture = the<Textures>().get("res://image/club.jpg");
    EXPECT_TRUE(picture->loaded());
    loading::unload({"res://image/club.jpg"});
    EXPECT_FALSE(picture->loaded());
}

TEST_F(LoadingTest, aPictureThatIsFreedMeanwhileHoldsUpNobody) {
    loading::startLoad({"image/club.jpg"}, done);
    loading::unload({"image/club.jpg"});
    waitFor(1);
    EXPECT_EQ(story.size(), 1u);
}

TEST_F(LoadingTest, nothingToLoadIsDoneInTheNextFrame) {
    loading::addLoad({}, done);
    EXPECT_TRUE(story.empty());
    frame();
    EXPECT_EQ(story.size(), 1u);
    EXPECT_THROW(loading::startLoad({"res://a.PNG"}), std::logic_error);
}
