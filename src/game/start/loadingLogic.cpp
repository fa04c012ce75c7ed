/*
 * Loads the entries that a set of templates names, stage by stage: plain resources first, then
 * layouts, then animations, with the module's own ahead of the global ones in each kind. One
 * Preloaded object is kept between calls. It remembers the last module's list, so that the next
 * call can unload its resources, and which layouts and animations are ready, so that those are
 * skipped.
 */
#include "game/start/loadingLogic.h"

#include <set>
#include <utility>

#include "host/App.h"
#include "host/RtAgent.h"
#include "toolkit/core/async.h"
#include "toolkit/effects/loading.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/sprites/Animation.h"

namespace {

struct List {
    std::vector<std::string> res;
    std::vector<Record> ccs, ani;

    explicit List(const loadingLogic::Templates& templates = {}) {
        for (const Record* record : templates) {
            for (const Record& uri : (*record)["resList"].items()) res.push_back(uri.text());
            for (const Record& uri : (*record)["ccsList"].items()) ccs.push_back(uri);
            for (const Record& sheet : (*record)["aniList"].items()) ani.push_back(sheet);
        }
    }
    size_t size() const { return res.size() + ccs.size() + ani.size(); }
};

// What has been made ready, as it stands in the templates.
using Ready = std::set<std::string>;
struct Preloaded {
    List general;
    Ready moduleCcs, moduleAni, globalCcs, globalAni;
};

void loadLayout(const Record& uri) {
    gameui::loadFromCache(uri.text());
}
void loadAnimation(const Record& entry) {
    Animation::newWithPlist(entry[1].text(), entry[2].number(24), static_cast<Grouping>(entry[3].integer()));
}

// One entry a frame, so that the screen goes on moving.
async::Task pass(const std::vector<Record>& entries, Ready& ready, void (*load)(const Record&),
                 const loadingLogic::Tick& tick) {
    // The entries and the tick are copied into the task, but the set is held by reference, so it
    // has to outlive the run.
    return [=, &ready](Callback done) {
        auto timer = std::make_shared<Timer>();
        *timer = RtAgent::root().everyFrame([=, &ready, next = size_t(0)](double, double) mutable {
            // The end is tested before an entry is taken, so an empty list still finishes, on its
            // first frame.
            if (next == entries.size()) {
                timer->cancel();
                return done();
            }
            const Record& entry = entries[next++];
            // The whole entry, written as JSON, is the key: two animations that differ in a single
            // value both load.
            if (!ready.insert(writeJson(entry)).second) return;
            load(entry);
            tick();
        });
    };
}

async::Task resources(const std::vector<std::string>& uris, const loadingLogic::Tick& tick) {
    return [=](Callback done) { loading::startLoad(uris, done, [tick](const std::string&) { tick(); }); };
}

} // namespace

namespace loadingLogic {

void seriesLoad(const Templates& generalTemplates, const Templates& globalTemplates,
                const std::function<Tick(size_t)>& started, std::function<void()> done) {
    Preloaded& loaded = theOrNew<Preloaded>();
    // Has to come before the list is replaced below, which is the only record of what the last
    // module loaded.
    loading::unload(loaded.general.res);
    // Only the module's sets are emptied, so its layouts and animations load again, while a global
    // one loads once.
    loaded.moduleCcs.clear();
    loaded.moduleAni.clear();
    const List& general = loaded.general = List(generalTemplates);
    // The tasks take copies of the lists, so this local one may end before they run.
    const List global(globalTemplates);
    const Tick tick = started(general.size() + global.size());
    async::series(RtAgent::root(),
                  {resources(general.res, tick), resources(global.res, tick),
                   pass(general.ccs, loaded.moduleCcs, loadLayout, tick),
                   pass(global.ccs, loaded.globalCcs, loadLayout, tick),
                   pass(general.ani, loaded.moduleAni, loadAnimation, tick),
                   pass(global.ani, loaded.globalAni, loadAnimation, tick)},
                  std::move(done));
}

} // namespace loadingLogic
