#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/tasks/Net_task.h"
#include "shell/GameAction.h"
#include "shell/GameDialog.h"
#include "shell/GameWidget.h"
#include "toolkit/gameui/SwitchGroup.h"

// A task in the list.
class Widget_task : public GameWidget {
public:
    Widget_task(RtAgent& owner, UIBase& father, const Task& task);
    Event<> evGet, evGo; // to take the reward; to go where it is done

private:
    void showProgress(const Task& task);
};

// A box on the liveness bar.
class Widget_taskBox : public GameWidget {
public:
    Widget_taskBox(RtAgent& owner, UIBase& father, int position, Liveness::Box state);
    Event<> evGet;

private:
    Own<GameAction> motion_;
};

// The daily tasks with their liveness, and the main ones. It waits unseen for both lists, and asks for them
// again when they may have changed.
class Dialog_task : public GameDialog {
public:
    explicit Dialog_task(TaskKind tab = TaskKind::daily);
    void dialogHide(std::function<void()> done = {});

    // Where a task is done, such as "club". Its owner hides the dialog and goes there, or says why not.
    Event<const std::string&> evGo;

private:
    using Rows = std::vector<Own<Widget_task>>;
    void listenToTabs(TaskKind tab);
    void getTasks();
    void tasksCame(const Record& daily, const Record& main);
    void showTasks(TaskKind kind);
    void fillTasks(TaskKind kind);
    void showLiveness();
    void take(TaskKind kind, const Task& task);
    void openBox(int position);
    Rows& rows(TaskKind kind) { return kind == TaskKind::daily ? dailyRows_ : mainRows_; }

    Record daily_, main_; // the tasks' entries
    Liveness liveness_;
    Rows dailyRows_, mainRows_;
    std::vector<Own<Widget_taskBox>> boxes_;
    std::optional<SwitchGroup> tabs_;
    Timer bar_;
    bool isShown_ = false;
};
