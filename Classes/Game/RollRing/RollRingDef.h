#pragma once

class RollRingActor;

/// Makes the actors of the ring mode.
class RollRingDef {
public:
    static RollRingDef* getInstance();

    /// Autoreleased; null for an id that no actor has.
    RollRingActor* createActor(int id, int indexInRing) const;
};
