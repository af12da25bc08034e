#pragma once

#include "bake/model/KivSlotBakeModel.h"

#include <functional>
#include <map>

namespace engine {
class Node;
}
namespace skeleton {
struct Slot;
}

struct EventMD {
    int32_t frame = 0;
    std::vector<std::string> eventNames;

    bool operator==(const EventMD&) const = default;
};

/// A draw order that counts from the frame after `frame`; the first one from the start.
struct DrawOrderMD {
    int32_t frame = 0;
    int32_t drawOrderIndex = 0;

    bool operator==(const DrawOrderMD&) const = default;
};

/// Slot indices, the hindmost first.
using DrawOrder = std::vector<int32_t>;

/// Attachment points: one offset a frame from where each stood when baking began.
using BoneAttachs = std::map<std::string, std::vector<engine::Vec2>>;

/// What a bake file holds of one animation.
struct AnimationChannels {
    std::string fileName;
    std::string aimationName;
    BoneAttachs boneAttachs;
    /// By slot index.
    std::map<int32_t, KivSlotBakeModel> slotArr;
    std::vector<DrawOrder> drawOrderArr;
    std::vector<DrawOrderMD> drawOrderArrIndex;
    std::vector<EventMD> eventArr;
    int32_t totalBakeFrame = 0;
    int32_t currentFrameRate = 30;
    /// In frames. The animation ends when its clock reaches totalBakeFrame - 1 + this.
    float lastDrawOverTime = 0;
    // Only a captured animation knows its bounds.
    BakeBounds bounds;
    engine::Vec2 leftBottom;
    engine::Vec2 rightTopPos;
    engine::Vec2 leftBottomSubSizePos;
    engine::Vec2 rightTopSubSizePos;
};

/// One baked animation, shared by all nodes that show it.
class KivAnimationBakeModel : public engine::Ref {
public:
    using EventListener = std::function<void(const std::string& eventName)>;

    /// The frames a second of a node that plays at speed 1.
    static constexpr int kNormalRate = 15;

    /// An empty animation, to be captured or filled.
    KivAnimationBakeModel(std::string fileName, std::string aimationName)
        : _data{std::move(fileName), std::move(aimationName)} {}
    explicit KivAnimationBakeModel(AnimationChannels channels);
    KivAnimationBakeModel(const KivAnimationBakeModel&) = delete;

    const AnimationChannels& getChannels() const { return _data; }
    const BoneAttachs& getBoneAttachs() const { return _data.boneAttachs; }
    const std::vector<DrawOrder>& getDrawOrderArr() const { return _data.drawOrderArr; }
    const std::vector<DrawOrderMD>& getDrawOrderArrIndex() const { return _data.drawOrderArrIndex; }
    const std::vector<EventMD>& getEventArr() const { return _data.eventArr; }
    virtual bool isMixAnimation() const { return false; }
    /// What keeps it from being played; null for nothing. Playback tests no index itself.
    const char* findFault() const;

    virtual int getSlotCount() const { return int(_data.slotArr.size()); }
    const std::map<int32_t, KivSlotBakeModel>& getSlotArr() const { return _data.slotArr; }
    const KivSlotBakeModel* findSlotFromKey(int key) const;
    /// The slot at a position of a frame's draw order. The cursor is the caller's, and starts at 0 whenever the frames
    /// start again.
    const KivSlotBakeModel& getSlotByDrawOrder(int position, int frame, int& cursor) const;

    /// Schedules every event on the node, counting from now. Nothing while the frame rate is 0.
    void handleEventByFrame(engine::Node* node, const EventListener& listener) const;
    /// Takes back those that have not fired.
    void cancelEvents(engine::Node* node) const;

    /// The names of the attachment points, ascending.
    std::vector<std::string> getAllgetBoneAttachs() const;
    /// A name's place among them; the last place for an unknown name, and -1 without any.
    int getBoneAttachsSearchIndex(const std::string& name) const;
    /// The frame index counts from 0. A point that does not exist is (0, 0).
    engine::Vec2 getABakeModePoint(int listIndex, int frameIndex) const;
    virtual engine::Vec2 getABakeModePoint(const std::string& name, int frameIndex) const;

    // Filling it from a file, in any order, before a node plays it.
    void setBoneAttachs(BoneAttachs points);
    void setSlotArr(std::map<int32_t, KivSlotBakeModel> slots);
    void setDrawOrderArr(std::vector<DrawOrder> orders);
    void setDrawOrderArrIndex(std::vector<DrawOrderMD> changes) { _data.drawOrderArrIndex = std::move(changes); }
    void setEventArr(std::vector<EventMD> events) { _data.eventArr = std::move(events); }

    // Capture: first the slots and attachment points; for each frame `drawOneFrame`, then what it shows; at last
    // `setBakeFinish`.
    /// Gives the slot to capture into, which is the earlier one if the index was taken.
    KivSlotBakeModel& addSlotByName(KivSlotBakeModel slot);
    void addboneAttachNames(const std::string& name);
    /// In the order in which they were added.
    const std::vector<std::string>& getAllboneAttachNames() const { return _allboneAttachNames; }
    void bakeAModePointBeginPos(const std::string& name, engine::Vec2 point) { _boneAttachBeginPos[name] = point; }
    void drawOneFrame();
    void updateDrawOrder(const std::vector<skeleton::Slot>& slots);
    void addEventData(const std::string& name);
    void bakeAModePoint(const std::string& name, engine::Vec2 point);
    /// Drops the slots that never showed anything, and hands the animation to the manager's bake run unless the manager
    /// has it.
    void setBakeFinish(float lastDrawOverTime);
    bool isBakeFinish() const { return _bakeFinish; }

    // For callers outside this repository.
    /// The first draw order, which names every slot.
    std::span<const int32_t> getAllSlotKey() const;
    const KivSlotBakeModel* getSlotFromKey(int key) const { return findSlotFromKey(key); }
    /// A mark for whoever drives a capture.
    void setBeginLastDraw(bool begun) { _beginLastDraw = begun; }
    bool isBeginLastDraw() const { return _beginLastDraw; }

#define SLOT(...)
#define ANIMATION ACCESSORS
#define BOTH ACCESSORS
#include "bake/model/BakeAccessors.def"

protected:
    AnimationChannels _data;

private:
    void buildTables();
    bool ordersEverySlotOnce(DrawOrder order) const;

    /// The draw orders with the slots in place of their indices.
    std::vector<std::vector<const KivSlotBakeModel*>> _slotTable;
    std::vector<const std::vector<engine::Vec2>*> _boneAttachLists;
    std::map<std::string, engine::Vec2> _boneAttachBeginPos;
    std::vector<std::string> _allboneAttachNames;
    bool _bakeFinish = false;
    bool _beginLastDraw = false;
};
