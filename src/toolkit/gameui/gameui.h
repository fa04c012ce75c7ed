#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "toolkit/gameui/Button.h"
#include "toolkit/gameui/ButtonSwitch.h"
#include "toolkit/gameui/Label.h"
#include "toolkit/gameui/ListViewPanel2.h"
#include "toolkit/gameui/LoadingBar.h"
#include "toolkit/gameui/Slider.h"
#include "toolkit/gameui/Sprite.h"
#include "toolkit/gameui/Switch.h"
#include "toolkit/gameui/Symbols.h"
#include "toolkit/gameui/UIBase.h"

// Builds widget trees from layout documents:
//
//     gameui::Symbols symbols;
//     gameui::Selectors selectors;
//     Own<UIBase> root = gameui::newCCSNode(agent, &father, uri, symbols, selectors);
//     symbols.label("txt_connect").setText("连接中");
//
// Names and selectors are complete when a builder returns.
namespace gameui {

// A whole screen: on the given stage, or on a new one above all others.
Own<UIBase> newCCSScene(RtAgent& agent, std::string_view uri, const Symbols& symbols = {},
                        const Selectors& selectors = {}, std::shared_ptr<Stage2D> stage = {});
// A part under a father, or, without one, on a new stage. It keeps the size of its document.
Own<UIBase> newCCSNode(RtAgent& agent, UIBase* father, std::string_view uri, const Symbols& symbols = {},
                       const Selectors& selectors = {});
// An empty displayed widget of size 0, in a display node or on a new stage, which goes with it.
Own<UIBase> newRoot(RtAgent& agent, NodePtr host = {}, DescriptionPtr data = {});
// A widget of the description's class, built but not displayed yet.
Own<UIBase> createNode(UIBase& father, DescriptionPtr data, const Symbols& symbols);

// A document, converted on first use and kept.
const Document& loadFromCache(std::string_view uri);
// Converts it again; trees that stand keep what they were built from.
const Document& loadCCBFile(std::string_view uri);

// Where relative paths of layouts start.
void setBaseUri(std::string uri);
const std::string& getBaseUri();
// Whether nested layouts are built with the layout around them.
void setAutoCreateInnerCCS(bool on);
bool getAutoCreateInnerCCS();

// The font of all texts without a bitmap font. What is absent keeps its value.
struct DefaultTTF {
    std::string uri;
    int size = 0;
    int textureWidth = 0, textureHeight = 0;
};
void setDefaultTTF(const DefaultTTF& font);
// One font for a file and pixel height; absent: the default's.
std::shared_ptr<Font> cacheTTF(std::string_view uri = {}, int size = 0);

Size getImageSize(std::string_view uri);

} // namespace gameui
