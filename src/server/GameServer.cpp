#include "server/GameServer.h"

#include <fmt/chrono.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <random>
#include <stdexcept>
#include <utility>

#include "host/App.h"
#include "host/Loop.h"
#include "host/print.h"
#include "server/house.h"
#include "server/news.h"

namespace server {

namespace {

// For the ports, the update server, and the files that are read and written meanwhile.
constexpr size_t ownHandles = 64;

constexpr int firstUid = 100001;
constexpr const char* numbersFile = "@data://numbers.rec";

size_t mostHandles() {
    rlimit limit{};
    return ::getrlimit(RLIMIT_NOFILE, &limit) == 0 ? size_t(limit.rlim_cur) : 256;
}

bool isJustBefore(int day, int other) {
    constexpr int most = 2;
    return day < other && other <= day + most;
}

} // namespace

GameServer::GameServer(const Options& options)
    : random(options.seed ? options.seed : std::random_device()()),
      mostLinks(std::max(mostHandles(), 2 * ownHandles) - ownHandles),
      agent_(RtAgent::root(), "game server"),
      firstIsGM_(options.firstIsGM),
      files_({}, options.folder),
      gate_(options.gatePort),
      game_(options.gamePort),
      lastNumber_(std::max(int64_t(clock()) * 1000, int64_t(files_.readOwn(numbersFile)["taken"].number()))),
      lastTaken_(lastNumber_) {
    addSessionRows(commands);
    addProfileRows(*this);
    for (auto add : {addCueRows, addCheckinRows, addGuideRows, addMasterRows, addFamousRows, addLadderRows,
                     addShopRows, addRechargeRows, addGmRows})
        add(commands);
    addClubRows(*this);
    for (auto add : {addFriendRows, addMailRows, addRankRows, addTaskRows}) add(*this);
    addMatchRows(*this);
    for (auto* socket : {&gate_, &game_})
        if (!socket->isOpen()) throw std::runtime_error("game server: " + socket->error());
    load();
    house_ = makeHouse(*this);
    evPresence.always([](Player& player, bool isHere) {
        if (!isHere) player.forgetLater();
    });
    agent_.everyFrame([this](double, double) { frame(); });
    agent_.interval(1, [this] {
        for (auto& link : links_)
            if (link->player && beginDay(*link->player)) tellNews(*link->player);
    });
    constexpr double pause = 0.05; // the disk is slow: nobody waits while a crowd is stored
    agent_.interval(pause, [this] { saveNext(); });
}

GameServer::~GameServer() {
    for (auto& [uid, player] : players_) save(*player);
}

void GameServer::frame() {
    acceptAll();
    for (auto& link : gateLinks_) link->frameOfGate();
    std::erase_if(gateLinks_, [](auto& link) { return !link->isOpen(); });

    constexpr double most = 0.005; // seconds of work for all their requests; the last one may take longer
    double work = most;
    size_t heard = 0;
    for (size_t i = 0; i < links_.size(); ++i) {
        if (work > 0) heard = i + 1;
        double share = std::min(work, most / double(links_.size())); // a crowd that floods leaves room
        work -= share;
        links_[i]->frame(share);
        work += share;
    }
    // Whoever had no time comes first in the next frame.
    std::rotate(links_.begin(), links_.begin() + std::ptrdiff_t(heard), links_.end());
    std::vector<Player*> left;
    std::erase_if(links_, [&](auto& link) {
        if (!link->isOpen() && link->player) left.push_back(link->player);
        return !link->isOpen();
    });
    for (Player* player : left)
        if (!player->online()) evPresence(*player, false);
}

// When all handles are taken, the oldest connection on which nobody is signed in makes room. A player may
// read the login notice for as long as they like.
bool GameServer::makeRoom() {
    Link* oldest = nullptr;
    size_t open = 0;
    for (auto* links : {&gateLinks_, &links_})
        for (auto& link : *links) {
            open += link->isOpen();
            if (link->isOpen() && !link->player && (!oldest || link->number < oldest->number))
                oldest = link.get();
        }
    if (open < mostLinks) return true;
    if (oldest) oldest->close();
    return oldest != nullptr;
}

void GameServer::acceptAll() {
    Socket socket;
    while (gate_.accept(socket)) {
        if (faults.away || !makeRoom()) continue;
        auto& link = gateLinks_.emplace_back(std::make_unique<Link>(*this, std::move(socket), nextNumber()));
        link->send(faults.gate
                       ? faults.gate
                       : Record::table({{"cmd", "gate"}, {"host", "127.0.0.1"}, {"port", game_.port()}}));
    }
    while (game_.accept(socket))
        if (!faults.away && makeRoom())
            links_.push_back(std::make_unique<Link>(*this, std::move(socket), nextNumber()));
}

void GameServer::dropLinks() {
    for (auto& link : links_) link->close();
}

// Many are taken at once, so that the disk is seldom asked. The clock alone would give some again after it
// was put back, or after two starts in one second.
int64_t GameServer::nextNumber() {
    if (lastNumber_ == lastTaken_) {
        lastTaken_ += 100'000;
        const Record taken = Record::table({{"taken", lastTaken_}});
        if (const std::string error = files_.write(numbersFile, writeRecord(taken)); !error.empty())
            print(stderr, "{}: {}\n", numbersFile, error);
    }
    return ++lastNumber_;
}

double GameServer::clock() const {
    using namespace std::chrono;
    const auto now = system_clock::now() + hours(8) + days(daysAhead);
    return std::floor(duration<double>(now.time_since_epoch()).count());
}

// A clock that is put back a little begins no day a second time. One that was wrong by much heals.
int GameServer::today() const {
    const int day = int(clock() / 86400);
    return isJustBefore(day, lastDay_) ? lastDay_ : day;
}

std::string GameServer::date() const {
    const std::chrono::system_clock::time_point day{std::chrono::days(today())};
    return fmt::format("{:%Y-%m-%d}", fmt::gmtime(day)); // wherever the server stands
}

Player* GameServer::find(const std::string& uid) {
    auto player = players_.find(uid);
    if (player != players_.end()) return player->second.get();
    for (auto& guest : house_)
        if (guest->uid == uid) return guest.get();
    return nullptr;
}

void GameServer::ask(Player& player, const std::string& cmd, const Record& args,
                     const Commands::Answer& answer) {
    if (auto err = faults.err.find(cmd); err != faults.err.end())
        return answer(Record::table({{"err", err->second}}));
    auto* handler = commands.find(cmd);
    if (!handler) return answer(Record::table({{"err", "unknown command"}}));
    bool isDone = false;
    guarded(the<Loop>(), cmd.c_str(), [&] {
        (*handler)(player, args, answer);
        isDone = true;
    });
    if (!isDone) answer(Record::table({{"err", "server error"}}));
}

bool GameServer::beginDay(Player& player) {
    lastDay_ = today();
    if (player.get("day") == lastDay_) return false;
    player.record.set("day", lastDay_);
    commands.beginDay(player.record);
    return true;
}

Player* GameServer::findBy(const std::string& field, const Record& value) {
    if (!value) return nullptr;
    for (auto& [uid, player] : players_)
        if (player->record[field] == value) return player.get();
    for (auto& guest : house_)
        if (guest->record[field] == value) return guest.get();
    return nullptr;
}

std::string GameServer::newSession() {
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

Player& GameServer::create() {
    // A player whose record can't be read is still somebody.
    auto isTaken = [this](const std::string& uid) {
        const std::string record = "@data://players/" + uid + ".rec";
        return find(uid) || files_.exists(record) || files_.exists(record + ".bad");
    };
    std::string uid = std::to_string(firstUid + players_.size());
    while (isTaken(uid)) uid = std::to_string(std::stoll(uid) + 1);
    Record record = Record::table({{"sid", newSession()}});
    commands.fill(record);
    if (firstIsGM_ && uid == std::to_string(firstUid)) record.set("isGM", true);
    return *(players_[uid] = std::make_unique<Player>(*this, uid, std::move(record)));
}

const Record& GameServer::readTemplate(const std::string& dottedName) {
    static const Record nothing;
    auto found = files_.data(dottedName);
    return found ? **found : nothing;
}

std::vector<std::string> GameServer::idsOf(const std::string& index) {
    std::vector<std::string> ids;
    for (const Record& row : readTemplate("data.templateData.global.idIndex." + index).items())
        ids.push_back(row[1].text());
    return ids;
}

bool GameServer::isListed(const std::string& index, const std::string& id) {
    return std::ranges::count(idsOf(index), id) > 0;
}

void GameServer::signIn(Link& link, Player& player, bool isResumed) {
    if (Link* other = linkOf(player); other && other != &link) {
        other->send(Record::table({{"cmd", "kick"}}));
        other->closeAfterSending();
        other->player = nullptr;
    }
    Player* before = std::exchange(link.player, &player);
    if (before && before != &player && !before->online()) evPresence(*before, false);
    beginDay(player);
    if (isResumed) {
        player.hearWaiting();
    } else {
        player.forgetWaiting();
        evFreshStart(player);
    }
    evPresence(player, true);
}

Link* GameServer::linkOf(const Player& player) const {
    for (auto& link : links_)
        if (link->player == &player && link->isOpen()) return link.get();
    return nullptr;
}

void GameServer::load() {
    for (auto& name : files_.list("@data://players")) {
        if (!name.ends_with(Files::recordExtension)) continue;
        // One that can't be read is set aside.
        Record record = files_.readOwn("@data://players/" + name);
        if (!record.has("sid")) continue;
        std::string uid = name.substr(0, name.find('.'));
        saved_[uid] = record;
        commands.fill(record);
        if (const int day = record["day"].integer(); isJustBefore(today(), day)) lastDay_ = day;
        players_[uid] = std::make_unique<Player>(*this, uid, std::move(record));
    }
    evLoaded();
    // Nobody inherits the right of a first player whose record is damaged.
    if (Player* first = firstIsGM_ ? find(std::to_string(firstUid)) : nullptr)
        first->record.set("isGM", true);
}

// Each goes on behind the last one, so that everybody's turn comes.
void GameServer::saveNext() {
    auto next = players_.upper_bound(lastSaved_);
    for (size_t left = players_.size(); left > 0; --left, ++next) {
        if (next == players_.end()) next = players_.begin();
        const Player& player = *next->second;
        if (!save(player)) continue;
        lastSaved_ = player.uid;
        // What a match has moved from one purse to the other is stored in both; the house has none.
        const Player* other = find(player.record["lastPvpPlayer"].text());
        if (other && !other->brain) save(*other);
        return;
    }
}

// False when there was nothing to store.
bool GameServer::save(const Player& player) {
    Record& saved = saved_[player.uid];
    if (saved == player.record) return false;
    std::string error = files_.write("@data://players/" + player.uid + Files::recordExtension,
                                     writeRecord(player.record), true);
    if (error.empty()) saved = player.record;
    const bool wasUnsaved = std::exchange(isUnsaved_, !error.empty());
    if (isUnsaved_ && !wasUnsaved) print(stderr, "game server: {}\n", error); // it tries on all the time
    return true;
}

} // namespace server
