#include <algorithm>
#include <string>

#include "host/Digest.h"
#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

namespace {

Record signIn(Link& link, Player& player) {
    link.server.signIn(link, player);
    return Record::table({{"uid", player.uid}, {"sid", player.record["sid"]}});
}

// A guest's account is open to whoever holds its session id. Everybody else starts anew: a guest who were
// refused could never sign in again.
Record relogin(Link& link, const Record& args) {
    Player* player = link.server.findBy("sid", args["sid"]);
    return signIn(link, player ? *player : link.server.create());
}

// What clients send for a password opens the account: only what can't be turned back into it is kept.
std::string passwordKey(const Record& args) {
    return slowDigest(args["password"].text(), args["userName"].text());
}

Record registerUser(Link& link, const Record& args) {
    constexpr size_t longest = 128;
    const std::string name = args["userName"].text(), password = args["password"].text();
    if (name.empty() || std::max(name.size(), password.size()) > longest || !args["password"].isText())
        return refuse(wrongPassword);
    if (link.server.findBy("userName", args["userName"])) return refuse(nameTaken);
    Player& player = link.server.create();
    player.record.set("userName", args["userName"]);
    player.record.set("passwordKey", passwordKey(args));
    return Record::table({{"sid", player.record["sid"]}});
}

Record loginUserPass(Link& link, const Record& args) {
    Player* player = link.server.findBy("userName", args["userName"]);
    if (!player || player->record["passwordKey"] != passwordKey(args)) return refuse(wrongPassword);
    return signIn(link, *player);
}

Record resume(Link& link, const Record& args) {
    Player* player = link.server.findBy("sid", args["sid"]);
    if (!player) return refuse(wrongPassword);
    link.server.signIn(link, *player, true);
    return Record::table({{"uid", player->uid}});
}

} // namespace

void addSessionRows(Commands& commands) {
    commands.addOpen("ping", [](Link& link, const Record&) {
        return Record::table({{"ok", true}, {"link", link.number}});
    });
    commands.addOpen("service.serverStartRemainTime", [](Link& link, const Record&) {
        return data(Record::table({{"isServerStart", link.server.isServerStart},
                                   {"serviceStartTime", link.server.serviceStartTime}}));
    });
    commands.addOpen("version.getVersion", [](Link&, const Record&) {
        return data(Record::table({{"major", 0}, {"minor", 1}, {"patch", 0}, {"build", 100}}));
    });
    commands.addOpen("user.guest",
                     [](Link& link, const Record&) { return signIn(link, link.server.create()); });
    commands.addOpen("user.relogin", relogin);
    commands.addOpen("user.register", registerUser);
    commands.addOpen("user.loginUserPass", loginUserPass);
    commands.addOpen("conn.resume", resume);
}

} // namespace server
