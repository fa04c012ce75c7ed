#include "game/ladder/Widget_ladderResultInfo.h"

#include <cstdlib>

namespace {
constexpr int top = 0, lowest = 15;

int fullStars(int lv) {
    return Config_ladder::getLadderLVData(lv).maxStar;
}
} // namespace

Widget_ladderResultInfo::Widget_ladderResultInfo(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_resultLadderRole", father) {}

void Widget_ladderResultInfo::setGroups(const LadderInfo& info) {
    shown_ = info;
    for (Place place : {above, middle, below}) {
        auto& slot = slots_[place];
        slot = own<Widget_ladderSlt>(rtAgent, symbols["cont_resultLadderRole_slt_ladder"]);
        slot->setPosition(0, (place - middle) * slot->getSize().h);
        LadderInfo rung = info;
        rung.lv += place - middle;
        slot->root().setVisible(rung.lv >= top && rung.lv <= lowest);
        if (!slot->root().visible()) continue;
        if (place == above) rung.star = 0;
        if (place == below) rung.star = fullStars(rung.lv);
        slot->setSurface(rung);
    }
}

void Widget_ladderResultInfo::winOrLose(const std::string& result, std::function<void()> done) {
    emblem_ = own<Action_winOrLose>(symbols["cont_resultLadderRole_ani_result"], result, std::move(done));
}

void Widget_ladderResultInfo::updateGroups(const LadderInfo& info) {
    std::vector<async::Task> tasks;
    const int rise = shown_.lv - info.lv;
    if (rise == 0) {
        play(tasks, std::abs(info.star - shown_.star), middle, info.star > shown_.star);
    } else if (rise == 1) {
        play(tasks, fullStars(shown_.lv) - shown_.star, middle, true);
        tasks.push_back(slide(Action_ladderSlt::Way::down));
        play(tasks, info.star, above, true);
    } else if (rise == -1) {
        play(tasks, shown_.star, middle, false);
        tasks.push_back(slide(Action_ladderSlt::Way::up));
        play(tasks, fullStars(info.lv) - info.star, below, false);
    }
    async::series(rtAgent, std::move(tasks), [this, info] { setGroups(info); });
}

async::Task Widget_ladderResultInfo::slide(Action_ladderSlt::Way way) {
    return [this, way](Callback done) {
        async::map(
            rtAgent, std::vector<Place>{above, middle, below},
            [this, way](Place place, Callback moved) { slots_[place]->sltAction->move(way, moved); }, done);
    };
}

void Widget_ladderResultInfo::play(std::vector<async::Task>& tasks, int stars, Place place, bool won) {
    for (; stars > 0; --stars)
        tasks.push_back([this, place, won](Callback done) {
            auto& row = slots_[place]->starsWidget;
            if (!row || (won ? row->addOneStar(done) : row->loseOneStar(done))) done();
        });
}
