/*
 * Builds a finger from its own scene file, with a fresh read on each call.
 */
#include "Classes/Game/Guide/GuideFingerLayer.h"

GuideFingerLayer* GuideFingerLayer::Layer() {
    return SceneFile("GuideFinger").read<GuideFingerLayer>();
}
