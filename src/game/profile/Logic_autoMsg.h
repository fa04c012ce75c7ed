#pragma once

#include "host/Event.h"
#include "host/Record.h"

// How many mails and finished tasks wait for the player, as the server pushes it: `the<Logic_autoMsg>()`. The
// events tell whether there are any: red points follow them.
class Logic_autoMsg {
public:
    Logic_autoMsg();

    enum class Kind { Mail, MTask, DTask, Task }; // main and daily tasks, and both
    // What has been collected no longer counts. Below zero the points stay as they are, until the next push.
    void decreaseAmt(Kind kind, int n = 1);
    void updateStateByHand() const; // tells all four again

    Event<bool> evMail, evMTask, evDTask, evTask;
    Event<> evNewDay; // on the server: what is counted by the day begins anew

private:
    void heard(const Record& push);
    void tell(Kind kind) const;

    int counts_[4] = {}; // by kind
    int day_ = 0;        // the last one that was told
    Listener pushes_;
};
