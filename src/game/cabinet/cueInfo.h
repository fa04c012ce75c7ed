#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/cue/Cue.h"
#include "shell/Dialog_mainFrame.h"
#include "shell/GameWidget.h"

// What a cue is like, in words: its name and description, and what its makers are proud of.
class Widget_cueDesc : public GameWidget {
public:
    Widget_cueDesc(RtAgent& owner, UIBase& father) : GameWidget(owner, "unit_cueDesc_2", father) {}
    void setInfo(const Cue& cue);
    void initInfo(const Cue& cue) { setInfo(cue); }

private:
    std::array<std::shared_ptr<Picture>, 3> icons_;
};

// Who makes a cue, in the frame that several pop-ups share.
class Widget_cueInfo : public GameWidget {
public:
    Widget_cueInfo(RtAgent& owner, UIBase& father, const Cue& cue);
};

class Dialog_cueInfo : public Dialog_mainFrame {
public:
    explicit Dialog_cueInfo(const Cue& cue);

private:
    Own<Widget_cueInfo> info_;
};

// The stars of a quality: in a row, or one above the other.
class Widget_generalStars : public Removable {
public:
    enum class Direction { right, top, bottom };
    Widget_generalStars(RtAgent& owner, UIBase& father);
    void remove() override;

    void setLength(int length);
    void setDirection(Direction direction);
    void setAnchor(UIBase::Maybe ax, UIBase::Maybe ay); // 0: around the node; 0.5: from the node on
    void setValue(int value); // turns no star off: set the length again before a lower one

private:
    struct Star {
        Own<UIBase> root;
        gameui::Symbols symbols;
    };
    void rebuild();

    RtAgent agent_;
    Own<UIBase> root_;
    std::vector<Star> stars_;
    int length_ = 5;
    Direction direction_ = Direction::right;
    double ax_ = 0, ay_ = 0;
};
