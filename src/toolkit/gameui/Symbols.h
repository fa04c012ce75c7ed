#pragma once

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "toolkit/gameui/UIBase.h"

namespace ui {
struct Tap;
}

namespace gameui {
class Button;
class Label;
class ListViewPanel2;
class LoadingBar;
class Toggle;

// The named widgets of a layout. A copy is the same map; several layouts may share one. Of two widgets with
// one name the first keeps it. Asking for a name that is not there throws, and says the name.
class Symbols {
public:
    UIBase& operator[](std::string_view name) const;
    UIBase* find(std::string_view name) const; // nothing when missing or removed

    template <class T>
    T& get(std::string_view name) const {
        if (T* widget = dynamic_cast<T*>(&(*this)[name])) return *widget;
        throw std::logic_error("wrong kind of widget: " + std::string(name));
    }
    Button& button(std::string_view name) const;
    Label& label(std::string_view name) const;
    LoadingBar& bar(std::string_view name) const;
    Toggle& toggle(std::string_view name) const; // check boxes and push switches
    ListViewPanel2& list(std::string_view name) const;

    void add(const std::string& name, UIBase& widget) const;
    void each(
        const std::function<void(const std::string& name, UIBase& widget)>& visit) const; // in name order

private:
    using Map = std::map<std::string, std::weak_ptr<UIBase>, std::less<>>;
    std::shared_ptr<Map> map_ = std::make_shared<Map>();
};

// What a control tells its listeners. No tap: the change came from a call.
struct Touched {
    UIBase& control;
    const ui::Tap* tap = nullptr;
};
using ControlEvent = Event<const Touched&>;

// The events of a layout's controls: "btn_x_evTapped", "ckb_x_evOn", "ckb_x_evOff". A copy is the same map;
// of two controls with one key the last keeps it.
class Selectors {
public:
    // The handler takes nothing, or a `const Touched&`. A key that is not there throws, and says the key.
    template <class F>
    [[nodiscard]] Listener listen(std::string_view key, F handler) const {
        if constexpr (std::is_invocable_v<F&, const Touched&>)
            return (*this)[key].add(std::move(handler));
        else
            return (*this)[key].add([handler = std::move(handler)](const Touched&) mutable { handler(); });
    }
    ControlEvent& operator[](std::string_view key) const;
    std::shared_ptr<ControlEvent> find(std::string_view key) const;

    void add(const std::string& key, std::shared_ptr<ControlEvent> event) const;
    void addAll(const Selectors& others) const;
    void each(
        const std::function<void(const std::string& key, ControlEvent& event)>& visit) const; // in key order

private:
    using Map = std::map<std::string, std::shared_ptr<ControlEvent>, std::less<>>;
    std::shared_ptr<Map> map_ = std::make_shared<Map>();
};

// Adds each handler to the event of its key; handlers without an event and events without a handler are left
// out.
using Handlers = std::map<std::string, std::function<void(const Touched&)>>;
[[nodiscard]] Listeners addListeners(const Selectors& selectors, const Handlers& handlers);
// Prints the key of every event that is dispatched.
void addDefaultListener(const Selectors& selectors);

} // namespace gameui
