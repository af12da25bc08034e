#pragma once

#include "Classes/Tool/CreateBubbleItem.h"

class BuddyRole;

/// The item of a special bubble with a buddy sitting inside.
class BuddyBubbleItem : public CreateBubbleItem {
public:
    /// Null when the file cannot be read.
    static BuddyBubbleItem* LoadFromSBXI(const std::string& name, int id);

    BuddyBubbleItem();

    void initWithID(int id);
    /// Plays the item's timeline and starts the buddy's idling anew.
    void playSbxAnim(const std::string& name);
    float getBuddyScale() const { return _buddyNode ? _buddyNode->getScaleX() : 1; }
    void setBuddyOpacity(float opacity);
    engine::Node* getBlock() const { return _block; }

private:
    void seatBuddy();

    engine::WeakPtr<engine::Node> _buddyNode;
    engine::WeakPtr<engine::Node> _block;
    engine::WeakPtr<BuddyRole> _role;
    int _buddyId = 0;
};
