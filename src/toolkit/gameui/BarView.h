#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "toolkit/gameui/Symbols.h"

class Rect;

// Two small helpers for screens that are built in code.
namespace gameui {

// A bar that changes its colour with its value, from the one at 0 to the one when it is full.
class BarView : public UIBase {
public:
    struct Look {
        Size size{36, 4};
        Color colorMin{1, 0, 0, 1}, colorMax{0, 1, 0, 1};
        std::optional<Color> colorContainer =
            Color{0, 0, 0, 1}; // what lies under it, a pixel larger all round
        FileData bar{};        // a picture in place of the plain bar
    };
    BarView(UIBase& father, const Look& look);
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    void setValue(double value);
    void setLength(double length);
    double getValue() const { return value_; }
    double getLength() const { return length_; }
    Color getColor() const;

private:
    const Look look_;
    double value_ = 0, length_ = 1;
    std::shared_ptr<ProgressBar> bar_;
};

// A widget that is shown and hidden as a whole, and tells under names of its own what happens to its
// controls.
class SimpleDialog {
public:
    explicit SimpleDialog(UIBase& widget) : widget_(widget.weak()) {}

    void addSelector(ControlEvent& selector, const std::string& event);
    std::map<std::string, Event<>> events;
    void start();
    void close(); // and forgets its events

private:
    std::weak_ptr<UIBase> widget_;
    Listeners listeners_;
};

} // namespace gameui
