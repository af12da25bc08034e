#pragma once

#include "kparticle/math/Vectors.h"

#include <bit>
#include <cstdint>

namespace KKP {

/// The xorshift128 generator behind all chance in a particle system. Stored seeds rely on its exact sequence.
class Rand {
public:
    constexpr explicit Rand(uint32_t seed = 0) : _x(seed), _y(follow(_x)), _z(follow(_y)), _w(follow(_z)) {}

    constexpr uint32_t Get() {
        const uint32_t t = _x ^ (_x << 11);
        _x = _y;
        _y = _z;
        _z = _w;
        return _w = _w ^ (_w >> 19) ^ t ^ (t >> 8);
    }
    constexpr float GetFloat() { return ToFloat(Get()); }
    constexpr Vec3 GetVector() { return {GetFloat(), GetFloat(), GetFloat()}; }

    /// From 0 to 1, both included.
    static constexpr float ToFloat(uint32_t draw) {
        return static_cast<float>(static_cast<int>(draw & 0x7FFFFF)) * std::bit_cast<float>(0x34000001);
    }
    /// The same fraction as a weight for blending colours, from 0 to 255.
    static constexpr uint32_t ToByte(uint32_t draw) { return (draw >> 15) & 0xFF; }

private:
    static constexpr uint32_t follow(uint32_t word) { return word * 1812433253u + 1; }

    uint32_t _x, _y, _z, _w;
};

/// A value from 0 to 1 that a particle keeps for life. Each use adds an offset of its own to the particle's seed.
constexpr float Random01(uint32_t seed) {
    return Rand(seed).GetFloat();
}

} // namespace KKP
