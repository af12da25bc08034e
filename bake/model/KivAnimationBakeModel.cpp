/*
 * Holds one baked animation for playback: it finds the slot to draw at a place in a frame, the
 * offset of an attachment point, and the timers for events. Lookups go through tables of pointers
 * into the model's own maps, so each setter that replaces a map or the draw orders builds them
 * again. Drawing tests no index, which is why `findFault` has to return null before a node plays
 * the model.
 */
#include "bake/model/KivAnimationBakeModel.h"

#include "engine/base/Strings.h"
#include "engine/scene/Node.h"

using namespace engine;

namespace {

/// Nodes keep a table by slot index.
constexpr int kMostSlots = 32768;

// The key holds nothing but the frame, such as "spine-wwise:6", so `cancelEvents` can form it
// again without any record of what was scheduled.
std::string timerKeyOf(const EventMD& event) {
    return format("spine-wwise:%d", event.frame);
}

// As `size_t` a negative index becomes huge, so one comparison catches both ends.
Vec2 pointAt(const std::vector<Vec2>& points, int index) {
    return size_t(index) < points.size() ? points[index] : Vec2();
}

} // namespace

KivAnimationBakeModel::KivAnimationBakeModel(AnimationChannels channels) : _data(std::move(channels)) {
    buildTables();
}

void KivAnimationBakeModel::setBoneAttachs(BoneAttachs points) {
    _data.boneAttachs = std::move(points);
    buildTables();
}

// The old slots die here, and the table still points at them until it is rebuilt.
void KivAnimationBakeModel::setSlotArr(std::map<int32_t, KivSlotBakeModel> slots) {
    _data.slotArr = std::move(slots);
    buildTables();
}

void KivAnimationBakeModel::setDrawOrderArr(std::vector<DrawOrder> orders) {
    _data.drawOrderArr = std::move(orders);
    buildTables();
}

// An index without a slot becomes null here. That is normal while the setters have not all run,
// and `findFault` reports it afterwards. The point lists come in name order, the numbering that
// `getBoneAttachsSearchIndex` uses.
void KivAnimationBakeModel::buildTables() {
    _slotTable.clear();
    for (const DrawOrder& order : _data.drawOrderArr) {
        auto& slots = _slotTable.emplace_back();
        for (const int key : order)
            slots.push_back(findSlotFromKey(key));
    }
    _boneAttachLists.clear();
    for (const auto& [name, points] : _data.boneAttachs)
        _boneAttachLists.push_back(&points);
}

// Sorts its own copy and compares it with the map's ascending keys. With slots 0, 2 and 5, the
// order 5, 0, 2 passes, while 0, 2, 2 fails.
bool KivAnimationBakeModel::ordersEverySlotOnce(DrawOrder order) const {
    std::ranges::sort(order);
    return std::ranges::equal(order, _data.slotArr, {}, {}, [](const auto& entry) { return entry.first; });
}

const char* KivAnimationBakeModel::findFault() const {
    if (_data.totalBakeFrame < 1 || _data.currentFrameRate < 0 || !std::isfinite(_data.lastDrawOverTime))
        return "it has no frames, or a frame rate or end that no clock can follow";
    for (const auto& [key, slot] : _data.slotArr) {
        if (key != slot.getSlotIndex() || key < 0 || key >= kMostSlots)
            return "a slot has a wrong index";
        if (slot.getFrameCount() != _data.totalBakeFrame || !slot.isPlayable())
            return "a slot's values do not fit its frames, or change too often";
    }
    if (!std::ranges::all_of(_data.drawOrderArr, [this](const DrawOrder& order) { return ordersEverySlotOnce(order); }))
        return "a draw order does not name every slot once";
    const auto isDangling = [this](const DrawOrderMD& change) {
        return size_t(change.drawOrderIndex) >= _data.drawOrderArr.size();
    };
    // Without slots no place is ever looked up, so only a model with slots needs a first entry for
    // the cursor to stand on.
    if (std::ranges::any_of(_data.drawOrderArrIndex, isDangling) ||
        (_data.drawOrderArrIndex.empty() && !_data.slotArr.empty()))
        return "a draw order is missing";
    for (const auto& [name, points] : _data.boneAttachs) {
        if (std::ssize(points) != _data.totalBakeFrame)
            return "an attachment point does not have one place a frame";
    }
    return nullptr;
}

std::span<const int32_t> KivAnimationBakeModel::getAllSlotKey() const {
    return _data.drawOrderArr.empty() ? std::span<const int32_t>() : _data.drawOrderArr.front();
}

const KivSlotBakeModel* KivAnimationBakeModel::findSlotFromKey(int key) const {
    const auto found = _data.slotArr.find(key);
    return found == _data.slotArr.end() ? nullptr : &found->second;
}

// The cursor only moves forward. With changes at frames 1, 6 and 9, frame 6 still has the first
// order, frame 7 the second, and a jump to frame 12 goes straight to the third. Limiting the
// cursor first covers one left over from an animation with more changes.
const KivSlotBakeModel& KivAnimationBakeModel::getSlotByDrawOrder(int position, int frame, int& cursor) const {
    const std::vector<DrawOrderMD>& changes = _data.drawOrderArrIndex;
    cursor = std::min(cursor, int(changes.size()) - 1);
    // All the way at once, or a frame after a jump would be drawn half in one order and half in the next.
    while (cursor + 1 < std::ssize(changes) && changes[cursor + 1].frame < frame)
        ++cursor;
    return *_slotTable[changes[cursor].drawOrderIndex][position];
}

void KivAnimationBakeModel::handleEventByFrame(Node* node, const EventListener& listener) const {
    if (!listener || _data.currentFrameRate <= 0)
        return;
    for (const EventMD& event : _data.eventArr) {
        // Listener and names are captured by value, so the timer needs neither the caller's
        // listener nor this model when it fires. Frame 6 at 15 frames a second fires after 0.4 s.
        const auto fire = [listener, names = event.eventNames](float) {
            for (const std::string& name : names)
                listener(name);
        };
        node->scheduleOnce(fire, float(event.frame) / float(_data.currentFrameRate), timerKeyOf(event));
    }
}

void KivAnimationBakeModel::cancelEvents(Node* node) const {
    for (const EventMD& event : _data.eventArr)
        node->unschedule(timerKeyOf(event));
}

std::vector<std::string> KivAnimationBakeModel::getAllgetBoneAttachs() const {
    std::vector<std::string> names;
    for (const auto& [name, points] : _data.boneAttachs)
        names.push_back(name);
    return names;
}

int KivAnimationBakeModel::getBoneAttachsSearchIndex(const std::string& name) const {
    const auto& points = _data.boneAttachs;
    // An unknown name gives the distance to the end, which is cut to the last place: with two
    // points, 2 becomes 1. Without points it is the lesser of 0 and -1, and `getABakeModePoint`
    // answers -1 with (0, 0).
    return int(std::min(std::distance(points.begin(), points.find(name)), std::ssize(points) - 1));
}

Vec2 KivAnimationBakeModel::getABakeModePoint(int listIndex, int frameIndex) const {
    return size_t(listIndex) < _boneAttachLists.size() ? pointAt(*_boneAttachLists[listIndex], frameIndex) : Vec2();
}

Vec2 KivAnimationBakeModel::getABakeModePoint(const std::string& name, int frameIndex) const {
    const auto found = _data.boneAttachs.find(name);
    return found == _data.boneAttachs.end() ? Vec2() : pointAt(found->second, frameIndex);
}
