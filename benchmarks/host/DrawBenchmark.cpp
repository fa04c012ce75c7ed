#include <benchmark/benchmark.h>

#include <cmath>

#include "host/App.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Loop.h"
#include "host/Pictures.h"
#include "host/Utf8.h"
#include "toolkit/text/TrueTypeFont.h"

namespace {

struct Screen {
    App app;
    Loop& loop = app.add<Loop>();
    Files& files = app.add<Files>();
    Display& display = app.add<Display>(Display::Options{"benchmark", 1136, 640, false});
    Textures& textures = app.add<Textures>();
    Stage2D stage{"benchmark"};

    // The time is that of the walk and the batching; the graphics driver is left out.
    void measure(benchmark::State& state, const std::function<void()>& move) {
        display.evDraw.always([this](Canvas& canvas) { stage.draw(canvas); });
        display.drawFrame(); // loads everything
        Canvas& canvas = display.canvas();
        canvas.setUnits(8); // as on a graphics chip, whatever this machine has
        canvas.setSending(false);
        for (auto _ : state) {
            move();
            canvas.begin(1136, 640, {}, {});
            stage.draw(canvas);
            canvas.end();
        }
        state.counters["draw_calls"] = canvas.drawCalls();
    }
};

// 2,000 moving pictures of 8 textures, in groups that turn.
void pictures(benchmark::State& state, bool batching) {
    Screen screen;
    std::vector<TexturePtr> textures;
    for (int i = 0; i < 8; ++i) textures.push_back(screen.textures.empty(64, 64));
    std::vector<NodePtr> groups, pictures;
    for (int i = 0; i < 2000; ++i) {
        if (i % 20 == 0) groups.push_back(screen.stage.add());
        pictures.push_back(groups.back()->add<Image>(textures[size_t(i) % 8]));
    }
    screen.display.canvas().setBatching(batching);
    double time = 0;
    screen.measure(state, [&] {
        time += Loop::step;
        for (size_t i = 0; i < groups.size(); ++i)
            groups[i]->setPosition(500, 300), groups[i]->rotation = time;
        for (size_t i = 0; i < pictures.size(); ++i)
            pictures[i]->setPosition(std::fmod(time * 60 + double(i) * 7, 300), double(i % 200));
    });
}

// A page of 600 Chinese characters that stand in the atlas already.
void glyphs(benchmark::State& state) {
    struct Page : DisplayNode {
        TrueTypeFont font{{PlainText::font, 0, 22}};
        std::unique_ptr<TextLayout> text;
        Page() {
            std::u32string characters;
            for (char32_t code = U'一'; characters.size() < 600; ++code) characters += code;
            text = font.generateRenderer(encodeUtf8(characters), {.maxWidth = 1100});
        }
        void draw(Canvas& canvas) override { text->draw(canvas, {}); }
    };
    Screen screen;
    screen.stage.add<Page>();
    screen.measure(state, [] {});
}

} // namespace

BENCHMARK_CAPTURE(pictures, batched, true)->Name("host/pictures_2000")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(pictures, unbatched, false)
    ->Name("host/pictures_2000_unbatched")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(glyphs)->Name("host/glyphs_600")->Unit(benchmark::kMicrosecond);
