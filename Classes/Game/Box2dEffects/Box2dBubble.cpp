#include "Classes/Game/Box2dEffects/Box2dBubble.h"

#include "Classes/Game/Bubble/MBubble.h"
#include "Classes/Tool/CoreFunc.h"

using namespace engine;

Box2dBubble* Box2dBubble::create(MBubble* bubble) {
    return engine::create<Box2dBubble>(bubble);
}

bool Box2dBubble::init(MBubble* bubble) {
    if (!bubble)
        return false;
    setContentSize({kSize, kSize});
    setPosition(bubble->getPosition());
    // Assigned last, so the setPosition above does not reach the bubble.
    _bubble = bubble;
    return true;
}

void Box2dBubble::setPosition(float x, float y) {
    Layer::setPosition(x, y);
    if (_bubble)
        _bubble->setPosition(x, y);
}

void Box2dBubble::setRotation(float degrees) {
    Layer::setRotation(degrees);
    if (_bubble)
        _bubble->setRotation(degrees);
}

void Box2dBubble::setAnchorPoint(const Vec2& anchor) {
    Layer::setAnchorPoint(anchor);
    if (_bubble)
        _bubble->setAnchorPoint(anchor);
}

void Box2dBubble::removeFromParent() {
    // The bubble goes first and leaves from the place where the wrapper stands.
    removeBubble(getPosition());
    Layer::removeFromParent();
}

void Box2dBubble::removeBubble(const Vec2& point) {
    // Emptied at once, so a removeFromParent that follows removeBubble finds no bubble to remove
    // again.
    if (MBubble* bubble = std::exchange(_bubble, nullptr)) {
        bubble->setPosition(point);
        bubble->removeFromParent();
    }
}

int Box2dBubble::getID() const {
    return _bubble ? _bubble->getID() : BubbleId::None;
}

float Box2dBubble::getExplodeEffectTime() const {
    return _bubble ? _bubble->getExplodeEffectTime() : 0;
}

bool Box2dBubble::IsTouch(const Touch* touch, const Size& extra) const {
    return CoreFunc::IsTouch(touch, this, extra);
}
