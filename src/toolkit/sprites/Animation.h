#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/Pictures.h"

// A sprite sheet with its actions, shared by all animations made from it.
struct Sheet {
    std::string imguri;
    std::map<std::string, SpriteSet::Frame, std::less<>> frames; // by key, "ball_01.png"
    SpriteSetPtr set;
};

// Frames a second: one rate for all actions, or one for each, where those not named take 24. Neither: 10.
struct Rates {
    Rates() = default;
    Rates(double fps) : all(fps) {}
    Rates(std::map<std::string, double> each) : each(std::move(each)) {}
    std::optional<double> all;
    std::optional<std::map<std::string, double>> each;
};

// How the frames of a sheet become actions.
enum class Grouping {
    perFrame = 0, // one action a frame, named by the frame's whole key
    byName = 1,   // "walk_01.png" and "walk_02.png" are the action "walk"; in byte order, so _10 is before _2
    none = 2
};

// Where a direction-aware sprite looks, and the ending of the actions that show it.
struct Direction {
    double x = 0, y = 0;
    std::string name;
    bool flipx = false, flipy = false;
};

// A sprite sheet ready for sprites. The first request for a sheet and grouping fixes its rates.
class Animation {
public:
    using Lists = std::map<std::string, std::vector<std::string>>; // action to frame keys, at 24 a second

    static Animation newWithPlist(std::string_view uri, const Rates& fps = {},
                                  Grouping grouping = Grouping::byName);
    static Animation newWithArray(std::string_view uri, const Lists& lists);
    // In place of a sheet that isn't there: every action of it shows the mark of missing pictures.
    static Animation placeholder(std::string_view uri);
    Animation WithDirections(std::vector<Direction> directions) const;

    std::vector<std::string> getActionsList() const;
    bool checkAction(std::string_view action) const { return sheet_->set->find(action) != nullptr; }
    Size getSize(std::string_view key) const; // untrimmed; of the first frame when there is no such key

    const SpriteSetPtr& set() const { return sheet_->set; }
    const std::string& imguri() const { return sheet_->imguri; }
    // Throws "Can not find action: " and the key.
    const SpriteSet::Frame& frame(std::string_view key) const;
    const std::vector<Direction>& directions() const { return directions_; }

private:
    explicit Animation(std::shared_ptr<const Sheet> sheet) : sheet_(std::move(sheet)) {}
    std::shared_ptr<const Sheet> sheet_;
    std::vector<Direction> directions_;
};

// Makes a sprite that plays the action, as a child of the node.
std::shared_ptr<Sprite> newSpriteWith(DisplayNode& node, RtAgent& agent, const Animation& animation,
                                      std::string_view action);
