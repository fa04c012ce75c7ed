/*
 * Reads saved road levels back and lets simulated players of different skill try them. The shots
 * of a level are replayed in order on one table, because each starts from where the last one left
 * the balls. The results are printed per level, then summed up per city as the tries that medals
 * take.
 */
#include "measure.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>

#include "Level.h"
#include "session/MapData.h"

namespace maps {

namespace {

Level read(const std::filesystem::path& file) {
    std::ifstream text(file);
    const MapData map(*readRecord(std::string(std::istreambuf_iterator<char>(text), {})));
    Level level;
    // The radius of the first step stands for the whole level, so a record needs at least one
    // step.
    level.name = map.name;
    level.radius = map.steps.front().radius;
    for (auto [ball, place] : map.places) level.places[ball] = {place.x, place.y};
    Physics table = map.table();
    for (const MapData::Step& asked : map.steps) {
        Step& step = level.steps.emplace_back();
        step.pots = asked.pots;
        step.shot = asked.shot;
        step.halo = {asked.halo.x, asked.halo.y};
        // Has to be asked before the shot is played, while the balls still lie as the player sees
        // them. If no ball is in sight, the lowest potted one counts as the first.
        const pool::Sight sight = table.sight(step.shot.aimx, step.shot.aimy);
        step.first = sight.ball.value_or(step.pots.begin()->first);
        step.ball = placeOf(table, step.first);
        step.ghost = sight.place * (VSCALE / ONE);
        play(table, step.shot);
    }
    return level;
}

} // namespace

void measureRoad(const std::filesystem::path& folder) {
    constexpr int tries = 2000, cities = 3, levels = 21;
    // The best player comes last, because the shares left over after the loop are those used for
    // the medals.
    constexpr Player players[] = {{2, 10}, {1, 6}, steady, {0.25, 3}};
    for (int city = 1; city <= cities; ++city) {
        std::vector<double> triesForMedal;
        for (int number = 1; number <= levels; ++number) {
            const Level level = read(folder / ("map_1151" + std::to_string(1000 * city + number) + ".rec"));
            Random random(unsigned(levels * city + number));
            Shares shares;
            std::printf("%d-%-2d", city, number);
            for (const Player& player : players) {
                shares = sharesOf(level, player, tries, random);
                std::printf(" %5.1f %%", 100 * shares.passes);
            }
            std::printf("  %s\n", level.name.c_str());
            // A share of 0.25 means 4 tries on average. A share of 0 counts as one in 2000, which
            // avoids a division by zero.
            triesForMedal.push_back(1 / std::max(shares.medals, 1.0 / tries));
        }
        // With the cheapest first, the running sum is the least that so many medals cost.
        std::ranges::sort(triesForMedal);
        double sum = 0;
        for (size_t medals = 1; medals <= triesForMedal.size(); ++medals) {
            sum += triesForMedal[medals - 1];
            if (medals % 3 == 0)
                std::printf("%zu medals in %.0f tries%s", medals, sum, medals < levels ? ", " : "\n");
        }
    }
}

} // namespace maps
