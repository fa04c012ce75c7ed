#pragma once

#include <memory>

#include "host/Own.h"
#include "host/RtAgent.h"
#include "toolkit/effects/ParticleEmitter.h"
#include "toolkit/gameui/UIBase.h"

// Chips that are tossed from a place into a pot beside it, among sparks, until told to stop.
class Logic_chipParticleFly : public Removable {
public:
    Logic_chipParticleFly(RtAgent& owner, UIBase& place);
    void remove() override { stop(); }

    double getCycle() const; // how long a chip stays in the air at most, twice
    void setDensity(double density);
    void stop(); // what is in the air still comes down

private:
    std::shared_ptr<ParticleEmitter> light_, chips_;
};
