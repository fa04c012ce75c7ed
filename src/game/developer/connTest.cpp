/*
 * Opens a connection to a game server for testing and reports how it fares. asyncConnect() first
 * asks the gate of the selected server, then enter() connects to the host and port that the gate
 * has named. Callers queue in waiting_ until enter() or failed() empties it, so those who come
 * during an attempt share its outcome. Once connected, beat() pings at intervals and evHeartBeat
 * carries the result to UiList, while Login picks the server. The timer patience_ serves twice,
 * first as the limit for connecting and then as the limit for the answer to a ping.
 */
#include "game/developer/connTest.h"

#include "game/developer/TestNet.h"
#include "host/App.h"
#include "host/Input.h"
#include "host/print.h"
#include "session/gate.h"
#include "shell/GameDirector.h"

namespace connTest {
namespace {

constexpr double patience = 5, heartbeat = 3;
constexpr const char* wifi = "wifi"; // what a desktop counts as

// The arguments are copied into the closure, as the connection may come much later, but cmd is
// kept as a bare pointer and so has to be a string literal or live as long.
void ask(Network& network, const char* cmd, const Record& args, Answered done) {
    network.asyncConnect([cmd, args, done = std::move(done)](Connection* connection, const std::string&) {
        // After a failed attempt done isn't called at all, so a caller can't count on hearing
        // back.
        if (!connection) return;
        connection->sendRequest(
            [done](const Record& reply) {
                printReply(reply, 3);
                if (done) done(reply);
            },
            cmd, args);
    });
}

} // namespace

Network::Network(const BuildConfig& config)
    : agent_(RtAgent::root(), "connTest"), servers_(config.servers), selected_(config.debugcfg.severID) {}

void Network::asyncConnect(Connected done) {
    // On a live connection the callback runs before this method returns; otherwise it runs later.
    if (game_ && game_->isConnected()) return done(game_.get(), "");
    waiting_.push_back(std::move(done));
    if (patience_.active()) return; // it is on its way
    // Started before the gate is asked, because a running timer is also the mark that an attempt
    // is under way.
    patience_ = agent_.wait(patience, [this] { failed("no answer"); });
    // Server numbers start at 1, the vector at 0. A number outside the list makes at() throw.
    gate_ =
        askGate(agent_, servers_.at(selected_ - 1).gate, [this](const Record& message) { enter(message); });
}

void Network::enter(const Record& gateMessage) {
    Connection::Handler handler;
    handler.onDisconnect = [this] {
        heart_.cancel();
        patience_.cancel(); // with the answer to the last beat
        evHeartBeat(lost, wifi);
    };
    game_ = own<Connection>(agent_, gateMessage["host"].text(), uint16_t(gateMessage["port"].integer()),
                            std::move(handler), [this](const std::string& error) {
                                if (!error.empty()) return failed(error);
                                // Left running, the timer would report a failure on a working
                                // connection, and the first beat would take it for an unanswered
                                // ping.
                                patience_.cancel();
                                heart_ = agent_.interval(heartbeat, [this] { beat(); });
                                // The list is emptied before the callbacks run, so one that calls
                                // asyncConnect() again can't change the vector being walked.
                                for (auto& done : std::exchange(waiting_, {})) done(game_.get(), "");
                            });
}

// Both a timeout and a connection error end here. The timer is cancelled first, so that a callback
// that tries again starts a new attempt and doesn't just join the queue.
void Network::failed(const std::string& error) {
    patience_.cancel();
    evHeartBeat(refused, wifi);
    for (auto& done : std::exchange(waiting_, {})) done(nullptr, error);
}

// A beat that isn't answered before the next one says that the line is slow.
void Network::beat() {
    // No second ping goes out while one is pending. If a ping at 0 gets no answer, the beat at 3
    // reports slow, the wait runs out at 5 and the beat at 6 pings again.
    if (patience_.active()) return evHeartBeat(slow, wifi);
    patience_ = agent_.wait(patience, [] {});
    game_->sendRequest(
        [this](const Record& reply) {
            patience_.cancel();
            // A reply with an error ends the wait but doesn't count as a beat.
            if (!reply["err"]) evHeartBeat(none, wifi);
        },
        "ping");
}

void Network::closeConnection() {
    heart_.cancel();
    // Before the first connection there is nothing to close.
    if (game_) game_->close();
}

void login(Network& network, Answered done) {
    ask(network, "test.login", Record::table({{"uid", "*76588"}}), std::move(done));
}
void goal(Network& network, Answered done) {
    ask(network, "goal.start", Record::table(), std::move(done));
}
void guest(Network& network, Answered done) {
    ask(network, "user.guest", Record::table(), std::move(done));
}
void getSid(Network& network, Answered done) {
    ask(network, "test.getSid", Record::table(), std::move(done));
}
// Neither waits for the other's answer. Without a connection both queue up behind the same
// attempt.
void test(Network& network) {
    guest(network);
    getSid(network);
}

Login::Login(Network& network, std::function<void()> onLogin)
    : network_(network), onLogin_(std::move(onLogin)) {
    show();
    listeners_ += the<GameDirector>().evRefreshed.add([this] { // the game's own layers get touches first now
        // Once a server is chosen the stage is gone, and a refresh must not bring it back.
        if (stage_) show();
    });
}

void Login::remove() {
    // The listeners go first, so that no refresh can build the stage again.
    listeners_.clear();
    stage_.reset();
}

void Login::show() {
    stage_ = own<ButtonStage>("connTest/login", Point{240, 58});
    struct Choice {
        const char *label, *said;
        int server; // 0: a heading
    };
    // Static, because the buttons keep references to these entries after show() has returned.
    static constexpr Choice choices[] = {
        {"选择服务器", "选择服务器", 0},     {"跳过(默认服务器)", "跳过", 1},
        {"开发服务器", "开发服务器", 1},     {"测试服务器一", "测试服务器一", 2},
        {"测试服务器二", "测试服务器二", 3}, {"云服务器", "云服务器", 4},
        {"测试服务器三", "开发服务器3", 5},  {"本地服务器", "本地服务器", 6}};
    int row = 0;
    for (const Choice& choice : choices)
        stage_->add({222, 62.0 * ++row}, {{220, 60}, 0.2, 20}, std::string("|cFFFF0D00") + choice.label,
                    [this, &choice] {
                        print("---{}---\n", choice.said);
                        if (choice.server == 0) return;
                        network_.selectServer(choice.server);
                        // Dropped before onLogin_ runs, so a refresh caused by that call doesn't
                        // show the choices again.
                        stage_.reset();
                        if (onLogin_) onLogin_();
                    });
}

UiList::UiList(Network& network) : network_(network) {
    // The order matters: show() fills row 0 as WiFi and row 1 as Mobile. The rows must also exist
    // before the constructor calls show().
    for (const char* name : {wifi, "mobile"}) rows_.push_back({name, nullptr, nullptr});
    listeners_ += network.evHeartBeat.add(
        [this](Network::Error error, const std::string& name) { heard(error, name); });
    listeners_ += the<Input>().evKey.add([this](const KeyInput& input) {
        if (input.down && input.key == "G") show();
    });
    listeners_ += the<GameDirector>().evRefreshed.add([this] { stage_.reset(); });
    show();
}

void UiList::remove() {
    listeners_.clear();
    stage_.reset();
}

void UiList::show() {
    if (stage_) return;
    stage_ = own<ButtonStage>("connTest/uilist", Point{420, 178});
    auto hide = [this] { stage_.reset(); };
    cell(1, "G:关闭指令面板", hide);
    cell(2, "", hide);
    cell(3, "", hide);
    cell(4, "连接", [this] {
        print("==============连接==============\n");
        network_.asyncConnect([](Connection* connection, const std::string& error) {
            print("{}\n", connection ? "连接成功" : "连接出错:" + error);
        });
    });
    cell(5, "");
    cell(6, "断开", [this] {
        print("==============断开========\n");
        network_.closeConnection();
    });
    cell(7, "连接方式");
    cell(8, "网络状态");
    cell(9, "心跳");
    cell(10, "WiFi");
    // The texts are kept so that heard() can change them while the panel is open.
    rows_[0].state = cell(11, "未连接");
    rows_[0].count = cell(12, "0");
    cell(13, "Mobile");
    rows_[1].state = cell(14, "未连接");
    rows_[1].count = cell(15, "0");
}

std::shared_ptr<Text> UiList::cell(int number, const std::string& label, std::function<void()> tapped) {
    // Cells count from 1, three to a row. Cell 5 is the middle of the second row: 222 * 1 - 110 =
    // 112 and 62 * 2 - 30 = 94.
    const Point place{222.0 * ((number - 1) % 3) - 110, 62.0 * ((number + 2) / 3) - 30};
    return stage_->add(place, {{220, 60}, 0.3, 24}, "|cFFFF0DFF" + label, std::move(tapped));
}

// Each counter counts the beats of every network, and shows them when its own one beats.
void UiList::heard(Network::Error error, const std::string& network) {
    static const std::map<int, const char*> texts{{Network::lost, "网络已断开"},
                                                  {Network::slow, "网络不给力，正在重连..."},
                                                  {Network::refused, "连接服务器失败"}};
    for (Row& row : rows_) {
        // Comes before the test for an open panel, so counting goes on while it is closed. Any
        // error sets all counters back to 0.
        row.beats = error == Network::none ? row.beats + 1 : 0;
        if (row.network != network || !stage_) continue;
        row.count->setText(std::to_string(row.beats));
        row.state->setText(error == Network::none ? "|cFFFFFFFF已连接" : texts.at(error));
    }
}

} // namespace connTest
