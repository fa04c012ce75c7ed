#include "game/famous/FamousBox.h"

#include "game/famous/Config_famous.h"

int FamousBox::lv() const {
    if (id.empty()) return 0;
    const FamousBoxTargets& targets = Config_famous::getBoxData(id);
    if (score >= targets.special) return 4;
    int level = 0;
    while (level < 3 && exp >= targets.target[level]) ++level;
    return level;
}

double FamousBox::lastMaxExp() const {
    const int level = lv();
    return level == 0 || level == 4 ? 0 : Config_famous::getBoxData(id).target[level - 1];
}

double FamousBox::maxExp() const {
    if (id.empty()) return 0;
    const FamousBoxTargets& targets = Config_famous::getBoxData(id);
    return lv() >= 3 ? targets.special : targets.target[lv()] - lastMaxExp();
}
