#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "shell/GameNet.h"

// The requests of every match between two, and of the clubs' tasks: `the<Net_club>()`.
class Net_club : public GameNet {
public:
    Net_club();

    // Matching. Called back with the whole reply, the match's data, once an opponent is found.
    void apply(int city, bool withVantel, Answer callback) {
        seek("play.apply", city, withVantel, std::move(callback));
    }
    void guideApply(int city, bool withVantel, Answer callback) {
        seek("play.guideApply", city, withVantel, std::move(callback));
    }
    void cancelApply(int city, Answer callback = {});
    // In a match.
    void ready(Answer callback) { send("play.ready", std::move(callback)); }
    void hit(Record args, Answer callback) { send("play.hit", std::move(callback), std::move(args)); }
    void techBall(int x, int y) { show("play.tech_ball", x, y); }
    void moveSubline(int x, int y) { show("play.move_subline", x, y); }
    void freeBall(int x, int y) { show("play.free_ball", x, y); }
    void talk(const std::string& talkID);
    void reline(Answer callback) { send("play.reline", std::move(callback)); }
    void giveUp(Answer callback);
    // After it. A rematch calls back with its data, once the opponent wants one too.
    void reapply(int city, Answer callback);
    void cancel(Answer callback = {}) { send("play.cancel", std::move(callback)); }
    // Tasks call back with the error and the reply's `data`.
    void getClubTask(int city, Answer callback);
    void getTaskReward(int city, const std::string& taskID, Answer callback);
    void resetClubTask(int city, Answer callback);

    // How many play in each city right now, invented on the spot.
    std::vector<double> getClubCountOL() const;
    int getCurCity() const { return city_; } // the last one chosen, 1 to 7
    void setCurCity(int city) { city_ = city; }

    // Asks every three seconds whether the connection still holds. One that has ended is lost at once.
    void startHeartBeat();
    void finishHeartBeat() { beat_.cancel(); }
    Event<> onDisconnect, onLogined;

private:
    void seek(const char* cmd, int city, bool withVantel, Answer callback);
    void send(const std::string& cmd, Answer callback, Record args = {});
    void show(const char* cmd, int x, int y);
    void beat();
    void lose();

    RtAgent agent_;
    Record serverid_;
    int city_ = 1;
    Timer beat_;
    Listener drops_;
    int unanswered_ = 0, round_ = 0;
    bool isLost_ = false;
};
