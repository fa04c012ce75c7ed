#pragma once

#include <optional>
#include <string>

#include "game/club/Scene_clubReady.h"
#include "shell/Dialog_frameIcon.h"
#include "shell/GameDirector.h"

// The way into a club match: a city with its stake and its task, then an opponent.
class Logic_clubReady : public Module {
public:
    explicit Logic_clubReady(RtAgent& logic);
    void remove() override;

private:
    // Nothing but the choice reacts to the player while somebody is looked for.
    enum class State { choice, matching, matched };
    struct Task {
        int city = 0;
        std::string id;
        int num = 0;
    };

    void listen();
    void changeCity(int city);
    void fetchTask(int city);
    void taskCame(int city, const Record& data);
    void refreshTask();
    void resetTask(int city);
    void getTaskReward();
    void start();
    void cancel();
    void backToChoice();
    void refund(); // once
    void found(const Record& match);

    Own<Scene_clubReady> scene_;
    State state_ = State::choice;
    int city_ = 1;
    Task task_;
    double fee_ = 0, taken_ = 0; // of the city; what this start has taken from the profile
    Timer cancelling_;           // how long the search may be cancelled
    Own<Dialog_frameIcon> dialog_;
};
