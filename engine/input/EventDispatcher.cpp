/*
 * Registers listeners and passes touches, keys and named events to them. For an event, inOrder
 * takes a sorted snapshot, and tell checks each entry again just before the call, because an
 * earlier handler may have removed, disabled or re-added a listener. The registration number shows
 * a removal: it is 0 while a listener is unregistered and new each time it is added. touchBegan
 * notes the listeners that claim a finger, and its later events go to these alone.
 */
#include "engine/input/EventDispatcher.h"

#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

EventDispatcher* EventDispatcher::getInstance() {
    static auto* instance = new EventDispatcher;
    return instance;
}

void EventDispatcher::addListener(EventListener* listener, int fixedPriority) {
    add(listener, nullptr, fixedPriority);
}

CustomListener* EventDispatcher::addCustomListener(std::string name, CustomListener::Handler handler) {
    const auto listener = makeRef<CustomListener>(std::move(name), std::move(handler));
    // Priority 1 places it behind the listeners of nodes. The dispatcher's list holds the
    // reference that keeps the returned pointer valid.
    addListener(listener, 1);
    return listener;
}

void EventDispatcher::add(EventListener* listener, Node* node, int priority) {
    if (!listener || listener->isRegistered())
        return;
    listener->_node = node;
    listener->_priority = priority;
    listener->_registration = ++_registrations;
    listOf(listener).push_back(listener);
}

void EventDispatcher::removeListener(EventListener* listener) {
    if (!listener || !listener->isRegistered())
        return;
    // The list may hold the last reference; this one keeps the listener alive until the end.
    const RefPtr<EventListener> held = listener;
    listener->_node = nullptr;
    listener->_registration = 0;
    std::erase(listOf(listener), listener);
}

void EventDispatcher::removeCustomListeners(std::string_view name) {
    // Walks a copy, as removeListener erases from the list itself. The emptied list stays in the
    // map.
    if (const auto found = _customListeners.find(name); found != _customListeners.end())
        for (EventListener* listener : Listeners(found->second))
            removeListener(listener);
}

void EventDispatcher::removeListenersOf(const Node* node) {
    // Gathered first, since removing a listener changes the lists being walked.
    Listeners found;
    const auto collect = [&](const Listeners& list) {
        std::ranges::copy_if(list, std::back_inserter(found), [=](EventListener* each) { return each->_node == node; });
    };
    collect(_touchListeners);
    collect(_keyListeners);
    for (const auto& [name, list] : _customListeners)
        collect(list);
    for (EventListener* listener : found)
        removeListener(listener);
}

// Creates the list at the first use of a custom name. What is neither a custom nor a key listener
// counts as a TouchListener and is later cast to it unchecked, so a further kind needs its own
// branch here.
EventDispatcher::Listeners& EventDispatcher::listOf(const EventListener* listener) {
    if (const auto* custom = dynamic_cast<const CustomListener*>(listener))
        return _customListeners[custom->name];
    return dynamic_cast<const KeyListener*>(listener) ? _keyListeners : _touchListeners;
}

std::vector<EventDispatcher::Hearer> EventDispatcher::inOrder(const Listeners& listeners) {
    std::vector<Hearer> hearers;
    for (EventListener* listener : listeners)
        if (!listener->_node || listener->_node->isRunning())
            hearers.push_back({listener, listener->_registration});
    // Two node listeners compare by drawing order, other pairs by priority and then node first.
    // With nodes at priority 0 the order is fixed -1, nodes, fixed 0, fixed 1; equals keep the
    // order in which they were added.
    std::ranges::stable_sort(hearers, [](const Hearer& first, const Hearer& second) {
        const EventListener& a = *first.listener;
        const EventListener& b = *second.listener;
        if (a._node && b._node)
            return a._node->isDrawnAbove(b._node);
        return std::pair(a._priority, !a._node) < std::pair(b._priority, !b._node);
    });
    return hearers;
}

/// Calls the listener, with its node held, unless it has fallen silent since the event began.
template <class Listener, class Call>
void EventDispatcher::tell(const Hearer& hearer, Call call) {
    EventListener& listener = *hearer.listener;
    const RefPtr<Node> node = listener._node;
    if (listener._registration != hearer.registration || !listener._enabled)
        return;
    if (node && (!node->isRunning() || node->areListenersPaused()))
        return;
    call(static_cast<Listener&>(listener));
}

bool EventDispatcher::isBlocked(const Node* node) const {
    return std::ranges::any_of(_touchListeners, [node](EventListener* each) {
        const Node* cover = each->_node;
        if (!static_cast<TouchListener*>(each)->isBlocker || !each->_enabled || !cover || !cover->isRunning() ||
            cover->areListenersPaused() || !cover->isShown() || !cover->isDrawnAbove(node))
            return false;
        // Climbs from the cover towards the root. If it meets the node, the cover is part of it
        // and does not block it; null at the end means that the cover lies outside.
        while (cover && cover != node)
            cover = cover->getParent();
        return !cover;
    });
}

void EventDispatcher::dispatchCustomEvent(std::string_view name, void* userData) {
    const auto found = _customListeners.find(name);
    if (found == _customListeners.end())
        return;
    // Handlers may add listeners for new names meanwhile: a map keeps found valid when it grows.
    for (const Hearer& hearer : inOrder(found->second))
        tell<CustomListener>(hearer, [&](CustomListener& listener) { listener.handler({found->first, userData}); });
}

void EventDispatcher::touchBegan(Vec2 location, int id) {
    if (_fingers.contains(id) || (!_multiTouch && !_fingers.empty()))
        return;
    // Shared, because a handler may call cancelTouches or touchEnded, which take the finger out of
    // the map while it is still used here.
    const auto finger = _fingers[id] = std::make_shared<Finger>(Touch(location, id));
    bool swallowed = false;
    for (const Hearer& hearer : inOrder(_touchListeners)) {
        tell<TouchListener>(hearer, [&](TouchListener& listener) {
            // The function is copied, so a handler may replace onBegan while it runs.
            if (const auto began = listener.onBegan; began && began(&finger->touch)) {
                finger->claimers.push_back(hearer);
                swallowed = listener.swallowsTouches;
            }
        });
        if (swallowed)
            break;
    }
}

void EventDispatcher::touchMoved(Vec2 location, int id) {
    if (const auto found = _fingers.find(id); found != _fingers.end()) {
        const auto finger = found->second;
        finger->touch.moveTo(location);
        tellClaimers(*finger, &TouchListener::onMoved);
    }
}

void EventDispatcher::touchEnded(Vec2 location, int id) {
    // Taken out before the calls, so a handler that cancels all touches does not reach this finger
    // again.
    if (const auto lifted = _fingers.extract(id)) {
        lifted.mapped()->touch.moveTo(location);
        tellClaimers(*lifted.mapped(), &TouchListener::onEnded);
    }
}

void EventDispatcher::cancelTouches() {
    // The map is emptied first, so handlers may begin new touches during the walk.
    for (const auto& [id, finger] : std::exchange(_fingers, {}))
        tellClaimers(*finger, &TouchListener::onCancelled);
}

void EventDispatcher::tellClaimers(Finger& finger, std::function<void(Touch*)> TouchListener::*handler) {
    for (const Hearer& hearer : std::vector(finger.claimers))
        tell<TouchListener>(hearer, [&](TouchListener& listener) {
            if (const auto call = listener.*handler)
                call(&finger.touch);
        });
}

void EventDispatcher::keyPressed(KeyCode code) {
    dispatchKey(code, &KeyListener::onPressed);
}

void EventDispatcher::keyReleased(KeyCode code) {
    dispatchKey(code, &KeyListener::onReleased);
}

void EventDispatcher::dispatchKey(KeyCode code, std::function<void(KeyEvent&)> KeyListener::*handler) {
    KeyEvent event{code};
    for (const Hearer& hearer : inOrder(_keyListeners))
        tell<KeyListener>(hearer, [&](KeyListener& listener) {
            // The listeners share one event; once a handler sets stopped, the rest are skipped.
            if (const auto call = listener.*handler; call && !event.stopped)
                call(event);
        });
}

void EventDispatcher::textTyped(std::string_view text) {
    // Typed text cannot be stopped: each listener with onText that tell lets through hears it.
    for (const Hearer& hearer : inOrder(_keyListeners))
        tell<KeyListener>(hearer, [&](KeyListener& listener) {
            if (const auto call = listener.onText)
                call(text);
        });
}

} // namespace engine
