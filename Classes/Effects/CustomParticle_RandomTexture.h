#pragma once

#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Sprite.h"

/// A particle system that shows each particle as a bubble of a random colour.
class CustomParticle_RandomTexture : public engine::ParticleSystem {
public:
    /// From nothing, a description file or a description.
    template <class... Description>
    static CustomParticle_RandomTexture* create(const Description&... description) {
        return engine::create<CustomParticle_RandomTexture>(description...);
    }

    bool initWithTotalParticles(int count) override;

    /// Gives the particle a spare sprite, or a new one.
    engine::Sprite* createSprite(int index);

    // For callers outside this repository.
    /// How many colours the sprites that are made from now on choose from.
    void setRandomNum(int count) { _colorCount = count; }
    void updateTexture(engine::Sprite*, int) {}

protected:
    void postStep() override;

private:
    void show(const engine::Particle& particle, engine::Sprite& sprite);

    int _colorCount = 7;
    /// Sprite i shows particle i.
    std::vector<engine::RefPtr<engine::Sprite>> _active;
    std::vector<engine::RefPtr<engine::Sprite>> _spare;
};
