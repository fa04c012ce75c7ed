#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <mutex>
#include <thread>

#include "road.h"
#include "tricks.h"
#include "write.h"

// Makes the maps of all levels: pool-maps FOLDER [road] [kball] [tricks], all of them when none is named. It
// prints how hard they are. The same physics always gives the same maps.
namespace {

using namespace maps;

constexpr int trickCount = 28;
std::mutex printing;

std::string idOf(const char* mode, int city, int level) {
    const std::string number = std::to_string(1000 + level).substr(1);
    return mode + std::to_string(city) + number;
}

void makeLevel(const std::filesystem::path& folder, int index) {
    constexpr int wishes = 12;
    const Measured made = makeRoadLevel(index, wishes);
    const std::string id = idOf("1151", index / 21 + 1, index % 21 + 1);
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

void makeTrickLevel(const std::filesystem::path& folder, int index) {
    constexpr int inCity = 4, firstOfThree = 4 * inCity, last = trickCount - 1;
    const int city = index / inCity + 1, balls = index < firstOfThree ? 2 : 3;
    const double window = balls == 2 ? 1 - 0.4 * index / (firstOfThree - 1)
                                     : 0.5 - 0.3 * (index - firstOfThree) / (last - firstOfThree); // degrees
    Random random(unsigned(index) + 1);
    const std::optional<Trick> trick = makeTrick(balls, window, random);
    const std::string id = idOf("1152", city, index % inCity * 4 + 4);
    const std::lock_guard lock(printing);
    if (!trick) {
        std::printf("%s none found\n", id.c_str());
        return;
    }
    maps::Record record(trick->places);
    record.addShots({trick->step});
    std::vector<std::string> target;
    for (int ball = 1; ball <= balls; ++ball) target.push_back(std::to_string(ball));
    record.add("target", listOf(target));
    record.save(folder, id);
    std::printf("%s  %d balls  works within %.2f degrees and %d steps of the power bar\n", id.c_str(), balls,
                trick->window, trick->powers);
    std::fflush(stdout);
}

} // namespace

int main(int count, char** arguments) {
    if (count < 2) return EXIT_FAILURE;
    const std::filesystem::path folder = arguments[1];
    auto isWanted = [&](const std::string& mode) {
        return count == 2 || std::find(arguments + 2, arguments + count, mode) != arguments + count;
    };
    std::vector<std::function<void()>> jobs;
    if (isWanted("tricks"))
        for (int i = trickCount; i-- > 0;) jobs.push_back([&folder, i] { makeTrickLevel(folder, i); });
    if (isWanted("road"))
        for (int i = 0; i < levelCount(); ++i) jobs.push_back([&folder, i] { makeLevel(folder, i); });
    if (isWanted("kball"))
        for (int i = 0; i < kBallCount; ++i) jobs.push_back([&folder, i] { makeKBall(folder, i); });

    constexpr int threads = 3;
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (int i = 0; i < threads; ++i)
        workers.emplace_back([&] {
            for (size_t job = next++; job < jobs.size(); job = next++) jobs[job]();
        });
}
