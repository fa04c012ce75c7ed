#include "game/master/Widget_starsBig.h"

#include <utility>

Widget_starsBig::Widget_starsBig(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_starMasterBig", father) {
    for (size_t i = 0; i < starGroups_.size(); ++i)
        starGroups_[i] =
            own<Action_starsFX>(symbols["cont_starMasterBig_act_starFX_0" + std::to_string(i + 1)]);
}

void Widget_starsBig::setStars(int won) {
    for (int i = 0; i < 3; ++i) {
        Action_starsFX& star = *starGroups_[size_t(i)];
        i < won ? star.appearWait() : star.disappearWait();
    }
}

void Widget_starsBig::addStarsDynamic(int won, std::function<void()> done) {
    add(0, std::min(size_t(won), starGroups_.size()), std::move(done));
}

void Widget_starsBig::add(size_t star, size_t won, std::function<void()> done) {
    if (star < won) return starGroups_[star]->appear([this, star, won, done] { add(star + 1, won, done); });
    if (done) done();
}
