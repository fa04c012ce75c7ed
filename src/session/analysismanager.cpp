/*
 * Turns a named game event into calls on the analytics services. logEvent looks the event up in
 * the game_analysis table, and the row's `type` picks a function from `kinds`, which builds
 * category, action, label and value from the row and the caller's args. The result goes through
 * send() or onScreen() to the services of one shared list, which setConfiguration replaces as a
 * whole. While that list is empty, logEvent returns before it reads the table.
 */
#include "session/analysismanager.h"

#include <functional>
#include <map>
#include <stdexcept>
#include <utility>

#include "host/App.h"
#include "host/Files.h"

namespace analysismanager {

namespace {

struct Services {
    std::vector<std::shared_ptr<Analytics>> list;
};

// Walks the shared list itself and not a copy, so a service must not call setConfiguration while
// it is being told.
void each(const std::function<void(Analytics&)>& tell) {
    for (auto& service : theOrNew<Services>().list) tell(*service);
}

void send(const std::string& category, const std::string& action, const std::string& label, double value) {
    each([&](Analytics& service) { service.event(category, action, label, value); });
}

// A field in args wins over the same one in the row. With a topic in neither it throws, and the
// exception passes out through logEvent.
void topicName(const Record& row, const Record& args) {
    auto pick = [&](const char* key) { return args[key] ? args[key] : row[key]; };
    if (!pick("topic")) throw std::invalid_argument("CustomEvent of topicName must have a topic");
    send(pick("topic").text(), pick("name").text(), pick("param").text(), pick("value").number());
}

// Sends one event for each field of args: a number goes as the value, anything else as the label.
// So {count: 3, mode: "road"} becomes (event, "count", "", 3) and (event, "mode", "road", 0).
void custom(const Record& row, const Record& args) {
    std::string event = row["name"].text();
    if (args.empty()) return send(event, "", "", 0);
    for (auto& field : args.fields()) {
        bool number = field.value.isNumber();
        send(event, field.name(), number ? "" : field.value.text(), number ? field.value.number() : 0);
    }
}

void missionFailed(const Record& row, const Record& args) {
    send("Level", "Level Failed" + args["cause"].text(), row["name"].text(), 0);
}

using Kind = std::function<void(const Record& row, const Record& args)>;
const std::map<std::string, Kind, std::less<>> kinds = {
    {"topicName", topicName},
    {"custom", custom},
    {"missionBegin", [](auto& row, auto&) { send("Level", "Level Begin", row["name"].text(), 0); }},
    {"missionCompleted", [](auto& row, auto&) { send("Level", "Level Complated", row["name"].text(), 0); }},
    {"missionFailed", missionFailed},
    {"itemUse",
     [](auto& row, auto& args) { send("Item", "Use Item", row["name"].text(), args["count"].number()); }},
    {"screen", [](auto& row, auto&) { onScreen(row["name"].text()); }},
};

} // namespace

void logEvent(const std::string& eventId, const Record& args) {
    if (theOrNew<Services>().list.empty()) return;
    auto events = the<Files>().data("data.programData.game.game_analysis");
    if (!events) return;
    const Record& row = (**events)[eventId];
    // A type that has no entry in `kinds` is dropped without an error.
    auto kind = kinds.find(row["type"].text());
    if (kind != kinds.end()) kind->second(row, args);
}

void log(const std::string& eventId, const std::string& param, double value) {
    logEvent(eventId, Record::table({{"param", param}, {"value", value}}));
}

void onScreen(const std::string& name) {
    each([&](Analytics& service) { service.screen(name); });
}

void setAccount(const std::string& account) {
    each([&](Analytics& service) { service.user(account, "User", "Login"); });
}

void setConfiguration(std::vector<std::shared_ptr<Analytics>> services) {
    theOrNew<Services>().list = std::move(services);
}

} // namespace analysismanager
