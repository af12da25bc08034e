/*
 * Shows each living particle by a child sprite. postStep first matches the number of active
 * sprites to the particles, parking surplus ones in a spare list for reuse, and then copies
 * colour, size, position and rotation over. The bubble colour travels in the particle's
 * atlasIndex.
 */
#include "Classes/Effects/CustomParticle_RandomTexture.h"

#include "engine/action/Actions.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr float kBubbleSize = 60;
constexpr float kFadingShareOfLife = 0.2f;

/// The sprite's tag remembers which colour it shows.
void setBubbleColor(Sprite& sprite, int color) {
    if (sprite.getTag() == color)
        return;
    sprite.setSpriteFrame(format("_ball_%d.png", color));
    sprite.setTag(color);
}

std::uint8_t channel(float share) {
    // Truncates: 0.5 gives 127.5 and so 127.
    return toByte(std::trunc(share * 255));
}

} // namespace

bool CustomParticle_RandomTexture::initWithTotalParticles(int count) {
    if (!ParticleSystem::initWithTotalParticles(count))
        return false;
    // Sprites that are already active count: with 30 of them and a count of 50, 20 are added.
    for (int index = static_cast<int>(_active.size()); index < count; ++index)
        createSprite(index);
    return true;
}

Sprite* CustomParticle_RandomTexture::createSprite(int index) {
    if (!_spare.empty()) {
        Sprite* sprite = _active.emplace_back(_spare.back());
        _spare.pop_back();
        // A spare sprite may still carry the fade of its last particle. Clearing the user data
        // lets show start a new fade, and the opacity has to be restored for it.
        sprite->stopAllActions();
        sprite->setUserData(nullptr);
        sprite->setOpacity(255);
        sprite->setVisible(true);
        return sprite;
    }
    const int color = Random::effects().below(_colorCount);
    // show reads the colour back from here on every step.
    particles()[index].atlasIndex = color;
    Sprite* sprite = _active.emplace_back(engine::create<Sprite>());
    setBubbleColor(*sprite, color);
    sprite->setCascadeColorEnabled(true);
    addChild(sprite);
    return sprite;
}

void CustomParticle_RandomTexture::postStep() {
    const int alive = getParticleCount();
    while (std::ssize(_active) < alive)
        createSprite(static_cast<int>(_active.size()));
    while (std::ssize(_active) > alive) {
        _spare.emplace_back(_active.back())->setVisible(false);
        _active.pop_back();
    }
    for (int index = 0; index < alive; ++index)
        show(particles()[index], *_active[index]);
}

void CustomParticle_RandomTexture::show(const Particle& particle, Sprite& sprite) {
    sprite.setColor({channel(particle.color[0]), channel(particle.color[1]), channel(particle.color[2])});
    // A particle of size 30 is drawn at scale 0.5.
    sprite.setScale(particle.size / kBubbleSize);
    sprite.setPosition(particle.position);
    sprite.setRotation(particle.rotation);
    setBubbleColor(sprite, static_cast<int>(particle.atlasIndex));
    if (sprite.getUserData())
        return;
    sprite.setUserData(this); // Marks that its fade is under way.
    // With 5 seconds to live, the sprite waits 4 and fades during the last one.
    const float fade = particle.timeToLive * kFadingShareOfLife;
    sprite.runAction(act::sequence({act::delay(particle.timeToLive - fade), act::fadeOut(fade)}));
}
