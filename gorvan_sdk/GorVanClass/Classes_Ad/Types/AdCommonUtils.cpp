/*
 * Tests a touch against a node's rectangle after converting the touch's position into the node's
 * own space, origin (0, 0).
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdCommonUtils.h"

#include "engine/input/Events.h"
#include "engine/scene/Node.h"

bool ad::AdCommonUtils::isTouchInNode(const engine::Touch* touch, engine::Node* node) {
    const engine::Size size = node->getBoundingBox().size;
    return engine::Rect(0, 0, size.width, size.height).contains(node->convertToNodeSpace(touch->getLocation()));
}
