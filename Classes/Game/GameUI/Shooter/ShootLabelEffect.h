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

    void playInAnim() { iPlayAnim("in"); }
    void playCureAnim() { iPlayAnim("cure"); }
    void playPoisionAnim() { iPlayAnim("poisoning"); }
    void playLastTenAnim() { iPlayAnim("10qiu"); }
    void PlayCureInAnim() { iPlayAnim("curein"); }
    void playLastTenAnim1() { iPlayAnim("last10"); }
};

using ShootLabelEffectLoader = LoaderOf<ShootLabelEffect>;
