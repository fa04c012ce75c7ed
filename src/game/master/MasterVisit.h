#pragma once

#include "host/Event.h"

// What lasts from one level of the master road to the next, as long as the game runs:
// `theOrNew<MasterVisit>()`.
struct MasterVisit {
    // Since the last pass: levels lost or begun anew, and those begun anew. The coach answers with help.
    int failedTimes = 0, refreshTimes = 0;
    // A demonstration has ended. True: the player goes on from its result, not in the level under it.
    Event<bool> evVideoOver;
};
