#pragma once

#include "nimbrel/timeline/KIVKeyframe.h"

#include <string>

namespace engine {
class Action;
class Node;
} // namespace engine

namespace nimbrel {

class KIVAnimationManager;

/// What timelines can do with each property, by its name. On a node of a kind that does not have the property, nothing
/// changes; an unknown name is logged.
struct KIVNodePropertyHelper {
    /// Applies a value at once. The object is the sprite frame that the value names.
    static void setAnimatedProperty(const KIVAnimationManager& player, const std::string& name, engine::Node* node,
                                    const engine::Value& value, engine::Ref* object);

    /// The step between two keyframes, or null. Properties that glide do so along the easing of `from`; the others
    /// wait and then change, whatever the easing.
    static engine::Action* getAction(const KIVAnimationManager& player, const KIVKeyframe& from, const KIVKeyframe& to,
                                     const std::string& name, engine::Node* node);

    /// The action along the easing of a keyframe.
    static engine::Action* getEaseAction(engine::Action* action, const KIVKeyframe& keyframe);
};

/// The first two elements of a list.
inline engine::Vec2 toPoint(const engine::Value& list) {
    return {list[0].asFloat(), list[1].asFloat()};
}

} // namespace nimbrel
