#include <algorithm>
#include <functional>
#include <future>
#include <memory>
#include <string>

#include "host/Digest.h"
#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

namespace {

constexpr double pause = 1; // before somebody who makes many accounts, or guesses, is heard again

Record accountOf(const Player& player) {
    return Record::table({{"uid", player.uid}, {"sid", player.record["sid"]}});
}

Record signIn(Link& link, Player& player) {
    link.server.signIn(link, player);
    return accountOf(player);
}

// Some newcomers may come at once. Whoever makes many accounts waits for each, however many links that takes.
class Newcomers {
public:
    void admit(Link& link, const std::function<void()>& enter) {
        constexpr double atOnce = 5;
        const double now = link.server.now();
        if (busyUntil_ > now + atOnce * pause)
            return void(link.agent().wait(pause, [this, &link, enter] { admit(link, enter); }));
        busyUntil_ = std::max(busyUntil_, now) + pause;
        enter();
    }

private:
    double busyUntil_ = 0;
};

// What clients send for a password opens the account: only what can't be turned back into it is kept. That is
// slow to reckon, so it happens beside the game, for one link after the other.
void withPasswordKey(Link& link, const Record& args, std::function<void(const std::string& key)> use) {
    constexpr double turn = 0.1;
    const auto isAhead = [&](auto& other) { return other.get() != &link && other->isSigningIn(); };
    const auto ahead = std::ranges::count_if(link.server.links(), isAhead);
    link.agent().wait(double(ahead) * turn, [&link, args, use = std::move(use)] {
        auto key = std::make_shared<std::future<std::string>>(
            std::async(std::launch::async, slowDigest, args["password"].text(), args["userName"].text()));
        link.server.agent().wait(turn, [key, use = link.agent().guard(use)]() mutable { use(key->get()); });
    });
}

void registerUser(Newcomers& newcomers, Link& link, const Record& args, Commands::Answer answer) {
    constexpr size_t longest = 128;
    const std::string name = args["userName"].text(), password = args["password"].text();
    if (name.empty() || std::max(name.size(), password.size()) > longest || !args["password"].isText())
        return answer(refuse(wrongPassword));
    withPasswordKey(link, args, [&, name, answer = std::move(answer)](const std::string& key) {
        newcomers.admit(link, [&link, name, key, answer] {
            if (link.server.findBy("userName", name)) return answer(refuse(nameTaken));
            Player& player = link.server.create();
            player.record.set("userName", name).set("passwordKey", key);
            answer(Record::table({{"sid", player.record["sid"]}}));
        });
    });
}

void loginUserPass(Link& link, const Record& args, Commands::Answer answer) {
    const Record name = args["userName"].text();
    withPasswordKey(link, args, [&link, name, answer = std::move(answer)](const std::string& key) {
        Player* player = link.server.findBy("userName", name);
        if (!player || player->record["passwordKey"] != key)
            return void(link.agent().wait(pause, [answer] { answer(refuse(wrongPassword)); }));
        // A device from before that gets its line back can't take the player away from this one.
        player->record.set("sid", link.server.newSession());
        answer(accountOf(*player));
        link.server.signIn(link, *player);
    });
}

Record resume(Link& link, const Record& args) {
    Player* player = link.server.findBy("sid", args["sid"]);
    if (!player) return refuse(wrongPassword);
    // A closed game's last words may come after the next game has begun.
    if (const Link* now = link.server.linkOf(*player); now && now->number > link.number)
        return refuse(wrongPassword);
    player->heard(args["heard"].number());
    link.server.signIn(link, *player, true);
    return Record::table({{"uid", player->uid}});
}

} // namespace

void addSessionRows(Commands& commands) {
    commands.addOpen("ping", [](Link& link, const Record& args) {
        if (link.player) link.player->heard(args["heard"].number());
        return Record::table({{"ok", true}, {"link", link.number}});
    });
    commands.addOpen("service.serverStartRemainTime", [](Link& link, const Record&) {
        return data(Record::table({{"isServerStart", link.server.isServerStart},
                                   {"serviceStartTime", link.server.serviceStartTime}}));
    });
    commands.addOpen("version.getVersion", [](Link&, const Record&) {
        return data(Record::table({{"major", 0}, {"minor", 1}, {"patch", 0}, {"build", 100}}));
    });
    // A guest's account is open to whoever holds its session id. Everybody else starts anew: a guest who were
    // refused could never sign in again.
    auto newcomers = std::make_shared<Newcomers>();
    for (const char* cmd : {"user.guest", "user.relogin"})
        commands.addOpen(cmd, [newcomers](Link& link, const Record& args, Commands::Answer answer) {
            if (Player* player = link.server.findBy("sid", args["sid"])) return answer(signIn(link, *player));
            newcomers->admit(link, [&link, answer] { answer(signIn(link, link.server.create())); });
        });
    commands.addOpen("user.register", [newcomers](Link& link, const Record& args, Commands::Answer answer) {
        registerUser(*newcomers, link, args, std::move(answer));
    });
    commands.addOpen("user.loginUserPass", loginUserPass);
    commands.addOpen("conn.resume", resume);
}

} // namespace server
