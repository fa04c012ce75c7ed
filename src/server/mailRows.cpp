#include <algorithm>
#include <string>

#include "server/Commands.h"
#include "server/GameServer.h"
#include "server/drops.h"
#include "server/news.h"

namespace server {

namespace {

Record mail(const Player& player, const char* id, const char* icon, const char* title, const char* desc) {
    return Record::table(
        {{"id", id}, {"title", title}, {"desc", desc}, {"time", player.server.date()}, {"mailIcon", icon}});
}

// Everybody finds a present in the mailbox, and how the house is run.
Record& mailsOf(Player& player) {
    if (player.record.has("mails")) return player.record.at("mails");
    Record present = mail(player, "1", "reward", "老板娘的见面礼",
                          "欢迎来到球房！\n一点小意思，拿去热热身。\n祝你杆杆进球！");
    present.set("del", true);
    for (const char* drop : {"46102148", "56101049", "46103055"})
        present.at("reward").append(rollDrop(player.server, drop));
    Record rules = mail(player, "2", "system", "球房的规矩",
                        "进门是客，输赢都别红脸。\n每天找我签到有礼物，做完任务记得来领奖。\n想再学一遍，点大"
                        "厅左上角的学士帽。");
    player.record.set("mails", Record::list({present, rules}));
    return player.record.at("mails");
}

// Hands over what is in it, once. Only the notices stay.
Record rewardMail(Player& player, const Record& args) {
    Record left = Record::list(), reward = Record::list();
    bool found = false;
    for (Record mail : mailsOf(player).items()) {
        if (mail["id"].text() == args["id"].text() && !found) {
            found = true;
            for (const Record& row : mail["reward"].items()) {
                grant(player, row);
                reward.append(row);
            }
            mail.set("reward", Record()).set("isRead", true);
            if (mail["del"].flag()) continue;
        }
        left.append(mail);
    }
    if (!found) return refuse(noSuchMail);
    player.record.set("mails", left);
    tellNews(player);
    return data(Record::table({{"reward", reward}}));
}

} // namespace

int waitingMails(const Player& player) {
    const auto& mails = player.record["mails"].items();
    return static_cast<int>(
        std::ranges::count_if(mails, [](const Record& mail) { return !mail["isRead"].flag(); }));
}

void addMailRows(GameServer& server) {
    server.commands.add("mail.getMailList", [](Player& player, const Record&) {
        return data(Record::table({{"mailList", mailsOf(player)}}));
    });
    server.commands.add("mail.rewardMail", rewardMail);
    server.evDeed.always([](Player& player, const std::string& deed, const Record&) {
        if (deed == "lobby" && !player.brain) mailsOf(player);
    });
}

} // namespace server
