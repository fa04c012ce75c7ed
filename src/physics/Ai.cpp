#include "physics/Ai.h"

#include <algorithm>

#include "physics/Outcome.h"

namespace pool {

namespace {

bool contains(const Targets& targets, int ball) {
    return std::find(targets.begin(), targets.end(), ball) != targets.end();
}

// Where a pocket opens between its jaws, in pixels, and the way in.
struct Mouth {
    Vec middle, inward;
};
constexpr Mouth mouths[] = {{{0, 216}, {0, 1}},       {{0, -216}, {0, -1}},       {{415.5, 201}, {1, 1}},
                            {{415.5, -201}, {1, -1}}, {{-415.5, -201}, {-1, -1}}, {{-415.5, 201}, {-1, 1}}};

// A way to send a ball into a pocket: the cue ball must meet it at `contact`, and it runs along `way`.
struct Pot {
    Vec contact, way;
    double ease; // of the way into the pocket; 1 right before it
};

// Whether a ball can run straight there without meeting another than the cue ball and `ignored`.
bool isFree(const Physics& table, Vec from, Vec to, int ignored) {
    for (int i = 1; i < Physics::ballCount; ++i) {
        if (i == ignored || !table.isInPlay(i)) continue;
        if (timeToMeet(table.getPosition(i) - from, to - from, 2 * ballRadius, 1) != never) return false;
    }
    return true;
}

std::vector<Pot> findPots(const Physics& table, const Targets& targets) {
    std::vector<Pot> pots;
    for (int ball : targets) {
        if (!table.isInPlay(ball) || (ball == 8 && targets.size() > 1)) continue;
        Vec place = table.getPosition(ball);
        for (const Mouth& mouth : mouths) {
            Vec path = mouth.middle * pixel - place, way = direction(path), inward = direction(mouth.inward);
            // A ball that hangs in the jaws has passed the middle of the mouth.
            if (dot(way, inward) < 0.5 && length(path) < 2 * ballRadius) way = inward;
            double opening = dot(way, inward);
            if (opening < 0.5 || !isFree(table, place, place + way * length(path), ball)) continue;
            Vec contact = place - way * (2 * ballRadius);
            if (!isOnCloth(contact)) continue;
            pots.push_back({contact, way, opening / (1 + length(path) / (250 * pixel))});
        }
    }
    return pots;
}

// How easy a pot is for a cue ball there: 0 when it can't be reached.
double easeFrom(const Physics& table, Vec cue, const Pot& pot) {
    Vec way = pot.contact - cue;
    double fullness = dot(direction(way), pot.way);
    // Coming that near, the cue ball would touch the target itself only at the contact.
    if (fullness < 0.15 || !isFree(table, cue, cue + way * 0.999, -1)) return 0;
    return pot.ease * fullness * fullness / (1 + length(way) / (500 * pixel));
}

double bestEase(const Physics& table, const Targets& targets) {
    double best = 0;
    for (const Pot& pot : findPots(table, targets))
        best = std::max(best, easeFrom(table, table.getPosition(0), pot));
    return best;
}

// A thirtieth of a turn on.
Vec nextWay(Vec way) {
    return direction(way + leftOf(way) * 0.2126);
}

struct Choice {
    Shot shot;
    double worth = -1e9;
};

// Plays the shot to its end and judges what it brings, in pots.
double worthOf(Physics table, const Shot& shot, const Targets& targets) {
    constexpr double game = 100, foul = 3;
    const Outcome outcome = playOut(table, shot);
    const auto pots =
        std::ranges::count_if(outcome.potted, [&](int ball) { return contains(targets, ball); });
    const bool isFoul = outcome.isPotted(0) || !outcome.first || !contains(targets, *outcome.first) ||
                        (outcome.potted.empty() && !outcome.cushion);
    if (outcome.isPotted(8)) return targets == Targets{8} && !isFoul ? game : -game;
    if (isFoul) return -foul;
    if (pots > 0) return pots + bestEase(table, targets);
    Targets others;
    for (int i = 1; i < Physics::ballCount; ++i)
        if (i != 8 && !contains(targets, i)) others.push_back(i);
    return -bestEase(table, others);
}

Shot shotAlong(Vec way, double power, double follow) {
    Vec aim = direction(way) * ONE;
    return {int(power * T_PHYSICS::HIT_MAX), int(std::round(aim.x)), int(std::round(aim.y)), 0,
            int(-follow * ONE)};
}

void tryShots(Choice& best, const Physics& table, const Targets& targets, Vec way,
              std::initializer_list<double> powers, std::initializer_list<double> follows) {
    for (double power : powers) {
        for (double follow : follows) {
            Shot shot = shotAlong(way, power, follow);
            double worth = worthOf(table, shot, targets);
            if (worth > best.worth) best = {shot, worth};
        }
    }
}

// The easiest pots, each with several strengths and spins.
Choice bestPot(const Physics& table, const Targets& targets, size_t most) {
    Vec cue = table.getPosition(0);
    std::vector<std::pair<double, Vec>> ways;
    for (const Pot& pot : findPots(table, targets)) {
        double ease = easeFrom(table, cue, pot);
        if (ease > 0) ways.push_back({ease, pot.contact - cue});
    }
    std::stable_sort(ways.begin(), ways.end(), [](auto& a, auto& b) { return a.first > b.first; });
    Choice best;
    for (size_t i = 0; i < std::min(most, ways.size()); ++i)
        tryShots(best, table, targets, ways[i].second, {0.2, 0.35, 0.6}, {-0.7, 0, 0.7});
    return best;
}

} // namespace

Shot doAI(const Physics& table, const Targets& targets) {
    Choice best = bestPot(table, targets, 4);
    if (best.worth >= 1) return best.shot;
    // No pot: a legal shot that leaves little, at the balls themselves or else by the cushions.
    Vec cue = table.getPosition(0);
    for (int ball : targets)
        if (table.isInPlay(ball))
            tryShots(best, table, targets, table.getPosition(ball) - cue, {0.25, 0.7}, {0});
    if (best.worth > -1) return best.shot;
    Vec way{1, 0};
    for (int i = 0; i < 30; ++i) {
        tryShots(best, table, targets, way, {0.4}, {0});
        way = nextWay(way);
    }
    return best.shot;
}

PlacedShot positFreeBall(const Physics& table, const Targets& targets, bool isUntouched) {
    Physics trial = table;
    PlacedShot best{trial.getPosition(0), {}};
    double worth = -1e9;
    auto tryFrom = [&](Vec place, Vec target, std::initializer_list<double> powers,
                       std::initializer_list<double> follows) {
        if (!trial.freeBall(int(place.x), int(place.y), 0)) return false;
        Choice choice;
        tryShots(choice, trial, targets, target - trial.getPosition(0), powers, follows);
        if (choice.worth > worth) {
            best = {trial.getPosition(0), choice.shot};
            worth = choice.worth;
        }
        return true;
    };

    if (isUntouched) {
        Vec head{BREAKZEROX * pixel, BREAKZEROY * pixel};
        for (double y : {0, -50, 50, -100, 100, -150, 150})
            tryFrom(head + Vec{0, y * pixel}, head * -1, {1}, {0, 0.3});
        return best;
    }
    std::vector<Pot> pots = findPots(trial, targets);
    std::stable_sort(pots.begin(), pots.end(), [](auto& a, auto& b) { return a.ease > b.ease; });
    pots.resize(std::min<size_t>(pots.size(), 8));
    for (const Pot& pot : pots) {
        // Straight behind the target or at a slight angle, which lets the cue ball travel on to the next.
        for (double angle : {0.0, 0.4, -0.4}) {
            Vec back = direction(pot.way + leftOf(pot.way) * angle) * (150 * pixel);
            Vec place = pot.contact - back;
            if (easeFrom(trial, place, pot) > 0) tryFrom(place, pot.contact, {0.3}, {-0.7, 0, 0.7});
        }
    }
    if (worth >= 1) return best;
    // No pot from anywhere: play on from the first room on the middle line.
    for (int x = -400; x < 400 && !trial.freeBall(int(x * pixel), 0, 0); x += 10) {
    }
    best = {trial.getPosition(0), doAI(trial, targets)};
    worth = worthOf(trial, best.shot, targets);
    // Only fouls from there, and a shot into nothing would come again for as long as the opponent idles: play
    // from right beside a ball.
    Vec way{1, 0};
    for (int i = 0; i < 30 && worth <= -1; ++i) {
        for (int ball : targets) {
            Vec target = trial.getPosition(ball);
            if (trial.isInPlay(ball)) tryFrom(target - way * (3 * ballRadius), target, {0.4}, {0});
        }
        way = nextWay(way);
    }
    return best;
}

} // namespace pool
