/*
 * Fills a model frame by frame while a skeleton is being posed, then closes it and offers it to
 * the manager. `drawOneFrame` has to come first in each frame, because draw orders and events are
 * stamped with the count that it raises. The playback tables are not built until `setBakeFinish`.
 */
#include "bake/file/KivSpineBakeManage.h"
#include "bake/model/KivAnimationBakeModel.h"
#include "runtimes/skeleton/Skeleton.h"

using namespace engine;

KivSlotBakeModel& KivAnimationBakeModel::addSlotByName(KivSlotBakeModel slot) {
    const int key = slot.getSlotIndex();
    // If the index is taken, `try_emplace` leaves the new slot unused and gives the earlier one.
    return _data.slotArr.try_emplace(key, std::move(slot)).first->second;
}

void KivAnimationBakeModel::addboneAttachNames(const std::string& name) {
    if (_data.boneAttachs.try_emplace(name).second)
        _allboneAttachNames.push_back(name);
}

void KivAnimationBakeModel::drawOneFrame() {
    ++_data.totalBakeFrame;
    for (auto& [key, slot] : _data.slotArr)
        slot.startBakeOneFrame();
}

void KivAnimationBakeModel::updateDrawOrder(const std::vector<skeleton::Slot>& slots) {
    DrawOrder order;
    for (const skeleton::Slot& slot : slots)
        order.push_back(slot.getData().getIndex());

    // Each order is stored once, and the changes refer to it by index. Order A from frame 1, B at
    // 6 and A again at 9 give the entries (1, 0), (6, 1) and (9, 0).
    std::vector<DrawOrder>& known = _data.drawOrderArr;
    const int index = int(std::ranges::find(known, order) - known.begin());
    if (index == std::ssize(known))
        known.push_back(std::move(order));
    else if (index == std::ssize(known) - 1 && _data.drawOrderArrIndex.back().drawOrderIndex == index)
        return;
    _data.drawOrderArrIndex.push_back({_data.totalBakeFrame, index});
}

void KivAnimationBakeModel::addEventData(const std::string& name) {
    // Events of one frame share an entry, and so share one timer, whose key is made from the
    // frame.
    if (_data.eventArr.empty() || _data.eventArr.back().frame != _data.totalBakeFrame)
        _data.eventArr.push_back({_data.totalBakeFrame});
    _data.eventArr.back().eventNames.push_back(name);
}

void KivAnimationBakeModel::bakeAModePoint(const std::string& name, Vec2 point) {
    // A point that began at (10, 20) and is now at (13, 18) is kept as (3, -2).
    _data.boneAttachs[name].push_back(point - _boneAttachBeginPos[name]);
}

void KivAnimationBakeModel::setBakeFinish(float lastDrawOverTime) {
    _bakeFinish = true;
    _data.lastDrawOverTime = lastDrawOverTime;
    for (auto& [key, slot] : _data.slotArr)
        slot.finishBake();
    std::erase_if(_data.slotArr, [](const auto& entry) { return !entry.second.slotShoudBeDrawSlot(); });
    // An order that still named a dropped slot would be a fault. Orders that become alike both
    // stay, since the changes refer to them by position.
    for (DrawOrder& order : _data.drawOrderArr)
        std::erase_if(order, [this](int key) { return !_data.slotArr.contains(key); });
    for (const auto& [key, slot] : _data.slotArr) {
        const BakeBounds& box = slot.getBounds();
        _data.bounds.include(box.minXPos, box.minYPos);
        _data.bounds.include(box.maxXPos, box.maxYPos);
    }
    _data.leftBottom = _data.rightTopSubSizePos = _data.bounds.getLeftBottom();
    _data.rightTopPos = _data.leftBottomSubSizePos = _data.bounds.getRightTopPos();
    // Has to follow the removal of slots, or the table would point at erased ones.
    buildTables();

    KivSpineBakeManage* manager = KivSpineBakeManage::getInstance();
    if (!manager->getAnimateByName(getFileName(), getAimationName()))
        manager->setCurrentAnimationBakeModel(getAimationName(), this);
}
