#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

// Something worth knowing about the game, with a question about it.
struct KnowledgeCard {
    static constexpr const char* path = "data.templateData.intro.intro_";
    explicit KnowledgeCard(const Record& record);

    std::string id, name, desc;
    std::string question;
    std::vector<std::string> answers; // two
    int correct;                      // from 1
    TextureRecord icon;
};

// Deals the cards to the player in shuffled cycles, which outlive the program.
namespace Config_knowledge {
const KnowledgeCard* getOneRdmData(); // the next one; null when the game has none
const KnowledgeCard* getCurData();    // the one dealt last
} // namespace Config_knowledge
