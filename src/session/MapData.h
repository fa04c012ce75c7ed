#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "host/Geometry.h"
#include "host/Record.h"
#include "physics/Physics.h"

// What a level puts on the table, and what it asks for: a level of the master road, a trick shot of the fame
// challenge, a lesson. The game plays it, and the server judges it. Places are in table pixels.
struct MapData {
    static constexpr const char* path = "data.templateData.map.map_";
    explicit MapData(const Record& record);

    std::string name;            // what the level teaches; only the master road's have one
    std::map<int, Point> places; // by ball, the cue ball too
    std::vector<int> target;     // the balls that the title row shows

    // One shot, with the one that the coach would play. Trick shots and lessons have a single step.
    struct Step {
        std::map<int, int> pots; // ball to pocket
        pool::Shot shot;
        // The master road alone asks where the cue ball stops.
        Point halo;
        double radius = 0;        // of its outer ring
        double rotationRange = 0; // degrees from the coach's aim
        double powerRange = 0;    // steps of the power bar from the coach's force
        int teachArea = 0;        // what the spin panel accepts: 1 top spin, 2 back spin, 3 none, else all
    };
    std::vector<Step> steps;

    // Arrows along the way of a ball in the first step: segments of 4, 6 or 8 numbers.
    struct Way {
        std::vector<std::vector<double>> segments;
        int num = 0;
        double speed = 0, distance = 0;
    };
    Way cueBallWay, objectBallWay;

    std::array<double, 3> goal{}; // the scores for one, two and three stars
    // Points. A level with the K-ball counts how far that one leaves the halo, the others how near the cue
    // ball stops to its middle.
    struct Score {
        double cushion = 0, pot = 0, touch = 0;
        double ring1 = 0, ring2 = 0, ring3 = 0; // as the records name them: 1 is the outer ring
    };
    Score score;
    bool isKBall = false;

    // The table as the game lays it out: every shot from it goes as it does in the level.
    pool::Physics table() const;
};
