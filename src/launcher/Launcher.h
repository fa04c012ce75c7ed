#pragma once

#include <string>

#include "host/Event.h"
#include "host/NativeUi.h"
#include "host/Own.h"
#include "host/Record.h"
#include "host/RtAgent.h"
#include "toolkit/gameui/Action.h"
#include "toolkit/gameui/Symbols.h"
#include "toolkit/gameui/UIBase.h"

// A small animation of the login screen that runs in a loop while it is shown.
class LauncherLoop : public Removable {
public:
    LauncherLoop(RtAgent& owner, UIBase& father, const std::string& name);
    void show();
    void hide();
    void remove() override;

private:
    std::string name_;
    gameui::Symbols symbols_;
    Own<UIBase> root_;
    Own<gameui::Action> action_;
};

// The login screen as the player sees it; what a tap leads to is up to the listeners.
class Launcher : public Removable {
public:
    // The channel decides which button stands there, and whether name and password are asked for.
    Launcher(RtAgent& owner, std::string channel, std::string userName);
    void remove() override;

    Event<const std::string&, const std::string&> evLogin; // with name and password
    Event<> evCloseNotice, evDoor;

    void reset(); // the way to sign in, as at first
    void conecting(bool on);
    void setLoginUserPassTips(const Record& error);

    void showNotice();
    void showServerStartNotice(const Record& time); // year, month from 0, day, hour, minute, second
    void noticeOut(std::function<void()> callback);

    void showUpdate();
    void setDownloadCount(int count) { downloadCount_ = count; }
    void setDownloadDone(int done);

private:
    void showNoticeText(const std::string& text);
    void showFields();
    void hideLogin();
    Own<TextField> field(const std::string& node, const std::string& hint);

    std::string channel_, userName_;
    RtAgent agent_;
    gameui::Symbols symbols_;
    gameui::Selectors selectors_;
    Own<UIBase> scene_;
    Own<gameui::Action> notice_;
    std::string serverStartText_;
    Own<LauncherLoop> tipsAction_, fxAction_;
    Own<TextField> name_, password_;
    int downloadCount_ = 1;
    Listeners listeners_;
};
