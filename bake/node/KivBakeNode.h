#pragma once

#include "bake/model/KivAnimationBakeModel.h"
#include "engine/scene/Node.h"
#include "nimbrel/timeline/TrackTargets.h"

#include <unordered_map>

class KivMixAnimationBakeModel;

/// What a baked node tells its listener.
enum class RBN_STATE { Finished = 1, Stopped = 2, Paused = 3, Resumed = 4, MixFinished = 5 };

/// Plays the animations of a bake file: a skeleton's triangles, frame by frame, without the skeleton. They are drawn in
/// their baked colours, whatever the node's own colour and opacity. Callbacks may replay or remove the node.
class KivBakeNode : public engine::Node, public nimbrel::BakedAnimationTarget {
public:
    using Listener = std::function<void(const std::string& animationName, RBN_STATE)>;
    using EventCallback = KivAnimationBakeModel::EventListener;

    /// Makes every node write texture coordinates and colours anew in every frame.
    static inline bool updateCalUV = false;

    static KivBakeNode* create() { return engine::create<KivBakeNode>(); }
    /// For a bake that is loaded by somebody else.
    static KivBakeNode* create(const std::string& bakeName);

    /// Loads the file, unless a bake of that name is loaded. Starts nothing.
    void setBakeDataFile(const std::string& path) override;
    /// The old texture also leaves the texture cache.
    void setTexture(engine::Texture* texture) override;

    // Playing. An unknown name leaves the node empty.
    /// Sets the animation's rate to 15 x speed frames a second, for all nodes that show it. False without a bake.
    bool playAnimation(const std::string& name, bool loop, float speed) override;
    /// Puts the clock at the start of an animation, without scheduling anything.
    bool switchAnimation(const std::string& name, bool loop);
    void setBakeFrame(const KivBakeNodeFrame& frame) override;
    /// False once the animation has finished.
    bool stopCurrentAnimation();
    /// The clock counts frames from 1.
    void updateRealCurrentBakeFrame(float position);

    /// Sends the current animation's events as if it started now.
    void handleEvent(const EventCallback& callback);

    /// The clock runs from now on, and plays on from any pose. Scene files make their nodes so.
    void scheduleUpdate();
    void startAutoDraw();
    void stopAutoDraw();
    /// Off, the node is updated and drawn only by one that it is attached to.
    void _startSelfDraw() { _selfDraw = true; }
    void _stopSelfDraw() { _selfDraw = false; }

    void removeAttachNode(const std::string& slotName);
    /// This node's attachment points at its clock, for those that follow it.
    int getFatherBoneOffsetIndex(const std::string& name) const;
    engine::Vec2 getFatherBoneOffset(const std::string& name) const;
    engine::Vec2 getFatherBoneOffsetByIndex(int index) const;

    void update(float dt) override;
    void draw(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;

    // For callers outside this repository.
    std::vector<std::string> getAnimations() const;
    /// 0 for an unknown name.
    float getAnimDuration(const std::string& name) const;
    const std::string& getBakeDataFile() const { return _bakeDataFile; }
    /// Nothing asks for it.
    void setBakeSpineID(const std::string& /*id*/) {}
    /// Keeps textures alive by name; one that is replaced or removed leaves the texture cache.
    void addBigTexMap(const std::string& name, engine::Texture* texture);
    void removeBigTexMap(const std::string& name);
    /// Fades from the pose drawn last into the animation, or cuts to it where that is impossible. False during a fade.
    bool playMixAnimation(const std::string& name, bool loop, float duration, engine::Vec2 offset = {});
    const KivBakeNodeFrame& getBakeFrame() const { return _pose; }
    /// These two are false once the animation has finished.
    bool pauseCurrentAnimation() { return setPaused(true); }
    bool resumeCurrentAnimation() { return setPaused(false); }
    bool IscurrentAnimationFinished() const { return _finished; }
    bool currentAnimationIsPaused() const { return _paused; }
    void updateLoop(bool loop) { _loop = loop; }
    float getRealCurrentBakeFrame() const { return _framePosition; }
    void setRBNListener(const Listener& listener) { _listener = listener; }
    /// Hears the events of every `playAnimation` from now on; a loop sends them in its first round only.
    void setEventCallBack(EventCallback callback) { _eventCallback = std::move(callback); }
    bool animationIsInscreen() const { return _model; }
    void setFlipX(bool flip) { _flipX = flip; }
    bool isFlipX() const { return _flipX; }
    void changeSlotTex(const std::string& slotName, const KivSkinInfo& skin);
    // Other nodes; none is held.
    /// From the next play on, the node is drawn just behind the slot. A slot keeps its first node. One that carries
    /// this node is refused.
    void addAttachNodeBeforeSlot(const std::string& slotName, KivBakeNode* node);
    void removeAllAttachNode();
    /// The list of attached nodes is always up to date.
    void attachNodeBeUpdated() {}
    /// Moves what is drawn along with an attachment point of another node.
    void addFatherNodeBindMove(const std::string& boneName, KivBakeNode* father);
    void removeFatherNode() { _father = {}; }
    void setDisPos(engine::Vec2 displacement) { _displacement = displacement; }
    /// The offset at which "slot_duihua" was drawn last.
    engine::Vec2 getSpeechPos() const { return _speechPos; }
    /// Moves vertices towards others as far as the clock is between two frames, and then by the offset.
    void mergeTwoVert(std::span<engine::Vertex> vertices, std::span<const engine::Vertex> goals,
                      engine::Vec2 offset) const;

private:
    struct Father {
        engine::WeakPtr<KivBakeNode> node;
        std::string boneName;
        /// The bone's place among the points of that animation.
        int boneIndex = -1;
        engine::WeakPtr<KivAnimationBakeModel> searchedModel;
    };

    void setModel(KivAnimationBakeModel* model);
    void resetPlayInfo();
    bool setPaused(bool paused);
    void tell(RBN_STATE state);
    void updateSelfFunc(float dt, bool setPose);
    void setFramePosition(float position);
    void reachEnd(bool setPose);
    void finishMix();
    KivMixAnimationBakeModel& mix() const;

    /// Whether that node would be drawn inside this one, however deep.
    bool carries(const KivBakeNode* node) const;
    void updateAttachedNodes(float dt, bool setPose);
    void drawAttachedNode(const std::string& slotName, engine::Renderer& renderer, const engine::Mat4& transform);
    template <class Key>
    engine::Vec2 pointAtClock(const Key& key) const;
    engine::Vec2 followFather();

    void drawSelfFunc(engine::Renderer& renderer, const engine::Mat4& transform);
    void drawBake(engine::Renderer& renderer, const engine::Mat4& transform);
    void drawSlot(const KivSlotBakeModel& slot, engine::Renderer& renderer, const engine::Mat4& transform);
    void drawMixBake(engine::Renderer& renderer, const engine::Mat4& transform);
    const KivSkinInfo* skinOf(const KivSlotBakeModel& slot) const;

    std::string _bakeName;
    std::string _bakeDataFile;
    KivBakeNodeFrame _pose{.loop = true};
    engine::RefPtr<KivAnimationBakeModel> _model;
    /// By slot index. Those of earlier animations stay.
    std::map<int32_t, BKAE_FRAME_PLAY> _playRecords;
    std::vector<BKAE_FRAME_PLAY*> _playRecordTable;

    /// What is drawn lies `_frameFraction` of the way from the frame before to `_currentFrame`.
    float _framePosition = -1;
    int _currentFrame = -1;
    float _frameFraction = 0;
    int _drawOrderCursor = 0;
    bool _loop = false;
    bool _finished = true;
    bool _paused = false;
    bool _firstUpdatePending = true;
    bool _selfDraw = false;
    bool _alwaysUpdated = false;
    Listener _listener;
    EventCallback _eventCallback;

    bool _flipX = false;
    engine::RefPtr<engine::Texture> _texture;
    std::unordered_map<std::string, engine::RefPtr<engine::Texture>> _bigTextures;
    std::unordered_map<std::string, KivSkinInfo> _skins;

    std::map<std::string, engine::WeakPtr<KivBakeNode>> _attachedNodes;
    /// A count and no flag, because a listener may start a pass over the nodes inside another.
    unsigned _attachedListChanges = 0;
    Father _father;
    engine::Vec2 _displacement;
    /// What the father added to the vertices drawn last.
    engine::Vec2 _drawOffset;
    engine::Vec2 _speechPos;
};
