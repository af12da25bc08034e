#pragma once

#include "engine/draw/ParticleEmitter.h"

#include <functional>

namespace engine {
class ParticleBatchNode;
}

/// The plist emitter of scene files, a sibling of the engine's. All systems of this kind can be listed and thinned out
/// together, emission can pause, and hiding always stops it. `config()` has all its settings.
class QuorvPlistParticleSystem : public engine::ParticleEmitter {
public:
    using ExitCallback = std::function<void(const std::string& fileName, QuorvPlistParticleSystem*)>;

    /// Systems that only simulate. Null for a wrong emitter type, budget or embedded picture.
    static QuorvPlistParticleSystem* create(const std::string& fileName);
    static QuorvPlistParticleSystem* createWithTotalParticles(int count);

    /// Hides the base's other forms, one of which would not keep the file's name.
    bool init() override { return ParticleEmitter::init(); }
    bool initWithFile(const std::string& fileName);
    /// The texture is looked for in `folder`.
    bool initWithDictionary(const engine::ValueMap& dictionary, const std::string& folder = {});

    void addParticles(int count) override;
    /// Hiding stops the system, showing restarts it.
    void setVisible(bool visible) override;
    void setVisibleOnly(bool visible) { Node::setVisible(visible); }
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void onEnter() override;
    void onExit() override;

    // For callers outside this repository.
    /// Scales the budget of every system, but never beyond the particles that it has room for.
    static void setTotalParticleCountFactor(float factor);
    /// Those on stage, in the order in which they entered.
    static const std::vector<engine::RefPtr<QuorvPlistParticleSystem>>& getAllQuorvPlistParticleSystems();
    /// Runs whenever a system that was made from a file leaves the stage.
    void setCbOnExit(ExitCallback callback) { _onExit = std::move(callback); }
    /// The living particles go on, and so does the duration.
    void pauseEmissions() { _paused = true; }
    void resumeEmissions() { _paused = false; }
    bool isPaused() const { return _paused; }
    void updateWithNoTime() { update(0); }
    /// The node that draws the particles instead of the system; it is not held.
    virtual void setBatchNode(engine::ParticleBatchNode* batchNode);
    engine::ParticleBatchNode* getBatchNode() const { return _batchNode; }
    void setBlendAdditive(bool additive);
    bool isBlendAdditive() const { return _blendFunc == engine::BlendFunc::kAdditive; }

    // Gravity mode.
    engine::Vec2 getGravity() const { return config().gravity; }
    void setGravity(engine::Vec2 value) { config().gravity = value; }
    float getSpeed() const { return config().speed.value; }
    void setSpeed(float value) { config().speed.value = value; }
    float getSpeedVar() const { return config().speed.variance; }
    void setSpeedVar(float value) { config().speed.variance = value; }
    float getTangentialAccel() const { return config().tangentialAccel.value; }
    void setTangentialAccel(float value) { config().tangentialAccel.value = value; }
    float getTangentialAccelVar() const { return config().tangentialAccel.variance; }
    void setTangentialAccelVar(float value) { config().tangentialAccel.variance = value; }
    float getRadialAccel() const { return config().radialAccel.value; }
    void setRadialAccel(float value) { config().radialAccel.value = value; }
    float getRadialAccelVar() const { return config().radialAccel.variance; }
    void setRadialAccelVar(float value) { config().radialAccel.variance = value; }
    bool getRotationIsDir() const { return config().rotationIsDir; }
    void setRotationIsDir(bool on) { config().rotationIsDir = on; }

    // Radius mode.
    float getStartRadius() const { return config().startRadius.value; }
    void setStartRadius(float value) { config().startRadius.value = value; }
    float getStartRadiusVar() const { return config().startRadius.variance; }
    void setStartRadiusVar(float value) { config().startRadius.variance = value; }
    float getEndRadius() const { return config().endRadius.value; }
    void setEndRadius(float value) { config().endRadius.value = value; }
    float getEndRadiusVar() const { return config().endRadius.variance; }
    void setEndRadiusVar(float value) { config().endRadius.variance = value; }
    float getRotatePerSecond() const { return config().rotatePerSecond.value; }
    void setRotatePerSecond(float value) { config().rotatePerSecond.value = value; }
    float getRotatePerSecondVar() const { return config().rotatePerSecond.variance; }
    void setRotatePerSecondVar(float value) { config().rotatePerSecond.variance = value; }

protected:
    int budget() const override;
    void killParticles() override;
    void updateBlendFunc() override;

private:
    std::string _fileName;
    ExitCallback _onExit;
    bool _paused = false;
    engine::WeakPtr<engine::ParticleBatchNode> _batchNode;
};
