#pragma once

#include "engine/base/Ref.h"
#include "engine/render/SpriteFrame.h"
#include "runtimes/skeleton/Placement.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace skeleton {

class Atlas;

struct BoneData {
    static constexpr int kNoParent = -1;

    std::string name;
    int parent = kNoParent; ///< Always an earlier bone.
    Placement setup;
};

struct SlotData {
    std::string name;
    int index = 0;
    int bone = 0;
    std::string picture;

    int getIndex() const { return index; }
};

struct Attachment {
    engine::RefPtr<engine::SpriteFrame> frame;
    Placement placement;
};

struct Skin {
    std::string name;
    std::vector<std::map<std::string, Attachment>> attachments; ///< By slot index, then by picture name.
};

template <class T>
struct Key {
    float time;
    T value;
};

/// Keys in ascending time.
template <class T>
using Track = std::vector<Key<T>>;

/// Relative to the setup pose: moves and turns add to it, sizes multiply it.
struct BoneTracks {
    int bone = 0;
    Track<engine::Vec2> move;
    Track<float> turn;
    Track<engine::Vec2> size;
};

struct SlotTracks {
    int slot = 0;
    Track<std::string> picture;
    Track<float> opacity; ///< 0 to 255.
};

struct Animation {
    std::string name;
    float duration = 0;
    std::vector<BoneTracks> bones;
    std::vector<SlotTracks> slots;
};

/// All that a skeleton file holds; shared by the skeletons made from it.
struct SkeletonData {
    /// Null, with a line in the log, when the file is missing or names a bone, slot or region that does not exist.
    static std::shared_ptr<const SkeletonData> load(const std::string& file, const Atlas& atlas, float scale);

    const Animation* findAnimation(const std::string& name) const;
    const Skin* findSkin(const std::string& name) const;

    std::vector<BoneData> bones;
    std::vector<SlotData> slots; ///< In drawing order.
    std::vector<Skin> skins;
    std::vector<Animation> animations;
};

} // namespace skeleton
