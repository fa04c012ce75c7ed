#pragma once

#include <functional>

#include "game/club/Logic_chipParticleFly.h"
#include "host/Record.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"

// One of the two players who are being matched, with the stake that they put in.
class Widget_clubHead : public GameWidget {
public:
    enum class Side { player = 1, enemy = 2 };
    Widget_clubHead(RtAgent& owner, UIBase& father, Side side);

    struct Info {
        std::string head, nickname;
        int lv = 1;
        bool vip = false;
    };
    void setInfo(const Info& info);
    void setCost(double chips);
    // The stake flies off and counts down to nothing.
    void showChips(std::function<void()> halfTime = {}, std::function<void()> done = {});

private:
    const Side side_;
    double cost_ = 0;
    std::shared_ptr<Picture> head_;
    Own<GameAction> info_;
    Own<Logic_chipParticleFly> chips_;
};
