#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>

#include "shell/GameAction.h"
#include "shell/GameWidget.h"
#include "shell/InputLock.h"
#include "toolkit/sprites/Animation.h"

// How far a level's score has come: a bar with three marks, which light up one after another. Progress runs
// from 0 to 1, the last mark.
class ScoreBar : public GameWidget {
public:
    using Done = std::function<void()>;

    // Of a score on its way past the three goals; between their marks it moves evenly.
    static double progressOf(double score, std::span<const double, 3> goals);
    // One that comes before the end of the last takes its place: only the later `done` is called.
    void update(double progress, Done done);
    Point getScreenPos() const; // of the medal at its left end, where points arrive
    std::shared_ptr<::Sprite> pSprite;

protected:
    struct Mark {
        const char *undone, *done, *wait; // motions
    };
    struct Design {
        const char *layout, *name;
        const char* marks; // their sheet
        std::array<Mark, 3> motions;
        double range; // of the fill's end, in pixels
    };
    ScoreBar(RtAgent& owner, UIBase& father, const Design& design, const char* medal);

    virtual void playScore(Done done) = 0; // the medal's answer to new points
    void playMedal(const char* motion, Done done);
    void endMedal();            // the motion under way counts as played
    void show(double progress); // at once

private:
    UIBase& part(const char* kind, const char* end = "") const;
    void light(double fill, bool atOnce);

    const Design design_;
    Own<GameAction> flash_;
    std::array<std::shared_ptr<::Sprite>, 3> marks_;
    std::array<bool, 3> lit_{};
    double glowHome_;
    Timer stretching_, filling_, glowing_;
    Done medalEnd_;
    int round_ = 0;
};

class Widget_titleFamousScore : public ScoreBar {
public:
    Widget_titleFamousScore(RtAgent& owner, UIBase& father);
    void initScoreBar(double progress) { show(progress); } // a level that goes on

private:
    void playScore(Done done) override { playMedal("done", std::move(done)); }
};

// Its medal says whose points these are: the player's, or those of a demonstration.
class Widget_titleMasterScore : public ScoreBar {
public:
    Widget_titleMasterScore(RtAgent& owner, UIBase& father, bool isVideo);
    void playMtoP(Done done); // a demonstration begins
    void playPtoM(Done done); // and ends; nobody can touch anything meanwhile

private:
    void playScore(Done done) override;
    void turn(const char* motion, const char* stays, Done done);

    const bool isVideo_;
    bool isTurning_ = false;
    InputLock lock_;
};

// Above the balls that a special level asks for.
class Widget_titleFamousSpecialTarget : public GameWidget {
public:
    Widget_titleFamousSpecialTarget(RtAgent& owner, UIBase& father)
        : GameWidget(owner, "unit_famousSpecialTarget", father) {}
};
