#pragma once

#include "engine/base/Value.h"
#include "engine/draw/Sprite.h"

/// A sprite whose frame was chosen for the player's language when its scene file was read.
class SpriteI18n : public engine::Sprite {
public:
    static SpriteI18n* create() { return engine::create<SpriteI18n>(); }

    /// Language code to the list [sheet name, frame name].
    void setSpriteFrameI18n(const engine::ValueMap& frames) { _frames = frames; }

    // For callers outside this repository.
    const engine::ValueMap& getSpriteFrameI18n() const { return _frames; }

private:
    engine::ValueMap _frames;
};
