/*
 * Turns key presses into a time ratio and a pause flag and hands both to the agents of six
 * director layers. Both are kept here, so when a refresh brings new agents, apply() gives them the
 * same settings.
 */
#include "game/developer/TimeControls.h"

#include "host/App.h"
#include "host/print.h"
#include "shell/GameDirector.h"

namespace {
constexpr const char* layers[] = {"scene", "time", "pool", "action", "dialog", "logic"};
}

TimeControls::TimeControls() {
    listeners_ += the<Input>().evKey.add([this](const KeyInput& input) {
        if (input.down) take(input.key);
    });
    listeners_ += the<GameDirector>().evRefreshed.add([this] { apply(); }); // the layers have new agents
}

void TimeControls::take(const std::string& key) {
    // Plus divides by what minus multiplies by, so they undo each other: 1 becomes 1.25, then 1
    // again.
    constexpr double little = 0.8;
    if (key == "Space") {
        // Pausing leaves the ratio alone, ready for when time goes on.
        paused_ = !paused_;
        apply();
        return print("rtAgent:{}\n", paused_ ? "已暂停" : "已恢复");
    }
    if (key == "Left")
        ratio_ /= 2;
    else if (key == "Right")
        ratio_ *= 2;
    else if (key.size() == 1 && key[0] >= '1' && key[0] <= '9')
        ratio_ = key[0] - '0';
    else if (key == "-" || key == "Keypad -")
        ratio_ *= little;
    else if (key == "=" || key == "Keypad +")
        ratio_ /= little;
    else
        return;
    apply();
    print("设置时间倍率:{}\n", ratio_);
}

void TimeControls::apply() const {
    for (const char* layer : layers) {
        RtAgent& agent = the<GameDirector>().getRtAgent(layer);
        agent.setTimeRatio(ratio_);
        paused_ ? agent.pause() : agent.resume();
    }
}
