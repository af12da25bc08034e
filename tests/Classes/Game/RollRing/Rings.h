#pragma once

#include "Classes/Game/RollRing/RollRingFxPlayer.h"
#include "Classes/Game/RollRing/RollRingModule.h"

namespace support {

inline RollRingModule& rings() {
    return *RollRingModule::getInstance();
}

inline RingItem* slot(int ring, int index) {
    return rings().getRing(ring)->getItems().at(index);
}

/// A character a slot: a digit is a colour, M a big mouth, W the windmill and - a gap.
inline std::string slotsOf(int ring) {
    std::string text;
    for (const RingItem* item : rings().getRing(ring)->getItems()) {
        const int id = item->getActor() ? item->getActor()->getID() : RingActorId::kNone;
        text += id == RingActorId::kNone       ? '-'
                : id == RingActorId::kBigMouth ? 'M'
                : id == RingActorId::kWindmill ? 'W'
                                               : static_cast<char>('0' + id);
    }
    return text;
}

inline void emptyRing(int ring) {
    for (RingItem* item : rings().getRing(ring)->getItems())
        item->deleteActor();
}

inline int burstsPlaying() {
    return RollRingFxPlayer::getInstance()->getChildrenCount();
}

} // namespace support
