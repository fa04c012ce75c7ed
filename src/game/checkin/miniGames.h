#pragma once

#include <array>
#include <functional>
#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "game/checkin/Config_signIn.h"
#include "shell/GameWidget.h"
#include "toolkit/ui/FreePress.h"

// A small game. It may ask for a countdown when it starts, and gives its stars once; with a countdown these
// may depend on the seconds that are left.
class SignInGame : public GameWidget {
public:
    using Grade = std::function<int(double secondsLeft)>;
    struct Host {
        std::function<void(double seconds)> start;
        std::function<void(int stars, Grade grade)> result;
    };
    virtual void gameOver() {} // the countdown has run out

protected:
    SignInGame(RtAgent& owner, const char* layout, UIBase& father, Host host)
        : GameWidget(owner, layout, father), host_(std::move(host)) {}
    void end(int stars, Grade grade = {});
    const Host host_;

private:
    bool ended_ = false;
};

// The tip of a cue is chalked by rubbing it.
class Widget_minigameChalk : public SignInGame {
public:
    Widget_minigameChalk(RtAgent& owner, UIBase& father, Host host);
    void gameOver() override;

private:
    Point onTip(const ui::TouchEvent& finger) const;
    void rub(const ui::TouchEvent& finger);
    void mark(Point point);

    ui::FreePress press_;
    Point last_;
    std::set<std::pair<int, int>> cells_; // that have chalk
};

// Two of four hands hold the cue as one should.
class Widget_minigameHand : public SignInGame {
public:
    Widget_minigameHand(RtAgent& owner, UIBase& father, const MiniGame& game, Host host);

private:
    void pick(size_t place);

    const HandLevel& level_;
    int picks_ = 0, right_ = 0;
};

// A ball to turn until its number is seen.
class Logic_piercingEyeBall : public Removable {
public:
    Logic_piercingEyeBall(RtAgent& owner, UIBase& place, UIBase& area, int number);
    void remove() override { agent_.remove(); }

    int getBallID() const { return number_; }
    void stopTouches() { press_ = {}; }
    Event<int> evResult; // let go of, or tapped, with its number to the front or the back

private:
    void turn(double roll, double pitch);
    bool isSquare(bool isTap) const;

    const int number_;
    RtAgent agent_;
    NodePtr ball_;
    std::array<float, 16> rotation_{};
    double roll_ = 0, pitch_ = 0; // half of what the ball turns
    ui::FreePress press_;
    Point from_;
    double fromRoll_ = 0, fromPitch_ = 0;
};

// Which of four balls has the number?
class Widget_minigamePiercingEye : public SignInGame {
public:
    Widget_minigamePiercingEye(RtAgent& owner, UIBase& father, Host host);

private:
    void picked(size_t slot);

    std::vector<Own<Logic_piercingEyeBall>> balls_;
    int target_ = 0, wrong_ = 0;
};
