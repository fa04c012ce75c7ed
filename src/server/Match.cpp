#include "server/Match.h"

#include <algorithm>
#include <utility>

#include "server/GameServer.h"
#include "session/tableMessages.h"

namespace server {

namespace {
// After the time that a player sees run down: the way of the messages. Before the first turn come the
// banners.
constexpr double turnTime = 30, lag = 1.5, banners = 4.5;
constexpr double longestAbsence = 60, blink = 1; // so short an absence is no news
constexpr double handPause = 0.1;                // clients tell no more either
constexpr double talkPause = 3; // clients wait longer, but a slow line may bring two lines closer together
} // namespace

Record cardOf(Player& player) {
    Record card;
    for (const char* key : {"nickname", "head", "lv", "exp", "ring", "current_cue", "masterRing"})
        card.set(key, player.record[key]);
    card.set("uid", player.uid);
    if (player.vipDays() > 0) card.set("vipLv", 1);
    for (auto& [key, cmd] :
         {std::pair{"info", "userProfile.getStatInfo"}, {"titleRole", "userProfile.getTitleRole"}})
        player.server.ask(player, cmd, {},
                          [&card, key = key](const Record& reply) { card.set(key, reply["data"]); });
    return card;
}

Match::Match(GameServer& server, std::array<Player*, 2> players, Terms theTerms)
    : terms(std::move(theTerms)),
      server_(server),
      agent_(server.agent(), "match"),
      referee_([&server] { return server.chance(); }, server.number(0, 1)),
      id_(std::to_string(server.number(100000, 999999))) {
    for (size_t i = 0; i < players.size(); ++i) seats_[i].player = players[i];
    turn_ = agent_.wait(longestAbsence, [this] { giveUp(seats_[0].isReady ? 1 : 0); });
}

Record Match::dataFor(int seat) const {
    Player& other = player(1 - seat);
    Record enemy = cardOf(other);
    if (other.brain) enemy.set("isAI", true);
    Record ladder = other.record["ladder"];
    if (ladder["lv"].integer(1) == 0)
        server_.ask(other, "ladder.ladderMasterRank", {},
                    [&ladder](const Record& reply) { ladder.set("rank", reply["data"]["rank"]); });
    enemy.set("ladder", ladder);
    return Record::table({{"serverid", id_},
                          {"map", tableMessages::mapOf(referee_.table())},
                          {"player", referee_.turn() == seat ? 0 : 1},
                          {"color", 0},
                          {"ring", other.record["ring"]},
                          {"enemy", enemy}});
}

Record Match::stateFor(int seat) const {
    return Record::table({{"map", tableMessages::mapOf(referee_.table())},
                          {"mapFlag", referee_.mapFlag()},
                          {"color", referee_.group(seat)},
                          {"turn", turns_},
                          {"rx", shown_.aimx},
                          {"ry", shown_.aimy}});
}

void Match::ready(int seat) {
    if (isOver() || std::exchange(seats_[size_t(seat)].isReady, true)) return;
    const Seat& other = seats_[size_t(1 - seat)];
    if (other.isMissed) player(seat).tell("play.offline"); // nobody hears it while the table loads
    if (!other.isReady) return;
    tellTurn("start");
    beginTurn(banners);
}

void Match::tellTurn(const char* detail, int foul) {
    ++turns_;
    for (int seat : {0, 1}) {
        Record message = stateFor(seat);
        if (*detail) message.set("detail", detail);
        constexpr int toTheOther = 1000;
        const bool isNext = referee_.turn() == seat;
        if (foul) message.set("id", isNext ? foul + toTheOther : foul);
        player(seat).tell(isNext ? "play.playing" : "play.looking", message);
    }
}

void Match::beginTurn(double motion) {
    shown_.spinx = shown_.spiny = 0; // the cue stays where it is
    const double length = turnTime + motion + lag;
    turnEnds_ = server_.now() + length;
    turn_.cancel();
    turn_ = agent_.wait(length, [this, seat = referee_.turn()] { apply(seat, referee_.timeOut()); });
}

int Match::show(int seat, const std::string& cmd, const Record& message) {
    if (isOver()) return noMatch;
    if (referee_.turn() != seat) return notYourTurn;
    const auto pair = tableMessages::pairOf(message);
    if (!pair) return badMessage;
    if (cmd == "play.move_subline") shown_.aimx = pair->x, shown_.aimy = pair->y;
    if (cmd == "play.tech_ball") shown_.spinx = pair->x, shown_.spiny = pair->y;
    // On its way the hand may pass over other balls; the opponent sees it where it could let go.
    if (cmd == "play.free_ball" && !referee_.place({double(pair->x), double(pair->y)})) return 0;
    Seat::Hand& hand = seats_[size_t(seat)].hands[cmd];
    hand.unseen = tableMessages::messageOf(*pair);
    if (!hand.pause.active()) tellHand(seat, cmd);
    return 0;
}

// Of many moves the opponent sees the first at once, and then where they have led to.
void Match::tellHand(int seat, const std::string& cmd) {
    Seat::Hand& hand = seats_[size_t(seat)].hands[cmd];
    if (isOver() || !hand.unseen) return;
    player(1 - seat).push(cmd, *std::exchange(hand.unseen, {}));
    hand.pause.cancel();
    hand.pause = agent_.wait(handPause, [this, seat, cmd] { tellHand(seat, cmd); });
}

// Before the turn ends.
void Match::tellHands(int seat) {
    for (auto& [cmd, hand] : seats_[size_t(seat)].hands) tellHand(seat, cmd);
}

int Match::hit(int seat, const Record& message) {
    if (isOver()) return noMatch;
    if (referee_.turn() != seat || !seats_[0].isReady || !seats_[1].isReady || waitingShot_.active())
        return notYourTurn;
    // One that a cut line has held back since an earlier turn.
    if (message["turn"].integer(turns_) != turns_) return notYourTurn;
    const auto shot = tableMessages::shotOf(message);
    if (!shot || shot->force == 0) return badMessage;
    // The ball counts where the referee has it, but for one in the player's hand.
    std::optional<pool::Vec> place;
    if (auto at = tableMessages::pairOf(message, "px", "py")) place = pool::Vec{double(at->x), double(at->y)};
    // Whoever comes back from a drop may shoot while the balls still roll.
    if (const double rolling = restsAt_ - server_.now(); rolling > 0)
        waitingShot_ = agent_.wait(rolling, [this, seat, shot = *shot, place] { play(seat, shot, place); });
    else
        play(seat, *shot, place);
    return 0;
}

void Match::play(int seat, const pool::Shot& shot, std::optional<pool::Vec> cueBall) {
    if (isOver()) return;
    tellHands(seat);
    // Who was away while the ball was carried about sees at least where it was let go.
    if (cueBall && referee_.place(*cueBall)) {
        const auto [x, y] = referee_.table().getPosition(0);
        player(1 - seat).tell("play.free_ball",
                              tableMessages::messageOf(tableMessages::Pair{int(x), int(y)}));
    }
    player(1 - seat).tell("play.hit", tableMessages::messageOf(shot));
    shown_ = shot;
    const uint16_t flag = referee_.mapFlag();
    const Referee::Verdict verdict = referee_.play(shot, cueBall);
    int potted = 0;
    for (int ball = 1; ball < pool::Physics::ballCount; ++ball)
        potted += (referee_.mapFlag() & ~flag) >> ball & 1;
    if (potted > 0 && !terms.isLesson())
        player(seat).did("pot", Record::table({{"num", potted}, {"city", terms.city()}}));
    Shots& shots = seats_[size_t(seat)].shots;
    if (!verdict.foul && !verdict.isEarly) {
        ++shots.all;
        shots.potting += potted > 0;
    }
    shots.isClearance = verdict.isClearance;
    restsAt_ = server_.now() + verdict.seconds;
    apply(seat, verdict);
}

void Match::apply(int shooter, const Referee::Verdict& verdict) {
    tellHands(shooter);
    if (verdict.foul) ++seats_[size_t(shooter)].shots.fouls;
    if (verdict.winner)
        return end(*verdict.winner, verdict.isEarly ? End::early : verdict.foul ? End::foul : End::eight);
    tellTurn(verdict.foul ? "foul" : verdict.chosen ? "select" : verdict.changes ? "turn" : "", verdict.foul);
    beginTurn(verdict.seconds);
}

int Match::talk(int seat, const Record& message) {
    const std::string line = message["talkID"].text();
    const auto has = [&](const Record& pack) {
        const std::string file = "data.templateData.talkPack.talkPack_" + pack.text();
        return std::ranges::any_of(server_.readTemplate(file)["talkData"].items(),
                                   [&](const Record& id) { return id.text() == line; });
    };
    if (std::ranges::none_of(player(seat).record["talkPacks"].items(), has)) return badMessage;
    if (!player(seat).mayAgain("talk", talkPause)) return saidTooSoon;
    player(1 - seat).push("play.talk", Record::table({{"data", Record::table({{"talkID", line}})}}));
    return 0;
}

Record Match::reline(int seat) const {
    Record state = stateFor(seat);
    state.set("player", referee_.turn() == seat ? 0 : 1);
    state.set("isFreeBall", referee_.ballInHand());
    state.set("tx", shown_.spinx);
    state.set("ty", shown_.spiny);
    state.set("playingTime", std::max(0.0, turnEnds_ - lag - server_.now()));
    return state;
}

int Match::giveUp(int seat) {
    if (isOver()) return noMatch;
    if (seats_[0].isReady && seats_[1].isReady) {
        end(1 - seat, End::left);
        return 0;
    }
    isOff_ = true;
    constexpr double fickle = 60;
    if (!player(seat).mayAgain("call off", fickle)) player(seat).meetsHouseUntil = server_.now() + fickle;
    turn_.cancel();
    onCallOff(*this);
    player(1 - seat).tell("play.quit");
    return cancelled;
}

// Who stays away for long has left.
void Match::connected(int seat, bool online) {
    Timer& absent = seats_[size_t(seat)].absent;
    if (isOver() || (online && !absent.active())) return; // nobody has missed them
    absent.cancel();
    bool& isMissed = seats_[size_t(seat)].isMissed;
    if (online) {
        if (std::exchange(isMissed, false)) player(1 - seat).tell("play.online");
        return;
    }
    absent = agent_.wait(blink, [this, seat] {
        seats_[size_t(seat)].isMissed = true;
        player(1 - seat).tell("play.offline");
        seats_[size_t(seat)].absent = agent_.wait(longestAbsence - blink, [this, seat] { giveUp(seat); });
    });
}

void Match::end(int winner, End how) {
    winner_ = winner;
    how_ = how;
    turn_.cancel();
    const bool gaveUp = how == End::left;
    onEnd(*this, winner, gaveUp);
    tellEnd(winner);
    if (!gaveUp) tellEnd(1 - winner); // who has left asks, if they come back
}

void Match::tellEnd(int seat) const {
    const bool won = winner_ == seat;
    player(seat).tell(won ? "play.win" : "play.lose", Record::table({{"id", int(how_) + !won}}));
}

} // namespace server
