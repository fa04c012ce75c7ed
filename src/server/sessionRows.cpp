#include <algorithm>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <utility>

#include "host/Digest.h"
#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

namespace {

constexpr double pause = 1; // before somebody who makes many accounts, or guesses, is heard again

Record accountOf(const Player& player) {
    return Record::table({{"uid", player.uid}, {"sid", player.record["sid"]}});
}

// A closed game's last words may come after the next game has begun.
bool isLate(const Link& link, const Player& player) {
    const Link* now = link.server.linkOf(player);
    return now && now->number > link.number;
}

Record signIn(Link& link, Player& player) {
    if (isLate(link, player)) return refuse(wrongPassword);
    link.server.signIn(link, player);
    return accountOf(player);
}

// Links that wait for their turn, in the order in which they came. Some have theirs at once, the others one
// after each pause. Whoever hangs up takes none.
class Queue {
public:
    explicit Queue(double pause, int atOnce = 0) : pause_(pause), ahead_(atOnce * pause) {}

    void await(Link& link, const std::function<void()>& enter) {
        waiting_.push_back(link.agent().guard([enter](bool& isHere) {
            isHere = true;
            enter();
        }));
        if (!next_.active()) admit(link.server);
    }

private:
    void admit(GameServer& server) {
        while (!waiting_.empty() && busyUntil_ <= server.now() + ahead_) {
            const auto enter = std::move(waiting_.front());
            waiting_.pop_front();
            bool isHere = false;
            enter(isHere);
            if (isHere) busyUntil_ = std::max(busyUntil_, server.now()) + pause_;
        }
        if (waiting_.empty()) return;
        next_ = server.agent().wait(busyUntil_ - ahead_ - server.now(), [this, &server] { admit(server); });
    }

    const double pause_, ahead_;
    double busyUntil_ = 0;
    std::deque<std::function<void(bool& isHere)>> waiting_;
    Timer next_;
};

// Whoever makes many accounts waits for each, however many links that takes.
struct Queues {
    static constexpr double reckoning = 0.1;
    Queue newcomers{pause, 5}, passwords{reckoning};
};

// What clients send for a password opens the account: only what can't be turned back into it is kept. That is
// slow to reckon, so it happens beside the game, for one link after the other.
void withPasswordKey(Queues& queues, Link& link, const Record& args,
                     const std::function<void(const std::string& key)>& use) {
    const std::string name = args["userName"].text(), password = args["password"].text();
    queues.passwords.await(link, [&link, name, password, use] {
        auto key = std::make_shared<std::future<std::string>>(
            std::async(std::launch::async, slowDigest, password, name));
        link.server.agent().wait(Queues::reckoning,
                                 [key, use = link.agent().guard(use)]() mutable { use(key->get()); });
    });
}

void registerUser(Queues& queues, Link& link, const Record& args, const Commands::Answer& answer) {
    constexpr size_t longest = 128;
    const std::string name = args["userName"].text(), password = args["password"].text();
    if (name.empty() || std::max(name.size(), password.size()) > longest || !args["password"].isText())
        return answer(refuse(wrongPassword));
    withPasswordKey(queues, link, args, [&, name, answer](const std::string& key) {
        queues.newcomers.await(link, [&link, name, key, answer] {
            if (link.server.findBy("userName", name)) return answer(refuse(nameTaken));
            Player& player = link.server.create();
            player.record.set("userName", name).set("passwordKey", key);
            answer(Record::table({{"sid", player.record["sid"]}}));
        });
    });
}

void loginUserPass(Queues& queues, Link& link, const Record& args, const Commands::Answer& answer) {
    const Record name = args["userName"].text();
    withPasswordKey(queues, link, args, [&link, name, answer](const std::string& key) {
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
    if (!player || isLate(link, *player)) return refuse(wrongPassword);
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
    auto queues = std::make_shared<Queues>();
    for (const char* cmd : {"user.guest", "user.relogin"})
        commands.addOpen(cmd, [queues](Link& link, const Record& args, Commands::Answer answer) {
            if (Player* player = link.server.findBy("sid", args["sid"])) return answer(signIn(link, *player));
            queues->newcomers.await(link, [&link, answer] { answer(signIn(link, link.server.create())); });
        });
    commands.addOpen("user.register", [queues](Link& link, const Record& args, Commands::Answer answer) {
        registerUser(*queues, link, args, answer);
    });
    commands.addOpen("user.loginUserPass", [queues](Link& link, const Record& args, Commands::Answer answer) {
        loginUserPass(*queues, link, args, answer);
    });
    commands.addOpen("conn.resume", resume);
}

} // namespace server
