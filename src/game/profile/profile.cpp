#include "game/profile/profile.h"

#include "game/cue/Net_cue.h"
#include "game/cue/Net_equip.h"
#include "game/profile/UserInfo.h"

void addProfile(App& app) {
    app.add<UserInfo>();
    app.add<Net_equip>();
    app.add<Net_cue>();
}
