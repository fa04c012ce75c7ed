#include <gmock/gmock.h>

#include <set>

#include "game/card/Dialog_setNickName.h"
#include "game/card/randomNickName.h"
#include "host/Utf8.h"
#include "session/limitString.h"
#include "support/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Mode = Dialog_setNickName::Mode;

class NickNameTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        the<UserInfo>().getInfo();
        ASSERT_TRUE(until([] { return !the<UserInfo>().getNickname().empty(); }));
        takeCommands();
    }
    void open(Mode mode) {
        closed = false;
        dialog = &stand<Dialog_setNickName>(mode, [this] { closed = true; });
        play(0.6);
    }
    void tap(const char* button) {
        GameTest::tap(dialog->symbols[button]);
        play(0.1);
    }
    // Types the name in place of what stands there, as the player does.
    void type(const std::string& name) {
        const Point field = dialog->symbols["nod_createName_name"].getNode()->localToScreen({0, 0});
        GameTest::tap(Point{field.x + 200, field.y + 20});
        for (int i = 0; i < 12; ++i) the<Input>().key("Backspace");
        if (!name.empty()) the<Input>().type(name);
        frame();
    }
    std::string tips() { return dialog->symbols.label("txt_createName_title_desc_1").getText(); }
    double gems() { return the<UserInfo>().getGem(); }

    Dialog_setNickName* dialog = nullptr;
    bool closed = false;
};

TEST_F(NickNameTest, aBadNameNeverLeavesTheDialog) {
    open(Mode::first);
    EXPECT_EQ(tips(), "|cffFF971D给自己起个拉风的名字吧！");
    const std::pair<const char*, const char*> cases[] = {{"", "|cffff0101昵称不能为空！"},
                                                         {"台球 ab", "|cffff0101您的名字里包含非法字符！"},
                                                         {"台球abcde", "|cffff0101昵称的字符超过上限！"}};
    for (auto& [name, refusal] : cases) {
        type(name);
        tap("btn_createName_confirm");
        EXPECT_EQ(tips(), refusal);
    }
    EXPECT_THAT(takeCommands(), IsEmpty());
    type("台球abc1");
    tap("btn_createName_confirm");
    play(1);
    EXPECT_TRUE(closed);
    EXPECT_EQ(the<UserInfo>().getNickname(), "台球abc1");
    EXPECT_EQ(gems(), 1000) << "the first name is free";
}

TEST_F(NickNameTest, anotherNameIsPaidOnceAndOnlyWhenItIsTaken) {
    open(Mode::rename);
    EXPECT_EQ(dialog->symbols.label("txt_createName_desc_2").getText(), "改名需要100钻石");
    server->create().record.set("nickname", "别人");
    type("别人");
    tap("btn_createName_confirm");
    EXPECT_EQ(tips(), "|cffff0101此昵称已被占用！");
    EXPECT_EQ(gems(), 1000);

    // The player closes the dialog before the answer comes.
    server->faults.delay["userProfile.resetNickName"] = 0.3;
    type("一杆清台");
    tap("btn_createName_confirm");
    dialog->remove();
    play(1);
    EXPECT_EQ(gems(), 900);

    open(Mode::rename);
    type("再来一杆");
    tap("btn_createName_confirm");
    play(1);
    EXPECT_EQ(tips(), "|cffff0101本周您已修改过名字！");
    EXPECT_EQ(gems(), 900);
    tap("btn_createName_exit");
    play(1);
    EXPECT_TRUE(closed);
}

TEST_F(NickNameTest, theDiceKnowsGoodNames) {
    std::set<std::string> names;
    for (int i = 0; i < 200; ++i) {
        names.insert(randomNickName());
        EXPECT_EQ(limitString(*names.rbegin()), "310200") << *names.rbegin();
    }
    EXPECT_GT(names.size(), 50u);
}

TEST_F(NickNameTest, theScreen) {
    for (int width : {1136, 960}) {
        setWidth(width);
        open(width == 960 ? Mode::first : Mode::rename);
        tap("btn_createName_icon_2");
        look("nickname_" + std::to_string(width));
        dialog->remove();
    }
}

} // namespace
