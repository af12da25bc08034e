/*
 * Turns a layer's switches into registered listeners. Each listener is made when its switch first
 * goes on, forwards to the layer's virtual functions and is kept afterwards; switching off only
 * unregisters it. The switches hold what is wanted, and updateListeners makes the registrations
 * agree, both on a change and on entering the stage.
 */
#include "engine/scene/Layer.h"

#include "engine/input/EventListener.h"
#include "engine/scene/Director.h"

namespace engine {
namespace {

// Acts only on a difference, so repeated calls do not add a listener twice. A listener that was
// never made is passed over.
void keepRegistered(EventListener* listener, Node* node, bool wanted) {
    if (!listener || listener->isRegistered() == wanted)
        return;
    if (wanted)
        node->addListener(listener);
    else
        listener->remove();
}

} // namespace

Layer::Layer() {
    setIgnoreAnchorPointForPosition(true);
    setAnchorPoint({0.5, 0.5});
}

bool Layer::init() {
    setContentSize(Director::getInstance()->getWinSize());
    return true;
}

void Layer::onEnter() {
    // A clean-up took the listeners, but not the switches.
    updateListeners();
    Node::onEnter();
}

void Layer::setTouchEnabled(bool enabled) {
    if (enabled && !_touchListener) {
        _touchListener = makeRef<TouchListener>();
        _touchListener->onBegan = [this](Touch* touch) { return onTouchBegan(touch); };
        _touchListener->onMoved = [this](Touch* touch) { onTouchMoved(touch); };
        _touchListener->onEnded = [this](Touch* touch) { onTouchEnded(touch); };
        _touchListener->onCancelled = [this](Touch* touch) { onTouchCancelled(touch); };
        // A setting made before the listener existed is carried over here; later ones reach it
        // through setSwallowsTouches.
        _touchListener->swallowsTouches = _swallowsTouches;
    }
    _touchEnabled = enabled;
    updateListeners();
}

void Layer::setSwallowsTouches(bool swallows) {
    _swallowsTouches = swallows;
    if (_touchListener)
        _touchListener->swallowsTouches = swallows;
}

void Layer::setKeyboardEnabled(bool enabled) {
    if (enabled && !_keyListener) {
        _keyListener = makeRef<KeyListener>();
        _keyListener->onPressed = [this](KeyEvent& key) { onKeyPressed(key); };
        _keyListener->onReleased = [this](KeyEvent& key) { onKeyReleased(key); };
    }
    _keyboardEnabled = enabled;
    updateListeners();
}

void Layer::updateListeners() {
    keepRegistered(_touchListener, this, _touchEnabled);
    keepRegistered(_keyListener, this, _keyboardEnabled);
}

} // namespace engine
