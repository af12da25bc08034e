#include "material/QuorvPlistParticleSystemQuad.h"

#include "engine/base/Strings.h"

using namespace engine;

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::create() {
    return engine::create<QuorvPlistParticleSystemQuad>();
}

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::create(const std::string& fileName) {
    return engine::create<QuorvPlistParticleSystemQuad>(fileName);
}

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::create(const ValueMap& dictionary) {
    return engine::create<QuorvPlistParticleSystemQuad>(dictionary);
}

QuorvPlistParticleSystemQuad* QuorvPlistParticleSystemQuad::createWithTotalParticles(int count) {
    auto* system = autoreleased<QuorvPlistParticleSystemQuad>();
    return system->initWithTotalParticles(count) ? system : nullptr;
}

void QuorvPlistParticleSystemQuad::setTotalParticles(int count) {
    const bool grows = count > std::ssize(particles());
    QuorvPlistParticleSystem::setTotalParticles(count);
    if (grows)
        setTexture(getTexture());
}

std::string QuorvPlistParticleSystemQuad::getDescription() const {
    return format("<QuorvPlistParticleSystemQuad | Tag = %d, Total Particles = %d>", getTag(), getTotalParticles());
}
