#pragma once

#include <string>
#include <vector>

#include "shell/GameNet.h"

// A friend, or somebody who would like to be one.
struct Friend {
    enum class Role { me = 1, them = 2 };
    struct Line {
        std::string text;
        Role role = Role::me;
    };
    struct Status { // where they are
        std::string type;
        int number = 0; // 0: offline
        std::string name;
    };
    static constexpr int applies = 99; // the status number of an application

    Friend() = default;
    explicit Friend(const Record& record);
    bool isApplication() const { return status.number == applies; }
    bool isOnline() const { return status.number > 0 && !isApplication(); }

    std::string uid, nickname, head;
    Record id; // the uid as the server writes it: some know only numbers
    bool vipLv = false;
    Status status;
    std::vector<Line> chat;
    int newNum = 0; // what they have said since the player has last looked
};
using FriendList = std::vector<Friend>;

// Friends, who wants to be one, and what was said since the game began: `the<Net_friend>()`. Fetched after
// the sign-in and after each lost connection; in between the server's pushes keep it up to date.
class Net_friend : public GameNet {
public:
    Net_friend();

    // Callbacks get the error first and then the reply's `data`.

    void updateFriendList(Answer callback = {});
    void updateApplyList(Answer callback = {});
    void applyFriend(const std::string& nickname, Answer callback = {});
    void agreeApplyFriend(const std::string& uid, Answer callback = {});
    void refuseApplyFriend(const std::string& uid, Answer callback = {});
    void deleteFriend(const std::string& uid, Answer callback = {});
    void getFriendInfo(const std::string& uid, Answer callback = {}); // fires evLookInfo
    void friendChat(const std::string& uid, const std::string& chat, Answer callback = {});
    void getLastPvpPlayer(Answer callback = {}); // no data when there was none
    // Every mode's screen tells where the player is: a key of the data friendStatusList, and what its name
    // leaves open.
    void setMyFriendStatus(const std::string& type, const std::vector<std::string>& args = {});

    FriendList getList() const; // applications first, then friends, the busiest first
    const FriendList& getChatList() const { return chats_; } // who has said or heard something
    bool hasUnread() const;
    void clearUnlookMsgNum(const std::string& uid);
    bool getIsNewMsg() const { return isNewMsg_; } // a friend has written since the game began
    void lookMsg(bool looks) { evlookMsg(looks); } // the chat has been opened, or closed

    Event<const FriendList&> evRefresh; // as getList
    Event<const Record&> evLookInfo;    // a player's card
    Event<const std::string&> evChat;   // a line to or from this uid
    Event<bool> evlookMsg;

private:
    void heard(const Record& push);
    void hearChat(const Record& data);
    void addFriend(const Record& record);
    void matchChats();
    void setStatus(const Record& push);
    void storeLine(const std::string& uid, Friend::Line line);
    void keepUnread();
    void forgetUnread(const std::string& uid); // these lines aren't new at the next start
    void subscribe(const char* cmd, const Record& uid);
    Record only(const std::string& uid); // the arguments of what is asked about one player
    void refresh() { evRefresh(getList()); }
    void sort();

    FriendList applications_, friends_, chats_;
    Record myStatus_; // as the server was told last
    bool isNewMsg_ = false;
    double lastLine_ = 0;        // the number of the last one that a friend has said
    int asks_ = 0;               // for the list of friends
    bool isListDue_ = true;      // it is on its way, or the start will ask for it
    std::vector<Record> early_;  // lines that wait for the list of friends; at first what was unread when the
                                 // last run ended
    std::vector<Record> unread_; // the same for the next run
    Timer thanks_;
    Listener pushes_, resumed_;
};
