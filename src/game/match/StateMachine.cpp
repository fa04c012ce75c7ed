#include "game/match/StateMachine.h"

#include <utility>

#include "host/print.h"

void StateMachine::onReceive(const std::string& event, Record data) {
    msgQueue.push_back({event, std::move(data)});
}

void StateMachine::start() {
    constexpr double opening = 3;
    lastLook_ = agent_.time() + opening;
    looking_ = agent_.everyFrame([this](double now, double) { look(now); });
}

void StateMachine::look(double now) {
    constexpr double fetchCycle = 0.1 - 1e-6; // times are sums of steps: not a frame later
    if (now - lastLook_ < fetchCycle || msgQueue.empty()) return;
    lastLook_ = now;
    const std::string event = msgQueue.front().event;
    auto& handlers = stateTransitionFunc[currentState_];
    auto handler = handlers.find(event);
    if (handler != handlers.end() && !can(event)) return;
    const Message message = std::move(msgQueue.front());
    msgQueue.pop_front();
    if (handler != handlers.end())
        handler->second(message.data);
    else
        print("当前状态下不能响应命令 {}\n", event);
}
