/*
 * Turns the command line into a list of independent jobs, which three threads work off. Whatever
 * is random in a job is seeded from its own number or a constant, so the order in which threads
 * finish does not change the maps. Levels and lessons are saved by their jobs, while tricks are
 * only collected: they have to be sorted and compared with each other before they get their ids,
 * which happens once the threads have ended.
 */
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <mutex>
#include <thread>

#include "lessons.h"
#include "measure.h"
#include "road.h"
#include "tricks.h"
#include "write.h"

// Makes the maps of all levels: pool-maps FOLDER [road] [kball] [tricks] [lessons], all of them when none is
// named. It prints how hard they are. The same physics always gives the same maps.
// pool-maps FOLDER measure makes none, and prints how players of four skills fare on the road there.
namespace {

using namespace maps;

std::mutex printing;

// Adding 1000 and cutting off the first digit pads the level to three digits: mode 1151, city 2
// and level 5 give 11512005. Levels must stay below 1000. measureRoad builds the same number for
// its file names.
std::string idOf(const char* mode, int city, int level) {
    const std::string number = std::to_string(1000 + level).substr(1);
    return mode + std::to_string(city) + number;
}

void makeLevel(const std::filesystem::path& folder, int index) {
    constexpr int wishes = 6;
    const Measured made = makeRoadLevel(index, wishes);
    const std::string id = idOf("1151", index / 21 + 1, index % 21 + 1);
    // Taken only after the search, so that the threads do not hold each other up during the slow
    // part.
    const std::lock_guard lock(printing);
    if (made.level.steps.empty()) {
        std::printf("%s none found\n", id.c_str());
        return;
    }
    saveRoadLevel(folder, id, made.level);
    std::printf("%s  %zu shots  passes %3.0f %%, wanted %3.0f %%  %s\n", id.c_str(), made.level.steps.size(),
                100 * made.share, 100 * wantedShare(index), made.level.name.c_str());
    std::fflush(stdout);
}

void makeKBall(const std::filesystem::path& folder, int index) {
    constexpr int city = 6;
    saveRoadLevel(folder, idOf("1151", city, index + 1), makeKBallLevel(index), true);
}

// The first tricks have two balls, the others three; only those of the last two cities ask for spin.
constexpr int inCity = 4, firstOfThree = 4 * inCity, firstWithSpin = 5 * inCity, trickCount = 7 * inCity;
constexpr int spares = 10; // in place of those that look like another one of their city

Trick makeTrickOf(int number) {
    const int index = number < trickCount ? number : (number - trickCount) * trickCount / spares;
    const bool hasTwo = index < firstOfThree;
    const double share = hasTwo ? double(index) / (firstOfThree - 1)
                                : double(index - firstOfThree) / (trickCount - 1 - firstOfThree);
    Random random(unsigned(number) + 1);
    return makeTrick(hasTwo ? 2 : 3, index >= firstWithSpin, hasTwo ? 1 - 0.4 * share : 0.5 - 0.3 * share,
                     random);
}

std::string ballsOf(const Step& step) {
    std::vector<std::string> balls;
    for (auto [ball, pocket] : step.pots) balls.push_back(std::to_string(ball));
    return listOf(balls);
}

void makeLesson(const std::filesystem::path& folder, const Lesson& lesson) {
    Random random(1);
    const Step step = makeLessonShot(lesson, random);
    maps::Record record(lesson.places);
    record.addShots({step});
    record.add("target", ballsOf(step));
    record.save(folder, lesson.id);
}

// The more often one succeeds, the earlier it comes.
void saveTricks(const std::filesystem::path& folder, std::vector<Trick>& tricks) {
    // False sorts before true, so tricks without spin come first; the minus puts the highest share
    // in front.
    std::ranges::sort(tricks, {},
                      [](const Trick& trick) { return std::pair(trick.hasSpin(), -trick.share); });
    for (int i = 0; i < trickCount; ++i) {
        const auto next = tricks.begin() + i, first = next - i % inCity;
        // Looks for the next trick with the right kind of spin that resembles none already chosen
        // for this city. At i = 6 those are the tricks at 4 and 5.
        const auto other = std::find_if(next, tricks.end(), [&](const Trick& trick) {
            return trick.hasSpin() == (i >= firstWithSpin) &&
                   std::none_of(first, next, [&](const Trick& before) { return trick.looksLike(before); });
        });
        // Skipped tricks are dropped only while at least trickCount remain, which allows ten in
        // all. When nothing suitable is left, the distance to the end is too large, and the trick
        // at this place is taken as it is.
        if (size_t(other - next) <= tricks.size() - trickCount) tricks.erase(next, other);
        const Trick& trick = *next;
        maps::Record record(trick.places);
        record.addShots({trick.step});
        record.add("target", ballsOf(trick.step));
        // The four tricks of a city become its levels 4, 8, 12 and 16.
        const std::string id = idOf("1152", i / inCity + 1, i % inCity * 4 + 4);
        record.save(folder, id);
        std::printf("%s  %zu balls%s  succeeds %3.0f %%, within %.2f degrees and %d steps of the power bar\n",
                    id.c_str(), trick.step.pots.size(), trick.hasSpin() ? " with spin" : "",
                    100 * trick.share, trick.window, trick.powers);
    }
}

} // namespace

int main(int count, char** arguments) {
    if (count < 2) return EXIT_FAILURE;
    const std::filesystem::path folder = arguments[1];
    if (count == 3 && arguments[2] == std::string("measure")) {
        measureRoad(folder);
        return EXIT_SUCCESS;
    }
    auto isWanted = [&](const std::string& mode) {
        return count == 2 || std::find(arguments + 2, arguments + count, mode) != arguments + count;
    };
    std::vector<std::function<void()>> jobs;
    // Has its full size before the threads start, so each job writes to its own element and needs
    // no lock.
    std::vector<Trick> tricks(trickCount + spares);
    if (isWanted("tricks"))
        for (int i = trickCount + spares; i-- > 0;)
            jobs.push_back([&tricks, i] { tricks[size_t(i)] = makeTrickOf(i); });
    if (isWanted("road"))
        for (int i = 0; i < levelCount(); ++i) jobs.push_back([&folder, i] { makeLevel(folder, i); });
    if (isWanted("kball"))
        for (int i = 0; i < kBallCount; ++i) jobs.push_back([&folder, i] { makeKBall(folder, i); });
    // The lessons are in a static list, so what a job refers to outlives the threads.
    if (isWanted("lessons"))
        for (const Lesson& lesson : lessons()) jobs.push_back([&] { makeLesson(folder, lesson); });

    constexpr int threads = 3;
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (int i = 0; i < threads; ++i)
        workers.emplace_back([&] {
            // The atomic counter hands out each index once; a worker ends when its index is past
            // the last job.
            for (size_t job = next++; job < jobs.size(); job = next++) jobs[job]();
        });
    workers.clear(); // waits for them
    if (isWanted("tricks")) saveTricks(folder, tricks);
}
