/*
 * Picks which back and which mark a check box shows, from enabled_ and checked_, among
 * presentations that the layout may leave out.
 */
#include "toolkit/gameui/Switch.h"

namespace gameui {

void Switch::release() {
    showState();
    showBack("normalBack");
}

void Switch::showState() {
    if (NodePtr mark = getPss("nodeNormal")) mark->setVisible(checked_);
}

void Switch::showEnabled() {
    showBack(enabled_ ? "normalBack" : "disableBack");
    if (NodePtr mark = getPss("nodeNormal")) mark->setVisible(enabled_ && checked_);
    if (NodePtr mark = getPss("nodeDisable")) mark->setVisible(!enabled_ && checked_);
}

} // namespace gameui
