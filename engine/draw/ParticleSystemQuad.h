#pragma once

#include "engine/draw/ParticleQuads.h"
#include "engine/draw/ParticleSystem.h"

namespace engine {

/// A particle system that draws each particle as a picture.
class ParticleSystemQuad : public DrawnAsQuads<ParticleSystem> {
public:
    static ParticleSystemQuad* create() { return engine::create<ParticleSystemQuad>(); }
    static ParticleSystemQuad* create(const std::string& plistFile) {
        return engine::create<ParticleSystemQuad>(plistFile);
    }
};

} // namespace engine
