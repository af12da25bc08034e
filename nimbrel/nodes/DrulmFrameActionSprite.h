#pragma once

#include "engine/draw/Sprite.h"

#include <string>

/// A sprite that picks its frame by a number: prefix "coin_" and index 7 show the cached frame "coin_7.png".
class DrulmFrameActionSprite : public engine::Sprite {
public:
    static DrulmFrameActionSprite* create() { return engine::create<DrulmFrameActionSprite>(); }

    /// Takes effect with the next index.
    void setFrameNamePrefix(const std::string& prefix) { _prefix = prefix; }
    void setFrameIndex(int index);
    int getFrameIndex() const { return _index; }
    /// A frame that is not cached leaves the sprite as it is.
    void updateFramePrefixAndIndex();

private:
    std::string _prefix;
    int _index = -1;
};
