#pragma once

#include "bake/model/KivAnimationBakeModel.h"

/// For callers outside this repository.
inline bool stringVectorEquals(const std::vector<std::string>& a, const std::vector<std::string>& b) {
    return a == b;
}

/// The way from the pose that a node shows to the first frame of another animation, which the node plays like an
/// animation. Its clock starts at 0.
class KivMixAnimationBakeModel : public KivAnimationBakeModel {
public:
    KivMixAnimationBakeModel() : KivAnimationBakeModel({}, {}) {}

    /// The play records hold the vertices drawn last; `offset` is added to the attachment points and fades out. False
    /// when slots, vertex counts or attachment points differ, or when it would not last a frame.
    bool setMixInfo(int startFrame, float duration, std::map<int32_t, BKAE_FRAME_PLAY> playRecords,
                    const std::string& nextName, const std::string& currentName, const std::string& bakeName,
                    engine::Vec2 offset);

    bool isMixAnimation() const override { return true; }
    int getSlotCount() const override { return _next->getSlotCount(); }
    KivAnimationBakeModel* getNextAnimation() const { return _next; }
    engine::Vec2 getABakeModePoint(const std::string& name, int frameIndex) const override;

    /// The slots that show something, ascending.
    const std::vector<int32_t>& getMixBakeFrameArrAllKey() const { return _keys; }
    engine::Texture* getTexture(int key) const { return _next->findSlotFromKey(key)->getTexture(1); }
    const engine::BlendFunc& getBlendFunc(int key) const { return _next->findSlotFromKey(key)->getBlendFunc(1); }
    /// Valid until the slot is asked for again.
    engine::Triangles getTriangles(int key, float framePosition, engine::Vec2 offset);

    // For callers outside this repository.
    /// Whether two animations of a bake have the same slots and attachment points.
    static bool animationCanbeMix(const std::string& first, const std::string& second, const std::string& bakeName);

private:
    struct MixSlot {
        std::vector<engine::Vertex> previous;
        std::vector<engine::Vertex> next;
        BKAE_FRAME_PLAY output;
    };
    struct link_Bone_Point {
        engine::Vec2 next;
        engine::Vec2 current;
    };

    bool addSlot(const KivSlotBakeModel& slot, BKAE_FRAME_PLAY previous);

    engine::RefPtr<KivAnimationBakeModel> _next;
    std::vector<int32_t> _keys;
    std::map<int32_t, MixSlot> _slots;
    std::map<std::string, link_Bone_Point> _boneLinks;
    engine::Vec2 _offset;
};
