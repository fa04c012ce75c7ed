#pragma once

#include <functional>
#include <string>

#include "host/NativeUi.h"
#include "shell/GameDialog.h"

// Lets the player choose a name: the first one is free, another one costs gems. Nobody holds it:
//     stand<Dialog_setNickName>(Dialog_setNickName::Mode::rename, [] { ... });
class Dialog_setNickName : public GameDialog {
public:
    enum class Mode { first, rename };
    // Calls back when it has closed, with a new name or without one.
    explicit Dialog_setNickName(Mode mode, std::function<void()> closed = {});
    void remove() override;
    void dialogHide();

private:
    void setTipsInfo(const std::string& text);
    void submit();

    const Mode mode_;
    double price_ = 0;
    std::function<void()> closed_;
    Own<TextField> field_;
    bool asking_ = false;
};
