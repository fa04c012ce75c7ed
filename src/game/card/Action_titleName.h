#pragma once

#include <array>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/Pictures.h"
#include "shell/GameAction.h"

// A player's title is four ids: how far they are, at what, and what that makes them; or the fourth alone,
// when it is the beginner's.
using TitleIds = std::vector<std::string>;
std::string titleText(const TitleIds& title);

// Shows a title, and how it changes.
class Action_titleName : public GameAction {
public:
    Action_titleName(UIBase& father, const TitleIds& title);

    // From the title that it was made with. Calls back when the last part has come; at once, when none is
    // new.
    void titleNameChange(const TitleIds& title, std::function<void()> done = {});

private:
    using Places = std::array<std::string, 3>; // the ids at a, b and c
    static Places placed(const TitleIds& title);
    void draw(const Places& ids, int slot);
    void leave(size_t place); // the part of before
    void playNext(std::deque<size_t> places, std::function<void()> done);

    const Places before_;
    std::map<std::string, std::shared_ptr<Image>> pictures_; // by container
    Own<GameAction> burst_;
};
