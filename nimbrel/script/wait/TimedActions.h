#pragma once

#include <functional>
#include <string>

namespace engine {
class Node;
class ProgressTimer;
} // namespace engine

namespace kiv {
class KivBehaviacTree;
}

// The effects that are one action on one node. Each comes in four forms: `RunAnim` calls a function at its end, `Sync`
// gives an agent a waiter to stand still for, `Asyn` just runs, and `WithCallback` starts a tree of the host at its
// end. An effect that is stopped, or whose node is removed, has no end.
namespace nimbrel {

class TrovikKivManager;

using Completion = std::function<void()>;

struct NodeRotationToTrovikManager {
    static void RunAnimRotationTo(engine::Node* node, float seconds, float degrees, Completion done);
    static void NodeRotationToSync(kiv::KivBehaviacTree& agent, engine::Node* node, float seconds, float degrees);
    static void NodeRotationToAsyn(engine::Node* node, float seconds, float degrees);
    static void NodeRotationToWithCallback(TrovikKivManager& host, engine::Node* node, float seconds, float degrees,
                                           const std::string& tree);
};

struct NodeScaleToTrovikManager {
    static void RunAnimScaleTo(engine::Node* node, float seconds, float scale, Completion done);
    static void NodeScaleToSync(kiv::KivBehaviacTree& agent, engine::Node* node, float seconds, float scale);
    static void NodeScaleToAsyn(engine::Node* node, float seconds, float scale);
    static void NodeScaleToWithCallback(TrovikKivManager& host, engine::Node* node, float seconds, float scale,
                                        const std::string& tree);
};

/// Counts a label's text up or down, between the whole parts of the two numbers.
struct LBNumberIncreaseTrovikManager {
    static void RunAnimLBNumberIncrease(engine::Node* label, float seconds, float from, float to, Completion done);
    static void LBNumberIncreaseSync(kiv::KivBehaviacTree& agent, engine::Node* label, float seconds, float from,
                                     float to);
    static void LBNumberIncreaseAsyn(engine::Node* label, float seconds, float from, float to);
    static void LBNumberIncreaseAsynWithCallback(TrovikKivManager& host, engine::Node* label, float seconds, float from,
                                                 float to, const std::string& tree);
};

/// Fills a bar from one percentage to another.
struct ProgressFromToTrovikManager {
    static void RunAnimProgressFromTo(engine::ProgressTimer* bar, float seconds, float from, float to, Completion done);
    static void ProgressFromToSync(kiv::KivBehaviacTree& agent, engine::ProgressTimer* bar, float seconds, float from,
                                   float to);
    static void ProgressFromToAsyn(engine::ProgressTimer* bar, float seconds, float from, float to);
    static void ProgressFromToAsynWithCallback(TrovikKivManager& host, engine::ProgressTimer* bar, float seconds,
                                               float from, float to, const std::string& tree);
};

} // namespace nimbrel
