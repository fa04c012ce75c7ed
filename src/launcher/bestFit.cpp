#include "launcher/bestFit.h"

#include <algorithm>
#include <cmath>

#include "host/App.h"
#include "host/Display.h"
#include "toolkit/gameui/UIBase.h"

namespace bestFit {

void fitContent() {
    constexpr double width = 960, height = 640;
    Display& display = the<Display>();
    const Size view = display.view();
    if (view.w / view.h < width / height)
        display.setContent(width, std::ceil(width * view.h / view.w));
    else
        display.setContent(std::ceil(height * view.w / view.h), height);
}

void fitScene(const gameui::Symbols& symbols) {
    symbols.each([](const std::string& name, UIBase& widget) {
        if (name.starts_with("layer")) fitLayer(&widget);
        if (name.starts_with("cover")) coverScreen(widget);
    });
}

void coverScreen(UIBase& picture) {
    const Size content = the<Display>().content(), size = picture.getSize();
    picture.setScale(std::max(content.w / size.w, content.h / size.h));
}

void fitLayer(UIBase* layer) {
    if (!layer) return;
    const Size content = the<Display>().content();
    layer->setSize(content.w, content.h);
}

} // namespace bestFit
