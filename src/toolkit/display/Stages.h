#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/Display.h"
#include "host/DisplayNode.h"

using Stage2DPtr = std::shared_ptr<Stage2D>;

// The stages that are drawn, from the bottom to the top: one that is added later covers all before it.
class Stages {
public:
    explicit Stages(Display& display);

    void addStage(Stage2DPtr stage);
    void addStage(std::shared_ptr<BgColorStage> stage);
    void removeStage(const Stage2D& stage); // one that is not there is ignored
    void removeStage(const BgColorStage& stage);
    void removeAllStages() { entries_.clear(); }
    std::vector<Stage2DPtr> getStages() const;

    Stage2DPtr newStage2D(std::string name = {});
    std::shared_ptr<BgColorStage> newBgColorStage();

private:
    struct Entry {
        const void* stage;
        Stage2DPtr stage2D; // empty for a background
        std::function<void(Canvas&)> draw;
    };
    void add(Entry entry);
    void remove(const void* stage);

    std::vector<Entry> entries_;
    Listener drawing_;
};

// Takes a stage out of the touch tree. Locks nest: each needs its unlock; too many unlocks do no harm.
void lock(Stage2D& stage);
void unlock(Stage2D& stage);
