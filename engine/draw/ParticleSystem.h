#pragma once

#include "engine/draw/ParticleEmitter.h"

namespace engine {

/// The engine's own kind of emitter. Draws nothing: ParticleSystemQuad does.
class ParticleSystem : public ParticleEmitter {
public:
    void setVisible(bool visible) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

protected:
    void updateBlendFunc() override;
};

} // namespace engine
