/*
 * Lets a timed action drive a preview node of the `spine` generation, and puts atlas regions into
 * the sprite-frame cache.
 */
#include "runtimes/skeleton/Spine.h"

#include "engine/render/SpriteFrameCache.h"
#include "runtimes/skeleton/Atlas.h"

using namespace engine;

namespace spine {

SpineAction* SpineAction::create(float seconds, SkeletonFrame frame) {
    return autoreleased<SpineAction>(seconds, std::move(frame));
}

void SpineAction::startWithTarget(Node* target) {
    // Any other node, a `spine4` preview included, fails the cast, and the action merely runs for
    // its time.
    if (auto* preview = dynamic_cast<EditorSkeletonAnimation*>(target)) {
        preview->setFrame(_frame);
        preview->setAutoPlay(true);
    }
    IntervalAction::startWithTarget(target);
}

void SpineAction::stop() {
    if (auto* preview = dynamic_cast<EditorSkeletonAnimation*>(_target))
        preview->showSetupPose();
    IntervalAction::stop();
}

void createSpriteFrame(const skeleton::Atlas& atlas) {
    for (const skeleton::AtlasRegion& region : atlas.getRegions()) {
        // A region that yields no frame is skipped.
        if (SpriteFrame* frame = region.createFrame())
            SpriteFrameCache::getInstance()->addSpriteFrame(frame, region.name + ".png");
    }
}

} // namespace spine
