/*
 * Scrolls stacks of pictures down a stage, one stack for each layer. A layer's constructor reads
 * its maps and starts loading their pictures; createNode then places the root and starts the
 * agent, whose frames call step. step moves the root, has addStrip fill the view at the top and
 * drops strips that have left at the bottom. ScrollMap owns the layers and the stage they share.
 */
#include "toolkit/display/ScrollMap.h"

#include <stdexcept>

#include "host/App.h"
#include "host/Files.h"
#include "toolkit/core/uri.h"

ScrollLayer::ScrollLayer(const Record& maps, std::string_view baseUri) {
    for (const Record& map : maps.items()) {
        const int cycle = map[3].integer();
        maps_.push_back(
            {uri::normjoin({baseUri, map[1].text()}), map[2].number(), cycle == -1 ? 65535 : cycle});
        the<Textures>().get(maps_.back().uri)->load();
    }
}

void ScrollLayer::remove() {
    // The agent goes first, so that no step runs on a removed root.
    agent_.reset();
    if (root_) root_->remove();
    strips_.clear();
}

void ScrollLayer::createNode(Stage2D& stage, double height, RtAgent& agent) {
    height_ = height;
    root_ = stage.add();
    // The root starts at the bottom edge, and strips are stacked upward from it at negative y.
    root_->setPosition(0, height);
    if (!maps_.empty()) speed_ = maps_.front().speed;
    agent_.emplace(agent, "scroll layer");
    agent_->everyFrame([this](double, double seconds) { step(seconds); });
}

void ScrollLayer::step(double seconds) {
    root_->y += speed_ * seconds;
    // root_->y - stacked_ is the top of the stack; strips are added until it lies above the view.
    // With a height of 600 and strips of 257 pixels, the first step adds three.
    while (root_->y - stacked_ >= 0 && addStrip()) {
    }
    while (!strips_.empty() && root_->y + strips_.front()->y - strips_.front()->getSize().h > height_) {
        strips_.front()->remove();
        strips_.pop_front();
    }
}

bool ScrollLayer::addStrip() {
    // A loop, because a map with a cycle of 0 is passed over at once, though its event still
    // fires. The speed is set before the event, so a listener's setSpeed holds.
    while (map_ < maps_.size() && shown_ >= maps_[map_].cycle) {
        ++map_;
        shown_ = 0;
        if (map_ < maps_.size()) speed_ = maps_[map_].speed;
        evMapChange(int(map_) + 1);
    }
    constexpr double overlap = 1; // or a gap would flash between two
    auto strip = map_ < maps_.size() ? root_->add<Image>(maps_[map_].uri) : nullptr;
    // A strip no higher than the overlap would not raise the stack, and step would keep adding; it
    // ends the layer just as a missing map does.
    if (!strip || strip->getSize().h <= overlap) {
        agent_->clear();
        evFinished();
        return false;
    }
    strip->setAnchor(-0.5, 0.5);
    strip->setPosition(0, -stacked_);
    stacked_ += strip->getSize().h - overlap;
    strips_.push_back(std::move(strip));
    ++shown_;
    return true;
}

ScrollMap::ScrollMap(const Record& layers, std::string_view baseUri) {
    for (const Record& maps : layers.items()) layers_.push_back(own<ScrollLayer>(maps, baseUri));
}

Own<ScrollMap> ScrollMap::newWithData(std::string_view uri) {
    const Result<Record> layers = the<Files>().record(uri);
    if (!layers) throw std::runtime_error(layers.error());
    return own<ScrollMap>(*layers, uri::dirname(uri));
}

void ScrollMap::remove() {
    layers_.clear();
    if (stage_) the<Stages>().removeStage(*stage_);
    stage_.reset();
}

Stage2D& ScrollMap::createStage(RtAgent& agent, std::optional<Camera> camera) {
    stage_ = the<Stages>().newStage2D("scroll map");
    const Size content = the<Display>().content();
    if (camera) stage_->setCamera(camera->center, camera->size);
    for (auto& layer : layers_) layer->createNode(*stage_, camera ? camera->size.h : content.h, agent);
    return *stage_;
}
