#pragma once

// The program's own texts by what they say. Their words stand in data/templateData/global/.

namespace toasts { // pushTips: for `toast`
inline constexpr const char *friendAsked = "101018", *notOpen = "102001", *noGems = "102002",
                            *notWon = "102005", *cueLevelFirst = "102006", *bestPart = "102007",
                            *notYourCue = "102008", *noChips = "102009", *partsLater = "102010",
                            *gemsLater = "102011", *signedIn = "102012", *levelDone = "103001",
                            *fewPoints = "103002", *claimed = "103003", *noResets = "103005",
                            *chestLater = "103006", *levelsFirst = "199001";
} // namespace toasts

namespace questions { // frameIcon: for `Dialog_frameIcon`
inline constexpr const char *buyVideo = "301003", *buyLives = "301004", *buyLife = "301005",
                            *giveUp = "301007", *restart = "301008", *leaveLevel = "301009",
                            *resetLevels = "301010", *changeTask = "301011", *refreshGoods = "301012",
                            *buy = "301013", *deleteFriend = "301017", *leaveTable = "301018";
} // namespace questions

namespace referee { // refreeTips; the fouls come from the server
inline constexpr int youBreak = 101001, opponentBreaks = 101002, yourTurn = 101003, opponentsTurn = 101004,
                     yourSpots = 101005, yourStrips = 101006, eightIsBack = 101007, won = 104001,
                     lost = 104002, cutOff = 104003, noOpponent = 104004, opponentOffline = 201001,
                     opponentOnline = 201002, wrongBall = 301001, reconnecting = 401001, resumed = 401002,
                     noPot = 501001, cueBallPotted = 501002, tooLate = 501003;
} // namespace referee
