#pragma once

#include "engine/input/EventListener.h"

#include <map>
#include <memory>
#include <vector>

namespace engine {

/// Hands touches, keys and custom events to their listeners: negative fixed priorities first, then the nodes from the
/// topmost down, then the other fixed priorities. A listener added during an event does not hear that event.
class EventDispatcher {
public:
    static EventDispatcher* getInstance();

    /// Holds the listener until it is removed.
    void addListener(EventListener* listener, int fixedPriority);
    /// A listener that belongs to no node.
    CustomListener* addCustomListener(std::string name, CustomListener::Handler handler);
    void removeCustomListeners(std::string_view name);
    /// Null is ignored.
    void removeListener(EventListener* listener);

    /// Whether something above the node that is no part of it, such as an open dialog, keeps all touches from it.
    bool isBlocked(const Node* node) const;

    void dispatchCustomEvent(std::string_view name, void* userData = nullptr);

    // Input from the host, between frames, in world points.
    void touchBegan(Vec2 location, int id = 0);
    void touchMoved(Vec2 location, int id = 0);
    void touchEnded(Vec2 location, int id = 0);
    void cancelTouches();
    void keyPressed(KeyCode code);
    void keyReleased(KeyCode code);
    void textTyped(std::string_view text);

    /// Off at first: only the first finger counts.
    void setMultiTouchEnabled(bool enabled) { _multiTouch = enabled; }

private:
    friend class Node;
    using Listeners = std::vector<RefPtr<EventListener>>;

    /// A listener as it was registered when an event began.
    struct Hearer {
        RefPtr<EventListener> listener;
        uint64_t registration;
    };

    struct Finger {
        Touch touch;
        std::vector<Hearer> claimers;
    };

    void add(EventListener* listener, Node* node, int priority);
    void removeListenersOf(const Node* node);
    Listeners& listOf(const EventListener* listener);
    static std::vector<Hearer> inOrder(const Listeners& listeners);
    template <class Listener, class Call>
    static void tell(const Hearer& hearer, Call call);
    static void tellClaimers(Finger& finger, std::function<void(Touch*)> TouchListener::*handler);
    void dispatchKey(KeyCode code, std::function<void(KeyEvent&)> KeyListener::*handler);

    Listeners _touchListeners;
    Listeners _keyListeners;
    std::map<std::string, Listeners, std::less<>> _customListeners;
    std::map<int, std::shared_ptr<Finger>> _fingers;
    uint64_t _registrations = 0;
    bool _multiTouch = false;
};

} // namespace engine
