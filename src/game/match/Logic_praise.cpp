#include "game/match/Logic_praise.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "game/table/shotMeasures.h"
#include "host/App.h"
#include "session/BuildConfig.h"
#include "shell/GameAudio.h"
#include "shell/GameConfig.h"

namespace {

double length(Point from, Point to) {
    return std::hypot(to.x - from.x, to.y - from.y);
}

bool isOnSide(int cushion, int pocket) {
    constexpr std::array<std::array<int, 3>, 6> pockets = {
        {{0, 2, 5}, {4, 5, -1}, {1, 3, 4}, {1, 3, 4}, {2, 3, -1}, {0, 2, 5}}};
    return std::ranges::count(pockets[size_t(cushion)], pocket) > 0;
}

} // namespace

Logic_praise::Logic_praise(Logic_pool& table) : table_(table) {
    for (int ball = 1; ball < pool::Physics::ballCount; ++ball) rack_.push_back(placeOf(ball));
    listeners_ += table.evHitBegin.add([this](const pool::Shot& shot) { begin(shot); });
    listeners_ += table.evBall2Ball.add([this](int a, int b, double) {
        routes_[size_t(a)].push_back({Stop::ball, b, placeOf(a)});
        routes_[size_t(b)].push_back({Stop::ball, a, placeOf(b)});
        meet(a, b);
    });
    listeners_ += table.evBall2Cushion.add([this](int ball, int cushion, double) {
        reached_ |= first_.has_value();
        constexpr int rails = 6; // the others are the jaws of the pockets
        if (cushion < rails) routes_[size_t(ball)].push_back({Stop::cushion, cushion, placeOf(ball)});
    });
    listeners_ += table.evBall2Bag.add([this](int ball, int pocket, double) {
        if (ball == 0) {
            foul_ = true;
            return;
        }
        reached_ = true;
        routes_[size_t(ball)].push_back({Stop::bag, pocket, placeOf(ball)});
        if (isTarget(ball)) potted_[ball] = pocket;
    });
    listeners_ += table.evHitEnd.add([this](bool, bool) {
        judge();
        if (!the<BuildConfig>().debugcfg.DEBUG_PRAISE) return;
        for (int ball = 0; ball < pool::Physics::ballCount; ++ball) table_.freeBall(ball);
    });
}

Point Logic_praise::placeOf(int ball) const {
    return table_.scene().getBalls()[size_t(ball)]->getPosition();
}

void Logic_praise::setHitCount(int count) {
    hitCount_ = count;
    if (count > 0) rack_.clear();
}

// To a hundredth of a ball: the simulation has whole numbers.
bool Logic_praise::isRacked() const {
    constexpr double rounding = 0.01 * BALLR;
    for (size_t i = 0; i < rack_.size(); ++i)
        if (length(rack_[i], placeOf(int(i) + 1)) > rounding) return false;
    return !rack_.empty();
}

bool Logic_praise::isTarget(std::optional<int> ball) const {
    return ball && std::ranges::count(targets_, *ball) > 0;
}

void Logic_praise::begin(const pool::Shot& shot) {
    // Who was away may have missed the break, and who breaks may have missed the rack before.
    hitCount_ = isRacked() ? 1 : std::max(hitCount_, 1) + 1;
    foul_ = reached_ = false;
    targets_ = table_.getObjectBall();
    shot_ = shot;
    sight_ = table_.physics()->sight(shot.aimx, shot.aimy);
    for (auto* met : {&first_, &second_, &byFirst_, &byFirst2_, &byNext_}) met->reset();
    potted_.clear();
    for (int ball = 0; ball < pool::Physics::ballCount; ++ball)
        routes_[size_t(ball)] = {{Stop::start, 0, placeOf(ball)}};
}

void Logic_praise::meet(int a, int b) {
    auto take = [a, b](std::optional<int>& met, std::optional<int> with) {
        if (met || !with || (a != *with && b != *with)) return false;
        met = a == *with ? b : a;
        return true;
    };
    take(first_, 0) || take(second_, 0) || take(byFirst_, first_) || take(byFirst2_, first_) ||
        take(byNext_, byFirst_);
}

void Logic_praise::judge() {
    for (int ball = 0; ball < pool::Physics::ballCount; ++ball)
        routes_[size_t(ball)].push_back({Stop::rest, 0, placeOf(ball)});
    if (foul_ || !reached_ || !isTarget(first_)) return;
    std::optional<Praise> praise;
    if (hitCount_ == 1)
        praise = testBreak();
    else if (potted_.empty())
        praise = testSnooker();
    else if (praise = testPot(); !praise)
        praise = testSpin();
    if (!praise) return;
    ++statistics_[size_t(praise->level - 1)];
    evPraise(praise->type, praise->level);
    const Record& clips =
        GameConfig::readTemplate("data.programData.game.praiseSoundUri")[praise->type + 1]["boySound"];
    the<GameAudio>().playOneSound(clips[praise->clip ? praise->clip : praise->level].text());
}

std::optional<Logic_praise::Praise> Logic_praise::testBreak() const {
    constexpr double close = 78;
    std::vector<Point> left;
    for (int ball = 1; ball < pool::Physics::ballCount; ++ball)
        if (table_.scene().getBalls()[size_t(ball)]->getIsLive()) left.push_back(placeOf(ball));
    const auto apart = std::ranges::count_if(left, [&](const Point& ball) {
        return std::ranges::count_if(left, [&](const Point& other) { return length(ball, other) < close; }) ==
               1;
    });
    const bool scattered = size_t(apart) >= left.size() * 2 / 3;
    const size_t pots = potted_.size();
    constexpr int withoutPot = 5;
    if (scattered && pots == 0) return Praise{breakPraise, 1, withoutPot};
    if (!scattered && pots == 0) return {};
    return Praise{breakPraise, scattered ? pots > 2 ? 4 : 3 : pots > 1 ? 2 : 1};
}

// The next player has no straight way to a ball.
std::optional<Logic_praise::Praise> Logic_praise::testSnooker() const {
    bool isAllMine = true, isAllMineOrEight = true;
    for (int ball = 1; ball < pool::Physics::ballCount; ++ball) {
        if (!table_.scene().getBalls()[size_t(ball)]->getIsLive() || isTarget(ball)) continue;
        isAllMine = false;
        isAllMineOrEight &= ball == 8;
    }
    if (isAllMine) return {};
    for (double at = 0; at <= 2 * std::numbers::pi; at += 0.013) {
        const auto ball = table_.physics()->sight(std::cos(at) * ONE, std::sin(at) * ONE).ball;
        if (!ball) continue;
        if (*ball == 8 ? isAllMineOrEight : !isTarget(ball)) return {};
    }
    return Praise{balkPraise, (shot_.aimx ^ shot_.aimy) & 1 ? 1 : 2}; // by chance, and alike for both players
}

double Logic_praise::cut() const {
    return degreesBetween({double(shot_.aimx), double(shot_.aimy)}, sight_.ballDirection);
}

double Logic_praise::travel() const {
    double way = 0;
    for (size_t i = 2; i < routes_[0].size(); ++i) way += length(routes_[0][i - 1].at, routes_[0][i].at);
    return way;
}

int Logic_praise::contacts() const {
    return int(std::count_if(routes_[0].begin() + 2, routes_[0].end(),
                             [](const Stop& stop) { return stop.what == Stop::ball; }));
}

std::optional<Logic_praise::Praise> Logic_praise::testPot() const {
    constexpr double longWay = 1.2 * TABLESIZE, still = 0.2 * BALLR;
    if (potted_.size() > 1) return Praise{luckyPraise, 1};

    const Route &cue = routes_[0], &ball = routes_[size_t(*first_)];
    const bool direct = cue[1].what == Stop::ball;
    // What happened to the first ball after the cue ball met it.
    auto is = [&ball](size_t event, Stop::What what) {
        return event + 2 < ball.size() && ball[event + 2].what == what;
    };
    const auto pocket = potted_.find(*first_);
    auto side = [&](size_t event) { return isOnSide(ball[event + 2].other, pocket->second); };

    if (direct && is(0, Stop::bag) && sight_.ball && cut() > 80 && cut() < 90)
        return Praise{tangentPraise, 1};
    if (direct && pocket != potted_.end()) {
        size_t rails = 0;
        while (is(rails, Stop::cushion) && side(rails)) ++rails;
        const Hole& hole = T_HOLE[size_t(pocket->second)];
        const Point from = formula::ccs2table(ball[0].at.x, ball[0].at.y);
        if (is(rails, Stop::bag) && length(from, {hole.x, hole.y}) >= longWay) return Praise{farPraise, 2};
    }
    if (direct && is(0, Stop::bag) && travel() < still) return Praise{stopPraise, 2};
    if (cue[1].what == Stop::cushion && cue[2].what == Stop::ball &&
        (is(0, Stop::bag) || (is(0, Stop::cushion) && is(1, Stop::bag) && side(0))))
        return Praise{hookPraise, 2};
    if (isTarget(byFirst_) && isPotted(byFirst_)) return Praise{passPraise, 1};
    if (isTarget(byNext_) && isPotted(byNext_)) return Praise{passPraise, 3};
    if ((is(0, Stop::ball) && pocket != potted_.end()) || isPotted(second_)) return Praise{borrowPraise, 2};
    if (direct && is(0, Stop::cushion) && pocket != potted_.end() && !side(0) &&
        (is(1, Stop::bag) || (is(1, Stop::cushion) && side(1) && is(2, Stop::bag))))
        return Praise{turningPraise, 2};
    return {};
}

std::optional<Logic_praise::Praise> Logic_praise::testSpin() const {
    const SpinArea area = spinAreaOf(shot_.spinx, shot_.spiny);
    const Route &cue = routes_[0], &ball = routes_[size_t(*first_)];
    const bool isFollow = area == SpinArea::top;
    if ((!isFollow && area != SpinArea::back) || cue[1].what != Stop::ball || sight_.ball != first_)
        return {};
    if (isFollow ? ball[2].what != Stop::bag : !isPotted(first_)) return {};

    const double turn = cut(), way = travel() / TABLESIZE;
    int score = std::min(3, contacts());
    if (isFollow) {
        score += turn < 10 ? 3 : turn < 20 ? 2 : turn < 30 ? 1 : 0;
        score += way >= 2 ? 3 : way > 1 ? 2 : 0;
    } else {
        score += turn < 7 ? 3 : turn < 14 ? 2 : turn < 24 ? 1 : turn < 43 ? 2 : -30;
        score += way >= 1.5 ? 3 : way > 0.75 ? 2 : way > 0.1 ? 1 : 0;
        // How far the cue ball's way bends, seen from where it started.
        const auto next = std::find_if(cue.begin() + 2, cue.end(), [](const Stop& stop) {
            return stop.what == Stop::ball || stop.what == Stop::cushion;
        });
        double bend = 0;
        if (next != cue.end())
            bend = degreesBetween({double(shot_.aimx), double(shot_.aimy)},
                                  {next->at.x - cue[0].at.x, cue[0].at.y - next->at.y});
        if (bend < 95) score += bend > 55 ? 10 : bend > 45 ? 5 : 0;
        if (score >= 10) return Praise{curvePraise, score >= 15 ? 3 : 1};
    }
    const int level = score > 5 ? 3 : score > 3 ? 2 : score > 1 ? 1 : 0;
    if (level == 0) return {};
    return Praise{isFollow ? topSpinPraise : backSpinPraise, level};
}
