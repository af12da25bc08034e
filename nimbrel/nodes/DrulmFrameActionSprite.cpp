/*
 * Joins prefix, index and ".png" into a frame name and shows that frame from the shared cache, at
 * once when the index is set.
 */
#include "nimbrel/nodes/DrulmFrameActionSprite.h"

#include "engine/render/SpriteFrameCache.h"

using namespace engine;

void DrulmFrameActionSprite::setFrameIndex(int index) {
    _index = index;
    updateFramePrefixAndIndex();
}

void DrulmFrameActionSprite::updateFramePrefixAndIndex() {
    setSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName(_prefix + std::to_string(_index) + ".png"));
}
