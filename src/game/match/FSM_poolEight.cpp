#include "game/match/FSM_poolEight.h"

#include <algorithm>
#include <utility>

#include "game/match/Logic_poolEight.h"
#include "session/tableMessages.h"
#include "shell/texts.h"

namespace {

// An aim, a spin or a place for the cue ball, on the way to a shot.
bool isHand(const std::string& event) {
    return event == "play.move_subline" || event == "play.tech_ball" || event == "play.free_ball";
}

bool isPresence(const std::string& event) {
    return event == "play.offline" || event == "play.online";
}

} // namespace

FSM_poolEight::FSM_poolEight(RtAgent& owner, Logic_poolEight& pool8) : StateMachine(owner), pool8_(pool8) {
    using namespace tableMessages;
    const std::map<std::string, Handler> both = {
        {"play.playing", [this](const Record& push) { turn(push, 0); }},
        {"play.looking", [this](const Record& push) { turn(push, 1); }},
        {"play.win", [this](const Record& push) { end(push, "win", referee::won); }},
        {"play.lose", [this](const Record& push) { end(push, "lose", referee::lost); }},
        {"play.offline", [this](const Record&) { pool8_.evRefreeTip(referee::opponentOffline); }},
        {"play.online", [this](const Record&) { pool8_.evRefreeTip(referee::opponentOnline); }},
        {"play.talk", [this](const Record& push) { pool8_.evTalk(push["data"]["talkID"].text()); }},
        // Without an end: the server knows why.
        {"play.quit", [this](const Record&) { pool8_.reline(); }}};
    stateTransitionFunc = {{PLAYER0, both},
                           {PLAYER1, both},
                           {END,
                            {{"play.otherReplay", [this](const Record&) { pool8_.evReplay(true); }},
                             {"play.cancelReplay", [this](const Record&) { pool8_.evReplay(false); }},
                             {"play.quit", [this](const Record&) { pool8_.evQuit(false); }}}}};

    // The opponent's hands.
    auto& opponent = stateTransitionFunc[PLAYER1];
    opponent["play.move_subline"] = [this](const Record& push) {
        if (auto aim = pairOf(push); aim && (aim->x || aim->y)) pool8_.autoAiming({aim->x, aim->y});
    };
    opponent["play.tech_ball"] = [this](const Record& push) {
        if (auto spin = pairOf(push)) pool8_.autoSpin({spin->x, spin->y});
    };
    opponent["play.free_ball"] = [this](const Record& push) {
        const auto place = pairOf(push);
        if (!place) return;
        pool8_.showHand();
        // Each shot tells it again, and the cue is away while the ball is carried.
        const pool::Vec at{double(place->x), double(place->y)};
        if (at != pool8_.physics()->getPosition(0)) pool8_.autoBall(at, 0);
    };
    opponent["play.hit"] = [this](const Record& push) {
        const auto shot = shotOf(push);
        if (!shot || shot->force == 0) return;
        setBallMoving(true);
        pool8_.updateAimView(Aim{shot->aimx, shot->aimy}); // the last aims may not have been sent
        pool8_.updateSpin({shot->spinx, shot->spiny});
        pool8_.isMaster ? pool8_.masterAutoForce(*shot) : pool8_.autoForce(*shot);
    };
}

// Where the opponent's hands were a moment ago, or whether they were there, is of no interest: after a burst
// of news nothing is shown late.
void FSM_poolEight::onReceive(const std::string& event, Record push) {
    auto isPassing = [](const Message& message) {
        return isHand(message.event) || isPresence(message.event);
    };
    for (auto old = msgQueue.rbegin(); old != msgQueue.rend() && isPassing(*old); ++old) {
        if (old->event != event && !(isPresence(event) && isPresence(old->event))) continue;
        *old = {event, std::move(push)};
        return;
    }
    StateMachine::onReceive(event, std::move(push));
}

void FSM_poolEight::forgetTable(int turn) {
    auto isKnown = [turn](const Message& message) {
        return message.data.has("turn") && message.data["turn"].integer() <= turn;
    };
    auto isNewer = [turn](const Message& message) { return message.data["turn"].integer() > turn; };
    // Where the answer came late, the match has gone on since.
    auto last = msgQueue.end();
    if (std::ranges::any_of(msgQueue, isNewer))
        last = std::find_if(msgQueue.rbegin(), msgQueue.rend(), isKnown).base();
    msgQueue.erase(std::remove_if(msgQueue.begin(), last,
                                  [](const Message& message) {
                                      const std::string& event = message.event;
                                      return isHand(event) || event == "play.hit" || event == "play.talk" ||
                                             event == "play.playing" || event == "play.looking";
                                  }),
                   last);
}

bool FSM_poolEight::isResultQueued() const {
    return std::ranges::any_of(msgQueue, [](const Message& message) { return isResult(message.event); });
}

void FSM_poolEight::skipToResult() {
    const auto result =
        std::ranges::find_if(msgQueue, [](const Message& message) { return isResult(message.event); });
    msgQueue.erase(msgQueue.begin(), result);
}

void FSM_poolEight::turn(const Record& push, int player) {
    const std::string detail = push["detail"].text();
    setCurrentState(player == 0 ? PLAYER0 : PLAYER1);
    pool8_.cancelFreeBall(0);
    pool8_.setPlayer(player, push["turn"]);
    if (auto places = tableMessages::placesOf(push["map"])) {
        std::optional<uint16_t> mask;
        if (push.has("mapFlag")) mask = uint16_t(push["mapFlag"].integer());
        // Who has the ball in hand has a ball.
        if (detail == "foul") mask = mask.value_or(pool8_.getMapFlag()) & ~1;
        const int before = pool8_.getMapFlag();
        pool8_.syncPool(*places, mask);
        // A shot that came too late for the server has rolled here all the same.
        if ((before ^ pool8_.getMapFlag()) >> 1) pool8_.evCorrected();
        // Only after a break does the match go on without it.
        const bool isEightBack = (before & ~pool8_.getMapFlag()) >> 8 & 1;
        if (isEightBack && detail.empty()) pool8_.evRefreeTip(referee::eightIsBack);
    }
    // The server has refused an aim that came after the turn's end.
    if (const auto aim = tableMessages::pairOf(push, "rx", "ry"); aim && (aim->x || aim->y))
        pool8_.updateAimView(Aim{aim->x, aim->y});
    if (detail == "select") pool8_.setColor(Group(push["color"].integer()));
    if (detail == "turn") pool8_.evRefreeTip(player == 0 ? referee::yourTurn : referee::opponentsTurn);
    if (detail == "start") {
        pool8_.setStart();
        pool8_.evRefreeTip(player == 0 ? referee::youBreak : referee::opponentBreaks);
    }
    pool8_.setTargets();
    player == 0 ? pool8_.canHitState() : pool8_.lookingState();
    if (detail == "foul") pool8_.evRefreeTip(push["id"].integer());
    if (detail != "foul" && detail != "start") return;
    if (player == 0)
        pool8_.placeCueBall(detail == "start" || pool8_.checkPoolIsOpen());
    else
        pool8_.showHand();
}

void FSM_poolEight::end(const Record& push, const char* result, int tip) {
    setCurrentState(END);
    pool8_.cancelFreeBall(0);
    pool8_.notCanHitState();
    pool8_.setResult(result);
    pool8_.evRefreeTip(push["id"].integer(tip));
}
