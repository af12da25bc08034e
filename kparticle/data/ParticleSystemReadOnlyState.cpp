#include "kparticle/data/ParticleSystemReadOnlyState.h"

#include "engine/scene/Director.h"
#include "engine/scene/Node.h"
#include "kparticle/math/Transform.h"

namespace KKP {
namespace {

constexpr uint32_t kSeedBeforeTheFirst = 4919;
uint32_t lastGlobalSeed = kSeedBeforeTheFirst;

Vec3 inheritedScale(const engine::Node& node) {
    return node.getParent() ? Transform::GetLocalToWorldMatrix(*node.getParent()).decompose().scale : Vec3{1, 1, 1};
}

} // namespace

uint32_t ParticleSystemReadOnlyState::takeSeed() const {
    return randomSeed != 0 ? randomSeed : GetGlobalRandomSeed();
}

float ParticleSystemReadOnlyState::GetRenderScale() const {
    return rendererScale * engine::Director::getInstance()->getContentScaleFactor();
}

void ParticleSystemReadOnlyState::SetGlobalScale(const engine::Node& node) {
    switch (scalingMode) {
    case ScalingMode::Hierarchy: globalScale = scaled(inheritedScale(node), Transform::GetLocalScale(node)); break;
    case ScalingMode::Local: globalScale = Transform::GetLocalScale(node); break;
    case ScalingMode::None: globalScale = {1, 1, 1}; break;
    }
    globalScale = globalScale * GetRenderScale();
}

void ParticleSystemReadOnlyState::CheckConsistency() {
    lengthInSec = cycleLength();
    startDelay = atLeast(startDelay, 0);
    speed = atLeast(speed, 0);
}

uint32_t GetGlobalRandomSeed() {
    return ++lastGlobalSeed;
}

void ResetGlobalRandomSeed() {
    lastGlobalSeed = kSeedBeforeTheFirst;
}

} // namespace KKP
