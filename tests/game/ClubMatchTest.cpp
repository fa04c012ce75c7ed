#include <gmock/gmock.h>

#include "game/cue/Net_cue.h"
#include "support/GameTest.h"

// The first whole game, played by touches.
class ClubMatchTest : public GameTest {
protected:
    DisplayNode& screen() { return the<GameDirector>().getStage("scene").root(); }
    static UIBase* find(const DisplayNode& node, std::string_view name) {
        if (node.uiObject && node.uiObject->name() == name) return node.uiObject;
        for (auto& child : node.children())
            if (UIBase* found = find(*child, name)) return found;
        return nullptr;
    }
    UIBase* find(std::string_view name) { return find(screen(), name); }
    void touch(TouchKind kind, Point at) {
        the<Input>().touch(kind, at.x, at.y);
        frame();
    }
    void drag(Point from, Point to, int frames = 12) {
        touch(TouchKind::down, from);
        for (int i = 1; i <= frames; ++i)
            touch(TouchKind::move,
                  {from.x + (to.x - from.x) * i / frames, from.y + (to.y - from.y) * i / frames});
        touch(TouchKind::up, to);
    }
};

TEST_F(ClubMatchTest, isPlayedFromTheCityToTheResult) {
    setWidth(1136);
    the<UserInfo>().getInfo();
    the<Net_cue>().updateCueList({});
    ASSERT_TRUE(until([] { return the<UserInfo>().getChip() > 0; }));
    the<GameDirector>().moudle("clubReady");
    play(1);
    look("club_ready");
    const double chips = the<UserInfo>().getChip();
    tap(*find("btn_readyStart_start"));
    play(0.6);
    look("club_matching");
    ASSERT_TRUE(until([&] { return !server->received.empty() && the<UserInfo>().getChip() < chips; }, 2));
    play(3);
    look("club_matched");
    play(2);
    look("club_matched_2");
    ASSERT_TRUE(untilLoaded([&] { return find("btn_titleBg_tunning") != nullptr; }));
    for (int i = 0; i < 8; ++i) {
        play(0.7);
        look("club_match_" + std::to_string(i));
    }
}
