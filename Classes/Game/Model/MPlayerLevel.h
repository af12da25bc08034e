/*
 * Plain values with no range checks, in a reference-counted object so that MPlayerData can keep
 * records in a map of RefPtr. A fresh record has no stars, a high score of 0 and is not locked.
 */
#pragma once

#include "engine/base/Ref.h"

/// The player's best result in one level.
class MPlayerLevel : public engine::Ref {
public:
    static MPlayerLevel* create() { return engine::create<MPlayerLevel>(); }
    bool init() { return true; }

    int getStars() const { return _stars; }
    void setStars(int stars) { _stars = stars; }
    void setLevel(int level) { _level = level; }
    int getHighScore() const { return _highScore; }
    void setHighScore(int score) { _highScore = score; }
    bool getIsLock() const { return _locked; }
    void setIsLock(bool locked) { _locked = locked; }

    // For callers outside this repository.
    int getLevel() const { return _level; }

private:
    int _stars = 0;
    int _level = 0;
    int _highScore = 0;
    bool _locked = false;
};
