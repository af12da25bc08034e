#include "engine/draw/ParticleSystem.h"

#include "engine/base/EngineConfig.h"

namespace engine {

void ParticleSystem::setVisible(bool visible) {
    if (visible != isVisible() && EngineConfig::getParticleVisibleReset())
        visible ? resetSystem() : stopSystem();
    Node::setVisible(visible);
}

void ParticleSystem::updateDisplayedOpacity(uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    fadeColors(getDisplayedOpacity());
}

void ParticleSystem::updateBlendFunc() {
    // Where blending does not apply the alpha to the colour, the particles must, or they would never fade.
    setOpacityModifyRGB(_blendFunc.src == blend::kOne);
}

} // namespace engine
