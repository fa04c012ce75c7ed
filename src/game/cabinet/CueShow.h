#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "game/cue/Cue.h"
#include "host/Event.h"
#include "host/Pictures.h"
#include "shell/GameAction.h"

// A cue to look at: the whole of it, or close by one of its slots, whose parts can move apart. It shows what
// its last clip has left; a clip that starts while another runs ends that one, and the way that it was part
// of, without their callbacks.
class CueShow : public GameAction {
public:
    using Done = std::function<void()>;
    CueShow(UIBase& father, Cue::Ptr cue);

    void cueShow(Done done = {}) { clip("fadein", std::move(done)); }
    void cueHide(Done done = {}) { clip("fadeout", std::move(done)); }
    void cueWait(Done done = {}) { clip("wait", std::move(done)); }     // light runs along the cue
    void cueRotateIn(Done done = {}) { turn("in", std::move(done)); }   // from the first slot to the whole
    void cueRotateOut(Done done = {}) { turn("out", std::move(done)); } // and back
    void openCuePart(int slot, Done done = {});
    void closeCuePart(int slot, Done done = {});
    void moveCue(int from, int to, Done done = {}); // past all slots between
    // Of the slot that is open: ferrule or tip.
    void moveOutCuePart(int slot, Done done = {});
    void moveInCuePart(int slot, Done done = {});

    // Closes what is open, goes to that slot, and opens it or leaves it closed. Asked again on the way, it
    // goes on to the new one from where it is, and forgets the earlier `done`.
    void lookAt(int slot, bool open, Done done = {});
    bool isStill() const { return !onTheWay_; }
    Event<int> evOpen; // that slot begins to open

    void changeEquip(int slot, const Equip& part);
    void changeCue(Cue::Ptr cue, Done done = {}); // its parts stay as they are

private:
    void clip(const std::string& name, Done done);
    void turn(const char* name, Done done);
    void drawBody();
    void goOn(bool starting = false);

    Cue::Ptr cue_;
    std::vector<std::shared_ptr<Picture>> body_;
    std::array<std::vector<std::shared_ptr<Picture>>, Cue::slots> parts_;

    int slot_ = 1; // that it looks at
    bool open_ = false, onTheWay_ = false;
    struct {
        int slot = 1;
        bool open = false;
        Done done;
    } wish_;
};
