#pragma once

#include <random>

namespace gorvan {

/// The chance of the SDK's tools. Ranges include both ends; one that is the wrong way round gives `min`.
class SdkRandom {
public:
    SdkRandom();

    /// From the program's shared stream.
    static int randomInt(int min, int max);
    /// From this object's own minimal-standard generator.
    int randomIntEx(int min, int max);

private:
    std::minstd_rand _generator;
};

} // namespace gorvan
