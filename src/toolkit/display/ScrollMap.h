#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/Own.h"
#include "host/Pictures.h"
#include "host/Record.h"
#include "toolkit/display/Stages.h"

// One layer of an endless map: strips of pictures that pass downward, stacked on each other. Each of its maps
// {picture, pixels a second, strips} follows when the one before has shown its strips; -1 strips are 65535.
class ScrollLayer : public Removable {
public:
    explicit ScrollLayer(const Record& maps, std::string_view baseUri = {});
    void remove() override;

    void createNode(Stage2D& stage, double height, RtAgent& agent); // of the view
    void setSpeed(double speed) { speed_ = speed; }                 // until the next map
    void pause() { agent_->pause(); }
    void resume() { agent_->resume(); }

    Event<int> evMapChange; // the new one's number; one past the last at the end
    Event<> evFinished;     // nothing follows: it stands still

private:
    struct Map {
        std::string uri;
        double speed;
        int cycle;
    };
    void step(double seconds);
    bool addStrip(); // false: there is none

    std::vector<Map> maps_;
    std::optional<RtAgent> agent_;
    NodePtr root_;
    std::deque<std::shared_ptr<Image>> strips_; // the lowest first
    double height_ = 0, stacked_ = 0, speed_ = 0;
    size_t map_ = 0;
    int shown_ = 0; // strips of the map
};

// Several layers, one before another.
class ScrollMap : public Removable {
public:
    explicit ScrollMap(const Record& layers, std::string_view baseUri = {});
    static Own<ScrollMap> newWithData(std::string_view uri); // of a record; pictures lie beside it
    void remove() override;

    struct Camera {
        Point center;
        Size size;
    };
    // On a new stage. Without a camera it shows the whole content.
    Stage2D& createStage(RtAgent& agent, std::optional<Camera> camera = {});
    void setSpeed(int layer, double speed) { this->layer(layer).setSpeed(speed); }
    ScrollLayer& layer(int number) { return *layers_.at(size_t(number - 1)); } // from 1

private:
    std::vector<Own<ScrollLayer>> layers_;
    Stage2DPtr stage_;
};
