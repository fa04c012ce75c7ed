/*
 * Turns a particle document into a running shower. The document is read once into a Shower of
 * numbers and ranges; from then on a Cloud with an agent of its own does the work in each frame:
 * it bears particles for the time that has passed, erases those past their life, moves the rest
 * and later draws them. The emitter is a handle on that cloud, and its setters write into fields
 * which the next births or frames read. The cloud points back with a plain pointer that the
 * emitter's destructor clears, so it has to be tested before use.
 */
#include "toolkit/effects/ParticleEmitter.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

#include "host/App.h"
#include "host/Files.h"
#include "host/print.h"
#include "toolkit/core/algorithm.h"
#include "toolkit/core/uri.h"
#include "toolkit/sprites/plist.h"

using std::numbers::pi;

namespace {

double radians(double degrees) {
    return degrees * pi / 180;
}

// A value of the document with the chance around it.
struct Range {
    double value = 0, spread = 0;
    double draw() const { return variance(value, spread); }
};

// The document as the particles need it: degrees, and y upward.
struct Shower {
    explicit Shower(const Record& document);

    // Ballistic and radius are worked out from the age alone; gravity has to be followed from
    // frame to frame.
    enum class Motion { ballistic, gravity, radius } motion;
    double maxParticles, duration;
    // Both can be replaced while the shower runs. They are read at each birth, so the living keep
    // what they were born with.
    Point place, gravity;
    Range life, placex, placey, angle, speed, startSize, endSize, radial, tangential, startTurn, endTurn,
        spin;
    Range startRadius, endRadius;
    // An end size of -1 in the document: the particle ends as large as it began.
    bool keepsSize;
    std::array<Range, 4> startColor, endColor; // red, green, blue, alpha
    Blend blend;
    std::string texture;
};

// An unknown factor is reported and replaced, so that the rest of the document still shows.
Factor blendFactor(const Record& number) {
    if (auto factor = factorOf(number.integer(-1))) return *factor;
    print("blend func id: {} not supported yet, setted it to GL_ONE\n", number.text());
    return Factor::one;
}

Shower::Shower(const Record& document) {
    auto number = [&](const std::string& name, double otherwise = 0) {
        return document[name].number(otherwise);
    };
    auto range = [&](const char* name, const char* spread, double otherwise = 0, double otherSpread = 0) {
        return Range{number(name, otherwise), number(spread, otherSpread)};
    };
    auto color = [&](const std::string& name, double otherwise) {
        std::array<Range, 4> channels;
        const char* const names[] = {"Red", "Green", "Blue", "Alpha"};
        // The key is put together from the parts: "startColor" gives "startColorRed" and, for the
        // spread, "startColorVarianceRed".
        for (size_t i = 0; i < 4; ++i)
            channels[i] = {number(name + names[i], otherwise), number(name + "Variance" + names[i])};
        return channels;
    };
    maxParticles = number("maxParticles", 120);
    // -1 is the duration without end, and frame() compares with exactly that.
    duration = number("duration", -1);
    place = {number("sourcePositionx"), number("sourcePositiony")};
    gravity = {number("gravityx"), number("gravityy")};
    life = range("particleLifespan", "particleLifespanVariance");
    // Only the spread goes in here. The centre is in `place`, because the pull is reckoned from
    // the centre and not from where a particle happens to be born.
    placex = {0, number("sourcePositionVariancex")};
    placey = {0, number("sourcePositionVariancey")};
    angle = range("angle", "angleVariance");
    speed = range("speed", "speedVariance");
    startSize = range("startParticleSize", "startParticleSizeVariance", 0, 1);
    endSize = range("finishParticleSize", "finishParticleSizeVariance", 1);
    keepsSize = endSize.value == -1;
    startColor = color("startColor", 1);
    endColor = color("finishColor", 0);
    radial = range("radialAcceleration", "radialAccelVariance");
    tangential = range("tangentialAcceleration", "tangentialAccelVariance");
    startTurn = range("rotationStart", "rotationStartVariance");
    endTurn = range("rotationEnd", "rotationEndVariance");
    spin = range("rotatePerSecond", "rotatePerSecondVariance");
    startRadius = range("maxRadius", "maxRadiusVariance");
    endRadius = range("minRadius", "minRadiusVariance");
    texture = document["textureFileName"].text();

    double type = number("emitterType");
    // Without a radial or tangential part the way has a closed formula, so type 0 is then sent to
    // the cheaper ballistic motion.
    bool pulled = radial.value != 0 || radial.spread != 0 || tangential.value != 0 || tangential.spread != 0;
    motion = type == 1 ? Motion::radius : type == 0 && pulled ? Motion::gravity : Motion::ballistic;
    // In this motion the offset comes wholly from angle and radius, so chance must not shift the
    // centre.
    if (motion == Motion::radius) placex = placey = {};

    blend = {blendFactor(document["blendFuncSource"]), blendFactor(document["blendFuncDestination"])};
    if (blend.src == Factor::srcAlpha) blend.src = Factor::one; // colours carry their alpha here already
}

// All chance is drawn once, at birth; update() fills only the part that is drawn, apart from the
// way and its time.
struct Particle {
    double birth = 0, life = 0, updated = 0;
    Point source, chance;   // the emission point, and its own distance from it, y upward
    Point velocity, offset; // y upward
    Point gravity;
    double radial = 0, tangential = 0;
    double angle = 0, spin = 0, startRadius = 0, endRadius = 0;
    double startScale = 1, endScale = 1, startTurn = 0, endTurn = 0;
    std::array<double, 4> startColor{}, endColor{};
    NodePtr look;
    // As it is drawn:
    double x = 0, y = 0, turn = 0, scale = 1;
    Color color;
};

// The pull towards and around the source depends on the way, so it is followed in small steps.
void drift(Particle& p, double time) {
    // The +1 keeps the divisor above zero. A frame of 1/60 s is one step, one of 0.1 s is four
    // steps of 0.025 s; beyond a second the number stays at 30 and the steps grow longer.
    int steps = static_cast<int>(std::min(std::floor(time * 30) + 1, 30.0));
    double step = time / steps;
    for (int i = 0; i < steps; ++i) {
        // The direction is taken from the source point. Exactly on it atan2 gives 0, so the radial
        // pull then acts along x.
        double away = std::atan2(p.offset.y + p.chance.y, p.offset.x + p.chance.x);
        double c = std::cos(away), s = std::sin(away);
        // The radial part acts along (c, s), the tangential one at a right angle to it, along (-s,
        // c).
        p.velocity.x += (p.radial * c - p.tangential * s + p.gravity.x) * step;
        p.velocity.y += (p.radial * s + p.tangential * c + p.gravity.y) * step;
        p.offset.x += p.velocity.x * step;
        p.offset.y += p.velocity.y * step;
    }
}

// The frame must have erased the particles whose age has reached their life. What arrives here has
// a life longer than its age, so the division is never by zero.
void update(Particle& p, Shower::Motion motion, double now) {
    double age = now - p.birth, part = std::min(1.0, age / p.life);
    auto between = [part](double from, double to) { return from + (to - from) * part; };
    if (motion == Shower::Motion::gravity) {
        drift(p, now - p.updated);
    } else if (motion == Shower::Motion::radius) {
        // Half a turn is added, so the angle is the direction towards the centre: angle 0 and
        // radius 100 place the particle at (-100, 0).
        double angle = p.angle + pi + p.spin * age, radius = between(p.startRadius, p.endRadius);
        p.offset = {radius * std::cos(angle), radius * std::sin(angle)};
    } else {
        // Reckoned from birth, so the length of the frames has no influence: speed 100 and gravity
        // -50 give 200 - 100 = 100 after two seconds.
        p.offset.x = p.velocity.x * age + p.gravity.x * age * age / 2;
        p.offset.y = p.velocity.y * age + p.gravity.y * age * age / 2;
    }
    p.updated = now;
    p.x = p.source.x + p.chance.x + p.offset.x;
    p.y = p.source.y - p.chance.y - p.offset.y;
    p.turn = between(p.startTurn, p.endTurn);
    p.scale = between(p.startScale, p.endScale);
    // The document's colours are the light itself, whatever the alpha.
    auto channel = [&](size_t i) { return between(p.startColor[i], p.endColor[i]); };
    // Dividing makes colour times alpha give the document's value again: red 0.4 at alpha 0.5
    // becomes 0.8. At alpha 0 nothing is to be seen, and k = 0 avoids the division.
    double alpha = channel(3), k = alpha > 0 ? 1 / alpha : 0;
    p.color = {channel(0) * k, channel(1) * k, channel(2) * k, alpha};
}

} // namespace

// The particles, drawn in one go. They run on an agent of their own, and live to their end also when the
// emitter is gone.
class ParticleEmitter::Cloud : public DisplayNode {
public:
    Cloud(ParticleEmitter& emitter, const Record& document, RtAgent& agent, ParticleOptions options);
    void draw(Canvas& canvas) override;
    // One birth per period keeps about this many alive: 120 particles with a mean life of 2 s need
    // one every 1/60 s. Zero is the sign for no births at all.
    void setCount(double particles) { period_ = particles > 0 ? meanLife_ / particles : 0; }
    double maxLife() const { return shower_.life.value + shower_.life.spread; }

    Shower shower_;
    // Null once the emitter is destroyed.
    ParticleEmitter* emitter_;
    ParticleOptions options_;
    RtAgent agent_;
    bool emitting_ = true;
    std::vector<Particle> particles_;

private:
    void chooseLook();
    void join();
    void frame(double time, double step);
    void bear(double time);

    TexturePtr texture_; // none: plain squares
    double size_ = 40;   // the width that counts as scale 1
    // waiting_ is the time not yet used up by births, start_ the agent's time at which the
    // shower's own clock now_ stood at zero.
    double meanLife_, period_ = 0, waiting_ = 0, start_ = 0, now_ = 0;
    bool begun_ = false;
    Listener agentGone_;
};

ParticleEmitter::Cloud::Cloud(ParticleEmitter& emitter, const Record& document, RtAgent& agent,
                              ParticleOptions options)
    : shower_(document), emitter_(&emitter), options_(std::move(options)), agent_(agent, "particles") {
    // A life cannot be negative, so the lower end is cut: life 1 with spread 2 gives (0 + 3) / 2 =
    // 1.5. setCount() divides this, so it comes first.
    meanLife_ = (std::max(0.0, shower_.life.value - shower_.life.spread) + maxLife()) / 2;
    setCount(shower_.maxParticles);
    setBlend(shower_.blend);
    chooseLook();
    agent_.everyFrame([this](double time, double step) { frame(time, step); });
    // The end of the agent, by its owner or by frame(), also takes the cloud off the display.
    agentGone_ = agent_.evDestroyed.add([this] { remove(); });
}

void ParticleEmitter::Cloud::chooseLook() {
    double width = options_.size;
    if (!options_.presentation) {
        const std::string& file = options_.texture.empty() ? shower_.texture : options_.texture;
        std::string uri = uri::absolute(file);
        // Without a picture the size stays at 40, which fits the plain squares of draw().
        if (file.empty() || !the<Files>().exists(uri)) return;
        texture_ = the<Textures>().get(uri);
        width = texture_->width();
    }
    // The next power of two above the width, as documents are made for.
    size_ = width >= 4096 ? width : std::bit_ceil(static_cast<unsigned>(std::max(1.0, width)) + 1);
}

// Where the particles stand is known once the emitter stands somewhere itself.
void ParticleEmitter::Cloud::join() {
    // Asked once, in the first frame, so without the other options the emitter must be on a stage
    // by then.
    if (options_.inEmitter)
        emitter_->append(shared_from_this());
    else if (options_.parent)
        options_.parent->append(shared_from_this());
    else if (Stage2D* stage = emitter_->stage())
        stage->root().append(shared_from_this());
}

void ParticleEmitter::Cloud::frame(double time, double step) {
    bool gone = !emitter_ || emitter_->removed();
    if (!begun_ && !gone) {
        begun_ = true;
        // The first step is replaced by the preheating, and the clock is set back as far: with 1
        // s, births spread over the second before now. More than a life would bear particles only
        // to erase them, so 5 s at a life of 2 become 1.95.
        step = options_.preheat > shower_.life.value ? shower_.life.value - 0.05 : options_.preheat;
        start_ = time - step;
        join();
    }
    now_ = time - start_;
    bool over = gone || (shower_.duration != -1 && now_ >= shower_.duration);
    if (emitting_ && !over && period_ > 0) {
        // Births are spread back over the step, at exact distances.
        for (waiting_ += step; waiting_ > period_; waiting_ -= period_) bear(now_ - (waiting_ - period_));
    }
    std::erase_if(particles_, [this](const Particle& p) { return now_ - p.birth >= p.life; });
    for (auto& particle : particles_) update(particle, shower_.motion, now_);
    // This stays last, since the end of the agent removes the cloud and may release it.
    if (gone && particles_.empty()) agent_.remove();
}

void ParticleEmitter::Cloud::bear(double time) {
    const Shower& from = shower_;
    auto colors = [](const std::array<Range, 4>& ranges) {
        return std::array{ranges[0].draw(), ranges[1].draw(), ranges[2].draw(), ranges[3].draw()};
    };
    Particle p;
    p.birth = p.updated = time;
    // In the emitter they move and turn with it.
    const Point at = options_.inEmitter ? Point() : emitter_->localToWorld({0, 0});
    const double turn = options_.inEmitter ? 0 : emitter_->rotation;
    // Fixed at birth: outside the emitter, a particle does not follow when the emitter moves on.
    p.source = {at.x + from.place.x, at.y + from.place.y};
    p.chance = {from.placex.draw(), from.placey.draw()};
    p.gravity = from.gravity;
    p.angle = radians(from.angle.draw()) + turn;
    double speed = from.speed.draw();
    p.velocity = {speed * std::cos(p.angle), speed * std::sin(p.angle)};
    p.life = from.life.draw();
    p.startScale = from.startSize.draw() / size_;
    p.endScale = from.endSize.draw() / size_;
    // The drawn start size is taken over, so the spread of the end size plays no part.
    if (from.keepsSize) p.endScale = p.startScale;
    p.startColor = colors(from.startColor);
    p.endColor = colors(from.endColor);
    p.radial = from.radial.draw();
    p.tangential = from.tangential.draw();
    p.startTurn = radians(from.startTurn.draw());
    p.endTurn = radians(from.endTurn.draw());
    p.spin = radians(from.spin.draw());
    p.startRadius = from.startRadius.draw();
    p.endRadius = from.endRadius.draw();
    if (options_.presentation) p.look = options_.presentation();
    particles_.push_back(std::move(p));
}

void ParticleEmitter::Cloud::draw(Canvas& canvas) {
    double w = texture_ ? texture_->width() : 40, h = texture_ ? texture_->height() : 40;
    Box box{-w / 2, -h / 2, w / 2, h / 2};
    for (auto& p : particles_) {
        // Undoes the transform after each particle; otherwise they would pile up.
        Canvas::Saved saved(canvas);
        double c = std::cos(p.turn) * p.scale, s = std::sin(p.turn) * p.scale;
        canvas.apply({c, s, -s, c, p.x, p.y});
        canvas.setColor(p.color);
        if (p.look)
            p.look->drawTree(canvas);
        else if (texture_)
            canvas.drawRect(*texture_, box, {0, 0, w, h});
        else
            canvas.fillRect(box);
    }
}

// Without its document an emitter is there and throws nothing.
static RecordPtr readDocument(std::string_view uri) {
    Result<RecordPtr> document = plist::parseUri(uri::absolute(uri));
    if (document) return *document;
    print("{}\n", document.error());
    // Zero particles give a period of zero, and setDensity() refuses as well, since zero times any
    // factor stays below 10.
    return std::make_shared<const Record>(Record::table({{"maxParticles", 0}}));
}

ParticleEmitter::ParticleEmitter(std::string_view uri, RtAgent& agent, ParticleOptions options)
    : ParticleEmitter(readDocument(uri), agent, std::move(options)) {}

// The cloud gets the emitter while it is still being built, and may only store the pointer until
// the first frame.
ParticleEmitter::ParticleEmitter(const RecordPtr& document, RtAgent& agent, ParticleOptions options)
    : cloud_(std::make_shared<Cloud>(*this, *document, agent, std::move(options))) {}

ParticleEmitter::~ParticleEmitter() {
    // The cloud may live on with its last particles, and frame() must then see that the emitter is
    // gone.
    cloud_->emitter_ = nullptr;
}

void ParticleEmitter::start() {
    cloud_->emitting_ = true;
}

// Only births stop. The clock runs on, so a limited duration is used up meanwhile.
void ParticleEmitter::stop() {
    cloud_->emitting_ = false;
}

// Halts the agent and with it births, motion and ageing alike.
void ParticleEmitter::pause() {
    cloud_->agent_.pause();
}

void ParticleEmitter::resume() {
    cloud_->agent_.resume();
}

// The factor applies to the document's number and not to the present one: 0.5 called twice on 120
// gives 60 both times.
bool ParticleEmitter::setDensity(double factor) {
    double particles = cloud_->shower_.maxParticles * factor;
    if (particles < 10 || particles > 5000) return false;
    cloud_->setCount(particles);
    return true;
}

void ParticleEmitter::setGravity(double x, double y) {
    cloud_->shower_.gravity = {x, y};
}

void ParticleEmitter::setParticlePosition(double x, double y) {
    cloud_->shower_.place = {x, y};
}

void ParticleEmitter::preHeat(double seconds) {
    cloud_->options_.preheat = seconds;
}

double ParticleEmitter::maxLife() const {
    return cloud_->maxLife();
}

size_t ParticleEmitter::count() const {
    return cloud_->particles_.size();
}

// The emitter stays for the longest possible life, since particles that stand in it would vanish
// with it. The wait holds it weakly, so it may go earlier.
void ParticleEmitter::removeEmit() {
    stop();
    cloud_->agent_.wait(maxLife(), [self = weak_from_this()] {
        if (auto alive = self.lock()) alive->remove();
    });
}
