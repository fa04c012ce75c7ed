#pragma once

#include <functional>
#include <string>
#include <vector>

#include "shell/GameDialog.h"
#include "shell/texts.h"

// A toast: a framed text that goes after three seconds, or when it is tapped. Nobody holds it; see `toast`.
class Dialog_pushTips : public GameDialog {
public:
    explicit Dialog_pushTips(const Record& tips); // {text, width, height}
    void dialogHide(std::function<void()> done = {});

protected:
    Dialog_pushTips(const Record& tips, double delay);
};

// Says one of the program's own texts; the arguments fill its placeholders:
//     toast(toasts::notOpen);
void toast(const std::string& id, const std::vector<Record>& arguments = {});
// The toast that stands goes: it has nothing to say about what comes now.
void endToast();
bool isToastShown();
