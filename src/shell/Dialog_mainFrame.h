#pragma once

#include <functional>
#include <string>

#include "shell/GameDialog.h"

// The base of the pop-ups that share a large frame: an icon and a title over a list. They fill
// "ver_mainFrame", "hor_mainFrame" or a container of it, and show themselves.
class Dialog_mainFrame : public GameDialog {
public:
    // Of the dialogs' sheet: "option" takes its icon_title_option and text_title_option.
    explicit Dialog_mainFrame(const std::string& title);

    Event<> evClose; // the close button; its listener hides the dialog
    void dialogShow(std::function<void()> done = {});
    void dialogHide(std::function<void()> done = {}); // and removes it
};
