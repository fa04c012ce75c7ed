#include "game/club/Config_club.h"

Club::Club(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      admission(record["modeData"]["admission"][1][2].number()) {}

ClubTask::ClubTask(const Record& record)
    : id(record["basicData"]["id"].text()),
      tips(record["basicData"]["tips"][1].text()),
      num(record["taskData"]["num"].integer()),
      quality(record["taskData"]["quality"].integer(1)) {
    const Record& color = GameConfig::readTemplate("data.templateData.clubTask.clubTaskColorValue")[quality];
    bgColorData = {color[1].number(1), color[2].number(1), color[3].number(1)};
    for (const Record& reward : record["taskData"]["reward"].items())
        rewardIds.push_back(reward["rewardId"].text());
}

namespace Config_club {

std::string idOfCity(int city) {
    return "1070" + std::to_string(city) + "001";
}

const Club& getClubData(const std::string& clubID) {
    return templateOf<Club>(clubID);
}

const ClubTask& getClubTaskData(const std::string& taskID) {
    return templateOf<ClubTask>(taskID);
}

std::vector<const Drop*> getClubTaskRewardData(const std::string& taskID) {
    std::vector<const Drop*> drops;
    for (const std::string& reward : getClubTaskData(taskID).rewardIds)
        for (const Record& row : GameConfig::readTemplateByID(reward)["rewardData"].items())
            drops.push_back(&templateOf<Drop>(row[1].text()));
    return drops;
}

} // namespace Config_club
