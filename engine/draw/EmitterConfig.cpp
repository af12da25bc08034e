/*
 * Builds an emitter configuration from a property map, putting most keys together from a base name
 * and a suffix. Settings common to both modes come first, then those of the chosen mode. Absent
 * keys read as 0.
 */
#include "engine/draw/EmitterConfig.h"

#include "engine/base/Value.h"

namespace engine {

std::optional<EmitterConfig> EmitterConfig::read(const Value& description) {
    const auto number = [&](const std::string& key) { return description[key].asFloat(); };
    const auto point = [&](const std::string& key) { return Vec2(number(key + "x"), number(key + "y")); };
    // For "angle" this reads "angle" and "angleVariance".
    const auto varied = [&](const std::string& key) { return Varied<float>{number(key), number(key + "Variance")}; };
    const auto color = [&](const std::string& key) {
        return Color4F{number(key + "Red"), number(key + "Green"), number(key + "Blue"), number(key + "Alpha")};
    };
    // The editor that names its configurations means these as whole numbers.
    const auto variedWhole = [&](const std::string& key) {
        Varied<float> read = varied(key);
        // Only the value is cut, 57.8 to 57; the variance keeps its fraction.
        read.value = description["configName"].asString().empty() ? read.value : std::trunc(read.value);
        return read;
    };

    EmitterConfig config;
    config.mode = EmitterMode(description["emitterType"].asInt());
    config.duration = number("duration");
    config.posVar = point("sourcePositionVariance");
    config.life = varied("particleLifespan");
    // Needs the lifespan read just above.
    config.emissionRate = config.rateToSustain(description["maxParticles"].asInt());
    config.angle = varied("angle");
    config.startSize = varied("startParticleSize");
    config.endSize = varied("finishParticleSize");
    config.startSpin = varied("rotationStart");
    config.endSpin = varied("rotationEnd");
    config.startColor = {color("startColor"), color("startColorVariance")};
    config.endColor = {color("finishColor"), color("finishColorVariance")};
    // Absent means 1 here, so it must be told apart from a stored 0.
    config.yCoordFlipped = description.contains("yCoordFlipped") ? description["yCoordFlipped"].asInt() : 1;

    if (config.mode == EmitterMode::Gravity) {
        config.gravity = point("gravity");
        config.speed = varied("speed");
        // The variance key shortens the name, so `varied` would miss it.
        config.radialAccel = {number("radialAcceleration"), number("radialAccelVariance")};
        config.tangentialAccel = {number("tangentialAcceleration"), number("tangentialAccelVariance")};
        config.rotationIsDir = description["rotationIsDir"].asBool();
    } else if (config.mode == EmitterMode::Radius) {
        // Particles start at the "maxRadius" and end at the "minRadius".
        config.startRadius = variedWhole("maxRadius");
        config.endRadius = variedWhole("minRadius");
        config.rotatePerSecond = variedWhole("rotatePerSecond");
    } else {
        // The cast of "emitterType" accepts any number, so unknown modes are turned away here.
        return std::nullopt;
    }
    return config;
}

// The rate at which births replace deaths: 100 particles with a lifespan of 2 need 50 per unit of
// time. Lifespans below 0.001 count as 0.001, so 0 does not divide by zero. The variance is left
// out.
float EmitterConfig::rateToSustain(int particles) const {
    constexpr float kShortestLife = 1e-3f;
    return float(particles) / std::max(life.value, kShortestLife);
}

} // namespace engine
