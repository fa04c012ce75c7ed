#pragma once

#include <functional>
#include <string>

#include "shell/GameDialog.h"

// A guide as a short book of pictures. It can be closed on its last page only.
class Dialog_guideInstructions : public GameDialog {
public:
    explicit Dialog_guideInstructions(const std::string& guideId, std::function<void()> done = {});
    void dialogHide();
    void setInfo(Record info) { info_ = std::move(info); }

private:
    void turn(int pages);

    Record info_;
    std::function<void()> done_;
    int page_ = 1;
};
