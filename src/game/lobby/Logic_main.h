#pragma once

#include <set>
#include <string>

#include "game/lobby/Scene_main.h"
#include "shell/GameDialog.h"
#include "shell/GameDirector.h"
#include "shell/InputLock.h"
#include "toolkit/core/async.h"

class Dialog_task;

// The lobby: explains what is new, and leads to every mode and pop-up. Whoever comes back from a repeated
// lesson enters it with {teach = true}, and finds the tutorial list open; {noSignIn = true} asks for no
// sign-in.
class Logic_main : public Module {
public:
    Logic_main(RtAgent& logic, const ModuleArgs& args);
    void remove() override;

private:
    void listen();
    void listenToNews();
    // What leads out of the lobby opens with a guide; before that a toast says how.
    void enterNextMoudle(int entry, const std::string& key, const ModuleArgs& args = {});
    void enterSignIn();
    void goTo(const std::string& place, Dialog_task& board);
    template <class T, class... Args>
    T& open(Args&&... args) {
        auto dialog = own<T>(std::forward<Args>(args)...);
        T& result = *dialog;
        popup_ = std::move(dialog);
        popup_->evRemoved().always([this] { popup_.reset(); });
        return result;
    }
    void openTeach();

    void initDailyReward(Callback done = {});
    void initDailySignIn();
    void checkBoxState();
    void cueTalk(const std::string& guideID);

    // Guides: sequences of steps, during which nobody can touch anything but the pages that they show.
    void clubGuide();
    void mainBallGuide();
    void explainBall(int ball, const std::string& systemGuide, const std::string& linkedGuide);
    void endGuide(const std::string& error);
    void showWay();
    void showLocks();
    async::Task talk(const std::string& guideID);
    async::Task pages(const std::string& guideID);

    Own<Scene_main> scene_;
    Own<GameDialog> popup_;
    InputLock entering_, guiding_;
    std::set<std::string> told_; // of the cue cabinet's news
    Timer news_;                 // which wait for pop-ups and toasts to go
};
