#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

// A pack of voice lines.
struct TalkPack {
    static constexpr const char* path = "data.templateData.talkPack.talkPack_";
    explicit TalkPack(const Record& record);

    std::string id, name, desc;
    std::vector<std::string> talkData; // ids of the lines, in the order of their buttons
};

// A voice line: what the button says, what the speech bubble shows, what is heard.
struct Talk {
    static constexpr const char* path = "data.templateData.talk.talk_";
    explicit Talk(const Record& record);

    std::string id, name, sound;
    Record tips; // text, width and height of the bubble
};

// The voice packs of the quick chat.
namespace Config_talk {
std::vector<std::string> getTalkPackIDList();
std::vector<std::string> getInitialTalkPackIDList(); // offered to new players
int getTalkPackIdx(const std::string& talkPackID);   // its place in the list from 1; 1 when it has none
const TalkPack& getTalkPackData(const std::string& talkPackID);
const Talk& getSoundData(const std::string& talkID);
} // namespace Config_talk
