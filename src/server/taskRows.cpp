#include <algorithm>
#include <string>

#include "server/Commands.h"
#include "server/GameServer.h"
#include "server/drops.h"
#include "server/news.h"

namespace server {

namespace {

constexpr int boxes = 5;

const Record& global(GameServer& server, const std::string& name) {
    return server.readTemplate("data.templateData.global." + name);
}
const Record& taskOf(GameServer& server, const std::string& id) {
    return server.readTemplate("data.templateData.task.task_" + id);
}

// What a player has done, by kind, is counted twice: for today, and for good.
struct Book {
    const char *name, *command;
};
constexpr Book today{"dailyTasks", "dailyTask"}, forGood{"mainTasks", "mainTask"};

int leftOf(Player& player, const Book& book, const std::string& id) {
    const Record& goal = taskOf(player.server, id)["taskData"];
    const std::string type = goal["type"].text();
    const int done =
        type == "level" ? player.record["lv"].integer() : player.record[book.name]["done"][type].integer();
    return std::max(0, goal["num"].integer() - done);
}

bool isClaimed(const Player& player, const Book& book, const std::string& id) {
    return player.record[book.name]["claimed"][id].flag();
}

Record entryOf(Player& player, const Book& book, const std::string& id) {
    return Record::table(
        {{"id", id}, {"num", leftOf(player, book, id)}, {"isReward", isClaimed(player, book, id)}});
}

Record dailyTasks(Player& player) {
    Record list = Record::list();
    for (const std::string& id : player.server.idsOf("dailyTask")) list.append(entryOf(player, today, id));
    return list;
}

// Each chain shows its first unclaimed task.
Record mainTasks(Player& player) {
    Record list = Record::list();
    for (const Record& chain : global(player.server, "idIndex.mainTask").items())
        for (const Record& id : chain.items()) {
            if (isClaimed(player, forGood, id.text())) continue;
            list.append(entryOf(player, forGood, id.text()));
            break;
        }
    return list;
}

Record pay(Player& player, const std::string& rewardID) {
    const Record rows = grantAll(player, rollReward(player.server, rewardID));
    tellNews(player);
    return data(Record::table({{"reward", rows}}));
}

Record claim(Player& player, const Book& book, const Record& list, const std::string& id) {
    const auto& entries = list.items();
    const auto entry =
        std::ranges::find_if(entries, [&](const Record& one) { return one["id"].text() == id; });
    if (entry == entries.end() || (*entry)["isReward"].flag() || (*entry)["num"].integer() > 0)
        return refuse(notYet);
    Record& kept = player.record.at(book.name);
    kept.at("claimed").set(id, true);
    const Record& task = taskOf(player.server, id);
    kept.set("points", kept["points"].number() + task["basicData"]["activePoint"].number());
    return pay(player, task["reward"][1]["rewardId"].text());
}

Record openBox(Player& player, const Record& args) {
    const int box = args["boxId"].integer();
    const Record& liveness = global(player.server, "liveness");
    Record& kept = player.record.at(today.name);
    if (box < 1 || box > boxes || kept["boxes"][box].flag() ||
        kept["points"].number() < liveness["liveness"][box].number())
        return refuse(notYet);
    for (int i = 1; i <= boxes; ++i) kept.at("boxes").set(i, i == box || kept["boxes"][i].flag());
    return pay(player, liveness["rewardId"][box].text());
}

// How much a deed counts for each kind of task: once for its own, unless it says more here.
Record countOf(const std::string& deed, const Record& facts) {
    if (deed == "match")
        return Record::table(
            {{"match", facts["gaveUp"].flag() ? 0 : 1}, {"win", facts["won"].flag() ? 1 : 0}});
    if (deed == "pot" || deed == "cueLevel") return Record::table({{deed, facts["num"]}});
    if (deed == "praise") return Record::table({{"praise", facts["praise"]}});
    return Record::table({{deed, 1}});
}

void count(Player& player, const std::string& deed, const Record& facts) {
    if (player.brain) return;
    const Record counts = countOf(deed, facts);
    for (const Book& book : {today, forGood}) {
        Record& done = player.record.at(book.name).at("done");
        for (const Record::Field& kind : counts.fields())
            done.set(kind.name(), done[kind.name()].number() + kind.value.number());
    }
    tellNews(player);
}

int finished(const Record& list) {
    return static_cast<int>(std::ranges::count_if(list.items(), [](const Record& entry) {
        return !entry["isReward"].flag() && entry["num"].integer() <= 0;
    }));
}

} // namespace

TaskCounts finishedTasks(Player& player) {
    return {finished(dailyTasks(player)), finished(mainTasks(player))};
}

void tellNews(Player& player) {
    if (player.brain || !player.online()) return;
    const TaskCounts tasks = finishedTasks(player);
    Record news = Record::table({{"day", player.record["day"]},
                                 {"head", Record::table({{"isReadMailNum", waitingMails(player)},
                                                         {"finishDailyTaskNum", tasks.daily},
                                                         {"finishMainTaskNum", tasks.main}})}});
    player.tellVip(news);
    player.push("push.push", std::move(news));
}

void addTaskRows(GameServer& server) {
    Commands& commands = server.commands;
    commands.newDay([](Record& player) { player.set(today.name, Record::table()); });
    commands.add("task.dailyTask", [](Player& player, const Record&) {
        const Record& kept = player.record[today.name];
        Record opened = Record::list();
        for (int box = 1; box <= boxes; ++box) opened.append(kept["boxes"][box].flag());
        return data(Record::table({{"dailyTask", dailyTasks(player)},
                                   {"dailyTaskPoint", kept["points"].number()},
                                   {"dailyTaskRewardNum", opened}}));
    });
    commands.add("task.mainTask", [](Player& player, const Record&) {
        return data(Record::table({{"mainTask", mainTasks(player)}}));
    });
    commands.add("task.dailyTaskReward", [](Player& player, const Record& args) {
        return claim(player, today, dailyTasks(player), args["dailyTaskId"].text());
    });
    commands.add("task.mainTaskReward", [](Player& player, const Record& args) {
        const Record& id = args.has("taskId") ? args["taskId"] : args["taskID"];
        return claim(player, forGood, mainTasks(player), id.text());
    });
    commands.add("task.dailyTaskPointReward", openBox);
    server.evDeed.always(count);
    server.evPresence.always([](Player& player, bool) { tellNews(player); }); // of what happened meanwhile
}

} // namespace server
