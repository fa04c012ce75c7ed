/*
 * Reads a level from its record and lays out its table. The constructor copies places, steps,
 * arrows, goals and points into plain fields, and table() later builds the physics from the places
 * alone. Lists in the record count from 1, while the vectors and arrays filled here count from 0.
 */
#include "session/MapData.h"

#include <cmath>

namespace {

Point pointOf(const Record& record) {
    return {record[1].number(), record[2].number()};
}

// {6, 3} and {[1] = 6, [9] = 3}: a record keeps low numbers as a list, and the others by their names.
template <class Each>
void forEachNumber(const Record& record, Each&& each) {
    // List items get their position as the number, from 1. Of the named fields only those with a
    // number as key are passed on, so {6, 3} gives (1, 6) and (2, 3), and {[1] = 6, [9] = 3} gives
    // (1, 6) and (9, 3).
    int index = 0;
    for (const Record& value : record.items()) each(++index, value);
    for (const Record::Field& field : record.fields())
        if (const double* number = std::get_if<double>(&field.key)) each(int(*number), field.value);
}

MapData::Way wayOf(const Record& record) {
    MapData::Way way{{}, record["num"].integer(), record["speed"].number(), record["distance"].number()};
    for (const Record& segment : record.items()) {
        std::vector<double>& numbers = way.segments.emplace_back();
        for (const Record& number : segment.items()) numbers.push_back(number.number());
    }
    return way;
}

} // namespace

MapData::MapData(const Record& record)
    : name(record["name"].text()),
      cueBallWay(wayOf(record["bezier"][1])),
      objectBallWay(wayOf(record["bezier"][2])),
      isKBall(record.has("kscore")) {
    forEachNumber(record["map"], [&](int ball, const Record& place) { places[ball] = pointOf(place); });
    for (const Record& ball : record["target"].items()) target.push_back(ball.integer());

    const Record& radii = record["ringradius"];
    // The size of potStack decides how many steps there are; the other stacks are read at the same
    // index.
    for (int i = 1; i <= int(record["potStack"].size()); ++i) {
        // This reference holds for one round only, because the next emplace_back may move the
        // steps. The lambda below uses it at once and isn't kept.
        Step& step = steps.emplace_back();
        forEachNumber(record["potStack"][i],
                      [&](int ball, const Record& pocket) { step.pots[ball] = pocket.integer(); });
        const Record &aim = record["rotationStack"][i], &spin = record["spinStack"][i];
        step.shot = {record["powerStack"][i].integer(), aim[1].integer(), aim[2].integer(), spin[1].integer(),
                     spin[2].integer()};
        step.halo = pointOf(record["cueballStopStack"][i]);
        // The radius of the first step is the fallback for a step that has none of its own.
        step.radius = radii[i].number(radii[1].number());
        step.rotationRange = record["guideLight"][i]["rotationRange"].number();
        step.powerRange = record["guideLight"][i]["powerRange"].number();
        step.teachArea = record["teachArea"][i].integer();
    }

    for (size_t star = 0; star < goal.size(); ++star) goal[star] = record["goal"][int(star) + 1].number();
    // The same six names are read from either table, so the rest of the code needs isKBall only to
    // know what the points are for.
    const Record& points = record[isKBall ? "kscore" : "score"];
    score = {points["cushionscore"].number(), points["potscore"].number(),   points["touchScore"].number(),
             points["ringscore1"].number(),   points["ringscore2"].number(), points["ringscore3"].number()};
}

pool::Physics MapData::table() const {
    std::array<pool::Vec, pool::Physics::ballCount> where;
    // One bit for each ball without a place: if only ball 3 is missing, this is 1 << 3, which is
    // 8.
    uint16_t missing = 0;
    for (int ball = 0; ball < int(where.size()); ++ball) {
        const auto place = places.find(ball);
        if (place == places.end())
            missing |= uint16_t(1 << ball);
        else
            where[size_t(ball)] = {std::ceil(place->second.x / VSCALE * ONE),
                                   std::ceil(place->second.y / VSCALE * ONE)};
    }
    pool::Physics table;
    table.init(where);
    table.updateMapFlag(missing);
    return table;
}
