#include <thread>

#include "shell/Dialog_pushTips.h"
#include "shell/GameScene.h"
#include "shell/publicFuncs.h"
#include "shell/standing.h"
#include "support/ShellTest.h"
#include "toolkit/effects/loading.h"

namespace {

struct Scene : GameScene {
    Scene() : GameScene("pop_gameFrame") {}
};

// A screen that a tap on its button leaves for the next one.
class Room : public ScreenModule<Scene> {
public:
    Room(RtAgent& logic, const ModuleArgs& args) : ScreenModule(logic), number_(args.at(0).integer()) {
        entered = number_;
        listeners_ += scene_->selectors.listen("btn_gameFrame_contiune_evTapped",
                                               [this] { leaveFor("room", {number_ + 1}); });
    }
    static inline int entered = 0;

private:
    int number_;
};

class DirectorTest : public ShellTest {
protected:
    DirectorTest() : ShellTest({{"room", enter<Room>}, {"planned", {}}, {"generalLoading", enter<Room>}}) {}
};

TEST_F(DirectorTest, modulesFollowEachOtherAndLeaveNothing) {
    director.moudle("room", {1});
    frame();
    for (int visits = 1; visits < 1000; ++visits) tap(568, 428);
    EXPECT_EQ(Room::entered, 1000);
    EXPECT_EQ(the<Standing>().count(), 1);
    EXPECT_EQ(director.getStage("scene").root().children().size(), 1);
}

TEST_F(DirectorTest, whatCannotBeEnteredIsNamed) {
    director.moudle("planned");
    EXPECT_NE(the<NativeUi>().message().find("planned"), std::string::npos);
    EXPECT_THROW(director.moudle("unknown"), std::logic_error);
    EXPECT_THROW(director.getStage("unknown"), std::logic_error);
}

TEST_F(DirectorTest, aScreenStaysWhenTheNextIsNotBuilt) {
    struct Hall : Module {
        explicit Hall(RtAgent& logic) : Module(logic) {}
        void go(const std::string& key, const ModuleArgs& args = {}) { leaveFor(key, args); }
    };
    Hall& hall = stand<Hall>(director.getRtAgent("logic"));
    for (const ModuleArgs& target : {ModuleArgs{"planned"}, ModuleArgs{"generalLoading", "planned"}}) {
        hall.go(target[0].text(), {target.begin() + 1, target.end()});
        play(1);
        EXPECT_EQ(the<Standing>().count(), 2) << "the hall, and a toast";
        play(5);
        EXPECT_EQ(the<Standing>().count(), 1);
    }
}

TEST_F(DirectorTest, aRefreshEndsWhatRunsOnTheLayers) {
    int ticks = 0;
    auto count = [&] { ++ticks; };
    for (auto layer : {"scene", "time", "pool", "action", "dialog", "memoryTest", "UI_GM", "logic"})
        director.getRtAgent(layer).wait(0.1, count);
    for (auto layer : {"bgColor", "audio"}) director.getRtAgent(layer).wait(0.1, [&] { ticks += 100; });
    stand<Dialog_pushTips>(Record::list({"进来的时候就要走了", 320, 60}));
    frame(); // it is still coming in, so all input is locked
    director.refreshStage();
    play(0.2);
    EXPECT_EQ(ticks, 200);
    EXPECT_EQ(the<Standing>().count(), 0);

    director.moudle("room", {1});
    frame();
    tap(568, 428);
    EXPECT_EQ(Room::entered, 2) << "the toast took its lock with it";
}

TEST_F(DirectorTest, whatOneLockLeavesFreeAnotherMayForbid) {
    Scene left, right;
    left.setPosition(-200, {});
    right.setPosition(200, {});
    std::string taps;
    auto button = [&](Scene& scene) { return scene.symbols["btn_gameFrame_contiune"].touchNode(); };
    Listener a = left.selectors.listen("btn_gameFrame_contiune_evTapped", [&] { taps += "a"; });
    Listener b = right.selectors.listen("btn_gameFrame_contiune_evTapped", [&] { taps += "b"; });
    for (const char* background : {"layer_gameFrame_shade", "btn_gameFrame"})
        for (Scene* scene : {&left, &right}) scene->symbols[background].hide();
    frame();
    auto tapBoth = [&] {
        taps.clear();
        tap(left.symbols["btn_gameFrame_contiune"]);
        tap(right.symbols["btn_gameFrame_contiune"]);
        return taps;
    };
    EXPECT_EQ(tapBoth(), "ab");
    RtAgent lesson(RtAgent::root());
    InputLock lock(lesson, {button(right)});
    EXPECT_EQ(tapBoth(), "b");
    InputLock request(agent);
    EXPECT_EQ(tapBoth(), "");
    request.release();
    EXPECT_EQ(tapBoth(), "b");
    lesson.remove();
    EXPECT_EQ(tapBoth(), "ab") << "a lock ends with its owner";
    left.remove();
    right.remove();
}

TEST_F(DirectorTest, oneTabOfARowIsOn) {
    showNodes(R"({Style="tab",Name="ckb_a",Position={200,300}},{Style="tab",Name="ckb_b",Position={400,300}},
                 {Style="tab",Name="ckb_locked",Position={600,300}})");
    SwitchGroup tabs({{"a", &symbols.toggle("ckb_a")},
                      {"b", &symbols.toggle("ckb_b")},
                      {"locked", &symbols.toggle("ckb_locked")}});
    std::string told;
    Listeners listeners;
    listeners += tabs.evClearSelected.add([&](const std::string& key) { told += "-" + key; });
    listeners += tabs.evSelected.add([&](const std::string& key) {
        told += "+" + key;
        if (key == "locked") tabs.select("a");
    });
    tabs.select("a");
    struct {
        const char *tab, *told;
    } cases[] = {{"a", "-a+a"}, {"b", "-a+b"}, {"b", "-b+b"}, {"locked", "-b+locked-locked+a"}};
    for (auto& [tab, expected] : cases) {
        told.clear();
        tap(symbols[std::string("ckb_") + tab]);
        frame();
        EXPECT_EQ(told, expected);
        for (auto key : {"a", "b", "locked"})
            EXPECT_EQ(symbols.toggle(std::string("ckb_") + key).checkedState(), key == tabs.selected())
                << key << " after a tap on " << tab;
    }
}

TEST_F(DirectorTest, aPictureGoesWithItsScreenEvenWhileItLoads) {
    showNodes("");
    RtAgent screen(RtAgent::root());
    publicFuncs::createImgAutoRelease(screen, *root, "res://image/club.jpg");
    screen.remove();
    bool next = false; // pictures load one after the other
    loading::startLoad({"res://image/bar_back.png"}, [&] { next = true; });
    for (int i = 0; i < 500 && !next; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        host.frame();
    }
    EXPECT_TRUE(next);
    EXPECT_FALSE(the<Textures>().get("res://image/club.jpg")->loaded());
}

TEST_F(DirectorTest, aSceneLeavesOneStateAndEntersTheNext) {
    Scene scene;
    std::string order;
    GameScene::Continue waiting;
    Listeners listeners;
    listeners += scene.evPostState.add([&](const std::string&, const GameScene::Continue& go) {
        order += "post ";
        waiting = go;
    });
    listeners += scene.evLeaveState.add([&](const std::string& state) { order += "leave:" + state + " "; });
    listeners += scene.evPreState.add([&](const std::string&, const GameScene::Continue& go) {
        order += "pre ";
        go();
    });
    listeners += scene.evEnterState.add([&](const std::string& state) { order += "enter:" + state + " "; });
    listeners += scene.evChangeState.add(
        [&](const std::string& from, const std::string& to) { order += from + ">" + to + " "; });
    scene.changeState("club");
    waiting();
    EXPECT_EQ(order, "post default>club leave:default pre enter:club ");
    scene.remove();
}

} // namespace
