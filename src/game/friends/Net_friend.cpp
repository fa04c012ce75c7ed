#include "game/friends/Net_friend.h"

#include <algorithm>
#include <utility>

#include "host/App.h"
#include "session/Cache.h"
#include "session/Session.h"
#include "shell/GameConfig.h"

namespace {

constexpr const char* unreadFile = "unreadChat";
constexpr size_t mostUnread = 50; // lines: the oldest give way

auto find(FriendList& list, const std::string& uid) {
    return std::ranges::find(list, uid, &Friend::uid);
}
void erase(FriendList& list, const std::string& uid) {
    if (auto found = find(list, uid); found != list.end()) list.erase(found);
}
// One entry for each uid. What has been said with a friend stays.
void put(FriendList& list, Friend one) {
    const auto known = find(list, one.uid);
    if (known == list.end()) return list.push_back(std::move(one));
    one.chat = std::move(known->chat);
    one.newNum = known->newNum;
    *known = std::move(one);
}
// The server's list counts, whatever was here.
void putAll(FriendList& list, const Record& records) {
    std::erase_if(list, [&](const Friend& one) {
        return std::ranges::none_of(records.items(),
                                    [&](const Record& record) { return record["uid"].text() == one.uid; });
    });
    for (const Record& record : records.items()) put(list, Friend(record));
}

} // namespace

Friend::Friend(const Record& record)
    : uid(record["uid"].text()),
      nickname(record["nickname"].text()),
      head(record["head"].text()),
      id(record["uid"]),
      vipLv(record["vipLv"].flag()),
      status{record["status"]["type"].text(), record["status"]["number"].integer(),
             record["status"]["name"].text()} {}

Net_friend::Net_friend()
    : early_(the<Cache>().getData(unreadFile).items()),
      pushes_(addServerRequestListener([this](const Record& push) { heard(push); })),
      resumed_(the<Session>().onConnResumed.add([this] {
          updateFriendList();
          updateApplyList();
          if (myStatus_)
              sendRequest({}, "friend.statusFriend", myStatus_); // the server may have started anew
      })) {}

void Net_friend::updateFriendList(Answer callback) {
    isListDue_ = true;
    // An answer that was cut off comes again after the line is back: it is older than what was asked since.
    auto answered = [this, ask = ++asks_, callback = std::move(callback)](const Record& err,
                                                                          const Record& data) {
        if (ask == asks_) isListDue_ = false;
        if (callback) callback(err, data);
    };
    auto keep = [this, ask = asks_](const Record& data) {
        if (ask != asks_) return;
        putAll(friends_, data);
        matchChats();
        sort();
        refresh();
        for (const Record& line : std::exchange(early_, {})) {
            if (find(friends_, line["uid"].text()) != friends_.end()) hearChat(line);
            lastLine_ = std::max(lastLine_, line["number"].number()); // nobody asks for a stranger again
        }
    };
    // From the first on: those that the client has already may be others by now.
    sendRequest(withData(answered, keep), "friend.getList", Record::table({{"count", 0}}));
}

void Net_friend::updateApplyList(Answer callback) {
    auto keep = [this](const Record& data) {
        putAll(applications_, data);
        refresh();
    };
    sendRequest(withData(std::move(callback), keep), "friend.getApplyList");
}

void Net_friend::applyFriend(const std::string& nickname, Answer callback) {
    sendRequest(withData(std::move(callback)), "friend.applyFriend", Record::table({{"nickname", nickname}}));
}

void Net_friend::agreeApplyFriend(const std::string& uid, Answer callback) {
    auto keep = [this](const Record& data) {
        addFriend(data);
        refresh();
    };
    sendRequest(withData(std::move(callback), keep), "friend.agreeFriend", only(uid));
}

void Net_friend::refuseApplyFriend(const std::string& uid, Answer callback) {
    auto keep = [this, uid](const Record&) {
        erase(applications_, uid);
        refresh();
    };
    sendRequest(withData(std::move(callback), keep), "friend.refusalApplyFriend", only(uid));
}

void Net_friend::deleteFriend(const std::string& uid, Answer callback) {
    auto keep = [this, uid](const Record&) {
        erase(friends_, uid);
        forgetUnread(uid);
        refresh();
    };
    sendRequest(withData(std::move(callback), keep), "friend.deleteFriend", only(uid));
}

void Net_friend::getFriendInfo(const std::string& uid, Answer callback) {
    sendRequest(withData(std::move(callback), [this](const Record& data) { evLookInfo(data); }),
                "friend.getFriendInfo", only(uid));
}

void Net_friend::friendChat(const std::string& uid, const std::string& chat, Answer callback) {
    auto keep = [this, uid, chat](const Record&) { storeLine(uid, {chat, Friend::Role::me}); };
    sendRequest(withData(std::move(callback), keep), "friend.chatFriend", only(uid).set("chat", chat));
}

void Net_friend::getLastPvpPlayer(Answer callback) {
    sendRequest(withData(std::move(callback)), "friend.getLastPvpPlayer");
}

void Net_friend::setMyFriendStatus(const std::string& type, const std::vector<std::string>& args) {
    myStatus_ = Record::table({{"type", type}});
    for (const std::string& word : args) myStatus_.at("args").append(word);
    sendRequest({}, "friend.statusFriend", myStatus_);
}

FriendList Net_friend::getList() const {
    FriendList list = applications_;
    for (Friend& one : list) one.status.number = Friend::applies;
    list.insert(list.end(), friends_.begin(), friends_.end());
    return list;
}

bool Net_friend::hasUnread() const {
    return std::ranges::any_of(chats_, [](const Friend& one) { return one.newNum > 0; });
}

void Net_friend::clearUnlookMsgNum(const std::string& uid) {
    for (FriendList* list : {&chats_, &friends_})
        if (auto found = find(*list, uid); found != list->end()) found->newNum = 0;
    forgetUnread(uid);
}

void Net_friend::keepUnread() {
    the<Cache>().saveData(unreadFile, Record::list(unread_));
}

void Net_friend::forgetUnread(const std::string& uid) {
    if (std::erase_if(unread_, [&](const Record& line) { return line["uid"].text() == uid; })) keepUnread();
}

void Net_friend::heard(const Record& push) {
    const std::string cmd = push["cmd"].text();
    const Record& data = push["data"];
    if (cmd == "friend.pushApplyFriend") {
        put(applications_, Friend(data));
        refresh();
    } else if (cmd == "friend.pushAgreeFriend") {
        subscribe("friend.agreeFriendSubscribe", data["uid"]);
        addFriend(data);
        refresh();
    } else if (cmd == "friend.pushDeleteFriend") {
        subscribe("friend.removeFriendSubscribe", data["uid"]);
        erase(friends_, data["uid"].text());
        forgetUnread(data["uid"].text());
        refresh();
    } else if (cmd == "friend.pushStatusFriend") {
        setStatus(data);
    } else if (cmd == "friend.pushChatFriend") {
        hearChat(data);
    }
}

Record Net_friend::only(const std::string& uid) {
    for (FriendList* list : {&friends_, &applications_})
        if (auto one = find(*list, uid); one != list->end()) return Record::table({{"uid", one->id}});
    return Record::table({{"uid", uid}});
}

void Net_friend::subscribe(const char* cmd, const Record& uid) {
    sendRequest({}, cmd, Record::table({{"uid", uid}}));
}

// A line comes again until the server knows that it has been heard, and thanks for one are thanks for those
// before it. So who isn't in the list yet holds up those who speak later until the next list is there.
void Net_friend::hearChat(const Record& data) {
    const std::string uid = data["uid"].text();
    const double number = data["number"].number();
    if (number > 0) {
        if (number <= lastLine_) return;
        if (!early_.empty() || find(friends_, uid) == friends_.end()) {
            if (early_.empty() || number > early_.back()["number"].number()) early_.push_back(data);
            if (!isListDue_) updateFriendList();
            return;
        }
        lastLine_ = number;
        if (unread_.size() == mostUnread) unread_.erase(unread_.begin());
        unread_.push_back(data);
        if (!thanks_.active())
            thanks_ = the<Session>().rtAgent().nextFrame([this] {
                keepUnread(); // the server forgets them now
                sendRequest({}, "friend.heardChat", Record::table({{"number", lastLine_}}));
            });
    }
    isNewMsg_ = true;
    storeLine(uid, {data["chat"].text(), Friend::Role::them});
}

// Whichever of the two has asked, or both.
void Net_friend::addFriend(const Record& record) {
    Friend one(record);
    erase(applications_, one.uid);
    put(friends_, std::move(one));
    matchChats();
    sort();
}

// Who is a friend again goes on with the old talk, and who has another name or head has it there too.
void Net_friend::matchChats() {
    for (Friend& one : friends_) {
        const auto talk = find(chats_, one.uid);
        if (talk == chats_.end()) continue;
        put(chats_, one);
        one = *talk;
    }
}

void Net_friend::sort() {
    std::ranges::stable_sort(friends_, std::greater(), [](const Friend& one) { return one.status.number; });
}

void Net_friend::setStatus(const Record& push) {
    auto found = find(friends_, push["uid"].text());
    if (found == friends_.end()) return;
    const Record& places = GameConfig::readTemplate("data.programData.general.friendStatusList");
    const Record& known = places[push["type"].text()];
    const Record& place = known ? known : places["online"];
    const std::string name = push["name"].text(place["name"].text());
    found->status = {place["type"].text(), push["number"].integer(place["number"].integer()),
                     push["args"] ? fill(name, push["args"].items()) : name};
    sort();
    refresh();
}

// What a stranger says isn't kept, but heard.
void Net_friend::storeLine(const std::string& uid, Friend::Line line) {
    if (auto found = find(friends_, uid); found != friends_.end()) {
        if (line.role == Friend::Role::them) ++found->newNum;
        found->chat.push_back(std::move(line));
        if (auto chat = find(chats_, uid); chat != chats_.end())
            *chat = *found;
        else
            chats_.push_back(*found);
    }
    evChat(uid);
}
