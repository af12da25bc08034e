#pragma once

#include "nimbrel/timeline/KIVKeyframe.h"

#include <string>
#include <vector>

namespace nimbrel {

/// The keyframes of one property of one node in one sequence, or those of one channel (which has no name).
class KIVSequenceProperty : public engine::Ref {
public:
    using Keyframes = std::vector<engine::RefPtr<KIVKeyframe>>;

    bool init() { return true; }

    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }
    PropertyType getType() const { return _type; }
    void setType(PropertyType type) { _type = type; }
    Keyframes& getKeyframes() { return _keyframes; }
    const Keyframes& getKeyframes() const { return _keyframes; }

private:
    std::string _name;
    PropertyType _type{};
    Keyframes _keyframes;
};

} // namespace nimbrel
