#pragma once

#include <functional>
#include <vector>

#include "host/Pictures.h"
#include "shell/GameAction.h"

// A treasure box, of levels 0 to 4, that opens, closes and changes.
class Action_famousBox : public GameAction {
public:
    using Done = std::function<void()>;
    explicit Action_famousBox(UIBase& father) : GameAction("act_treasure", father) {}

    void setBox(int level);
    void changeBox(int level, Done done = {}); // at once when it shows that level, or there is none
    void openBox(Done done = {}) { play("act_treasure_box_open", std::move(done)); }
    void closeBox(Done done = {}) { play("act_treasure_box_close", std::move(done)); }
    void getBox(Done done = {});      // opens and closes it
    void exchangeBox(Done done = {}); // an empty one takes its place
    void wait(Done done = {}) { play("act_treasure_box_chg", std::move(done)); }
    void boxTwinkle(Done done = {}) { play("act_treasure_box_levelup", std::move(done)); }

private:
    using Pictures = std::vector<std::shared_ptr<Picture>>;
    void drawBox(Pictures& pictures, const char* place, int level);
    void drawBall(int level);

    Pictures box_, change_, ball_;
    int level_ = -1;
};
