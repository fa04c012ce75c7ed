#include "game/ladder/Widget_ladderStars.h"

#include <fmt/format.h>

#include <algorithm>

Widget_ladderStars::Widget_ladderStars(RtAgent& owner, UIBase& father, int size)
    : GameWidget(owner, fmt::format("unit_starLadder_{:02}", size), father) {
    for (int i = 1; i <= size; ++i)
        stars_.push_back(
            own<Action_starsFX>(symbols[fmt::format("cont_starLadder_{:02}_act_starFX_{:02}", size, i)]));
}

bool Widget_ladderStars::setStars(int count) {
    starNum_ = count;
    const size_t lit = std::min(stars_.size(), size_t(std::max(0, count)));
    for (size_t i = 0; i < lit; ++i) stars_[i]->appearWait();
    return count > int(stars_.size());
}

bool Widget_ladderStars::addOneStar(std::function<void()> done) {
    if (starNum_ >= int(stars_.size())) return true;
    stars_[size_t(starNum_++)]->appear(std::move(done));
    return false;
}

bool Widget_ladderStars::loseOneStar(std::function<void()> done) {
    if (starNum_ <= 0) return true;
    starNum_ = std::min(starNum_, int(stars_.size()));
    stars_[size_t(--starNum_)]->disappear(std::move(done));
    return false;
}
