/*
 * Keeps score and lives from the events of each turn. strike() stores the cue and clears the flags
 * of the last shot, pot() pays for a ball and extends the chains, and rest() or timeOut() ends the
 * turn. The chain counters and isPotFlag_ carry over between these calls, so their order decides
 * what is paid and lost.
 */
#include "session/FamousScore.h"

#include <algorithm>

namespace {

constexpr int missCosts = 1, scratchCosts = 2; // a turn that runs out is a miss

FamousRules::Chain chainOf(const Record& factors) {
    return {factors[1].number(), factors[2].number(), factors[3].number()};
}

} // namespace

FamousRules::FamousRules(const Record& record)
    : basicScore(record["basicScore"].number()),
      comboShotScore(chainOf(record["comboShotScore"])),
      comboNumberScore(chainOf(record["comboNumberScore"])) {}

FamousCue::FamousCue(const std::function<double(Stat)>& stat)
    : n(stat(Stat::nScor) + stat(Stat::nCrit)),
      g(stat(Stat::gScor) + stat(Stat::gCrit)),
      h(stat(Stat::hScor) + stat(Stat::hCrit)) {}

void FamousScore::lose(int lives) {
    curLife = std::max(0, curLife - lives);
}

void FamousScore::strike(const FamousCue& cue) {
    cue_ = cue;
    isPotFlag_ = isFreeBall = false;
}

FamousScore::Pot FamousScore::pot(int ball) {
    // Set for the cue ball too, so that rest() doesn't charge a miss on top of the scratch: 2
    // lives go, not 3.
    isPotFlag_ = true;
    if (ball == 0) {
        lgCurAmt = 0;
        isFreeBall = true;
        lose(scratchCosts);
        return {};
    }
    if (++lgCurAmt == 1) comboList.lg.emplace_back();
    comboList.lg.back().push_back(ball);
    // Ball 0 has returned above, so with lastInBagBall at -1 the first ball starts a new list, and
    // back() below has one to return. After ball 3, ball 4 makes lhCurAmt 2 and is paid next(1).
    const bool isNextNumber = lastInBagBall + 1 == ball;
    lhCurAmt = isNextNumber ? lhCurAmt + 1 : 1;
    if (!isNextNumber) comboList.lh.emplace_back();
    comboList.lh.back().push_back(ball);
    lastInBagBall = ball;

    const double byShot = rules_.comboShotScore.next(lgCurAmt - 1);
    const double byNumber = rules_.comboNumberScore.next(lhCurAmt - 1);
    const double g = lgCurAmt > 1 ? cue_.g : 0, h = lhCurAmt > 1 ? cue_.h : 0;
    bScore += rules_.basicScore;
    lgScore += byShot;
    if (isNextNumber) lhScore += byNumber;
    nCueScore += cue_.n;
    gCueScore += g;
    hCueScore += h;
    return {rules_.basicScore + byShot + byNumber + cue_.n + g + h, isNextNumber};
}

void FamousScore::rest() {
    ++step;
    if (isPotFlag_) return;
    // Only this chain ends with a miss; lhCurAmt and lastInBagBall stay as they are.
    lgCurAmt = 0;
    lose(missCosts);
}

void FamousScore::timeOut() {
    ++step;
    lgCurAmt = 0;
    lose(missCosts);
}
