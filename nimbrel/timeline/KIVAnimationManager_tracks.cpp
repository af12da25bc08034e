/*
 * Poses the nodes for a sequence and starts their tracks. For each node resetNode stops the
 * running actions, sets the first frame of the properties that the sequence animates, runs a track
 * for them unless the start is Still, and puts the other properties back to their base values.
 * Posing a node can reach the player of an embedded file and so lead to a new request; _requests
 * is compared along the way, and an outdated pass gives up. getNodeAniByName builds similar steps
 * but leaves it to the caller to run them.
 */
#include "engine/action/Actions.h"
#include "engine/scene/Node.h"
#include "nimbrel/reader/Placement.h"
#include "nimbrel/timeline/KIVAnimationManager.h"
#include "nimbrel/timeline/KIVNodePropertyHelper.h"
#include "nimbrel/timeline/UnderWay.h"

using namespace engine;

namespace nimbrel {
namespace {

using Helper = KIVNodePropertyHelper;

/// The first frame of these only poses the node, so the first keyframe must be played as well.
bool playsFirstKeyframe(const std::string& name, std::size_t keyframeCount) {
    // Posing "string" shows the base text, not that of the first keyframe. With two or more
    // keyframes the first is therefore played too; a lone one gets no track.
    return name == "animation" || name == "frame" || name == "bakeAnimation" || (name == "string" && keyframeCount > 1);
}

Action* delayIfAny(float seconds) {
    return seconds > 0 ? act::delay(seconds) : nullptr;
}

} // namespace

/// False when the stop of an embedded file's sequence has led to another wish for this player.
bool KIVAnimationManager::resetAllChildrenAnimtion(int id, Start start, float tween) {
    const unsigned request = _requests;
    for (std::size_t i = 0; i < _nodes.size() && request == _requests; ++i)
        resetNode(_nodes[i], id, start, tween);
    return request == _requests;
}

void KIVAnimationManager::resetNode(const AnimatedNode& entry, int id, Start start, float tween) {
    // Holds the node while it is posed, since a report on the way may remove it from the scene.
    const RefPtr<Node> node = entry.node;
    if (!node || entry.sequences.empty())
        return;
    // This ends every action on the node, not just tracks, and must come first: with a tween, the
    // posing below runs actions of its own.
    node->stopAllActions();

    static const Properties none;
    const auto found = entry.sequences.find(id);
    const Properties& animated = found == entry.sequences.end() ? none : found->second;
    const unsigned request = _requests;
    for (const auto& [name, property] : animated) {
        setFirstFrame(node, *property, tween);
        // A newer request has set its own state by now, and going on would overwrite it with this
        // older pose.
        if (request != _requests)
            return;
        if (start != Start::Still)
            runAction(node, *property, start, tween);
    }
    for (const auto& [name, base] : entry.baseValues) {
        if (!animated.contains(name))
            setAnimatedProperty(name, node, base.value, base.object, tween);
    }
}

void KIVAnimationManager::setFirstFrame(Node* node, const KIVSequenceProperty& property, float tween) {
    const std::string& name = property.getName();
    if (property.getKeyframes().empty())
        return setAnimatedProperty(name, node, getBaseValue(node, name), getObject(node, name), tween);
    const KIVKeyframe& first = *property.getKeyframes().front();
    setAnimatedProperty(name, node, first.getValue(), first.getObject(), tween);
}

void KIVAnimationManager::setAnimatedProperty(const std::string& name, Node* node, const Value& value, Ref* object,
                                              float tween) {
    if (!(tween > 0))
        return Helper::setAnimatedProperty(*this, name, node, value, object);
    // The property does not blend during the tween; it jumps to its value at the end. Name and
    // value are captured as copies and the object is held, because the keyframe may be gone by
    // then.
    node->runAction(act::after(tween, whileAlive(this, [=, this, held = RefPtr(object)] {
                                   Helper::setAnimatedProperty(*this, name, node, value, held);
                               })));
}

void KIVAnimationManager::runAction(Node* node, const KIVSequenceProperty& property, Start start, float tween) {
    const auto& keys = property.getKeyframes();
    const std::string& name = property.getName();
    const bool playsFirst = playsFirstKeyframe(name, keys.size());
    if (keys.size() < (playsFirst ? 1u : 2u))
        return;

    // Keyframes at 0.5 and 1.5 with a tween of 0.2 give a wait of 0.7 and then a step of 1 second,
    // before the speed is applied.
    std::vector<Action*> steps{delayIfAny(keys.front()->getTime() + tween)};
    // With the same keyframe at both ends the step lasts 0 seconds, so its value comes as soon as
    // the first wait is over.
    if (playsFirst)
        steps.push_back(Helper::getAction(*this, *keys.front(), *keys.front(), name, node));
    for (std::size_t i = 1; i < keys.size(); ++i)
        steps.push_back(Helper::getAction(*this, *keys[i - 1], *keys[i], name, node));
    Action* inner = act::sequence(steps);
    Speed* track = start == Start::Chained ? autoreleased<UnderWay>(inner, _speed) : act::speed(inner, _speed);
    node->runAction(act::tagged(kTrackTag, track));
}

Action* KIVAnimationManager::getNodeAniByName(const std::string& sequenceName, Node* node, Vec2 offset) {
    const AnimatedNode* entry = findEntry(node);
    const int id = getSequenceId(sequenceName);
    if (!entry || !entry->sequences.contains(id))
        return nullptr;

    const auto moveTo = [&](const KIVKeyframe& from, const KIVKeyframe& to) {
        const PositionType type{getBaseValue(node, "position")[2].asInt()};
        // The goal is worked out now, from the parent's present size, and the offset is added
        // after the conversion, so it is not scaled by the position type.
        const Vec2 goal = getAbsolutePosition(toPoint(to.getValue()), type, getContainerSize(node->getParent()));
        return Helper::getEaseAction(act::moveTo(to.getTime() - from.getTime(), goal + offset), from);
    };
    std::vector<Action*> tracks;
    for (const auto& [name, property] : entry->sequences.at(id)) {
        const auto& keys = property->getKeyframes();
        if (keys.size() < 2)
            continue;
        std::vector<Action*> steps{delayIfAny(keys.front()->getTime())};
        for (std::size_t i = 1; i < keys.size(); ++i) {
            steps.push_back(name == "position" ? moveTo(*keys[i - 1], *keys[i])
                                               : Helper::getAction(*this, *keys[i - 1], *keys[i], name, node));
        }
        tracks.push_back(act::sequence(steps));
    }
    return act::spawn(tracks);
}

} // namespace nimbrel
