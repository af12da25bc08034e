#pragma once

#include <array>
#include <string>

namespace kivprotocol {

/// One named parameter of a sound event. What the range and the texts mean is the audio implementation's matter.
struct AudioParam {
    std::string name;
    float value = 0;
    float minimum = 0;
    float maximum = 0;
    std::array<std::string, 3> texts;

    bool operator==(const AudioParam&) const = default;
};

} // namespace kivprotocol
