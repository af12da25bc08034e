#pragma once

#include "Classes/Game/Bubble/Buddy/MBuddyBubble.h"

class BuddyBubbleItem;

/// The base of the special kinds whose item has the idling character sitting inside.
class MSeatedBuddy : public MBuddyBubble {
public:
    float getBuddyScale() const override { return _buddyScale; }
    void playEnterAnim() override;

protected:
    CreateBubbleItem* loadItem(const char* file) override;
    /// Null when the item's scene file is missing.
    BuddyBubbleItem* getBuddyItem() const;

private:
    float _buddyScale = 1;
};
