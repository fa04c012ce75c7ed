#pragma once

#include <optional>

#include "session/Session.h"
#include "shell/Dialog_mainFrame.h"
#include "shell/GameWidget.h"
#include "toolkit/gameui/SwitchGroup.h"

// The player's options. Each choice is kept at once in the record "option" of the account: {music, sound,
// click, notification, powerBarPos, slideSpeed}.
class Widget_option : public GameWidget {
public:
    Widget_option(RtAgent& owner, UIBase& father);

    using Version = Session::Version;
    void setVersion(const Version& client, const Version& server, const Version& pool);
    void setNickName(const std::string& name);

private:
    void addToggle(const std::string& key, const char* event, std::function<void(bool on)> apply = {});
    void showToggle(const std::string& key, bool on);
    // A row of switches for the values from 1 on, each with its word for the statistics.
    using Choices = std::vector<std::pair<const char*, const char*>>;
    void addChoice(std::optional<SwitchGroup>& group, const char* key, int standard, const Choices& choices,
                   const char* event);
    void leaveGame();

    std::optional<SwitchGroup> powerBarPos_, slideSpeed_;
};

// The options as a pop-up. Nobody holds it: stand<Dialog_option>().
class Dialog_option : public Dialog_mainFrame {
public:
    Dialog_option();

private:
    void askVersion();
    Own<Widget_option> optionWidget_;
};
