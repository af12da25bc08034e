#pragma once

#include "engine/base/Ref.h"
#include "engine/input/Events.h"

#include <functional>
#include <string>

namespace engine {

class Node;

/// Hears events once it is added to a node (`Node::addListener`: silent off stage, gone with the node's clean-up) or
/// to the dispatcher at a fixed priority.
class EventListener : public Ref {
public:
    /// Takes effect at once, also in the middle of an event. The listener may be added again.
    void remove();
    bool isRegistered() const { return _registration != 0; }

    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }
    /// Null at a fixed priority.
    Node* getNode() const { return _node; }

private:
    friend class EventDispatcher;

    Node* _node = nullptr;
    int _priority = 0;
    uint64_t _registration = 0;
    bool _enabled = true;
};

/// Hears one touch at a time. `onBegan` claims a touch by answering true; only then do the others follow.
class TouchListener : public EventListener {
public:
    static TouchListener* create() { return autoreleased<TouchListener>(); }
    /// Claims and swallows every touch: what makes a dialog modal.
    static TouchListener* createBlocker();

    std::function<bool(Touch*)> onBegan;
    std::function<void(Touch*)> onMoved;
    std::function<void(Touch*)> onEnded;
    std::function<void(Touch*)> onCancelled;
    /// Whether a claimed touch is kept from the listeners below.
    bool swallowsTouches = false;
    /// Whether it covers what lies below, as a dialog does, rather than to answer some touches itself.
    bool isBlocker = false;
};

class KeyListener : public EventListener {
public:
    static KeyListener* create() { return autoreleased<KeyListener>(); }

    std::function<void(KeyEvent&)> onPressed;
    std::function<void(KeyEvent&)> onReleased;
    /// Typed characters, UTF-8.
    std::function<void(std::string_view)> onText;
};

class CustomListener : public EventListener {
public:
    using Handler = std::function<void(const CustomEvent&)>;

    static CustomListener* create(std::string name, Handler handler) {
        return autoreleased<CustomListener>(std::move(name), std::move(handler));
    }

    CustomListener(std::string name, Handler handler) : name(std::move(name)), handler(std::move(handler)) {}

    const std::string name;
    const Handler handler;
};

} // namespace engine
