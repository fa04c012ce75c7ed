#include "game/club/Widget_clubResult.h"

#include <cmath>

#include "toolkit/effects/transition.h"

namespace {
constexpr int levels = 4;
constexpr double iconRise = 10, iconTime = 0.2;
constexpr const char* sides[] = {"player", "enemy"};
} // namespace

Widget_clubResult::Widget_clubResult(RtAgent& owner, UIBase& father)
    : GameWidget(owner, "unit_resultClub", father) {
    playerInfo = own<Widget_clubResultRole>(rtAgent, symbols["cont_resultClub_Unit_resultClubRole_player"]);
    enemyInfo = own<Widget_clubResultRole>(rtAgent, symbols["cont_resultClub_Unit_resultClubRole_enemy"]);
    for (int level = 1; level <= levels; ++level) {
        part("spi_resultClub_praise_", level).hide();
        part("spi_resultClub_praise_", level).move(0, -iconRise);
        for (const std::string side : sides) {
            const std::string end = side + "_" + std::to_string(level);
            symbols.label("fnt_resultClub_praise_" + end).setText({});
            symbols["sbar_resultClub_praise_" + end].hide();
        }
    }
    for (const std::string side : sides) symbols.label("fnt_resultClub_praise_chip_" + side).setText({});
}

void Widget_clubResult::remove() {
    for (auto& chips : particles_) chips.reset();
    playerInfo.reset();
    enemyInfo.reset();
    GameWidget::remove();
}

UIBase& Widget_clubResult::part(const char* name, int level) const {
    return symbols[name + std::to_string(level)];
}

void Widget_clubResult::updatePraise(const PraiseNums& nums, const Pair& chips, Done done) {
    auto countChips = [this, chips, done = std::move(done)] {
        transition::timePeriod(
            rtAgent, 1,
            [this, chips](double progress) {
                for (size_t i = 0; i < chips.size(); ++i)
                    symbols.label(std::string("fnt_resultClub_praise_chip_") + sides[i])
                        .setText(std::floor(chips[i] * progress));
            },
            done);
    };
    showIcon(1, [this, nums, countChips] {
        transition::timePeriod(
            rtAgent, iconTime, [this, nums](double progress) { drawPraises(nums, progress); }, countChips);
    });
}

// One after the other they come down to their places.
void Widget_clubResult::showIcon(int level, Done done) {
    if (level > levels) return done();
    UIBase& icon = part("spi_resultClub_praise_", level);
    icon.show();
    transition::fadeIn(rtAgent, icon, iconTime);
    const double y = icon.getPosition().y;
    transition::change(
        rtAgent, iconTime, y, y + iconRise, [&icon](double now) { icon.setPosition({}, now); },
        [this, level, done = std::move(done)] { showIcon(level + 1, done); });
}

void Widget_clubResult::drawPraises(const PraiseNums& nums, double progress) {
    for (size_t side = 0; side < nums.size(); ++side)
        for (int level = 1; level <= levels; ++level) {
            const std::string end = std::string(sides[side]) + "_" + std::to_string(level);
            const int num = nums[side][size_t(level - 1)];
            const std::string count = numberText(std::floor(num * progress));
            symbols.label("fnt_resultClub_praise_" + end).setText(side == 0 ? count + " x" : "x " + count);
            UIBase& bar = symbols["sbar_resultClub_praise_" + end];
            bar.setVisible(num != 0);
            bar.setSize(16 + 84.0 * num / 8 * progress, {});
        }
}

void Widget_clubResult::updateRoleChips(const Pair& chips, Done done) {
    const Pair start{playerInfo->getChips(), enemyInfo->getChips()};
    transition::timePeriod(
        rtAgent, 1,
        [this, start, chips](double progress) {
            playerInfo->setChips(start[0] + chips[0] * progress);
            enemyInfo->setChips(start[1] + chips[1] * progress);
        },
        [this, done = std::move(done)] {
            for (auto& flying : particles_) flying.reset();
            if (done) done();
        });
}

void Widget_clubResult::showChipParticle(const Pair& chips) {
    for (size_t i = 0; i < chips.size(); ++i) {
        if (chips[i] == 0) continue;
        UIBase& place = symbols[std::string("cont_resultClub_praise_chip_") + sides[i] + "_ptc"];
        particles_[i] = own<Logic_chipParticleFly>(rtAgent, place);
        particles_[i]->setDensity(chips[i] / 3200);
    }
}
