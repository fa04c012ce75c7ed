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
#include "toolkit/gameui/SwitchGroup.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/ui/Node.h"

// What all screens share: groups of switches, clipping and scrolling.
namespace publicFuncs {

void setBlendMode(DisplayNode& node, Factor dst = Factor::one, Factor src = Factor::one);
void SamplerEffectPng(DisplayNode& node);
void addCut(UIBase& widget); // clips drawing and touches to the widget

// Makes the content scroll inside the clip widget when the slide widget is dragged.
ui::TouchNodePtr registerScroll(ui::ScrollSettings::Axis axis, double contentSize, UIBase& clip,
                                UIBase& slide, UIBase& content, RtAgent& agent);

std::shared_ptr<::Sprite> createOneImgWithPlist(RtAgent& agent, UIBase& widget, const std::string& sheet,
                                                const std::string& frame);
// The picture's memory is freed with the agent.
NodePtr createImgAutoRelease(RtAgent& agent, UIBase& widget, const std::string& uri);

} // namespace publicFuncs
