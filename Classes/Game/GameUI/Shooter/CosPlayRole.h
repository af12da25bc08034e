#pragma once

#include "Classes/Tool/QCoreLayer.h"

/// The costume figure of the shooter character, with its moods: waiting, shooting, nervous, winning, losing.
class CosPlayRole : public QCoreLayer {
public:
    enum Pose { kStatic, kShow, kNormal, kWin, kGameOver, kBuy };

    /// Costume `number` in a `Pose`; any other pose plays nothing.
    static CosPlayRole* LoadFromSBXI(int number, int pose);
    void setContent(int pose, int number);

    /// Plays a timeline and makes it the state, which decides how a shooting pose ends.
    void playSbxAnim(const std::string& name);
    void randomWaitState();
    void playSbxAnimWin();
    void playShootEnd();
    void playCallBack(const std::string& name);

    void completedAnimationSequenceNamed(const std::string& name, int sequenceId, int tag) override;

    // For callers outside this repository.
    void playSoundEffectDelay();
    void playSbxAnimWinFinish();

private:
    std::string _state;
    int _costumeIndex = 0;
};

using CosPlayRoleLoader = LoaderOf<CosPlayRole>;
