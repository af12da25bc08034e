#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "nimbrel/schema/Codes.h"

#include <array>
#include <vector>

namespace nimbrel {

/// The value of a property or an event of a channel at one moment, and how the property moves on from there.
class KIVKeyframe : public engine::Ref {
public:
    using EasingType = nimbrel::EasingType;
    using EasingOptions = std::array<float, 4>;

    bool init(float time, engine::Value value) {
        _time = time;
        _value = std::move(value);
        return true;
    }

    float getTime() const { return _time; }
    void setTime(float time) { _time = time; }
    const engine::Value& getValue() const { return _value; }
    /// The sprite frame that the value names.
    engine::Ref* getObject() const { return _object; }
    void setObject(engine::Ref* object) { _object = object; }

    EasingType getEasingType() const { return _easingType; }
    void setEasingType(EasingType type) { _easingType = type; }
    const EasingOptions& getEasingOpt() const { return _easingOptions; }
    void setEasingOpt(const EasingOptions& options) { _easingOptions = options; }
    /// The curved path to the next position keyframe; empty for a straight move.
    const std::vector<engine::Vec2>& getEqualPoints() const { return _equalPoints; }
    void setEqualPoints(std::vector<engine::Vec2> points) { _equalPoints = std::move(points); }

    // For callers outside this repository.
    void setValue(engine::Value value) { _value = std::move(value); }

private:
    engine::Value _value;
    engine::RefPtr<engine::Ref> _object;
    float _time = 0;
    EasingType _easingType = EasingType::Instant;
    EasingOptions _easingOptions{};
    std::vector<engine::Vec2> _equalPoints;
};

} // namespace nimbrel
