#include "game/checkin/Config_signIn.h"

#include <array>

#include "toolkit/core/algorithm.h"

MiniGame::MiniGame(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      icon(record["textureData"]["icon"]),
      showImage(record["textureData"]["showImage"]),
      levelId(textList(record["linkData"]["levelId"])) {}

HandLevel::HandLevel(const Record& record) : hand(record["textureData"]["hand"]) {
    for (const Record& right : record["modeData"]["isCorrect"].items()) isCorrect.push_back(right.flag());
    for (const Record& part : record["modeData"]["stars"].items()) stars.push_back(part.number());
    stars.resize(3);
}

CheckIn::CheckIn(const Record& served) {
    const std::vector<Record>& games = served["gameList"].items();
    for (const Record& entries : served["rewardInfo"].items()) {
        Day& day = days.emplace_back();
        for (const Record& entry : entries.items())
            day.rewards.push_back({&templateOf<Drop>(entry["id"].text()), entry["isReward"].flag()});
        const size_t index = days.size() - 1;
        const std::string id = index < games.size() ? games[index]["gameId"].text() : "";
        const bool known = id == "11804000" || id == "11805000";
        day.game = &templateOf<MiniGame>(known ? id : "11802000");
    }
    if (!days.empty()) today = served["times"].integer() % static_cast<int>(days.size()) + 1;
}

std::string Config_signIn::getRandomSoundID(Words kind) {
    static constexpr std::array greetings = {"17109001", "17109002", "17109003"},
                                farewells = {"17109014", "17109015", "17109016"};
    const auto& ids = kind == Words::greeting ? greetings : farewells;
    return ids.at(static_cast<size_t>(randomf(0, static_cast<double>(ids.size()))));
}

const HandLevel& Config_signIn::getRandomLevelData(const MiniGame& game) {
    return templateOf<HandLevel>(randomItem(game.levelId));
}
