/*
 * Loads items as `BuddyBubbleItem` and remembers the seat's scale, so that the freed character
 * starts at the size it had inside.
 */
#include "Classes/Game/Bubble/Buddy/MSeatedBuddy.h"

#include "Classes/Game/Bubble/Buddy/BuddyBubbleItem.h"

CreateBubbleItem* MSeatedBuddy::loadItem(const char* file) {
    BuddyBubbleItem* item = BuddyBubbleItem::LoadFromSBXI(file, getID());
    if (item)
        _buddyScale = item->getBuddyScale();
    return item;
}

BuddyBubbleItem* MSeatedBuddy::getBuddyItem() const {
    // The cast also yields null for a null item.
    return dynamic_cast<BuddyBubbleItem*>(getItem());
}

void MSeatedBuddy::playEnterAnim() {
    if (BuddyBubbleItem* item = getBuddyItem())
        item->playSbxAnim(getKind().idle);
}
