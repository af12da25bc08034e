#pragma once

#include "Classes/Tool/QCoreLayer.h"

namespace engine {
class Label;
}

/// The number of shots left, and a second number that flies in when shots are won or lost.
class ShootLabelEffect : public QCoreLayer {
public:
    engine::Label* getLbStepSum();
    void setLbStepSum(int count);
    void setLbAnimNum(const std::string& text);

    void playCureAnim() { iPlayAnim("cure"); }
    void playPoisionAnim() { iPlayAnim("poisoning"); }
    void PlayCureInAnim() { iPlayAnim("curein"); }

    // For callers outside this repository.
    void playInAnim() { iPlayAnim("in"); }
    void playLastTenAnim() { iPlayAnim("10qiu"); }
    void playLastTenAnim1() { iPlayAnim("last10"); }
};

using ShootLabelEffectLoader = LoaderOf<ShootLabelEffect>;
