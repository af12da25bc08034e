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

#define SETTING(Type, Name, place)                                                                                     \
    const Type& get##Name() const {                                                                                    \
        return config().place;                                                                                         \
    }                                                                                                                  \
    void set##Name(const Type& value) {                                                                                \
        config().place = value;                                                                                        \
    }
#define VARIED(Type, Name, place)                                                                                      \
    SETTING(Type, Name, place.value)                                                                                   \
    SETTING(Type, Name##Var, place.variance)
#include "material/EmitterSettings.def"

protected:
    int budget() const override;
    void killParticles() override;
    void updateBlendFunc() override;
    bool readTexture(const engine::Value& description, const std::string& folder) override;

private:
    std::string _fileName;
    ExitCallback _onExit;
    bool _paused = false;
    engine::WeakPtr<engine::ParticleBatchNode> _batchNode;
};
