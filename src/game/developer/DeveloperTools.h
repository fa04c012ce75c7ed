#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "host/Event.h"
#include "host/Input.h"
#include "host/RtAgent.h"
#include "session/BuildConfig.h"

// What the developer's build has beside the game, from its first frame on:
//     G: the GM panel, once the lobby has been entered      Backspace: the stages      R: the agents
//     S, F: begin and end a profile; F3: one of four seconds      Ctrl+R: the current screen again
// and what is loaded and held is printed. `debugcfg.tools` adds the error log, the time controls and the
// connection test.
class DeveloperTools {
public:
    DeveloperTools();
    ~DeveloperTools();
    void enterGame(); // the shell is there: the panel and what steers screens can begin

private:
    struct Panels;
    void keyDown(const std::string& key);
    void load(const std::string& tool);
    template <class T, class... Args>
    T& keep(Args&&... args);

    RtAgent agent_;
    std::vector<std::shared_ptr<void>> tools_;
    std::unique_ptr<Panels> panels_;
    bool profiling_ = false;
    Listeners listeners_;
};
