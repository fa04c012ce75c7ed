#include "game/famous/Config_knowledge.h"

#include <algorithm>

#include "session/Cache.h"
#include "toolkit/core/algorithm.h"

namespace {

constexpr const char* file = "knowledge";

// Null when an update has removed the card.
const KnowledgeCard* cardAt(const Record& cycle, int index) {
    const std::string id = cycle["rdmList"][index][1].text();
    return GameConfig::templatePath(id).empty() ? nullptr : &templateOf<KnowledgeCard>(id);
}

const KnowledgeCard* deal(Record& cycle) {
    for (int i = std::max(0, cycle["curIndex"].integer()) + 1; i <= int(cycle["rdmList"].size()); ++i)
        if (const KnowledgeCard* card = cardAt(cycle, i)) {
            cycle.set("curIndex", i);
            return card;
        }
    return nullptr;
}

Record shuffled() {
    std::vector<Record> rows = GameConfig::readTemplate("data.templateData.global.idIndex.intro").items();
    shuffle(rows);
    return Record::list(std::move(rows));
}

} // namespace

KnowledgeCard::KnowledgeCard(const Record& record)
    : id(record["basicData"]["id"].text()),
      name(record["basicData"]["name"].text()),
      desc(record["basicData"]["desc"].text()),
      question(record["questionData"]["question"].text()),
      answers(textList(record["questionData"]["answers"])),
      correct(record["questionData"]["correct"].integer()),
      icon(record["textureData"]["icon"]) {
    answers.resize(2);
}

namespace Config_knowledge {

const KnowledgeCard* getOneRdmData() {
    Record cycle = the<Cache>().getData(file);
    const KnowledgeCard* card = deal(cycle);
    if (!card) {
        cycle = Record::table({{"rdmList", shuffled()}});
        card = deal(cycle);
    }
    the<Cache>().saveData(file, cycle);
    return card;
}

const KnowledgeCard* getCurData() {
    const Record cycle = the<Cache>().getData(file);
    const KnowledgeCard* card = cardAt(cycle, cycle["curIndex"].integer());
    return card ? card : getOneRdmData();
}

} // namespace Config_knowledge
