#include "game/cabinet/wave.h"

#include <optional>
#include <utility>
#include <vector>

#include "host/App.h"
#include "host/Pictures.h"
#include "host/Texture.h"
#include "shell/GameConfig.h"
#include "toolkit/effects/transition.h"

namespace {

constexpr double colorTime = 1;

// The picture is as high and as wide as the waves' own space; the line lies below its wave.
constexpr const char* line = R"(
uniform sampler2D u_texture1;
uniform vec4 time;
uniform vec4 color;
void main() {
    float amplitude = averageAmplitude + amplitudeFloat * sin(time.x);
    float phase = time.x * waveVelocity + phaseFix;
    float depth = 8.0 * (uv.y - amplitude * sin(period * uv.x / 6.2832 + phase) - referenceLine);
    if (depth <= 0.0 || depth >= 1.0) {
        gl_FragColor = vec4(0.0);
    } else {
        gl_FragColor = texture2D(u_texture1, vec2(0.0, revert ? 1.0 - depth : depth)) * color * tint.a;
    }
})";

struct Waves {
    Waves() {
        for (const Record& constants : GameConfig::readTemplate("data.programData.shader.wave").items()) {
            lines.push_back(std::make_shared<Technique>(constants.text() + line));
            lines.back()->setTexture("u_texture1",
                                     the<Textures>().get("res://ani/asset/system/cue/img/line.png"));
        }
    }
    std::vector<TechniquePtr> lines;
    Color color;
};

std::optional<Color> colorOf(int quality) {
    static constexpr Color colors[] = {{1, 1, 1}, {0, 2, 0}, {0, 1, 2}, {1, 0, 2}, {2, 1, 0}};
    if (quality < 1 || quality > 5) return {};
    return colors[quality - 1];
}

} // namespace

void wave::startWave(RtAgent& agent, DisplayNode& father, double width, double height, int quality) {
    Waves& waves = theOrNew<Waves>();
    waves.color = colorOf(quality).value_or(waves.color);
    auto time = std::make_shared<float>(0.0f);
    agent.everyFrame([time](double now, double) { *time = static_cast<float>(now); });
    for (const TechniquePtr& technique : waves.lines) {
        auto node = father.add<Image>("res://ani/asset/system/cue/img/white.png");
        node->setAnchor(-0.5, -0.5);
        node->setSize(width, height);
        node->setBlend(Blend{Factor::one, Factor::one});
        node->setTechnique(technique, [&waves, time](Technique& shared) {
            const Color& c = waves.color;
            shared.setVector("time", *time);
            shared.setVector("color", static_cast<float>(c.r), static_cast<float>(c.g),
                             static_cast<float>(c.b), static_cast<float>(c.a));
        });
    }
}

void wave::changeBgColor(RtAgent& agent, int quality, std::function<void()> done) {
    const std::optional<Color> to = colorOf(quality);
    if (!to) return;
    Color& now = theOrNew<Waves>().color;
    transition::timePeriod(
        agent, colorTime,
        [&now, from = now, to = *to](double progress) {
            auto part = [progress](double a, double b) { return a + (b - a) * progress; };
            now = {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), part(from.a, to.a)};
        },
        std::move(done));
}

Color wave::color() {
    return theOrNew<Waves>().color;
}
