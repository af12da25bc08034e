/*
 * Creates a buddy at a point, adds it to the layer and then starts its flight; if none could be
 * created, nothing happens.
 */
#include "Classes/Game/GameUI/BuddyLayer.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Bubble/Buddy/BlueBlue.h"

using namespace engine;

namespace {

BlueBlue* addBuddyTo(Node* layer, const Vec2& point, float scale) {
    BlueBlue* buddy = BlueBlue::create();
    if (buddy) {
        buddy->setPosition(point);
        buddy->setScale(scale);
        layer->addChild(buddy);
    }
    return buddy;
}

} // namespace

void BuddyLayer::addBuddy(const Vec2& point, float delay, float scale) {
    if (BlueBlue* buddy = addBuddyTo(this, point, scale)) {
        buddy->setContentSize({1, 1});
        // The second argument keeps the starting x and fixes y at 50, so a buddy at (120, 600)
        // gets (120, 50).
        buddy->buddyWrapFly(delay, {point.x, 50});
    }
}

void BuddyLayer::addNormalBuddy(const Vec2& point, float delay, float scale, int id) {
    if (BlueBlue* buddy = addBuddyTo(this, point, scale))
        buddy->buddyNormalWrapFly(delay, BubbleId::colorOf(id));
}
