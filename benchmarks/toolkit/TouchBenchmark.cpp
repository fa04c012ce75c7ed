#include <benchmark/benchmark.h>

#include "host/Host.h"
#include "toolkit/Toolkit.h"
#include "toolkit/ui/Node.h"

namespace {

// A down and an up through 1,000 touch nodes, a screen of lists in lists; the tapped one is tested last.
void touch(benchmark::State& state) {
    App app;
    app.add<Host>(app, Host::Options{.display = {.window = false}});
    addToolkit(app);
    RtAgent agent(RtAgent::root());
    Stage2D stage;
    for (int i = 0; i < 100; ++i) {
        auto row = stage.add();
        row->setPosition(0, i * 6);
        for (int j = 0; j < 9; ++j) {
            auto cell = row->add();
            cell->setPosition(j * 100, 0);
            ui::getOrRegisterNode(agent, *cell)->withShape(ui::Rect({0, 0, 90, 5})).catchTap().catchTouch();
        }
    }
    int taps = 0;
    stage.root().children()[0]->children()[0]->_ui.lock()->evTapped.always(
        [&taps](DisplayNode&, const ui::Tap&) { ++taps; });
    Input& input = the<Input>();
    for (auto _ : state) {
        input.touch(TouchKind::down, 3, 3);
        input.touch(TouchKind::up, 3, 3);
        input.dispatch(0);
    }
    if (taps != state.iterations()) state.SkipWithError("a tap was missed");
}
BENCHMARK(touch)->Name("toolkit/touch_1000")->Unit(benchmark::kMicrosecond);

} // namespace
