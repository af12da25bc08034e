#pragma once

#include "engine/render/TextureProtocol.h"
#include "engine/scene/Node.h"
#include "kparticle/system/IEditorNodeLoadListener.h"
#include "kparticle/system/ParticleProperties.h"

namespace engine {
class Material;
class SpriteFrame;
} // namespace engine

namespace KKP {

class JsonRead;
class JsonWrite;
class StreamedBinaryRead;
class StreamedBinaryWrite;

/// The set into which a sub-emitter's new particles go.
enum class ParticleSystemEmitMode { Main, Staging };

/// An emitter of particles that modules shape. It starts when it comes on stage, and the ParticleSystemManager runs it
/// until its last particle has died. Systems that are children of one another form a group, which timelines control as
/// one; a child may be a sub-emitter, which emits from its parent's particles.
class KParticleSystem : public engine::Node,
                        public engine::TextureProtocol,
                        public IEditorNodeLoadListener,
                        public ParticleProperties {
public:
    /// Whatever a file asks for, a system holds no more than this, and starts no more in one frame.
    static constexpr size_t kMostParticles = 200'000;
    enum TimelineEvent { kPlayEvent = 1, kClearEvent, kPauseEvent, kResumeEvent };

    static KParticleSystem* create() { return engine::create<KParticleSystem>(); }
    KParticleSystem();
    ~KParticleSystem() override;

    void onEnter() override;
    void onExit() override;
    void onEditorNodeLoaded() override { AwakeFromLoad(); }
    void triggerNimbrelTimelineEvent(int event) override;
    int getNimbrelTimelineEvent() const override { return kPlayEvent; }

    // This system alone.
    /// Takes new seeds, and plays if it plays on awake.
    void AwakeFromLoad();
    /// Starts the cycle anew. A sub-emitter ignores it.
    void Play();
    /// The living particles run out.
    void Stop();
    void Clear(bool updateBounds = true);
    /// Drops the particles and, while they could be made again procedurally, keeps `Play` from running the system.
    void Cull();
    /// Runs the particles that it has, and emits none.
    void KeepUpdating();
    void AddToManager();
    void RemoveFromManager();

    // This system and those below it, as far as no other kind of node stands between.
    /// Leaves out what is hidden.
    void AwakeFromLoadTree();
    void PlayTree() { applyToTree(&KParticleSystem::Play); }
    void StopTree() { applyToTree(&KParticleSystem::Stop); }
    void ClearTree() { applyToTree(&KParticleSystem::clearWithBounds); }
    void StopAndClearTree() { applyToTree(&KParticleSystem::stopAndClear); }
    void ClearAndPlayTree() { applyToTree(&KParticleSystem::clearAndPlay); }
    void PauseTree() { applyToTree(&KParticleSystem::RemoveFromManager); }
    void ResumeTree() { applyToTree(&KParticleSystem::AddToManager); }

    // The whole group.
    KParticleSystem& FindGroupRoot();
    void ClearGroup() { FindGroupRoot().ClearTree(); }
    void ClearAndPlayGroup() { FindGroupRoot().ClearAndPlayTree(); }
    void PauseGroup() { FindGroupRoot().PauseTree(); }
    void ResumeGroup() { FindGroupRoot().ResumeTree(); }

    bool isRegistered() const { return _managerIndex >= 0; }
    size_t GetParticleCount() const { return _particles.array_size(); }
    bool GetIsDistanceEmitter() const { return _emission.data.isOverDistance(); }
    UVModule::Tiles GetNumTiles() const { return _uv.enabled ? _uv.GetNumTiles() : UVModule::Tiles{}; }
    size_t LimitParticleCount(size_t wanted) const;
    /// Whether particles and bounds could be worked out from the settings alone.
    bool CheckSupportsProcedural() const { return _state.supportsProcedural && !_state.proceduralInvalid; }
    ParticleSystemState& getState() { return _state; }
    /// These add the optional arrays to both sets of particles. The first phase does so as the modules need them.
    void SetUsesRotationalSpeed();
    void SetUsesEmitAccumulator(int count);

    // The phases of a frame. The manager runs each for all systems before the next.
    /// Follows the node, and finds the sub-emitters.
    void Update0(float dt);
    /// Moves and emits, in steps of at most 0.03 s. `procedural` makes all particles anew from the past emissions.
    void Update1(float dt, bool useUnscaledStep = false, bool procedural = false);
    /// Takes in what a parent has emitted.
    void Update2();
    void Emit(const SubEmitterEmitCommand& command, ParticleSystemEmitMode mode);

    // Looks; see drawing/KParticleSystem_draw.cpp.
    void setTexture(engine::Texture* texture) override;
    engine::Texture* getTexture() const override { return _texture; }
    void setDisplayFrame(engine::SpriteFrame* frame);
    void setTextureWithRect(engine::Texture& texture, const engine::Rect& rect, bool rotated, Vec2 offset,
                            engine::Size untrimmedSize);
    /// Shows another part of the texture that it has.
    void initTexCoordsWithRect(const engine::Rect& rect, bool rotated, Vec2 offset, engine::Size untrimmedSize);
    void setBlendFunc(const engine::BlendFunc& blendFunc) override;
    const engine::BlendFunc& getBlendFunc() const override { return _blendFunc; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }
    /// With the flag, the material's first pass draws, and nothing does without a material. Set the flag first.
    void setUseMaterialFile(bool use) { _useMaterialFile = use; }
    void setMaterialFile(const std::string& file);
    /// Also makes room for the quads that the emission will need.
    void setEmissionModuleBurstData(const EmissionData& bursts);
    /// Makes room for so many quads; it never shrinks.
    void allocMemory(size_t quads);
    void draw(engine::Renderer& renderer, const Mat4& transform, uint32_t flags) override;

    // The stored forms of the settings; see files/. Each also repairs what is out of range.
    void Transfer(JsonRead& transfer);
    void Transfer(JsonWrite& transfer);
    void Transfer(StreamedBinaryRead& transfer);
    void Transfer(StreamedBinaryWrite& transfer);

    // For callers outside this repository.
    /// All particles turn about the same axis.
    void SetUsesAxisOfRotation() {}
    void AwakeFromLoadGroup() { FindGroupRoot().AwakeFromLoadTree(); }
    void PlayGroup() { FindGroupRoot().PlayTree(); }
    void StopGroup() { FindGroupRoot().StopTree(); }
    void StopAndClearGroup() { FindGroupRoot().StopAndClearTree(); }
    bool IsPlaying() const { return _state.playing; }
    float GetLengthInSec() const { return _readOnly.lengthInSec; }
    bool GetLoop() const { return _readOnly.looping; }
    ParticleSystemParticles& GetParticles() { return _particles; }

private:
    friend class ParticleSystemManager;
    friend class ParticleSystemRenderer;
    friend struct SubModule;

    /// What the particles of one emission have in common.
    struct Birth {
        ParticleSystemEmissionState emissionState;
        EmissionCount count;
        Mat4 emitter;
        Vec3 emitterVelocity;
        float cycleTime = 0;
        float dt = 0;
        /// Until the frame ends, which is when the emitter is where its matrix says.
        float stepsToFollow = 0;
    };

    void forEachChildSystem(auto visit) const {
        for (Node* child : getChildren()) {
            if (auto* system = dynamic_cast<KParticleSystem*>(child))
                visit(*system);
        }
    }
    void applyToTree(void (KParticleSystem::*operation)());
    void clearWithBounds() { Clear(true); }
    void stopAndClear();
    void clearAndPlay();
    bool hasRunOut() const;

    // KParticleSystem_simulation.cpp
    void followNode();
    void emitOverDistance(float dt);
    void Update1Incremental(float step, bool procedural);
    void runSubStep(float step, int stepsToFollow, bool procedural);
    EmissionCount EmitFromModules(float from, float to, float dt);
    void StartParticles(EmissionCount count, float cycleTime, float dt, int stepsToFollow);
    size_t AddNewParticles(ParticleSystemParticles& set, size_t count);
    void StartModules(ParticleSystemParticles& set, size_t first, const Birth& birth);
    void simulateSinceBirth(ParticleSystemParticles& set, size_t first, const Birth& birth);
    void UpdateModulesIncremental(ParticleSystemParticles& set, size_t first, float dt);
    void UpdateModulesPreSimulationIncremental(ParticleSystemParticles& set, size_t first, size_t end, float dt);
    void SimulateParticles(ParticleSystemParticles& set, size_t first, float dt);
    void UpdateModulesPostSimulationIncremental(ParticleSystemParticles& set, size_t first, float dt);
    void AddStagingBuffer();

    // KParticleSystem_subEmitters.cpp
    void SetupSubEmitters();
    ParticleSystemSubEmitterData serveAsSubEmitter();
    void KillParticle(ParticleSystemParticles& set, size_t i, size_t& count);
    void RecordEmit(ParticleSystemEmissionState& emissionState, ParticleSystemSubType kind, size_t index,
                    const ParticleSystemParticles& set, size_t i, const CycleStep& step);
    SubEmitterInheritValues inheritanceOf(ParticleSystemParticle particle, uint32_t flags, float time) const;
    void PlaybackSubEmitterCommandBuffer();

    // KParticleSystem_procedural.cpp
    void StartParticlesProcedural(EmissionCount count, float cycleTime, float dt);
    void UpdateProcedural();
    bool regenerate(const ParticleSystemEmitReplay& replay);
    void UpdateBounds();
    Box estimateBounds() const;

    // drawing/KParticleSystem_draw.cpp
    void setTextureInternal(engine::Texture& texture);
    void updateBlendFunc();
    void drawWithMaterial(engine::Renderer& renderer);
    void UpdateModulesNonIncremental(const ParticleSystemParticles& set, ParticleSystemParticlesTempData& temp,
                                     size_t first, size_t end);

    // files/KParticleSystem_transfer.cpp
    template <class Kind>
    void transferSettings(Kind& transfer);

    ParticleSystemState _state;
    ParticleSystemParticles _particles;
    /// Takes what a parent emits, since that may happen before or after this system's own update.
    ParticleSystemParticles _stagingParticles;
    int _managerIndex = -1;

    engine::RefPtr<engine::Texture> _texture;
    engine::RefPtr<engine::Material> _material;
    engine::BlendFunc _blendFunc;
    bool _useMaterialFile = false;
    bool _opacityModifyRGB = false;
    /// The picture is anything but a whole, square texture.
    bool _usesFrameRect = false;
    KKP_PARTICLEQUAD_VERTEX_INFO _vertexInfo;
    std::vector<engine::Quad> _quads;
};

} // namespace KKP
