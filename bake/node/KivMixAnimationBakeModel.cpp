/*
 * Blends the pose shown last into the first frame of another baked animation. setMixInfo gathers
 * both ends for slots and attachment points, then getTriangles and getABakeModePoint interpolate
 * by frame position over _data.totalBakeFrame. Both therefore need a setMixInfo that returned
 * true, which also guarantees a divisor above zero.
 */
#include "bake/node/KivMixAnimationBakeModel.h"

#include "bake/file/KivSpineBakeManage.h"

using namespace engine;

namespace {

// Null on either side counts as a mismatch, so lookup results can be passed in unchecked.
bool haveSamePoints(const KivAnimationBakeModel* a, const KivAnimationBakeModel* b) {
    return a && b && a->getAllgetBoneAttachs() == b->getAllgetBoneAttachs();
}

} // namespace

// Vertex counts are not compared here, so setMixInfo can still refuse a pair that passes.
bool KivMixAnimationBakeModel::animationCanbeMix(const std::string& first, const std::string& second,
                                                 const std::string& bakeName) {
    const KivAnimationBakeModel* a = KivSpineBakeManage::getInstance()->getAnimateByName(bakeName, first);
    const KivAnimationBakeModel* b = KivSpineBakeManage::getInstance()->getAnimateByName(bakeName, second);
    const auto isSameSlot = [](const auto& one, const auto& other) {
        return one.first == other.first && one.second.getSlotName() == other.second.getSlotName();
    };
    return haveSamePoints(a, b) && std::ranges::equal(a->getSlotArr(), b->getSlotArr(), isSameSlot);
}

bool KivMixAnimationBakeModel::setMixInfo(int startFrame, float duration,
                                          std::map<int32_t, BKAE_FRAME_PLAY> playRecords, const std::string& nextName,
                                          const std::string& currentName, const std::string& bakeName, Vec2 offset) {
    _offset = offset;
    _next = KivSpineBakeManage::getInstance()->getAnimateByName(bakeName, nextName);
    const KivAnimationBakeModel* current = KivSpineBakeManage::getInstance()->getAnimateByName(bakeName, currentName);
    // The point check comes first because it rejects null, before _next is asked for its slot
    // count.
    if (!haveSamePoints(_next, current) || std::ssize(playRecords) != _next->getSlotCount())
        return false;

    _data.currentFrameRate = _next->getCurrentFrameRate();
    // Rounds up to whole frames: 0.21 s at 30 frames a second is 6.3, so 7.
    _data.totalBakeFrame = truncatedToInt(std::ceil(float(_data.currentFrameRate) * duration));
    // Points count from 0 but slot frames from 1, so startFrame 5 reads point 4.
    for (const std::string& name : _next->getAllgetBoneAttachs())
        _boneLinks[name] = {_next->getABakeModePoint(name, 0), current->getABakeModePoint(name, startFrame - 1)};
    for (const auto& [key, slot] : _next->getSlotArr()) {
        if (!playRecords.contains(key) || !addSlot(slot, std::move(playRecords[key])))
            return false;
    }
    return _data.totalBakeFrame > 0;
}

bool KivMixAnimationBakeModel::addSlot(const KivSlotBakeModel& slot, BKAE_FRAME_PLAY previous) {
    BKAE_FRAME_PLAY first;
    if (slot.slotShoudBeDrawSlot())
        slot.getTriangles(1, first);
    // An undrawn slot leaves first empty, so it passes if the old record has no vertices either,
    // and gets no key.
    if (previous.slotName != slot.getSlotName() || previous.vertices.size() != first.vertices.size())
        return false;
    if (!first.vertices.empty()) {
        _keys.push_back(slot.getSlotIndex());
        // The vertices of first stay as the target, while its full copy is the buffer that
        // getTriangles overwrites.
        _slots[slot.getSlotIndex()] = {std::move(previous.vertices), first.vertices, first};
    }
    return true;
}

Triangles KivMixAnimationBakeModel::getTriangles(int key, float framePosition, Vec2 offset) {
    const float t = framePosition / float(_data.totalBakeFrame);
    // Throws for a key that is not in _keys.
    auto& [previous, next, output] = _slots.at(key);
    for (size_t i = 0; i < next.size(); ++i) {
        Vertex& vertex = output.vertices[i];
        vertex.x = between(previous[i].x, next[i].x, t) + offset.x;
        vertex.y = between(previous[i].y, next[i].y, t) + offset.y;
        vertex.color = between(previous[i].color, next[i].color, t);
    }
    return output.triangles();
}

Vec2 KivMixAnimationBakeModel::getABakeModePoint(const std::string& name, int frameIndex) const {
    const auto link = _boneLinks.find(name);
    if (link == _boneLinks.end())
        return {};
    // The offset belongs to the starting end alone: an x offset of 10 still adds 7.5 at frame 3 of
    // 12.
    return lerp(link->second.current + _offset, link->second.next, float(frameIndex) / float(_data.totalBakeFrame));
}
