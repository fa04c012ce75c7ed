#pragma once

#include <functional>

#include "shell/GameDialog.h"

// The signed-in player's own card: level, figures, title, rings, and the choice of a head and a name. There
// is one at most, which nobody holds.
namespace Dialog_playerInfo {
// In place of one that is open. Calls back when it has closed. After a match it also plays what has changed.
enum class Mode { look, afterMatch };
GameDialog& open(std::function<void()> closed = {}, Mode mode = Mode::look);
void clear(); // closes it, if there is one
} // namespace Dialog_playerInfo
