// Plays a recipe of notes from the standard input as a WAV file to the standard output: all sounds and the
// music.
//
// A line is a note: what sounds (tone, noise or voice), then key=value pairs; unknown keys are refused. Times
// are in seconds, pitches in hertz; a decay is the time in which a sound falls by 60 dB. The line "room" sets
// the reverb and the line "loop" the length of music whose end rings on into its beginning.
#include <cmath>
#include <cstdint>
#include <iostream>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

constexpr double rate = 44100, pi = 3.14159265358979;

struct Stereo {
    std::vector<float> left, right;
    void resize(size_t n) { left.resize(n), right.resize(n); }
    size_t size() const { return left.size(); }
};

// The values of one line; each may be asked for once it is known by name.
class Values {
public:
    Values(std::istream& words, std::map<std::string, double> known) : values_(std::move(known)) {
        for (std::string word; words >> word;) {
            size_t equals = word.find('=');
            auto at = values_.find(word.substr(0, equals));
            if (equals == std::string::npos || at == values_.end())
                throw std::runtime_error("unknown value " + word);
            at->second = std::stod(word.substr(equals + 1));
        }
    }
    double operator[](const char* name) const { return values_.at(name); }

private:
    std::map<std::string, double> values_;
};

// Rises within `attack`, then falls by 60 dB in each `decay`; after `hold` it falls at the pace of `release`.
class Envelope {
public:
    explicit Envelope(const Values& v)
        : attack_(v["attack"]), decay_(v["decay"]), hold_(v["hold"]), release_(v["release"]) {}
    double at(double t) const {
        double level = t < attack_ ? t / attack_ : fall((t - attack_) / decay_);
        return hold_ > 0 && t > hold_ ? level * fall((t - hold_) / release_) : level;
    }
    double length() const {
        return hold_ > 0 ? std::min(hold_ + release_, attack_ + decay_) : attack_ + decay_;
    }

private:
    static double fall(double share) { return std::exp(-6.9 * share); }
    double attack_, decay_, hold_, release_;
};

const std::map<std::string, double> common{{"at", 0},        {"gain", .5},  {"touch", 1}, {"pan", 0},
                                           {"attack", .001}, {"decay", .2}, {"hold", 0},  {"release", .1}};

std::map<std::string, double> with(std::map<std::string, double> own) {
    own.insert(common.begin(), common.end());
    return own;
}

// Adds a note to the mix; `wave` gives the sample at a time within the note.
template <class Wave>
void add(Stereo& out, const Values& v, size_t loop, Wave wave) {
    Envelope envelope(v);
    size_t start = static_cast<size_t>(v["at"] * rate), count = static_cast<size_t>(envelope.length() * rate);
    if (!loop && start + count > out.size()) out.resize(start + count);
    double volume = v["gain"] * v["touch"];
    double angle = (v["pan"] + 1) * pi / 4, left = std::cos(angle) * 1.414, right = std::sin(angle) * 1.414;
    for (size_t i = 0; i < count; ++i) {
        double t = i / rate, sample = wave(t) * envelope.at(t) * volume;
        size_t place = loop ? (start + i) % loop : start + i;
        out.left[place] += static_cast<float>(sample * left);
        out.right[place] += static_cast<float>(sample * right);
    }
}

// Passes a band around a frequency; two stages would ring, one keeps noise airy.
class Band {
public:
    double pass(double in, double frequency, double q) {
        double f = 2 * std::sin(pi * std::min(frequency, rate / 6.5) / rate);
        low_ += f * band_;
        band_ += f * (in - low_ - band_ / q);
        return band_;
    }

private:
    double low_ = 0, band_ = 0;
};

// How many semitones a note has slid away from its pitch.
class Slide {
public:
    explicit Slide(const Values& v) : by_(v["slide"]), over_(v["over"]) {}
    double at(double t) const { return by_ == 0 ? 0 : by_ * (1 - std::exp(-4 * t / over_)); }

private:
    double by_, over_;
};

class Noise {
public:
    double operator()() { return random_() * 2. / std::minstd_rand::max() - 1; }

private:
    std::minstd_rand random_{7}; // the same every time: a build makes the same files
};

// A sine whose partials come from a second one that fades faster than the tone: struck keys, bells, strings,
// wood.
void tone(std::istream& line, Stereo& out, size_t loop) {
    Values v(line, with({{"f", 440},
                         {"slide", 0},
                         {"over", .1},
                         {"ratio", 1},
                         {"index", 0},
                         {"fade", .3},
                         {"vibrato", 0}}));
    double f = v["f"], ratio = v["ratio"], index = v["index"], fade = v["fade"], vibrato = v["vibrato"];
    Slide slide(v);
    double phase = 0, other = 0;
    add(out, v, loop, [&](double t) {
        double bend =
            slide.at(t) + (vibrato > 0 ? vibrato * std::min(1., t * 2) * std::sin(2 * pi * 5.2 * t) : 0);
        double step = 2 * pi * (bend == 0 ? f : f * std::exp2(bend / 12)) / rate;
        phase += step, other += step * ratio;
        return std::sin(phase + (index > 0 ? index * std::exp(-6.9 * t / fade) * std::sin(other) : 0));
    });
}

void noise(std::istream& line, Stereo& out, size_t loop) {
    Values v(line, with({{"f", 2000}, {"q", 1}, {"slide", 0}, {"over", .1}}));
    double f = v["f"], q = v["q"];
    Slide slide(v);
    Noise random;
    Band band;
    add(out, v, loop, [&](double t) { return band.pass(random(), f * std::exp2(slide.at(t) / 12), q); });
}

// One syllable: a buzzing throat behind a mouth that opens from one vowel to the next (0 a, 1 e, 2 i, 3 o, 4
// u).
void voice(std::istream& line, Stereo& out, size_t loop) {
    Values v(line, with({{"f", 180}, {"slide", 0}, {"vowel", 0}, {"to", 0}, {"size", 1}, {"breath", .03}}));
    static constexpr double mouths[5][3] = {
        {800, 1200, 2600}, {480, 1900, 2600}, {290, 2250, 3000}, {480, 850, 2500}, {320, 700, 2300}};
    static constexpr double loud[3] = {1, .8, .5};
    const double *from = mouths[static_cast<int>(v["vowel"])], *to = mouths[static_cast<int>(v["to"])];
    double f = v["f"], slide = v["slide"], breath = v["breath"], size = v["size"],
           length = v["hold"] + v["release"];
    Noise random;
    Band bands[3];
    double phase = 0;
    add(out, v, loop, [&](double t) {
        double share = std::min(1., t / length), bend = slide * share + .15 * std::sin(2 * pi * 5.5 * t);
        phase += f * std::exp2(bend / 12) / rate;
        phase -= std::floor(phase);
        double open = phase < .6 ? std::sin(pi * phase / .6) : 0; // the throat opens softly and shuts at once
        double source = open * open * (phase < .3 ? .6 : 1) - .3 + breath * random(), sum = 0;
        for (int i = 0; i < 3; ++i)
            sum += loud[i] * bands[i].pass(source, (from[i] + (to[i] - from[i]) * share) * size, 7 - i);
        return sum * .5;
    });
}

// A small room: eight echoes that feed one another. Music that loops goes through it twice, so that its
// beginning already holds the echo of its end.
void reverberate(Stereo& sound, double wet, double seconds, size_t loop) {
    static constexpr int lengths[8] = {1423, 1747, 2029, 2333, 2657, 2971, 3271, 3583};
    std::vector<float> lines[8];
    double damp[8] = {}, keep[8];
    for (int i = 0; i < 8; ++i)
        lines[i].resize(lengths[i]), keep[i] = std::exp(-6.9 * lengths[i] / rate / seconds);
    if (!loop) sound.resize(sound.size() + static_cast<size_t>(seconds * rate));
    size_t n = sound.size();
    for (size_t t = loop ? 0 : n; t < 2 * n; ++t) {
        size_t place = t % n;
        double out[8], sum = 0;
        for (int i = 0; i < 8; ++i) {
            double sample = lines[i][t % lengths[i]];
            damp[i] += .45 * (sample - damp[i]);
            sum += out[i] = damp[i] * keep[i];
        }
        for (int i = 0; i < 8; ++i)
            lines[i][t % lengths[i]] =
                static_cast<float>((i % 2 ? sound.left : sound.right)[place] + out[i] - sum / 4);
        if (t < n) continue;
        sound.left[place] += static_cast<float>(wet * (out[0] + out[2] - out[4] + out[6]));
        sound.right[place] += static_cast<float>(wet * (out[1] - out[3] + out[5] + out[7]));
    }
}

void write(const Stereo& sound, std::ostream& out) {
    auto number = [&](auto value) { out.write(reinterpret_cast<const char*>(&value), sizeof value); };
    auto bytes = static_cast<uint32_t>(sound.size() * 8);
    out << "RIFF", number(bytes + 36), out << "WAVEfmt ", number(uint32_t{16}), number(uint16_t{3}),
        number(uint16_t{2});
    number(uint32_t{44100}), number(uint32_t{44100 * 8}), number(uint16_t{8}), number(uint16_t{32}),
        out << "data", number(bytes);
    for (size_t i = 0; i < sound.size(); ++i) number(sound.left[i]), number(sound.right[i]);
}

} // namespace

int main() try {
    Stereo sound;
    size_t loop = 0;
    double wet = 0, room = .6;
    for (std::string text; std::getline(std::cin, text);) {
        std::istringstream line(text);
        std::string kind;
        if (!(line >> kind) || kind[0] == '#') continue;
        if (kind == "tone")
            tone(line, sound, loop);
        else if (kind == "noise")
            noise(line, sound, loop);
        else if (kind == "voice")
            voice(line, sound, loop);
        else if (kind == "room")
            line >> wet >> room;
        else if (double seconds; kind == "loop" && line >> seconds)
            sound.resize(loop = static_cast<size_t>(seconds * rate));
        else
            throw std::runtime_error("cannot play: " + text);
    }
    if (wet > 0) reverberate(sound, wet, room, loop);
    write(sound, std::cout);
    return std::cout.good() ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
