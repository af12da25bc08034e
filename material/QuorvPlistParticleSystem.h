#pragma once

#include "engine/draw/ParticleEmitter.h"

#include <functional>

/// The plist emitter of scene files, a sibling of the engine's. All systems of this kind can be listed and thinned out
/// together, emission can pause, and hiding always stops it. Its settings are those of `config()`.
class QuorvPlistParticleSystem : public engine::ParticleEmitter {
public:
    using ExitCallback = std::function<void(const std::string& fileName, QuorvPlistParticleSystem*)>;

    /// Scales the budget of every system, but never beyond the particles that it has room for.
    static void setTotalParticleCountFactor(float factor);
    /// Those on stage, in the order in which they entered.
    static const std::vector<engine::RefPtr<QuorvPlistParticleSystem>>& getAllQuorvPlistParticleSystems();

    using ParticleEmitter::init;
    bool init(const std::string& fileName);

    /// Runs whenever a system that was made from a file leaves the stage.
    void setCbOnExit(ExitCallback callback) { _onExit = std::move(callback); }

    /// The living particles go on, and so does the duration.
    void pauseEmissions() { _paused = true; }
    void resumeEmissions() { _paused = false; }
    bool isPaused() const { return _paused; }
    void addParticles(int count) override;
    void updateWithNoTime() { update(0); }

    void setBlendAdditive(bool additive);
    bool isBlendAdditive() const { return _blendFunc == engine::BlendFunc::kAdditive; }

    /// Hiding stops the system, showing restarts it.
    void setVisible(bool visible) override;
    void setVisibleOnly(bool visible) { Node::setVisible(visible); }
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void onEnter() override;
    void onExit() override;

protected:
    int budget() const override;
    void killParticles() override;
    void updateBlendFunc() override;

private:
    std::string _fileName;
    ExitCallback _onExit;
    bool _paused = false;
};
