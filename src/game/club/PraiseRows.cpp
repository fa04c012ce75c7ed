#include "game/club/PraiseRows.h"

#include <fmt/format.h>

#include <cmath>

#include "toolkit/effects/transition.h"

namespace {
constexpr int levels = 4;
constexpr double iconRise = 10, iconTime = 0.2;
constexpr const char* sides[] = {"player", "enemy"};
} // namespace

PraiseRows::PraiseRows(RtAgent& agent, const gameui::Symbols& symbols, std::string panel)
    : agent_(agent), symbols_(symbols), panel_(std::move(panel)) {
    for (int level = 1; level <= levels; ++level) {
        UIBase& icon = symbols_[fmt::format("spi_{}_praise_{}", panel_, level)];
        icon.hide();
        icon.move(0, -iconRise);
        for (size_t side : {0u, 1u}) {
            symbols_.label(name("fnt", side, level)).setText({});
            symbols_[name("sbar", side, level)].hide();
        }
    }
    for (const char* side : sides)
        symbols_.label(fmt::format("fnt_{}_praise_chip_{}", panel_, side)).setText({});
}

std::string PraiseRows::name(const char* kind, size_t side, int level) const {
    return fmt::format("{}_{}_praise_{}_{}", kind, panel_, sides[side], level);
}

void PraiseRows::update(const PraiseNums& nums, const Pair& chips, Done done) {
    auto countChips = [this, chips, done = std::move(done)] {
        transition::timePeriod(
            agent_, 1,
            [this, chips](double progress) {
                for (size_t side = 0; side < chips.size(); ++side)
                    symbols_.label(fmt::format("fnt_{}_praise_chip_{}", panel_, sides[side]))
                        .setText(std::floor(chips[side] * progress));
            },
            done);
    };
    showIcon(1, [this, nums, countChips] {
        transition::timePeriod(
            agent_, iconTime, [this, nums](double progress) { draw(nums, progress); }, countChips);
    });
}

// One after the other they come down to their places.
void PraiseRows::showIcon(int level, Done done) {
    if (level > levels) return done();
    UIBase& icon = symbols_[fmt::format("spi_{}_praise_{}", panel_, level)];
    icon.show();
    transition::fadeIn(agent_, icon, iconTime);
    const double y = icon.getPosition().y;
    transition::change(
        agent_, iconTime, y, y + iconRise, [&icon](double now) { icon.setPosition({}, now); },
        [this, level, done = std::move(done)] { showIcon(level + 1, done); });
}

void PraiseRows::draw(const PraiseNums& nums, double progress) {
    for (size_t side = 0; side < nums.size(); ++side)
        for (int level = 1; level <= levels; ++level) {
            const int num = nums[side][size_t(level - 1)];
            const std::string count = numberText(std::floor(num * progress));
            symbols_.label(name("fnt", side, level)).setText(side == 0 ? count + " x" : "x " + count);
            UIBase& bar = symbols_[name("sbar", side, level)];
            bar.setVisible(num != 0);
            bar.setSize(16 + 84.0 * num / 8 * progress, {});
        }
}
