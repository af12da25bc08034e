#pragma once

#include "runtimes/skeleton/SkeletonData.h"

#include <memory>
#include <string>
#include <vector>

namespace skeleton {

struct Bone {
    Placement local;
    Axes world; ///< In the space of the skeleton's node, as of the last `updateWorldTransform`.
};

struct Slot {
    const SlotData* data = nullptr;
    const std::string* picture = nullptr; ///< Points into the skeleton's data.
    float opacity = 255;

    const SlotData& getData() const { return *data; }
};

/// The current pose of one skeleton.
class Skeleton {
public:
    explicit Skeleton(std::shared_ptr<const SkeletonData> data);

    const SkeletonData& getData() const { return *_data; }
    const std::vector<Slot>& getDrawOrder() const { return _slots; }
    const Bone& getBone(const Slot& slot) const { return _bones[slot.data->bone]; }
    const Bone* findBone(const std::string& name) const;
    /// The slot's picture from the current skin, else from the default one; null when it shows nothing.
    const Attachment* getAttachment(const Slot& slot) const;
    /// The corners and texture coordinates of an attachment that has a frame, as it lies on the slot's bone.
    engine::Quad quadOf(const Slot& slot, const Attachment& attachment) const;

    /// "" and "Null" leave only the default skin. False, and no change, for an unknown name.
    bool setSkin(const std::string& name);
    void setToSetupPose();
    void setSlotsToSetupPose();
    /// Poses what the animation has tracks for. At `weight` 0 that is the setup pose.
    void apply(const Animation& animation, float time, float weight);
    void updateWorldTransform();

private:
    std::shared_ptr<const SkeletonData> _data;
    std::vector<Bone> _bones;
    std::vector<Slot> _slots;
    const Skin* _skin = nullptr;
    const Skin* _defaultSkin;
};

/// Scene files say "Null" where they mean no animation or no skin.
inline bool isNoName(const std::string& name) {
    return name.empty() || name == "Null";
}

} // namespace skeleton
