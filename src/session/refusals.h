#pragma once

namespace refusals {

// The numbers with which the server refuses. Clients know some of them and tell their player why.
constexpr int cancelled = 21001, noMatch = 21006, notYourTurn = 21007, badMessage = 21008; // matches
constexpr int nothingToSettle = 21101, settleFirst = 21102; // weeks of the ladder
constexpr int noSuchGuide = 120101;
constexpr int notOwned = 130101, noSuchPart = 130102, wrongQuality = 130103, tooFewPieces = 130104,
              levelCap = 130105, tooFewChips = 130106, partsNotReady = 130107;
constexpr int tooFewGems = 160201, notForSale = 160202;
constexpr int unknownPlayer = 170101, yourself = 170102, friendAlready = 170103, askedAlready = 170104,
              noFriend = 170105, nothingSaid = 170106, saidTooMuch = 170107, saidTooSoon = 170108;
constexpr int noSuchMail = 170201;
constexpr int notYet = 170301;  // a reward that isn't earned, or was given already
constexpr int notDone = 170302; // a club's task
constexpr int notOpen = 210301, noVideo = 210303, badReport = 210304, noReset = 210401; // levels
constexpr int nameTaken = 301601, wrongPassword = 301701;                               // accounts
constexpr int nicknameTaken = 310201, tooFewGemsToRename = 310205, renamedThisWeek = 310206,
              namedAlready = 310207;
constexpr int signedInToday = 310301;
constexpr int notAllowed = 990101;

} // namespace refusals
