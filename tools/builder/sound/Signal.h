#pragma once

#include "tools/builder/sound/Voice.h"

#include <array>

namespace tools {

/// A stereo sound while it is mixed.
class Signal {
public:
    /// `pan` runs from -1 (left) to 1.
    void add(const Samples& note, double time, double gain, double pan);

    /// Adds the echo of a room that falls silent in `roomTime`, and takes out what is too low to hear.
    void addRoom(double share, double roomTime);

    /// Cuts to a length; what is left over sounds into the start, as it will when the sound repeats.
    void wrapAround(double seconds);

    void trimSilence();
    void amplify(double decibels);

    /// In LUFS: of the loudest 0.4 seconds, or of the whole.
    double loudness(bool ofWhole) const;

    /// In decibels below full scale.
    double peak() const;

    std::string oggVorbis() const;

private:
    std::vector<std::array<float, 2>> _frames;
};

} // namespace tools
