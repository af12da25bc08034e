/*
 * Reads a voice's attributes against a table of ranges and mixes notes of it into a buffer of
 * samples. For each note, play builds a Sounding, asks it for its duration, grows the buffer and
 * then calls addStep on consecutive blocks of 16 samples. Phase, level, noise and filters carry
 * over from one block to the next, so the blocks must come in order of time and a Sounding serves
 * a single note.
 */
#include "tools/builder/sound/Voice.h"

#include "tools/builder/sound/Biquad.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace tools {

namespace {

constexpr double kTurn = 2 * std::numbers::pi;
constexpr double kSilence = 0.001; // -60 dB
constexpr double kShortestRelease = 0.03;
constexpr double kLongestTime = 60;
constexpr double kHighestFrequency = 16000;
constexpr double kVibratoOnset = 0.3;
constexpr int kSamplesPerStep = 16; // of pitch and level, which change slowly

struct Setting {
    std::string_view name;
    double Voice::*member;
    double lowest = 0;
    double highest = kLongestTime;
};

// The lowest attack and glideTime stay above 0 because the envelope and the glide divide by them.
constexpr Setting kSettings[] = {
    {"ratio", &Voice::ratio, 0.001, 1000},
    {"gain", &Voice::gain, -100, 100},
    {"delay", &Voice::delay},
    {"attack", &Voice::attack, 0.0001},
    {"decay", &Voice::decay},
    {"release", &Voice::release},
    {"glide", &Voice::glide, -96, 96},
    {"glideTime", &Voice::glideTime, 0.0001},
    {"bend", &Voice::bend, -1000, 1000},
    {"vibrato", &Voice::vibrato},
    {"vibratoRate", &Voice::vibratoRate, 0, 1000},
    {"tremolo", &Voice::tremolo, 0, 1},
    {"tremoloRate", &Voice::tremoloRate, 0, 1000},
    {"fm", &Voice::fm},
    {"fmRatio", &Voice::fmRatio},
    {"fmDecay", &Voice::fmDecay},
    {"band", &Voice::band, 0, 1000},
    {"lowpass", &Voice::lowpass, 0, kHighestFrequency},
};

// A factor that falls exponentially from 1 to 0.001 at timeToSilence: halfway there it is about
// 0.032. A timeToSilence of 0 means no fall at all, and neither does a time before the start.
double fall(double time, double timeToSilence) {
    return timeToSilence > 0 && time > 0 ? std::pow(kSilence, time / timeToSilence) : 1;
}

/// A saw whose edge is rounded over two samples, which keeps its overtones from folding back.
double saw(double phase, double step) {
    // The edge runs from -1 to 0 in the first sample after the jump and from 0 to 1 in the last
    // one before it, so both sides of the jump meet at 0.
    const double edge = phase < step ? phase / step - 1 : phase > 1 - step ? (phase - 1) / step + 1 : 0;
    return 2 * phase - 1 - edge * std::abs(edge);
}

/// One voice while it sounds one note.
class Sounding {
public:
    // The noise is seeded from the frequency, so the same note gives the same samples in each
    // build. This needs _frequency to be declared before _noise. The voice is kept by reference
    // and must outlive this object.
    Sounding(const Voice& voice, double frequency, double length)
        : _voice(voice), _frequency(frequency * voice.ratio), _length(length),
          _release(voice.release > 0 || voice.decay > 0 ? voice.release : kShortestRelease),
          _noise(static_cast<unsigned>(_frequency)) {
        if (voice.lowpass > 0)
            _lowpass.setLowpass(voice.lowpass);
    }

    // At least one of the two ends is finite, since the constructor leaves _release at 0 only for
    // a voice that decays. An attack of 0.004 and a decay of 1 without a release last 1.004
    // seconds, whatever the note's length.
    double duration() const {
        const double untilDecayed = _voice.decay > 0 ? _voice.attack + _voice.decay : INFINITY;
        return std::min(untilDecayed, _release > 0 ? _length + _release : INFINITY);
    }

    void addStep(double time, float* samples) {
        const double frequency = std::clamp(_frequency * std::exp2(pitchAt(time) / 12), 10.0, kHighestFrequency);
        const double step = frequency / kSampleRate;
        const double modulation = _voice.fm * fall(time, _voice.fmDecay);
        if (_voice.band > 0)
            _band.setBandpass(frequency, _voice.band);

        // The level moves in a straight line to its value at the block's end, which avoids steps
        // between blocks. A pitch that reaches the highest frequency fades out instead of staying
        // there.
        const double target = frequency < kHighestFrequency ? levelAt(time + 1.0 * kSamplesPerStep / kSampleRate) : 0;
        const double slope = (target - _level) / kSamplesPerStep;
        for (int i = 0; i < kSamplesPerStep; ++i, _level += slope) {
            samples[i] += static_cast<float>(_level * _lowpass(_band(wave(step, modulation))));
            // The phase is not wrapped, because with an fmRatio that is not whole the second sine
            // would jump at each wrap.
            _phase += step;
        }
    }

private:
    double pitchAt(double time) const {
        const double vibrato = _voice.vibrato * std::min(time / kVibratoOnset, 1.0);
        return _voice.glide * std::exp(-time / _voice.glideTime) + _voice.bend * time +
               vibrato * std::sin(kTurn * _voice.vibratoRate * time);
    }

    double levelAt(double time) const {
        // The squared sine starts and ends its rise gently and is at one half midway through the
        // attack.
        const double rise = std::sin(std::min(time / _voice.attack, 1.0) * kTurn / 4);
        const double wobble = 1 - _voice.tremolo * (1 - std::cos(kTurn * _voice.tremoloRate * time)) / 2;
        const double left = fall(time - _voice.attack, _voice.decay) * fall(time - _length, _release);
        // Taking off kSilence lets the level end at exactly 0 rather than at -60 dB.
        return _voice.gain * rise * rise * wobble * std::max(left - kSilence, 0.0);
    }

    double wave(double step, double modulation) {
        switch (_voice.wave) {
        case Voice::Wave::Saw: return saw(_phase - std::floor(_phase), step);
        case Voice::Wave::Noise: return 2.0 * _noise() / std::minstd_rand::max() - 1;
        default:
            return std::sin(kTurn * _phase +
                            (modulation > 0 ? modulation * std::sin(kTurn * _phase * _voice.fmRatio) : 0));
        }
    }

    const Voice& _voice;
    double _frequency;
    double _length;
    double _release;
    double _phase = 0;
    double _level = 0;
    std::minstd_rand _noise;
    Biquad _band;
    Biquad _lowpass;
};

} // namespace

Voice Voice::read(const Element& element) {
    element.requireTag("voice");
    std::string names = "wave";
    Voice voice;
    for (const Setting& setting : kSettings) {
        names.append(" ").append(setting.name);
        const double value = voice.*setting.member = element.number(setting.name, voice.*setting.member);
        if (value < setting.lowest || value > setting.highest)
            throw SourceError(element.where, inQuotes(setting.name) + " should lie between " +
                                                 numberText(setting.lowest) + " and " + numberText(setting.highest));
    }
    element.allowOnly(names);
    // The words must stand in the order of the Wave enumerators, as their index is cast.
    voice.wave = static_cast<Wave>(element.read(
        "wave", [](auto& word) { return toChoice(word, "sine saw noise"); }, 0));
    return voice;
}

void Voice::play(double frequency, double length, Samples& samples) const {
    Sounding sounding(*this, frequency, length);
    const auto start = static_cast<size_t>(delay * kSampleRate);
    const auto count = static_cast<size_t>(sounding.duration() * kSampleRate);
    // The last block is written whole, so there is room for one more: a count of 100 starts its
    // last block at 96 and writes up to 111. Growing comes before the loop, as it may move the
    // samples.
    samples.resize(std::max(samples.size(), start + count + kSamplesPerStep));
    for (size_t i = 0; i < count; i += kSamplesPerStep)
        sounding.addStep(static_cast<double>(i) / kSampleRate, &samples[start + i]);
}

} // namespace tools
