#pragma once

#include "tools/source/Element.h"

namespace tools {

inline constexpr int kSampleRate = 44100;
using Samples = std::vector<float>;

/// One oscillator of an instrument. The members are the attributes of `<voice>`: times in seconds, pitches in
/// semitones.
struct Voice {
    enum class Wave { Sine, Saw, Noise };

    Wave wave = Wave::Sine;
    double ratio = 1; ///< Of its frequency to the note's.
    double gain = 1;
    double delay = 0;

    double attack = 0.004;
    double decay = 0;   ///< The time in which it falls by 60 dB; 0 holds it for the length of the note.
    double release = 0; ///< The same after the note's end; 0 lets a decaying voice ring on.

    double glide = 0;        ///< It starts this far from its pitch,
    double glideTime = 0.05; ///< and a third of that is left after this time.
    double bend = 0;         ///< A steady change of pitch, per second.
    double vibrato = 0;
    double vibratoRate = 5;
    double tremolo = 0; ///< 0 to 1
    double tremoloRate = 5;

    double fm = 0; ///< How strongly a second sine, at `fmRatio` times the frequency, bends a sine's phase.
    double fmRatio = 1;
    double fmDecay = 0;

    double band = 0;    ///< Keeps only what lies near its frequency; the higher, the narrower.
    double lowpass = 0; ///< In hertz.

    static Voice read(const Element& element);

    /// Adds a note to the samples, which grow as needed.
    void play(double frequency, double length, Samples& samples) const;
};

} // namespace tools
