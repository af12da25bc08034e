#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The pointing finger that other screens embed in their scene files.
class GuideFingerLayer : public QCoreLayer {
public:
    using QCoreLayer::playAnim;
    void playAnim() { iPlayAnim("action"); }

    // For callers outside this repository.
    static GuideFingerLayer* Layer();
};

using GuideFingerLayerLoader = LoaderOf<GuideFingerLayer>;
