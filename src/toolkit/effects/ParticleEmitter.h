#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "host/DisplayNode.h"
#include "host/Record.h"
#include "host/RtAgent.h"

struct ParticleOptions {
    std::string texture{};                   // empty: the document's own
    std::function<NodePtr()> presentation{}; // or: what each particle shows
    double size = 0;                         // and the width of that
    double preheat = 0;                      // seconds that the shower has run already when it appears
    // Where the particles stand: on the stage itself, which keeps them when the emitter goes, or in the
    // emitter, or in a node.
    bool inEmitter = false;
    NodePtr parent{};
};

// A shower of particles, as a particle document describes it:
//     node->add<ParticleEmitter>("res://particle/chips.plist", agent)
// They start at the emitter's place on its stage.
class ParticleEmitter : public DisplayNode {
public:
    ParticleEmitter(std::string_view uri, RtAgent& agent, ParticleOptions options = {});
    ParticleEmitter(const RecordPtr& document, RtAgent& agent, ParticleOptions options = {});
    ~ParticleEmitter() override;

    void start(); // not after its duration has run out
    void stop();  // the living go on to their end
    void pause();
    void resume();
    bool setDensity(double factor); // of the document's number; false, and no change, outside 10 to 5000
    void setGravity(double x, double y);
    void setParticlePosition(double x, double y); // from the emitter's place
    void preHeat(double seconds);                 // before the first frame

    double maxLife() const; // seconds
    size_t count() const;   // alive

    // Ends the shower: no more particles, and the emitter goes when the last one has.
    void removeEmit();

private:
    class Cloud;
    std::shared_ptr<Cloud> cloud_;
};
