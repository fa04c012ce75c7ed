#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "host/Host.h"
#include "toolkit/Toolkit.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/gameui.h"

namespace {

// A list of players as the game has it, ten widgets a row.
struct Screen {
    std::filesystem::path data = std::filesystem::temp_directory_path() / "pool-benchmark";
    App app;
    Host& host = app.add<Host>(app, options(data));
    RtAgent agent{RtAgent::root()};
    gameui::Symbols symbols;
    gameui::Selectors selectors;

    static Host::Options options(const std::filesystem::path& data) {
        Host::Options options;
        options.display.window = false;
        options.data = data;
        return options;
    }

    explicit Screen(int rows) {
        addToolkit(app);
        gameui::setDefaultTTF({"res://launcher/fnt/font_sys.ttf", 22, 1024, 1024});
        std::string nodes;
        for (int row = 0; row < rows; ++row) {
            std::string n = std::to_string(row), y = std::to_string(row * 12);
            nodes +=
                "{Style=\"row\",Name=\"row_" + n + "\",Size={600,56},Position={480," + y + "},Children={" +
                "{Style=\"text\",Name=\"txt_name_" + n +
                "\",Size={200,32},Position={80,28},LabelText=\"玩家" + n + "\"}," +
                "{Style=\"text\",Name=\"txt_score_" + n + "\",Size={100,32},Position={280,28},LabelText=\"" +
                y + "\"}," + "{Style=\"picture\",Name=\"img_head_" + n +
                "\",Size={32,32},Position={40,28},FileData=\"icon_person\"}," +
                "{Style=\"picture\",Name=\"img_gem_" + n +
                "\",Size={44,44},Position={380,28},FileData=\"gem\"}," +
                "{Style=\"picture\",Name=\"img_star_" + n +
                "\",Size={48,48},Position={430,28},FileData=\"star\"}," + "{Style=\"group\",Name=\"cont_" +
                n + "\",Size={64,56},Position={470,0}}," + "{Style=\"button_main\",Name=\"btn_add_" + n +
                "\",Size={100,56},Position={540,28},ButtonText=\"加\"}," +
                "{Style=\"bar_back\",Name=\"img_bar_" + n + "\",Size={100,20},Position={330,10}}," +
                "{Style=\"bar\",Name=\"nbar_" + n + "\",Size={100,20},Position={330,10}}}},";
        }
        the<Files>().write("data://rows.rec",
                           "return {Content={Content={Animation={Speed=1,Timelines={}},AnimationList={},"
                           "ObjectData={Size={960,640},Children={" +
                               nodes + "}}}}}");
    }
    ~Screen() {
        std::error_code ignored;
        std::filesystem::remove_all(data, ignored);
    }
    Own<UIBase> build() { return gameui::newCCSScene(agent, "data://rows.rec", symbols, selectors); }
};

void build(benchmark::State& state) {
    Screen screen(30);
    screen.build(); // converts the document and loads what it shows
    screen.host.frame();
    for (auto _ : state) {
        auto start = std::chrono::steady_clock::now();
        Own<UIBase> root = screen.build();
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        root.reset();
        the<Loop>().freeBuried();
    }
}

// The step and the drawing of a screen of 500 widgets, 10 of them on the move; the graphics driver is left
// out.
void frame(benchmark::State& state) {
    Screen screen(50);
    Own<UIBase> root = screen.build();
    screen.host.frame();
    Canvas& canvas = the<Display>().canvas();
    canvas.setUnits(8);
    canvas.setSending(false);
    double x = 0;
    for (auto _ : state) {
        x = x < 100 ? x + 1 : 0;
        for (int i = 0; i < 10; ++i) screen.symbols["row_" + std::to_string(i)].setPosition(480 + x, {});
        the<Loop>().advance();
        canvas.begin(1136, 640, {}, {});
        for (auto& stage : the<Stages>().getStages()) stage->draw(canvas);
        canvas.end();
    }
    state.counters["draw_calls"] = canvas.drawCalls();
}

} // namespace

BENCHMARK(build)->Name("toolkit/build_300")->Unit(benchmark::kMicrosecond)->UseManualTime();
BENCHMARK(frame)->Name("toolkit/frame_500")->Unit(benchmark::kMicrosecond);
