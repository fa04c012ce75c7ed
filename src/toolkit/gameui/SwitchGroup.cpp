#include "toolkit/gameui/SwitchGroup.h"

SwitchGroup::SwitchGroup(Switches switches, Rule rule) : switches_(std::move(switches)), rule_(rule) {
    for (auto& [key, toggle] : switches_) {
        listeners_ += toggle->evOn->add([this, key = key](const gameui::Touched&) {
            if (!isSetSelected_) select(key);
        });
        // The selected switch stays on; that it turns on again tells the selection once more.
        listeners_ += toggle->evOff->add([this, key = key, toggle = toggle](const gameui::Touched&) {
            if (key != selected_) return;
            rule_ == Rule::one ? toggle->changeState(true) : clearSelection();
        });
    }
}

// A listener may select another one, such as the one before when this one is still locked.
void SwitchGroup::select(const std::string& key) {
    evClearSelected(selected_);
    selected_ = key;
    evSelected(key);
    showSelection();
}

void SwitchGroup::clearSelection() {
    const std::string last = std::exchange(selected_, {});
    evClearSelected(last);
    evAllCleared(last);
    showSelection();
}

void SwitchGroup::showSelection() {
    isSetSelected_ = true;
    for (auto& [other, toggle] : switches_) toggle->changeState(other == selected_);
    isSetSelected_ = false;
}

void SwitchGroup::removeSwicth() {
    for (auto& [key, toggle] : switches_) {
        toggle->evOn->clear();
        toggle->evOff->clear();
    }
}
