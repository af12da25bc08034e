#pragma once

#include "engine/base/Value.h"
#include "engine/draw/Particle.h"
#include "engine/render/SpriteFrame.h"
#include "engine/render/TextureProtocol.h"
#include "engine/scene/Node.h"

#include <optional>
#include <vector>

namespace engine {

/// A node that can be started and stopped, whatever else it is.
class Playable {
public:
    virtual ~Playable() = default;

    virtual void start() = 0;
    virtual void stop() = 0;
};

/// Emits, ages and moves particles while it is on stage: what all kinds of plist emitters share. Draws nothing.
class ParticleEmitter : public Node, public TextureProtocol, public Playable {
public:
    enum class PositionType {
        /// Particles stay where in the world they were emitted.
        Free = 0,
        /// They stay where in the parent they were emitted.
        Relative = 1,
        /// They move with the emitter.
        Grouped = 2
    };

    static constexpr int kDefaultTotalParticles = 150;
    /// Larger budgets are taken for broken files.
    static constexpr int kMaxTotalParticles = 100'000;

    bool init() override { return initWithTotalParticles(kDefaultTotalParticles); }
    bool init(const std::string& plistFile);
    /// The texture is looked for in `folder`.
    bool init(const ValueMap& entries, const std::string& folder = {});
    /// Reached from every init.
    virtual bool initWithTotalParticles(int count);

    EmitterConfig& config() { return _config; }
    const EmitterConfig& config() const { return _config; }

    /// Restarts the system.
    virtual void setTotalParticles(int count);
    int getTotalParticles() const { return _totalParticles; }
    int getParticleCount() const { return _particleCount; }
    bool isFull() const { return _particleCount == _totalParticles; }
    /// Gives birth to so many at once, as far as there are free slots.
    virtual void addParticles(int count);
    /// All slots; the first getParticleCount() are alive.
    std::span<Particle> particles() { return _particles; }

    /// The emitter's place in the space in which its particles stay.
    Vec2 currentOrigin() const;
    void setPositionType(PositionType type) { _positionType = type; }
    PositionType getPositionType() const { return _positionType; }
    /// True makes the next update emit a burst; set the emission rate first.
    void setEmitFirstFrameEnabled(bool enabled);
    /// Takes the node out with its last particle.
    void setAutoRemoveOnFinish(bool remove) { _autoRemoveOnFinish = remove; }
    bool isAutoRemoveOnFinish() const { return _autoRemoveOnFinish; }

    /// Emits nothing new; the living particles run out.
    void stopSystem();
    /// Emits again from the start; the living particles are removed.
    void resetSystem();
    void start() override { resetSystem(); }
    void stop() override { stopSystem(); }
    bool isActive() const { return _active; }

    void setTexture(Texture* texture) override;
    Texture* getTexture() const override { return _texture; }
    virtual void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size untrimmedSize);
    /// Null changes nothing.
    void setDisplayFrame(const SpriteFrame* frame);
    void setBlendFunc(const BlendFunc& blendFunc) override;
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setOpacityModifyRGB(bool modify) override { _opacityModifyRGB = modify; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

protected:
    /// Called after each step of a visible system.
    virtual void postStep() {}
    /// How many particles may live at once.
    virtual int budget() const { return _totalParticles; }
    virtual void killParticles() { _particleCount = 0; }
    /// Follows every change of texture or blend function.
    virtual void updateBlendFunc() = 0;
    /// Takes the first picture that loads: a frame or a file of the name, or the embedded one. False when there was one
    /// to load, and it is damaged.
    virtual bool readTexture(const Value& description, const std::string& folder);
    /// With `EngineConfig::getParticleOpacity`, dims the particles born from now on.
    void fadeColors(uint8_t opacity);

    BlendFunc _blendFunc;

private:
    struct Unfaded {
        Varied<Color4F> startColor;
        Varied<Color4F> endColor;
        BlendFunc blendFunc;
    };

    void emit(float dt);
    void removeDead(float dt);

    EmitterConfig _config;
    std::vector<Particle> _particles;
    int _totalParticles = 0;
    int _particleCount = 0;
    float _elapsed = 0;
    /// Seconds of emission not yet turned into particles.
    float _emitCounter = 0;
    bool _active = true;
    bool _autoRemoveOnFinish = false;
    PositionType _positionType = PositionType::Free;
    RefPtr<Texture> _texture;
    bool _opacityModifyRGB = false;
    std::optional<Unfaded> _unfaded;
    std::string _plistFile;
};

} // namespace engine
