#include "game/moudleList.h"

#include "game/cabinet/Logic_changeCue.h"
#include "game/cabinet/Logic_cue.h"
#include "game/checkin/Logic_signIn.h"
#include "game/club/Logic_clubGame.h"
#include "game/club/Logic_clubReady.h"
#include "game/famous/FamousReadyTest.h"
#include "game/famous/Logic_famousGameNormal.h"
#include "game/famous/Logic_famousGameSpecial.h"
#include "game/famous/Logic_famousReadyTest.h"
#include "game/famous/peak/Logic_peakChallengeGameTest.h"
#include "game/famous/peak/Logic_peakReadyTest.h"
#include "game/guide/Logic_guideClub.h"
#include "game/guide/Logic_guideClubGame.h"
#include "game/guide/Logic_guideHitBall.h"
#include "game/guide/Logic_guideMasterGame.h"
#include "game/guide/Logic_guideMasterReady.h"
#include "game/ladder/Logic_ladderGame.h"
#include "game/ladder/Logic_ladderReady.h"
#include "game/lobby/Logic_main.h"
#include "game/master/Logic_masterPlay.h"
#include "game/master/Logic_masterReady.h"
#include "game/master/Logic_masterVideo.h"
#include "game/start/CreateRole.h"
#include "game/start/FirstLoading.h"
#include "game/start/Logic_generalLoading.h"

// A key without a module says so when it is entered.
std::vector<ModuleEntry> moudleList() {
    return {
        {"login", {}},

        {"firstLoading", enter<FirstLoading>},
        {"generalLoading", enter<Logic_generalLoading>},
        {"createRole", enter<CreateRole>},

        {"main", enter<Logic_main>},
        {"signIn", enter<Logic_signIn>},

        {"guideHitBall", enter<Logic_guideHitBall>},
        {"guideClub", enter<Logic_guideClub>},
        {"guideClubGame", enter<Logic_guideClubGame>},
        {"guideMasterReady", enter<Logic_guideMasterReady>},
        {"guideMasterGame", enter<Logic_guideMasterGame>},

        {"clubReady", enter<Logic_clubReady>},
        {"clubGame", enter<Logic_clubGame>},
        {"ladderReady", enter<Logic_ladderReady>},
        {"ladderGame", enter<Logic_ladderGame>},
        {"leagueReady", {}},
        {"leagueGame", {}},

        {"cueBox", enter<Logic_cue>},
        {"cueChange", enter<Logic_changeCue>, true},

        {"masterReady", enter<Logic_masterReady>},
        {"masterNormal", enter<Logic_masterPlay>},
        {"masterNormalVideo", enter<Logic_masterVideo>, true},
        {"masterKBall", enter<Logic_masterPlay>},
        {"masterKBallVideo", enter<Logic_masterVideo>, true},

        {"famousReady", enter<Logic_famousReadyTest>},
        {"famousReadyTest", enter<FamousReadyTest>},
        {"famousGameNormal", enter<Logic_famousGameNormal>},
        {"famousGameSpecial", enter<Logic_famousGameSpecial>},
        {"peakReady", enter<Logic_peakReadyTest>},
        {"peakGame", enter<Logic_peakChallengeGameTest>},
    };
}
