#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "game/reward/Drop.h"
#include "shell/GameNet.h"

enum class TaskKind { daily, main };

// What is to be done, and what that pays.
struct TaskTemplate {
    static constexpr const char* path = "data.templateData.task.task_";
    explicit TaskTemplate(const Record& record);

    std::string id, name, desc, skip; // skip: where it is done
    int activePoint = 0, num = 1;
    std::string rewardID;
    TextureRecord icon;
};

// One of the player's tasks.
struct Task {
    explicit Task(const Record& entry);
    bool isDone() const { return left <= 0; }

    const TaskTemplate* task;
    int left; // still to do
    bool isReward;
};

// The liveness that daily tasks bring, and the five boxes that it opens.
struct Liveness {
    static constexpr int boxCount = 5;
    enum class Box { locked, claimable, claimed };

    int points = 0;
    std::array<bool, boxCount> opened{};

    Box box(int position) const; // from 1
    double share() const;        // of what the last box asks for, at most 1
    static std::string rewardID(int position);
};

// The tasks' requests. Callbacks get the error first and then the reply's `data`. Rewards come into the
// player's holdings whether or not the caller still stands.
class Net_task : public GameNet {
public:
    void getMainTasks(Answer callback) { ask("task.mainTask", std::move(callback)); }
    void getDailyTasks(Answer callback) { ask("task.dailyTask", std::move(callback)); }
    void getTaskReward(TaskKind kind, const std::string& taskID, Answer callback);
    void getDailyBoxReward(int position, Answer callback);

private:
    void ask(const char* cmd, Answer callback, Record args = {}) {
        sendRequest(withData(std::move(callback)), cmd, std::move(args));
    }
};

namespace Config_task {
// Those that aren't claimed, the finished ones first.
std::vector<Task> getTaskArgs(const Record& entries);
const Drop& getRewardData(const std::string& rewardID); // the first of what it pays
} // namespace Config_task
