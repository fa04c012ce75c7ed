#include "toolkit/gameui/debug.h"

#include <fmt/format.h>

#include <algorithm>

#include "host/print.h"
#include "toolkit/display/Rect.h"
#include "toolkit/text/Text.h"
#include "toolkit/ui/keys.h"

namespace gameui {
namespace {

constexpr double front = -1000; // z

class Outline : public DisplayNode {
    void draw(Canvas& canvas) override {
        canvas.outlineRect(parent()->uiObject->getLocalRect());
        canvas.fillCircle(0, 0, 4);
    }
};

void printTree(const DisplayNode& node, std::string indent) {
    if (const UIBase* widget = node.uiObject) {
        print("{}{}{}\n", indent, widget->name(), widget->visible() ? "" : " [hide]");
        indent += "|   ";
    }
    for (const NodePtr& child : node.children()) printTree(*child, indent);
}

} // namespace

void showSymbols(const Symbols& symbols) {
    symbols.each([](const std::string& name, UIBase&) { print("{}\n", name); });
}

void showTree(const UIBase& root) {
    printTree(*root.getNode(), "");
}

void showFrames(RtAgent& agent, std::vector<std::weak_ptr<UIBase>> widgets) {
    if (widgets.empty()) return;
    auto go = [widgets, shown = std::make_shared<size_t>(0)](size_t steps) {
        *shown = (*shown + steps) % widgets.size();
        for (size_t i = 0; i < widgets.size(); ++i)
            if (auto widget = widgets[i].lock()) widget->setVisible(i == *shown);
    };
    go(0);
    ui::registerKey(agent, "Right")->evKeyDown.always([go] { go(1); });
    ui::registerKey(agent, "Left")->evKeyDown.always([go, back = widgets.size() - 1] { go(back); });
}

void showSymbolsArea(const Symbols& symbols, const std::shared_ptr<Font>& font) {
    symbols.each([&font](const std::string& name, UIBase& widget) {
        auto add = [&widget](auto picture, const Color& color, double shift) {
            widget.getNode()->append(picture);
            picture->setAnchor(widget.getAnchor().x, widget.getAnchor().y);
            picture->setPosition(shift, shift);
            picture->setZ(front);
            picture->color = color;
        };
        // What holds other widgets would hide them all.
        bool holds =
            std::ranges::any_of(widget.getNode()->children(), [](auto& node) { return node->uiObject; });
        Box box = widget.getLocalRect();
        add(std::make_shared<Rect>(Size{box.width(), box.height()}, !holds), {0, 1, 0, 0.5}, 0);
        if (!font) return;
        for (double shadow : {1, 0}) {
            auto text = std::make_shared<Text>(font, name);
            // As wide as its area at the most, and not blown up with it.
            double fit = box.width() > 0 ? box.width() / text->getSize().w : 1;
            text->setScale(std::min(fit, 1 / std::max(1.0, widget.getScale().x)));
            add(text, shadow ? Color{0, 0, 0} : Color(), shadow);
        }
    });
}

void withDebug(UIBase& widget) {
    auto outline = widget.getNode()->add<Outline>();
    outline->setZ(front);
    outline->color = {1, 0, 1};
}

} // namespace gameui
