#pragma once

#include <functional>

#include "shell/GameDialog.h"

// A toast: a framed text that goes after three seconds, or when it is tapped. Nobody holds it:
//     stand<Dialog_pushTips>(Config_dialog::getPushTipsData("102001"));
class Dialog_pushTips : public GameDialog {
public:
    explicit Dialog_pushTips(const Record& tips); // {text, width, height}
    void dialogHide(std::function<void()> done = {});

protected:
    Dialog_pushTips(const Record& tips, double delay);

private:
    void close();
    Timer closing_;
    bool leaving_ = false;
};
