/*
 * Carries a rack and a player's turns to and from messages, and replays the turns to find the
 * score. turnsOf checks the form of the rows: their number, order and numbering. play then checks
 * them against the game itself, moving one table and one score forward turn by turn, so each turn
 * is judged by the state that the earlier ones left. Either gives nothing at the first turn that
 * doesn't fit.
 */
#include "session/famousLevel.h"

#include <algorithm>

#include "physics/Outcome.h"

namespace famousLevel {

namespace {

constexpr int ballCount = pool::Physics::ballCount;
constexpr size_t mostRows = 200;
constexpr const char *hit = "hit", *freeball = "freeball";

Record rowOf(const char* type, Record args) {
    return Record::table({{"type", type}, {"args", std::move(args)}});
}

// When the time runs out, the player's turn is a shot of zeros.
bool isTimeOut(const Record& args) {
    // A field that is missing or no number makes this false, and the row then has to pass as a
    // real shot.
    return std::ranges::all_of(std::array{"vigor", "rx", "ry", "tx", "ty"},
                               [&](const char* key) { return args[key].isNumber() && args[key] == 0; });
}

bool isCleared(const pool::Physics& table) {
    // Starts at 1, as ball 0 is the cue ball.
    for (int ball = 1; ball < ballCount; ++ball)
        if (table.isInPlay(ball)) return false;
    return true;
}

} // namespace

Record messageOf(const std::vector<pool::Vec>& rack) {
    Record map = Record::list();
    for (const pool::Vec& place : rack) {
        map.append(place.x);
        map.append(place.y);
    }
    return map;
}

pool::Physics tableOf(const std::vector<pool::Vec>& rack) {
    tableMessages::Places places;
    std::ranges::copy_n(rack.begin(), std::min(rack.size(), places.size()), places.begin());
    pool::Physics table;
    table.init(places);
    // Sets the bits from rack.size() on, which takes those balls off the table: ten places give
    // 0xFC00, balls 10 to 15. It comes after init, which lays out the full set of places.
    table.updateMapFlag(uint16_t(~0u << rack.size()));
    return table;
}

Record messageOf(const std::vector<Turn>& turns) {
    Record rows = Record::list();
    for (size_t i = 0; i < turns.size(); ++i) {
        const Turn& turn = turns[i];
        if (turn.cueBall) rows.append(rowOf(freeball, tableMessages::messageOf(*turn.cueBall)));
        Record args = tableMessages::messageOf(turn.shot.value_or(pool::Shot{.aimx = 0}));
        // `times` counts turns and not rows: a first turn with the cue ball in hand and a plain
        // second one give freeball, hit 1, hit 2.
        rows.append(rowOf(hit, args.set("cueID", turn.cueID).set("times", i + 1)));
    }
    return rows;
}

std::optional<std::vector<Turn>> turnsOf(const Record& hitProgress) {
    if (hitProgress.size() > mostRows) return {};
    std::vector<Turn> turns;
    std::optional<tableMessages::Pair> cueBall;
    for (const Record& row : hitProgress.items()) {
        const Record& args = row["args"];
        if (row["type"].text() == freeball) {
            // Two freeball rows without a hit between them are refused, and so is one after the
            // last hit.
            if (cueBall || !(cueBall = tableMessages::pairOf(args))) return {};
            continue;
        }
        if (row["type"].text() != hit || args["times"].number() != double(turns.size() + 1)) return {};
        // The exchange hands the place to this turn and empties cueBall for the next.
        Turn turn{args["cueID"].text(), {}, std::exchange(cueBall, {})};
        if (!isTimeOut(args)) {
            turn.shot = tableMessages::shotOf(args);
            // Zero force counts only as part of a time-out, where the other fields are zero too.
            if (!turn.shot || turn.shot->force == 0) return {};
        }
        turns.push_back(std::move(turn));
    }
    if (cueBall) return {};
    return turns;
}

// `start` is a copy, so the caller's table and purchases stay as they were.
std::optional<Played> play(Start start, const std::vector<Turn>& turns,
                           const std::function<std::optional<FamousCue>(const std::string&)>& cueOf) {
    Played played{FamousScore(start.rules, start.lives)};
    FamousScore& score = played.score;
    // Lives are sold to who has none: so it was at the first moment without any.
    auto buy = [&] {
        if (score.curLife > 0 || start.purchases == 0) return;
        --start.purchases;
        score.curLife = FamousScore::boughtLives;
    };
    // A level can begin without lives. With 0 lives and 2 purchases, one is used here and the
    // other waits until the lives are gone again.
    buy();
    for (const Turn& turn : turns) {
        // No turn may follow the last life or a cleared table, and a place for the cue ball must
        // be given exactly when the score says it is in hand.
        if (score.curLife == 0 || played.isCleared || turn.cueBall.has_value() != score.isFreeBall) return {};
        if (turn.cueBall && !start.table.freeBall(turn.cueBall->x, turn.cueBall->y, 0)) return {};
        if (turn.shot) {
            const auto cue = cueOf(turn.cueID);
            if (!cue) return {};
            score.strike(*cue);
            // The shot moves the balls of start.table, so the next turn begins where they came to
            // rest. The score hears of it in order: strike, the potted balls, rest.
            for (int ball : pool::playOut(start.table, *turn.shot).potted) score.pot(ball);
            score.rest();
            played.isCleared = isCleared(start.table);
            played.isScratched = score.isFreeBall;
        } else {
            // A time-out leaves isCleared and isScratched as the last shot set them.
            score.timeOut();
        }
        buy();
    }
    return played;
}

} // namespace famousLevel
