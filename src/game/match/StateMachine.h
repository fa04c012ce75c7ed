#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "host/Record.h"
#include "host/RtAgent.h"

// Messages that come at any time and are acted on one by one, when the screen is ready for them: what the
// present state makes of each is in its table.
class StateMachine {
public:
    explicit StateMachine(RtAgent& owner) : agent_(owner, "messages") {}
    virtual ~StateMachine() = default;

    virtual void onReceive(const std::string& event, Record data);
    void start(); // the first message is due three seconds later
    void setCurrentState(int state) { currentState_ = state; }

protected:
    using Handler = std::function<void(const Record& data)>;
    std::map<int, std::map<std::string, Handler>> stateTransitionFunc;
    virtual bool can(const std::string& event) const = 0; // or it waits, and all behind it

    struct Message {
        std::string event;
        Record data;
    };
    std::deque<Message> msgQueue;

private:
    void look(double now);

    RtAgent agent_;
    Timer looking_;
    int currentState_ = 0;
    double lastLook_ = 0;
};
