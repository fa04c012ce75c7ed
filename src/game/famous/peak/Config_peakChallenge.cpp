#include "game/famous/peak/Config_peakChallenge.h"

#include <fmt/core.h>

#include "shell/define.h"

PeakBall::PeakBall(const Record& record) : color(record["color"].text()), score(record["score"].number()) {}

std::string PeakBall::skin() const {
    constexpr int red = 3, black = 8, striped = 15;
    return defaultBallImage(color == "red" ? red : color == "black" ? black : striped);
}

PeakLevel::PeakLevel(const Record& record) {
    for (const Record::Field& kind : record["ballsNum"].fields())
        ballsNum.emplace_back(kind.name(), kind.value.integer());
    constexpr int tables = 3;
    for (int table = 1; table <= tables; ++table) layers.push_back(record["manic"]["layers"][table].number());
}

// Chances may add up to a little less than 1: the last table has the rest.
int PeakLevel::drawTable(double random) const {
    int drawn = 1;
    for (size_t i = 0; i < layers.size() && random >= 0; random -= layers[i++])
        if (layers[i] > 0) drawn = int(i) + 1;
    return drawn;
}

namespace Config_peakChallenge {

const PeakLevel& getLevelData(int level) {
    return templateOf<PeakLevel>(fmt::format("{:06}", level));
}

const PeakBall& getBallData(const std::string& kind) {
    return templateOf<PeakBall>(kind);
}

const PeakTable& getTableData(int table) {
    return templateOf<PeakTable>(fmt::format("{:06}", table));
}

} // namespace Config_peakChallenge
