#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "host/Own.h"
#include "host/RtAgent.h"
#include "toolkit/gameui/gameui.h"

// The document of a layout key. Code never names a file; a key that the layout list lacks throws.
const std::string& layoutUri(std::string_view key);

// What scenes, widgets and dialogs share: a layout, built from its key, with its named controls and the
// sounds of its buttons. A subclass fills the layout and listens to its controls; its parts and listeners are
// members that end with it. One in which something must stop at once overrides `remove` and calls the base's
// last.
class GameLayout : public Removable {
public:
    using Maybe = UIBase::Maybe;

    void remove() override;

    gameui::Symbols symbols;
    gameui::Selectors selectors;
    UIBase& root() const { return *rootNode; }
    bool removed() const { return !rootNode; }

    void setPosition(Maybe x, Maybe y) { rootNode->setPosition(x, y); }
    Point getPosition() const { return rootNode->getPosition(); }
    void setScale(Maybe sx, Maybe sy = {}) { rootNode->setScale(sx, sy); }
    void setSize(Maybe w, Maybe h) { rootNode->setSize(w, h); }

    // No control of the layout reacts while it is locked.
    void lockUI();
    void unlockUI();
    void setModel(); // swallows every touch on the screen

    // Pictures that are loaded for this layout alone, and can go with it.
    void dynamicAddImg(const std::string& uri, std::function<void()> done = {});
    void releaseAllDynamicAddImgs();

protected:
    GameLayout(RtAgent& owner, std::string layoutKey);
    // Button sounds of this layout's key, on the controls that are there.
    struct SoundMap {
        const char* name;
        const char* note; // printed with every sound
    };
    void addAutoSound(const SoundMap& map, const gameui::Selectors& controls);

    const std::string ccsName;
    RtAgent rtAgent;
    Own<UIBase> rootNode;
    Listeners listeners_;

private:
    std::vector<std::string> imgUris_;
};
