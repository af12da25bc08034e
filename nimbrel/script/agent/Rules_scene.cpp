/*
 * Reads or changes one node at once. No Step comes in here, so a missing node is passed over in
 * silence; the lookup before the call has to report it.
 */
#include "engine/ui/Control.h"
#include "nimbrel/script/agent/Rules.h"
#include "runtimes/skeleton/SkeletonNode.h"

using namespace engine;

namespace kiv::rules {

void setVisible(Node* node, bool visible) {
    if (node)
        node->setVisible(visible);
}

// A missing node does not count as hidden.
bool isHidden(const Node* node) {
    return node && !node->isVisible();
}

Vec2 positionOf(const Node* node) {
    return node ? node->getPosition() : Vec2();
}

void setPosition(Node* node, NumberVar x, NumberVar y) {
    if (node)
        node->setPosition(Vec2{x, y});
}

void setRotation(Node* node, float degrees) {
    if (node)
        node->setRotation(degrees);
}

void setScale(Node* node, NumberVar x, NumberVar y) {
    if (!node)
        return;
    const Vec2 factors{x, y};
    node->setScale(factors.x, factors.y);
}

void setEnabled(Control* button, bool enabled) {
    if (button)
        button->setEnabled(enabled);
}

void setSkin(skeleton::SkeletonNode* node, Text skin) {
    if (!node)
        return;
    // Changing the skin alone can leave attachments of the old one in the slots; the reset brings
    // in those of the new skin.
    node->setSkin(skin);
    node->setSlotsToSetupPose();
}

// Uses track 0 throughout, so a new animation replaces the one playing there.
void setAnimation(skeleton::SkeletonNode* node, Text animation, bool loop) {
    if (node)
        node->setAnimation(0, animation, loop);
}

} // namespace kiv::rules
