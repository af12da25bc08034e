#pragma once

#include "Classes/Game/Bubble/BubbleId.h"

#include <vector>

/// One cell of a level: everything that a bubble can be made from. Level files give only the id and the index.
struct BubbleRecord {
    int id = BubbleId::None;
    int index = -1;
    /// The cells of the ceiling are on the board without being in play.
    bool isInvalid = false;
    bool isSnow = false;
    bool isSpdr = false;
    /// For a hidden cell: where the bubble that covers it stands.
    int headIndex = -1;
    int itemId = 0;
    int range = 0;
    /// Colours counted from 1.
    std::vector<int> changeIds = {};
    int randomGiftId = BubbleId::None;
    int smogType = -1;
    int creatFreq = -1;
    std::vector<int> creatRateArray = {};
};
