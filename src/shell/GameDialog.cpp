/*
 * Builds a hidden layout on a root of its own and moves it in and out by clips, with input locked
 * while a clip runs. opened_ holds the state: it is filled while the way in runs, and empty before
 * and after. A `disappear` during the way in replaces it, so the way out follows the way in
 * instead of cutting it short. `leave` does the same once, then removes the dialog.
 */
#include "shell/GameDialog.h"

#include "host/App.h"
#include "host/Display.h"
#include "host/NativeUi.h"
#include "launcher/bestFit.h"
#include "launcher/createTextView.h"
#include "shell/GameDirector.h"

GameDialog::GameDialog(const std::string& layoutKey)
    : GameDialog(the<GameDirector>().getRtAgent("dialog"), layoutKey) {}

GameDialog::GameDialog(RtAgent& owner, const std::string& layoutKey) : GameLayout(owner, layoutKey) {
    const Size content = the<Display>().content();
    fatherNode_ = gameui::newRoot(rtAgent);
    fatherNode_->setPosition(0, content.h);
    fatherNode_->setSize(content.w, content.h);
    fatherNode_->setAnchor(-0.5, 0.5);
    rootNode = gameui::newCCSNode(rtAgent, fatherNode_.get(), layoutUri(layoutKey), symbols, selectors);
    bestFit::fitLayer(rootNode.get());
    rootNode->hide();
    // Only a layout with a widget named "..._shade" covers the text fields below it.
    symbols.each([this](const std::string& name, UIBase&) {
        if (name.ends_with("_shade")) cover_ = the<NativeUi>().coverFields();
    });
    addAutoSound({"sound_dialog_bt", "================对话框按钮音效=================="}, selectors);
    action_ = own<GameAction>(layoutKey, symbols);
    endWith(rtAgent);
    // Needed for a dialog whose owner's agent stands on another layer: it still goes when the
    // "dialog" layer is refreshed.
    endWith(the<GameDirector>().getRtAgent("dialog"));
}

void GameDialog::endWith(RtAgent& screen) {
    listeners_ += screen.evDestroyed.add([this] { remove(); });
}

void GameDialog::remove() {
    cover_.reset();
    fatherNode_.reset();
    GameLayout::remove();
}

Own<TextField> GameDialog::newField(const char* place, double width, double height) {
    // The field is placed in screen coordinates, so the origin of its place is converted first.
    const Point at = symbols[place].getNode()->localToScreen({0, 0});
    auto field = displayTextView(at.x, at.y, width, height);
    if (cover_) field->standOn(cover_);
    return field;
}

void GameDialog::play(std::string_view clip, std::function<void()> done) {
    lock_ = InputLock(rtAgent);
    action_->play(clip, rtAgent.guard([this, done = std::move(done)] {
        // Released before `done`, which may start another clip: its new lock would otherwise be
        // released here.
        lock_.release();
        if (done) done();
    }));
}

void GameDialog::appear(std::string_view clip, std::function<void()> done, double delay) {
    if (leaving_) return;
    // Never left empty, even without a `done`, because an empty opened_ tells `disappear` that the
    // way in is over.
    opened_ = done ? std::move(done) : [] {};
    // Emptied before it is called, so that a `disappear` from inside `done` plays at once.
    play(clip, [this] { std::exchange(opened_, {})(); });
    rtAgent.wait(delay, [this] { rootNode->show(); });
}

void GameDialog::disappear(std::string_view clip, std::function<void()> done) {
    if (removed()) { // it is gone already
        if (done) done();
    } else if (opened_) {
        // A toast that is tapped during "frameError_in" comes fully in, skips its wait and goes
        // straight on to "frameError_out".
        opened_ = [this, clip = std::string(clip), done = std::move(done)] { play(clip, done); };
    } else {
        play(clip, std::move(done));
    }
}

void GameDialog::leave(std::string_view clip, std::function<void()> done) {
    // From here on `appear` is refused too.
    if (std::exchange(leaving_, true)) return;
    disappear(clip, [this, done = std::move(done)] {
        remove();
        if (done) done();
    });
}
