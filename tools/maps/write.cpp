/*
 * Turns a level into the text of a Lua table and saves it as a .rec file. A Record opens the table
 * in its constructor, grows by a field with each add and is closed only on saving, so the fields
 * stand in the order of the calls. Lists about shots hold one entry per step, in step order: the
 * same position means the same shot in each. For the ball paths, saveRoadLevel plays the first
 * shot on a table built from the level's places.
 */
#include "write.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

namespace maps {

namespace {

template <class Each>
std::string listOfSteps(const std::vector<Step>& steps, Each&& each) {
    std::vector<std::string> items;
    for (const Step& step : steps) items.push_back(each(step));
    return listOf(items);
}

// Arrows follow it. y points up.
std::string pathOf(const std::vector<Vec>& places) {
    const std::vector<Vec> corners = outline(places);
    std::string segments;
    // Corners A, B, C give the segments AB and BC. With fewer than two corners only the fixed
    // fields remain.
    for (size_t i = 1; i < corners.size(); ++i)
        segments +=
            listOf({text(corners[i - 1].x), text(corners[i - 1].y), text(corners[i].x), text(corners[i].y)}) +
            ", ";
    return "{" + segments + "num = 3, speed = 180, distance = 40}";
}

// Of the ball that the cue ball meets; when that one only passes the stroke on, the next one's way follows.
std::vector<Vec> objectWay(Ways& ways, const Step& step) {
    std::vector<Vec> way = ways[step.first];
    if (step.pots.contains(step.first)) return way;
    // Reached only when the first ball is not potted; the step must pot at least one other.
    const std::vector<Vec>& next = ways[step.pots.begin()->first];
    const auto start = std::ranges::find_if(next, [&](Vec at) { return at != next.front(); });
    // Joins the two ways by index, which takes both as sampled at the same moments. If next is {A,
    // A, A, B, C}, the first ball keeps its first three places, then B and C follow.
    way.resize(size_t(start - next.begin()));
    way.insert(way.end(), start, next.end());
    return way;
}

} // namespace

std::string text(double number, int parts) {
    std::ostringstream out;
    // In tenths, -0.04 rounds to -0, and adding 0.0 turns that into 0. The stream drops trailing
    // zeros, so 2.0 is written as 2.
    out << std::round(number * parts) / parts + 0.0; // never -0
    return out.str();
}

std::string text(Vec place) {
    return listOf({text(place.x), text(place.y)});
}

std::string listOf(const std::vector<std::string>& items) {
    std::string list;
    for (const std::string& item : items) list += (list.empty() ? "" : ", ") + item;
    return "{" + list + "}";
}

Record::Record(const Places& places) {
    std::vector<std::string> balls;
    for (auto [ball, place] : places)
        balls.push_back("[" + std::to_string(ball) +
                        "] = " + listOf({text(place.x, 100), text(place.y, 100)}));
    // Ends without a comma or brace, since add puts the comma before its field.
    text_ = "return {\n    map = " + listOf(balls);
}

void Record::addShots(const std::vector<Step>& steps) {
    add("potStack", listOfSteps(steps, [](const Step& step) {
            std::vector<std::string> pots;
            for (auto [ball, pocket] : step.pots)
                pots.push_back("[" + std::to_string(ball) + "] = " + std::to_string(pocket));
            return listOf(pots);
        }));
    auto pair = [](int x, int y) { return listOf({std::to_string(x), std::to_string(y)}); };
    add("rotationStack",
        listOfSteps(steps, [&](const Step& step) { return pair(step.shot.aimx, step.shot.aimy); }));
    add("spinStack",
        listOfSteps(steps, [&](const Step& step) { return pair(step.shot.spinx, step.shot.spiny); }));
    add("powerStack", listOfSteps(steps, [](const Step& step) { return std::to_string(step.shot.force); }));
}

// Adds the closing brace to the file only; text_ stays open.
void Record::save(const std::filesystem::path& folder, const std::string& id) const {
    std::ofstream(folder / ("map_" + id + ".rec")) << text_ << ",\n}\n";
}

void saveRoadLevel(const std::filesystem::path& folder, const std::string& id, const Level& level,
                   bool isKBall) {
    Record record(level.places);
    record.add("name", '"' + level.name + '"');
    record.addShots(level.steps);
    record.add("cueballStopStack",
               listOfSteps(level.steps, [](const Step& step) { return text(step.halo); }));
    // One radius for the whole level, repeated to match the other lists in length.
    record.add("ringradius", listOfSteps(level.steps, [&](const Step&) { return text(level.radius); }));
    record.add("guideLight", listOfSteps(level.steps, [](const Step& step) {
                   return "{rotationRange = " + text(step.rotationRange) +
                          ", powerRange = " + std::to_string(step.powerRange) + "}";
               }));
    // Written only if some step has an area; the others then appear as 0 to keep their positions.
    if (std::any_of(level.steps.begin(), level.steps.end(),
                    [](const Step& step) { return step.teachArea != 0; }))
        record.add("teachArea",
                   listOfSteps(level.steps, [](const Step& step) { return std::to_string(step.teachArea); }));

    Ways ways;
    Physics table = tableOf(level.places);
    // Fills ways for the paths below. The level needs at least one step.
    play(table, level.steps.front().shot, &ways);
    record.add("bezier", listOf({pathOf(ways[0]), pathOf(objectWay(ways, level.steps.front()))}));

    if (isKBall) {
        record.add("kscore",
                   "{cushionscore = 5, potscore = 100, touchScore = 30, ringscore1 = 60, ringscore2 = 40}");
        record.add("goal", "{130, 170, 230}");
        return record.save(folder, id);
    }
    int pots = 0;
    for (const Step& step : level.steps) pots += int(step.pots.size());
    const int steps = int(level.steps.size());
    record.add("score",
               "{cushionscore = 5, potscore = 100, ringscore1 = 30, ringscore2 = 60, ringscore3 = 100}");
    // Three pots in two steps give 300, 360 and 420: the pots alone, then with ringscore1 or
    // ringscore2 for each step. The factors repeat the score field above, so change them together.
    record.add("goal", listOf({std::to_string(100 * pots), std::to_string(100 * pots + 30 * steps),
                               std::to_string(100 * pots + 60 * steps)}));
    record.save(folder, id);
}

} // namespace maps
