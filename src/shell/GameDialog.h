#pragma once

#include <functional>
#include <string>

#include "host/TextField.h"
#include "shell/GameAction.h"
#include "shell/GameLayout.h"
#include "shell/InputLock.h"

// A pop-up, on a stage of its own above everything that is there when it opens. It shows itself with the
// layout's own clips, during which nobody can touch anything, and ends with the "dialog" layer.
class GameDialog : public GameLayout {
public:
    void remove() override;
    void endWith(RtAgent& screen); // also with that agent, at the latest
    Event<>& evRemoved() { return rtAgent.evDestroyed; }

protected:
    explicit GameDialog(const std::string& layoutKey);
    // One that also ends with its owner's agent.
    GameDialog(RtAgent& owner, const std::string& layoutKey);

    // The way in and out. The layout appears a moment after the clip has begun, in its first position.
    void appear(std::string_view clip, std::function<void()> done = {}, double delay = 0);
    // The way out begins when the way in has ended, whose `done` is then left out.
    void disappear(std::string_view clip, std::function<void()> done);
    // The way out for good, once: `done` is called when the dialog has gone.
    void leave(std::string_view clip, std::function<void()> done = {});
    bool isLeaving() const { return leaving_; }

    GameAction& action() { return *action_; }
    // A text field at that place of the dialog, whatever has come above it meanwhile.
    Own<TextField> newField(const char* place, double width, double height);

private:
    void play(std::string_view clip, std::function<void()> done);

    std::shared_ptr<void> cover_; // of the text fields below; a toast has none
    Own<UIBase> fatherNode_;
    Own<GameAction> action_;
    InputLock lock_;
    std::function<void()> opened_; // at the end of the way in
    bool leaving_ = false;
};
