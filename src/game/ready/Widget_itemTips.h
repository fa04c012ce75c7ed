#pragma once

#include <string>

#include "shell/GameWidget.h"

// What a reward is, while a finger rests on it. Whoever makes one lets go of it when the finger leaves:
//     tips_ = own<Widget_itemTips>(rtAgent, father, drop.tips, drop.tipsSize);
class Widget_itemTips : public GameWidget {
public:
    Widget_itemTips(RtAgent& owner, UIBase& father, const std::string& text, Size size);
    Widget_itemTips(RtAgent& owner, const std::string& text, Size size); // for the owner to place

private:
    void fillIn(const std::string& text, Size size);
};
