/*
 * Joins a bubble's item to the separately loaded character inside it. The character must be seated
 * before the id is set, because setting the id is what starts its animation.
 */
#include "Classes/Game/Bubble/Buddy/BuddyBubbleItem.h"

#include "Classes/Game/Bubble/Buddy/BuddyRole.h"
#include "Classes/Game/Model/MMapData.h"

BuddyBubbleItem* BuddyBubbleItem::LoadFromSBXI(const std::string& name, int id) {
    BuddyBubbleItem* item = SceneFile(name).read<BuddyBubbleItem>();
    if (item) {
        item->seatBuddy();
        item->initWithID(id);
    }
    return item;
}

// The names are bound on construction, before `seatBuddy` looks for the seat.
BuddyBubbleItem::BuddyBubbleItem() {
    bindMember("buddyNode", _buddyNode);
    bindMember("block", _block);
}

void BuddyBubbleItem::seatBuddy() {
    if (!_buddyNode)
        return;
    _role = BuddyRole::Layer(MMapData::getInstance()->getIsRotateLevel() ? "BuddyFlower" : "BuddyRole");
    if (_role)
        _buddyNode->addChild(_role);
}

void BuddyBubbleItem::initWithID(int id) {
    _buddyId = id;
    if (_role)
        _role->playAnimWithID(id);
}

void BuddyBubbleItem::playSbxAnim(const std::string& name) {
    playAnim(name);
    initWithID(_buddyId);
}

void BuddyBubbleItem::setBuddyOpacity(float opacity) {
    // Converting a float outside the byte's range is undefined, so 300 becomes 255 and -5 becomes
    // 0 first.
    if (_role)
        _role->setOpacity(static_cast<uint8_t>(std::clamp(opacity, 0.0f, 255.0f)));
}
