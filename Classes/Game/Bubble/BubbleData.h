#pragma once

#include "Classes/Game/Bubble/BubbleId.h"

/// What the launcher keeps of a plain bubble while an item bubble takes its place.
class BubbleData {
public:
    static BubbleData create() { return {}; }

    int getID() const { return _id; }
    void setID(int id) { _id = id; }

private:
    int _id = BubbleId::None;
};
