#pragma once

#include <functional>
#include <optional>
#include <string>

#include "host/Record.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// What somebody says, in a bubble beside them.
class TalkBubble : public GameWidget {
public:
    using Done = std::function<void()>;

    // The tip is {text, width, height}. Once the bubble has come, `voice` may start what is heard and say how
    // long that takes; the bubble stays as long, or for `seconds`. Without either it stays.
    void showTips(const Record& tip, std::optional<double> seconds = {}, Done done = {},
                  std::function<double()> voice = {});
    void setFontSize(int pixels);

protected:
    struct Names {
        const char *layout, *text, *background, *appear, *disappear;
        double delay = 0; // until it comes, in seconds
    };
    TalkBubble(RtAgent& owner, UIBase& father, const Names& names);

private:
    const Names names_;
    Own<GameAction> motion_;
    Timer waiting_;
};

class Widget_talkPlayer : public TalkBubble {
public:
    Widget_talkPlayer(RtAgent& owner, UIBase& father);
};

// Of somebody else: this one goes after three seconds by itself.
class Widget_talkEnemy : public TalkBubble {
public:
    Widget_talkEnemy(RtAgent& owner, UIBase& father);
    void showTips(const Record& tip, double seconds = 3, Done done = {}, std::function<double()> voice = {}) {
        TalkBubble::showTips(tip, seconds, std::move(done), std::move(voice));
    }
};
