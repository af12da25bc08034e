/*
 * Adds to the engine's emitter a shared list of the systems on stage, one factor that scales the
 * budget of them all, a pause for emission and a callback on exit. A system joins the list in
 * onEnter() and leaves it in onExit(), and the list holds a reference to it in between. The factor
 * is only stored when set; budget() applies it afresh on each call.
 */
#include "material/QuorvPlistParticleSystem.h"

#include "engine/draw/ParticleBatchNode.h"

using namespace engine;

namespace {

float totalParticleCountFactor = 1;

std::vector<RefPtr<QuorvPlistParticleSystem>>& allInstances() {
    // Allocated once and not destroyed, so a system that leaves the stage while the program shuts
    // down still finds a valid list.
    static auto* systems = new std::vector<RefPtr<QuorvPlistParticleSystem>>;
    return *systems;
}

} // namespace

void QuorvPlistParticleSystem::setTotalParticleCountFactor(float factor) {
    totalParticleCountFactor = factor;
}

const std::vector<RefPtr<QuorvPlistParticleSystem>>& QuorvPlistParticleSystem::getAllQuorvPlistParticleSystems() {
    return allInstances();
}

QuorvPlistParticleSystem* QuorvPlistParticleSystem::create(const std::string& fileName) {
    auto* system = autoreleased<QuorvPlistParticleSystem>();
    return system->initWithFile(fileName) ? system : nullptr;
}

QuorvPlistParticleSystem* QuorvPlistParticleSystem::createWithTotalParticles(int count) {
    auto* system = autoreleased<QuorvPlistParticleSystem>();
    return system->initWithTotalParticles(count) ? system : nullptr;
}

bool QuorvPlistParticleSystem::initWithFile(const std::string& fileName) {
    _fileName = fileName;
    return ParticleEmitter::init(fileName);
}

bool QuorvPlistParticleSystem::initWithDictionary(const ValueMap& dictionary, const std::string& folder) {
    return ParticleEmitter::init(dictionary, folder);
}

/// A batch node draws with its own.
bool QuorvPlistParticleSystem::readTexture(const Value& description, const std::string& folder) {
    return getBatchNode() || ParticleEmitter::readTexture(description, folder);
}

// A total of 301 with a factor of 0.5 gives 150.5 and so 150. The cap comes before the cast
// because converting a float too large for int is undefined; a negative or NaN product gives 0.
int QuorvPlistParticleSystem::budget() const {
    const float scaled = totalParticleCountFactor * float(getTotalParticles());
    return scaled > 0 ? int(std::min(scaled, float(kMaxTotalParticles))) : 0;
}

void QuorvPlistParticleSystem::addParticles(int count) {
    if (!_paused)
        ParticleEmitter::addParticles(count);
}

void QuorvPlistParticleSystem::killParticles() {
    // Only the first getParticleCount() entries are living particles. They are marked as expired
    // here, and the count itself stays as it is.
    for (Particle& particle : particles().first(getParticleCount()))
        particle.timeToLive = 0;
}

void QuorvPlistParticleSystem::setBatchNode(ParticleBatchNode* batchNode) {
    _batchNode = batchNode;
}

// Every texture of the engine is premultiplied, so normal blending is always that kind.
void QuorvPlistParticleSystem::setBlendAdditive(bool additive) {
    _blendFunc = additive ? BlendFunc::kAdditive : BlendFunc::kPremultiplied;
}

void QuorvPlistParticleSystem::updateBlendFunc() {
    if (getTexture())
        setOpacityModifyRGB(_blendFunc == BlendFunc::kPremultiplied);
}

void QuorvPlistParticleSystem::setVisible(bool visible) {
    // Must come before setVisibleOnly(), which overwrites the old state. Setting the state that it
    // already has neither restarts nor stops the system.
    if (visible != isVisible())
        visible ? resetSystem() : stopSystem();
    setVisibleOnly(visible);
}

void QuorvPlistParticleSystem::updateDisplayedOpacity(uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    fadeColors(parentOpacity);
}

void QuorvPlistParticleSystem::onEnter() {
    ParticleEmitter::onEnter();
    allInstances().emplace_back(this);
}

void QuorvPlistParticleSystem::onExit() {
    // A copy, since the callback may set another.
    if (const ExitCallback callback = _onExit; callback && !_fileName.empty())
        callback(_fileName, this);
    ParticleEmitter::onExit();
    // Comes last because the list may hold the last reference to this system: no member may be
    // touched afterwards.
    std::erase(allInstances(), this);
}
