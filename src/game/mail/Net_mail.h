#pragma once

#include <string>
#include <vector>

#include "game/reward/Reward.h"
#include "shell/GameNet.h"

// A message of the house, often with something in it.
struct Mail {
    explicit Mail(const Record& record);

    Record id; // as the server writes it
    std::string title, desc, time;
    std::string icon; // a frame of the sheet of mail icons
    bool del = false; // goes once its reward has been taken
    std::vector<Reward> reward;
};

// The mailbox's requests. Callbacks get the error first and then the reply's `data`.
class Net_mail : public GameNet {
public:
    void updateMailList(Answer callback); // {mailList}
    // The rewards come into the player's holdings whether or not the caller still stands.
    void getMailReward(const Record& id, Answer callback);
};
