/*
 * Keeps an ordered list of stages and draws it from front to back of the list whenever the display
 * asks. Both kinds of stage become an Entry, whose address serves as identity and whose closure
 * does the drawing. lock and unlock are separate from this list and work on the counter in the
 * stage itself.
 */
#include "toolkit/display/Stages.h"

#include <algorithm>

#include "toolkit/ui/Node.h"

Stages::Stages(Display& display)
    : drawing_(display.evDraw.add([this](Canvas& canvas) {
          for (const Entry& entry : entries_) entry.draw(canvas);
      })) {}

void Stages::add(Entry entry) {
    // A stage that is already listed keeps its place; adding it again doesn't bring it to the top.
    if (std::ranges::find(entries_, entry.stage, &Entry::stage) == entries_.end())
        entries_.push_back(std::move(entry));
}

void Stages::remove(const void* stage) {
    std::erase_if(entries_, [stage](const Entry& entry) { return entry.stage == stage; });
}

void Stages::addStage(Stage2DPtr stage) {
    add({stage.get(), stage, [stage](Canvas& canvas) { stage->draw(canvas); }});
}
void Stages::addStage(std::shared_ptr<BgColorStage> stage) {
    // The closure's shared pointer is what keeps a background alive here, as the entry's stage2D
    // stays empty.
    add({stage.get(), {}, [stage](Canvas& canvas) { stage->draw(canvas); }});
}
void Stages::removeStage(const Stage2D& stage) {
    remove(&stage);
}
void Stages::removeStage(const BgColorStage& stage) {
    remove(&stage);
}

std::vector<Stage2DPtr> Stages::getStages() const {
    std::vector<Stage2DPtr> stages;
    for (const Entry& entry : entries_)
        if (entry.stage2D) stages.push_back(entry.stage2D);
    return stages;
}

Stage2DPtr Stages::newStage2D(std::string name) {
    auto stage = std::make_shared<Stage2D>(std::move(name));
    addStage(stage);
    return stage;
}

std::shared_ptr<BgColorStage> Stages::newBgColorStage() {
    auto stage = std::make_shared<BgColorStage>();
    addStage(stage);
    return stage;
}

void lock(Stage2D& stage) {
    if (auto root = stage._ui.lock()) root->disable();
    // Surplus unlocks leave the counter below zero. Raising it to 0 first makes the next lock
    // count: from -2 it gives 1, and one unlock enables the root again.
    stage.locks = std::max(stage.locks, 0) + 1;
}

void unlock(Stage2D& stage) {
    if (--stage.locks > 0) return;
    if (auto root = stage._ui.lock()) root->enable();
}
