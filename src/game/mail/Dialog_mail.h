#pragma once

#include <vector>

#include "game/mail/Net_mail.h"
#include "game/reward/Widget_resultReward.h"
#include "shell/Dialog_mainFrame.h"

// A mail in the list.
class Widget_mail : public GameWidget {
public:
    Widget_mail(RtAgent& owner, UIBase& father, const Mail& mail);
    Event<> evGet, evGo; // to take what is in it; to read it
};

// The mailbox.
class Dialog_mail : public Dialog_mainFrame {
public:
    Dialog_mail();

private:
    void fetch();
    void showList(const Record& list);
    void openMail(const Mail& mail, const char* event);

    std::vector<Mail> mails_;
    std::vector<Own<Widget_mail>> rows_;
};

// A mail, opened. Its button takes what is in it. Nobody holds it.
class Dialog_mailDetalls : public GameDialog {
public:
    Dialog_mailDetalls(const Mail& mail, std::function<void()> taken);

private:
    std::vector<Own<Widget_resultReward>> rewards_;
};
