#pragma once

#include <string>
#include <vector>

#include "game/profile/Config_talk.h"
#include "shell/GameWidget.h"
#include "shell/TestCircleList.h"

// A voice pack on the wheel of the quick chat.
class Widget_talkPack : public GameWidget {
public:
    Widget_talkPack(RtAgent& owner, UIBase& father, const std::string& name);
};

// A line that can be said with one tap.
class Widget_talkBtn : public GameWidget {
public:
    Widget_talkBtn(RtAgent& owner, UIBase& father);
    void setTalkName(const std::string& name) { symbols.label("txt_talkBtn_name").setText(name); }
    void setTalkState(bool enabled) { symbols.button("btn_talkBtn").setEnabled(enabled); }
    Event<> evTalk;
};

// The quick chat of a match: a wheel of voice packs, and the lines of the one in its middle.
class Widget_menuTalk : public GameWidget {
public:
    Widget_menuTalk(RtAgent& owner, UIBase& father, int index); // the pack that it begins with, from 1

    void setTalkBtnState(bool enabled); // whether the player has the pack
    void slient();                      // nothing can be said for a while

    Event<const std::string&, const std::string&> evTalk; // a line's id, its pack's name
    Event<const std::string&> evchangePack;               // a pack's id

private:
    void showLines();
    void updateButtons();

    const std::vector<std::string> packs_;
    const TalkPack* pack_; // whose lines stand there: the next one's come when the wheel rests
    std::vector<Own<Widget_talkPack>> items_;
    Own<TestCircleList> wheel_;
    std::vector<Own<Widget_talkBtn>> buttons_;
    bool enabled_ = true;
    Timer silence_;
};
