#pragma once

#include "shell/GameDialog.h"

// The sign over everything while the client waits for the server.
class Dialog_conectTips : public GameDialog {
public:
    Dialog_conectTips() : GameDialog("pop_connect") {}
    void conecting();
    void conectEnd();

private:
    bool playing_ = false;
};
