#include "game/club/Logic_chipParticleFly.h"

namespace {
std::shared_ptr<ParticleEmitter> emitter(RtAgent& agent, UIBase& place, const char* document) {
    return place.getNode()->add<ParticleEmitter>(document, agent, ParticleOptions{.inEmitter = true});
}
} // namespace

Logic_chipParticleFly::Logic_chipParticleFly(RtAgent& owner, UIBase& place)
    : light_(emitter(owner, place, "res://ani/asset/general/ptc/chips_light.plist")),
      chips_(emitter(owner, place, "res://ani/asset/general/ptc/chips_effect_01.plist")) {}

double Logic_chipParticleFly::getCycle() const {
    return 2 * chips_->maxLife();
}

void Logic_chipParticleFly::setDensity(double density) {
    for (auto* emitter : {&light_, &chips_}) {
        if (!*emitter) continue;
        (*emitter)->stop();
        (*emitter)->setDensity(density);
        (*emitter)->start();
    }
}

void Logic_chipParticleFly::stop() {
    for (auto* emitter : {&light_, &chips_})
        if (auto flying = std::exchange(*emitter, {})) flying->removeEmit();
}
