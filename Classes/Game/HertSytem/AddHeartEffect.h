#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Sprite;
}

/// Granted hearts fly into the lives counter; the lives rise when the last has arrived.
class AddHeartEffect : public QCoreLayer {
public:
    AddHeartEffect();

    static AddHeartEffect* Layer();
    /// How many hearts a grant gives: at least one, at most those missing.
    static int drawCount();

    /// Starts the effect, which removes itself in the end.
    void setContent();
    /// Adds the lives without any show.
    void playAddLifeAnim() const;

private:
    void playAddHeartAnim();
    void flyHeart(const engine::Node* target, float delay, float seconds);
    void playAnimClose();
    static void playSound();
    void playAddHeartAnimFinish();

    engine::WeakPtr<engine::Sprite> _heart;
    int _count = drawCount();
};

using AddHeartEffectLoader = LoaderOf<AddHeartEffect>;
