#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "host/Canvas.h"
#include "host/DisplayNode.h"
#include "host/Event.h"
#include "host/Pictures.h"
#include "host/RtAgent.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/ui/Node.h"

// What all screens share: groups of switches, clipping and scrolling.
namespace publicFuncs {

void setBlendMode(DisplayNode& node, Factor dst = Factor::one, Factor src = Factor::one);
void SamplerEffectPng(DisplayNode& node);
void addCut(UIBase& widget); // clips drawing and touches to the widget

// Makes the content scroll inside the clip widget when the slide widget is dragged.
ui::NodePtr registerScroll(ui::ScrollSettings::Axis axis, double contentSize, UIBase& clip, UIBase& slide,
                           UIBase& content, RtAgent& agent);

std::shared_ptr<::Sprite> createOneImgWithPlist(RtAgent& agent, UIBase& widget, const std::string& sheet,
                                                const std::string& frame);
// The picture's memory is freed with the agent.
NodePtr createImgAutoRelease(RtAgent& agent, UIBase& widget, const std::string& uri);

} // namespace publicFuncs

// A row of switches of which one is on, such as the tabs of a screen.
class SwitchGroup {
public:
    using Switches = std::vector<std::pair<std::string, gameui::Toggle*>>; // by key
    explicit SwitchGroup(Switches switches);

    const std::string& selected() const { return selected_; } // empty before the first selection
    void select(const std::string& key);
    void removeSwicth();

    Event<const std::string&> evClearSelected; // the key before, ahead of the change
    Event<const std::string&> evSelected;

private:
    Switches switches_;
    std::string selected_;
    bool isSetSelected_ = false; // the switches follow the selection
    Listeners listeners_;
};
