#pragma once

#include "Classes/Game/Model/MPlayerLevel.h"

#include <cstdint>
#include <map>

/// The player's progress and lives, kept in the settings store, and a few counters of this run.
class MPlayerData {
public:
    static constexpr int kMaxLife = 5;
    static constexpr int kSecondsPerLife = 1800;
    /// Posted whenever lives or stars change.
    static constexpr const char* kInfoUpdateNotification = "TOPBAR_INFO_UPDATE";

    static MPlayerData* getInstance();

    /// Reads lives and levels from the store, dropping what was held.
    void getPlayerData();
    /// At the start of every level.
    void reset();

    int getLife() const { return _life; }
    void setLife(int life);
    void addLife(int count);
    void subLife(int count);
    /// When the wait for the next life began, in seconds since 1970; 0 while there is none.
    std::int64_t getLifeTime() const { return _lifeTime; }
    void setLifeTime(std::int64_t seconds);
    std::int64_t turn2Second() const;
    /// Grants the lives that came due while the game was closed.
    void updateLife();
    void addLifeLayer();

    /// The saved record, or a blank one that is not kept.
    MPlayerLevel* getUserLevel(int level);
    /// The highest unlocked level, counted from 0.
    int getLastLevel() const;
    int getTotalStarNum() const;
    /// Saves a first win, which unlocks the next level.
    void savePlayerData(int level, MPlayerLevel* record) { saveLevelData(level, record); }
    void saveLevelData(int level, MPlayerLevel* record);
    /// Saves a better result in a level won before.
    void updatePlayerData(int level, MPlayerLevel* record);
    /// Opens the first `count` levels.
    void unLockLevel(int count);

    int getLastEnterLevel() const;
    void setLastEnterLevel(int island);

    int getTotalSkill() const { return _totalSkill; }
    void setTotalSkill(int points);
    void addTotalSkill() { setTotalSkill(_totalSkill + 1); }
    int getCurSkill() const { return _curSkill; }
    void setCurSkill(int points) { _curSkill = points; }
    void addCurSkill() { ++_curSkill; }

    int getShootBubbleNum() const { return _shots; }
    void addShootBubbleNum() { ++_shots; }
    void addPlayLevels() { ++_playedLevels; }
    void subPlayLevels() { _playedLevels -= _playedLevels > 0; }
    bool getIsCanShoot() const { return _canShoot; }
    void setIsCanShoot(bool value) { _canShoot = value; }
    void setLostShootTime(int shots) { _lostShots = shots; }
    void addLostShootTime() { ++_lostShots; }
    void setIsReadyGoFinish(bool value) { _readyGoFinished = value; }
    void setIsAimlineFinish(bool value) { _aimLineFinished = value; }
    int getGainStars() const { return _gainedStars; }
    void setGainStars(int stars) { _gainedStars = stars; }

    // For callers outside this repository.
    void setShootBubbleNum(int shots) { _shots = shots; }
    int getPlayLevels() const { return _playedLevels; }
    void setPlayLevels(int) {}
    int getLostShootTime() const { return _lostShots; }
    bool getIsReadyGoFinish() const { return _readyGoFinished; }
    bool getIsAimlineFinish() const { return _aimLineFinished; }

private:
    MPlayerData() = default;

    void storeLife(int life);
    bool CompatibleOldUsers();
    void keepRecord(int level, int stars, int highScore);

    int _life = 0;
    std::int64_t _lifeTime = 0;
    std::map<int, engine::RefPtr<MPlayerLevel>> _levels;
    int _lastLevel = 0;
    int _shots = 0;
    int _playedLevels = 0;
    int _curSkill = 0;
    int _totalSkill = 0;
    int _lostShots = 0;
    int _gainedStars = 0;
    bool _canShoot = false;
    bool _readyGoFinished = false;
    bool _aimLineFinished = false;
};
