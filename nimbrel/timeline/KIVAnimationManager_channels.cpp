/*
 * Builds the timed actions of a sequence's callback, sound, wise and shake channels. Each channel
 * method passes a factory for a single key to actionForChannel, which strings the results together
 * with the waits between keys. Callback keys end in an event or in a handler that the root node or
 * the owner resolves. That lookup happens while the action is built, so the root and the owner
 * must be in place by then.
 */
#include "engine/action/Actions.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Node.h"
#include "nimbrel/reader/KIVSelectorResolver.h"
#include "nimbrel/timeline/InstantActions.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

namespace nimbrel {
namespace {

constexpr const char* kSelectorEventPrefix = "__CallFuncSelector__";
constexpr const char* kCustomCallbackEvent = "KIVAnimationManager_ActionForCallbackChannel_KivWiseEvent";

/// The actions of a channel's keyframes, each at its time; null when there is nothing to wait for or to do.
template <class MakeAction>
Action* actionForChannel(const KIVSequenceProperty* channel, MakeAction makeAction) {
    if (!channel)
        return nullptr;
    std::vector<Action*> steps;
    float previous = 0;
    for (const KIVKeyframe* keyframe : channel->getKeyframes()) {
        // Times count from the start of the sequence but delays from the key before: keys at 0.5
        // and 1.25 give waits of 0.5 and 0.75. Keys at the same time get no wait between them.
        if (const float gap = keyframe->getTime() - previous; gap > 0)
            steps.push_back(act::delay(gap));
        // A key without an action still keeps its wait, so the keys after it stay on time.
        if (Action* action = makeAction(keyframe->getValue()))
            steps.push_back(action);
        previous = keyframe->getTime();
    }
    return steps.empty() ? nullptr : act::sequence(steps);
}

} // namespace

Action* KIVAnimationManager::actionForCallbackChannel(const KIVSequenceProperty* channel) const {
    return actionForChannel(
        channel, [this](const Value& key) { return actionForCallback(key[0].asString(), TargetType{key[1].asInt()}); });
}

Action* KIVAnimationManager::actionForCallback(const std::string& name, TargetType type) const {
    if (type == TargetType::CustomEvent) {
        return act::call([name] {
            // Listeners get a pointer to this local copy, which is gone once the call returns, so
            // they must copy the text to keep it.
            std::string userData = name;
            EventDispatcher::getInstance()->dispatchCustomEvent(kCustomCallbackEvent, &userData);
        });
    }

    Ref* root = _rootNode;
    Ref* target = type == TargetType::DocumentRoot ? root : type == TargetType::Owner ? _owner.get() : nullptr;
    auto* resolver = dynamic_cast<KIVSelectorResolver*>(target);
    // Other target types leave the target null, and a cast of null gives null, so they end here as
    // well.
    if (!resolver || name.empty())
        return nullptr;
    CallFuncHandler handler = resolver->onResolveKIVCallFuncSelector(target, name);
    if (!handler)
        return nullptr;

    // The root owns this action: holding it from here would keep both for ever.
    const RefPtr<Ref> heldOwner = target == root ? nullptr : target;
    return act::callWithNode([name, handler = std::move(handler), heldOwner](Node* node) {
        // The event goes out before the handler runs; for "onHit" it is named
        // "__CallFuncSelector__onHit".
        EventDispatcher::getInstance()->dispatchCustomEvent(kSelectorEventPrefix + name);
        handler(node);
    });
}

Action* KIVAnimationManager::actionForSoundChannel(const KIVSequenceProperty* channel) const {
    return actionForChannel(channel, [this](const Value& key) { return actionForSound(key[0].asString()); });
}

Action* KIVAnimationManager::actionForSound(const std::string& file) const {
    return KIVSoundEffect::actionWithSoundFile(file);
}

Action* KIVAnimationManager::actionForWiseChannel(const KIVSequenceProperty* channel) const {
    return actionForChannel(channel, [](const Value& key) {
        std::vector<kivprotocol::AudioParam> params;
        // The fourth entry is a list of pairs, each a name and a number.
        for (const Value& param : key[3].asValueVector())
            params.push_back({param[0].asString(), param[1].asFloat()});
        return KIVWiseEffect::actionWithConfig(key[0].asString(), key[1].asString(), key[2].asBool(),
                                               std::move(params));
    });
}

Action* KIVAnimationManager::actionForShakeChannel(const KIVSequenceProperty* channel) const {
    return actionForChannel(channel,
                            [](const Value& key) { return KIVShakeEffect::create(key[0].asInt(), key[1].asInt()); });
}

} // namespace nimbrel
