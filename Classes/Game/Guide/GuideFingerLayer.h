#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The pointing finger that other screens embed in their scene files.
class GuideFingerLayer : public QCoreLayer {
public:
    static GuideFingerLayer* Layer();

    using QCoreLayer::playAnim;
    void playAnim() { iPlayAnim("action"); }
};

using GuideFingerLayerLoader = LoaderOf<GuideFingerLayer>;
