#pragma once

#include "toolkit/gameui/Symbols.h"

class UIBase;

// Fits the 960 x 640 design to the screen: a wider view widens the content, a higher one heightens it.
namespace bestFit {
void fitContent();                             // from the view, at the start and when the window changes
void fitScene(const gameui::Symbols& symbols); // full-screen sections, whose names begin with "layer"
void fitLayer(UIBase* layer);
} // namespace bestFit
