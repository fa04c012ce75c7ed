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
      quality(record["taskData"]["quality"].integer(1)),
      rewards(dropsOf(record["taskData"]["reward"])) {
    const Record& color = GameConfig::readTemplate("data.templateData.clubTask.clubTaskColorValue")[quality];
    bgColorData = {color[1].number(1), color[2].number(1), color[3].number(1)};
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

} // namespace Config_club
