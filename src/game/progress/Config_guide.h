#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

// A step of the lessons: a bubble with a voice, a book of pictures, or both.
struct Guide {
    static constexpr const char* path = "data.templateData.guide.guide_";
    explicit Guide(const Record& record);

    std::string id, name, desc;
    Record tips;                      // text, width and height of the bubble
    std::string sound;                // the voice of the bubble
    int num = 0;                      // the reward that the tutorial list shows
    std::vector<std::string> guideID; // the steps that belong to it
    TextureRecord icon, title;        // the pages, and the entry in the tutorial list
};

namespace Config_guide {
const Guide& getGuideData(const std::string& guideID);
std::vector<std::string> getGuideIDList(); // of the tutorial list
std::vector<const Guide*> getGuideDatas(); // the same, in its order

// The lobby's destinations: 2 master road, 3 club, 4 famous mode, 5 ladder, 8 cue cabinet. Each opens once a
// guide is finished, and before that says so with a toast {text, width, height}.
std::string getStartGuideID(int index);
const Record& getGuideTips(int index);

// The stage guides of the master road's cities; empty when the city has none.
struct MasterGuides {
    std::string ring, lastStage, firstStage;
};
MasterGuides getMasterGuideIDList(int city);
} // namespace Config_guide
