#pragma once

#include "toolkit/gameui/Symbols.h"

class UIBase;

// Fits the 960 x 640 design to the screen: a wider view widens the content, a higher one heightens it.
namespace bestFit {
void fitContent(); // from the view, at the start
// Full-screen sections, whose names begin with "layer", and background pictures, with "cover".
void fitScene(const gameui::Symbols& symbols);
void coverScreen(UIBase& picture); // whatever its shape, at the cost of its edges
void fitLayer(UIBase* layer);
} // namespace bestFit
