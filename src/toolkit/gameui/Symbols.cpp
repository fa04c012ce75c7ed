/*
 * Looks up the widgets and control events of a layout by name. Both maps sit behind a shared
 * pointer, which is why const methods can fill them and copies see the same entries. Widgets are
 * held weakly, so an entry lapses when its widget is removed, while events are shared with their
 * controls. Toggles add their events during toNode, so handlers can be joined to them only after
 * that.
 */
#include "toolkit/gameui/Symbols.h"

#include <fmt/format.h>

#include "host/print.h"
#include "toolkit/core/text.h"
#include "toolkit/gameui/Button.h"
#include "toolkit/gameui/Label.h"
#include "toolkit/gameui/ListViewPanel2.h"
#include "toolkit/gameui/LoadingBar.h"
#include "toolkit/gameui/Toggle.h"

namespace gameui {

UIBase* Symbols::find(std::string_view name) const {
    auto entry = map_->find(name);
    // The lock is dropped at once, so the pointer returned does not keep the widget alive.
    return entry == map_->end() ? nullptr : entry->second.lock().get();
}

UIBase& Symbols::operator[](std::string_view name) const {
    if (UIBase* widget = find(name)) return *widget;
    throw std::logic_error("no widget named " + std::string(name));
}

Button& Symbols::button(std::string_view name) const {
    return get<Button>(name);
}
Label& Symbols::label(std::string_view name) const {
    return get<Label>(name);
}
LoadingBar& Symbols::bar(std::string_view name) const {
    return get<LoadingBar>(name);
}
Toggle& Symbols::toggle(std::string_view name) const {
    return get<Toggle>(name);
}
ListViewPanel2& Symbols::list(std::string_view name) const {
    return get<ListViewPanel2>(name);
}

void Symbols::add(const std::string& name, UIBase& widget) const {
    auto& entry = (*map_)[name];
    // A name whose widget has been removed is free again; a living one keeps it, and the newcomer
    // only causes a warning.
    if (entry.expired())
        entry = widget.weak();
    else
        warning("symbol have repeat name:" + name);
}

void Symbols::each(const std::function<void(const std::string&, UIBase&)>& visit) const {
    for (auto& [name, entry] : *map_)
        if (auto widget = entry.lock()) visit(name, *widget);
}

std::shared_ptr<ControlEvent> Selectors::find(std::string_view key) const {
    auto entry = map_->find(key);
    return entry == map_->end() ? nullptr : entry->second;
}

ControlEvent& Selectors::operator[](std::string_view key) const {
    if (auto event = find(key)) return *event;
    throw std::logic_error("no selector named " + std::string(key));
}

// Listeners already on a replaced event stay there and do not move to the new one.
void Selectors::add(const std::string& key, std::shared_ptr<ControlEvent> event) const {
    (*map_)[key] = std::move(event);
}

void Selectors::addAll(const Selectors& others) const {
    for (auto& [key, event] : *others.map_) add(key, event);
}

void Selectors::each(const std::function<void(const std::string&, ControlEvent&)>& visit) const {
    for (auto& [key, event] : *map_) visit(key, *event);
}

Listeners addListeners(const Selectors& selectors, const Handlers& handlers) {
    Listeners listeners;
    for (auto& [key, handler] : handlers)
        if (auto event = selectors.find(key)) listeners += event->add(handler);
    return listeners;
}

void addDefaultListener(const Selectors& selectors) {
    selectors.each([](const std::string& key, ControlEvent& event) {
        // The key is copied into the handler, which outlives this visit.
        event.always([key](const Touched&) { print("{} has dispatched\n", key); });
    });
}

} // namespace gameui
