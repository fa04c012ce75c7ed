#pragma once

#include <memory>
#include <vector>

#include "toolkit/gameui/Symbols.h"

class Font;

// What a layout has built, for the developer's eyes.
namespace gameui {

void showSymbols(const Symbols& symbols); // prints them
void showTree(const UIBase& root);        // prints all widgets below it, nested layouts and list items too
// One widget at a time: the right and left arrow keys go on and back.
void showFrames(RtAgent& agent, std::vector<std::weak_ptr<UIBase>> widgets);
// Colours the place of every named widget, or outlines it when it holds others; with a font, names it there.
void showSymbolsArea(const Symbols& symbols, const std::shared_ptr<Font>& font = {});
void withDebug(UIBase& widget); // outlines it, with a dot at its origin

} // namespace gameui
