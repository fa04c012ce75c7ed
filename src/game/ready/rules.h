#pragma once

#include <string>

#include "toolkit/gameui/Symbols.h"

// Puts the rules of a mode into the panel of its ready screen, "mainClub", where they can be scrolled.
void showRules(const gameui::Symbols& screen, const std::string& panel, const std::string& text);
