/*
 * Sets up display nodes for the screens: how they blend, are sampled, clipped, scrolled and filled
 * with pictures. Scrolling joins three widgets: one clips, one takes the drag and one moves. A
 * picture's loading and release both follow the agent passed in.
 */
#include "shell/publicFuncs.h"

#include <cstdio>

#include "host/App.h"
#include "shell/aniCacher.h"
#include "shell/hotLoading.h"

namespace publicFuncs {

// The target factor comes first here but second in `Blend`.
void setBlendMode(DisplayNode& node, Factor dst, Factor src) {
    node.setBlend(Blend{src, dst});
}

void SamplerEffectPng(DisplayNode& node) {
    std::puts("=============SamplerEffectPng=============");
    node.setSampler(Sampler{});
}

void addCut(UIBase& widget) {
    widget.addCut();
}

ui::TouchNodePtr registerScroll(ui::ScrollSettings::Axis axis, double contentSize, UIBase& clip,
                                UIBase& slide, UIBase& content, RtAgent& agent) {
    const bool horizontal = axis == ui::ScrollSettings::Axis::x;
    const Box window = clip.getLocalRect();
    auto settings = std::make_shared<ui::ScrollSettings>();
    settings->axis = axis;
    settings->rtAgent = &agent;
    settings->friction = 500;
    settings->pinGravity = 1500;
    settings->pinFriction = 2000;
    // Content of 900 in a window of 600 can scroll by 300, the part that doesn't fit.
    settings->maxValue = contentSize - (horizontal ? window.width() : window.height());
    settings->maxVelocity = 1000;
    // Held weakly, so the settings don't keep the content alive: once it is gone, its position
    // reads 0 and writes do nothing. The sign flips because a scroll value of 300 puts the content
    // at -300.
    std::weak_ptr<DisplayNode> weak = content.getNode();
    settings->getPosition = [weak, horizontal] {
        auto node = weak.lock();
        return node ? -(horizontal ? node->x : node->y) : 0;
    };
    settings->setPosition = [weak, horizontal](double value) {
        if (auto node = weak.lock()) (horizontal ? node->x : node->y) = -value;
    };
    addCut(clip);
    ui::TouchNodePtr touch = ui::getOrRegisterNode(agent, *slide.getNode());
    touch->withShape(ui::Rect(slide.getLocalRect())).catchScroll(settings);
    return touch;
}

std::shared_ptr<::Sprite> createOneImgWithPlist(RtAgent& agent, UIBase& widget, const std::string& sheet,
                                                const std::string& frame) {
    return newSpriteWith(*widget.getNode(), agent, aniCacher::getAni(sheet), frame);
}

NodePtr createImgAutoRelease(RtAgent& agent, UIBase& widget, const std::string& uri) {
    // The caller gets the holder at once, still without its picture if the load takes time.
    NodePtr holder = widget.getNode()->add();
    hotLoading::loadOneRes(uri, agent.guard([holder, uri] { holder->add<Image>(uri); }));
    agent.evDestroyed.always([uri] { hotLoading::releaseOneRes(uri); });
    return holder;
}

} // namespace publicFuncs
