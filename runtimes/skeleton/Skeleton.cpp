/*
 * Keeps the pose of one skeleton and turns its slots into textured quads. The constructor starts
 * from the setup pose, `apply` writes local placements and slot values from an animation's keys,
 * and `updateWorldTransform` derives from the local placements the axes that `quadOf` reads. After
 * any change of local placements `updateWorldTransform` must therefore run before quads are built.
 */
#include "runtimes/skeleton/Skeleton.h"

#include <algorithm>

using namespace engine;

namespace skeleton {
namespace {

constexpr float kOpaque = 255;

template <class T>
T mix(const T& from, const T& to, float share) {
    return from + (to - from) * share;
}

// A key exactly at `time` counts as reached. With keys at 0, 1, 1 and 2, time 1 gives the key at
// 2, so the later of two keys at the same time wins. The track must be sorted, as `readTrack`
// leaves it.
template <class T>
auto firstKeyAfter(const Track<T>& track, float time) {
    return std::ranges::upper_bound(track, time, {}, &Key<T>::time);
}

/// Linear between keys, constant outside them.
template <class T>
T sample(const Track<T>& track, float time) {
    const auto next = firstKeyAfter(track, time);
    // On an empty track this would dereference the end, so callers check for keys first.
    if (next == track.begin())
        return next->value;
    const auto last = std::prev(next);
    if (next == track.end())
        return last->value;
    // The divisor is above zero because last->time <= time < next->time. Keys of 10 at 1 s and 20
    // at 3 s give 12.5 at 1.5 s.
    return mix(last->value, next->value, (time - last->time) / (next->time - last->time));
}

// Starts from the setup value and not from the bone's present one, so repeated calls do not add
// up. Channels without keys keep what they have.
void pose(Placement& bone, const Placement& setup, const BoneTracks& tracks, float time, float weight) {
    if (!tracks.move.empty())
        bone.position = setup.position + sample(tracks.move, time) * weight;
    if (!tracks.turn.empty())
        bone.rotation = setup.rotation + sample(tracks.turn, time) * weight;
    if (!tracks.size.empty()) {
        // The weight blends the factor from 1: a sampled 3 at weight 0.5 gives 2.
        const Vec2 factor = mix(Vec2{1, 1}, sample(tracks.size, time), weight);
        bone.scale = {setup.scale.x * factor.x, setup.scale.y * factor.y};
    }
}

void pose(Slot& slot, const SlotTracks& tracks, float time, float weight) {
    if (!tracks.opacity.empty())
        slot.opacity = std::clamp(mix(kOpaque, sample(tracks.opacity, time), weight), 0.0f, kOpaque);
    // A picture cannot be blended, so any weight above 0 takes the last key reached in full.
    // Before the first key the slot keeps its picture.
    if (const auto next = firstKeyAfter(tracks.picture, time); next != tracks.picture.begin() && weight > 0)
        slot.picture = &std::prev(next)->value;
}

} // namespace

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data)
    : _data(std::move(data)), _bones(_data->bones.size()), _slots(_data->slots.size()),
      _defaultSkin(_data->findSkin("default")) {
    setToSetupPose();
    updateWorldTransform();
}

const Bone* Skeleton::findBone(const std::string& name) const {
    const auto found = std::ranges::find(_data->bones, name, &BoneData::name);
    return found == _data->bones.end() ? nullptr : &_bones[found - _data->bones.begin()];
}

const Attachment* Skeleton::getAttachment(const Slot& slot) const {
    for (const Skin* skin : {_skin, _defaultSkin}) {
        if (!skin)
            continue;
        // `readSkin` makes one map per slot, so the index needs no check.
        const auto& pictures = skin->attachments[slot.data->index];
        if (const auto found = pictures.find(*slot.picture); found != pictures.end())
            return &found->second;
    }
    return nullptr;
}

Quad Skeleton::quadOf(const Slot& slot, const Attachment& attachment) const {
    const SpriteFrame& frame = *attachment.frame;
    const Axes axes = getBone(slot).world.placed(attachment.placement);
    // The picture is centred on the origin of the axes.
    Rect box = frame.getTrimmedBox();
    // Centring on the untrimmed size keeps trimmed edges from shifting the picture: for 100 by 60,
    // a box at (10, 5) moves to (-40, -25).
    box.origin -= frame.getOriginalSize().center();
    Quad quad;
    quad.setRect(box);
    quad.setTexCorners(frame.getTexCorners());
    for (Vertex* corner : {&quad.topLeft, &quad.bottomLeft, &quad.topRight, &quad.bottomRight}) {
        const Vec2 placed = axes.apply({corner->x, corner->y});
        corner->x = placed.x;
        corner->y = placed.y;
    }
    return quad;
}

bool Skeleton::setSkin(const std::string& name) {
    const Skin* skin = _data->findSkin(name);
    if (!skin && !isNoName(name))
        return false;
    _skin = skin;
    return true;
}

void Skeleton::setToSetupPose() {
    for (std::size_t i = 0; i < _bones.size(); ++i)
        _bones[i].local = _data->bones[i].setup;
    setSlotsToSetupPose();
}

void Skeleton::setSlotsToSetupPose() {
    for (const SlotData& slot : _data->slots)
        _slots[slot.index] = {&slot, &slot.picture, kOpaque};
}

// The animation must come from this skeleton's data, since its tracks address bones and slots by
// index.
void Skeleton::apply(const Animation& animation, float time, float weight) {
    for (const BoneTracks& tracks : animation.bones)
        pose(_bones[tracks.bone].local, _data->bones[tracks.bone].setup, tracks, time, weight);
    for (const SlotTracks& tracks : animation.slots)
        pose(_slots[tracks.slot], tracks, time, weight);
}

void Skeleton::updateWorldTransform() {
    // Parents come before their children, so one forward pass finds each parent's axes already
    // renewed.
    for (std::size_t i = 0; i < _bones.size(); ++i) {
        const int parent = _data->bones[i].parent;
        _bones[i].world = (parent == BoneData::kNoParent ? Axes{} : _bones[parent].world).placed(_bones[i].local);
    }
}

} // namespace skeleton
