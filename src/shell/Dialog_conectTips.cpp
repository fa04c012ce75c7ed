#include "shell/Dialog_conectTips.h"

void Dialog_conectTips::conecting() {
    root().show();
    if (!std::exchange(playing_, true)) action().timeline().repeatAction("act_connect");
}

void Dialog_conectTips::conectEnd() {
    root().hide();
    if (std::exchange(playing_, false)) action().timeline().finish();
}
