/*
 * Holds the state of a single attempt: which level is played, its score and stars, the remaining
 * steps, item flags, counts and the outcome. Winning, being over and the kind of death are not
 * stored apart but read from one LevelOutcome, so they change together. The high values start at
 * -1 and can only grow. Maps keyed by type answer with zero or false for a type that was never
 * set, so nothing has to be filled in beforehand.
 */
#pragma once

#include "Classes/Game/Model/LevelOutcome.h"
#include "engine/base/Ref.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>

/// One attempt at one level.
class GameModel : public engine::Ref {
public:
    // Posted without data: a receiver reads the new score from the model.
    static constexpr const char* kScoreNotification = "MGAMETOPBAR_ADD_SCORE_NOTIFY";

    static GameModel* create() { return engine::create<GameModel>(); }
    virtual bool init();

    int getLevel() const { return _level; }
    void setLevel(int level) { _level = level; }
    const std::string& getLevelName() const { return _levelName; }
    void setLevelName(std::string name) { _levelName = std::move(name); }
    int getIsland() const { return _island; }
    void setIsland(int island) { _island = island; }

    int getScore() const { return _score; }
    /// Also gives the stars that the new score earns.
    void addScore(int points);
    int getStars() const { return _stars; }
    // Holds until the next addScore(), which works the stars out anew from the score.
    void setStars(int stars) { _stars = stars; }
    int starsFor(int score) const;
    int getOneStarStandard() const { return _starStandards[0]; }
    void setOneStarStandard(int score) { _starStandards[0] = score; }
    int getTwoStarStandard() const { return _starStandards[1]; }
    void setTwoStarStandard(int score) { _starStandards[1] = score; }
    int getThreeStarStandard() const { return _starStandards[2]; }
    void setThreeStarStandard(int score) { _starStandards[2] = score; }

    int getStepNum() const { return _steps; }
    // A caller may pass a count that has gone negative; it ends as 0.
    void setStepNum(int steps) { _steps = std::max(steps, 0); }
    /// Gives the level's budget of shots.
    void refillSteps();
    void setBubbleNum(int count) { _bubbleCount = count; }
    void setBuddyNum(int count) { _buddyCount = count; }

    // Keeps the best of the attempt: after 5, a combo of 3 changes nothing.
    void setHighCombo(int combo) { _highCombo = std::max(_highCombo, combo); }
    void setHighDrop(int drops) { _highDrop = std::max(_highDrop, drops); }

    LevelOutcome& getOutcome() { return _outcome; }
    bool getGameWinFlag() const { return _outcome.isWon(); }
    void setShootBubble(bool value) { _hasShot = value; }
    void setNoChange(bool value) { _noChange = value; }
    void setAllBounce(bool value) { _allBounce = value; }

    bool isUsedPower(int type) const { return valueOf(_usedItems, type); }
    void setIsUsedPower(int type, bool used) { _usedItems[type] = used; }
    void setIsCanUsePower(int type, bool usable) { _usableItems[type] = usable; }
    // Leaves the flag behind isUsedPower() as it is.
    void cancelPower(int type) { setIsCanUsePower(type, false); }

    // For callers outside this repository.
    /// Refills the steps too.
    int getBubbleSum();
    void setGameWinFlag(bool won);
    bool getIsOver() const { return _outcome.isOver(); }
    void setIsOver(bool over);
    bool getShootBubble() const { return _hasShot; }
    // Unlike addScore(), neither works out the stars nor posts the notification.
    void setScore(int score) { _score = score; }
    int getBubbleNum() const { return _bubbleCount; }
    int getBuddyNum() const { return _buddyCount; }
    int getHighScore() const { return _highScore; }
    void setHighScore(int score) { _highScore = std::max(_highScore, score); }
    int getHighCombo() const { return _highCombo; }
    int getHighDrop() const { return _highDrop; }
    MDeadType getDeadType() const { return _outcome.getDeadType(); }
    void setDeadType(MDeadType type);
    bool getNoChange() const { return _noChange; }
    bool getAllBounce() const { return _allBounce; }
    bool isCanUsePower(int type) const { return valueOf(_usableItems, type); }
    int getItemCount(int type) const { return valueOf(_itemCounts, type); }
    void setFreeItem(int type, int count) { _itemCounts[type] = count; }
    // Only the type and the count matter; the other arguments are dropped.
    void setItem(int type, bool, int count, bool, int) { setFreeItem(type, count); }
    int getNumOfType(int type) const { return valueOf(_countsByType, type); }
    // A type not seen before counts from 0, as operator[] creates it.
    void changeNumOfType(int type, int change) { _countsByType[type] += change; }
    void setAllBubbleForType(int type, bool value) { _flagsByType[type] = value; }

private:
    // Looks up with find(), since operator[] would insert a missing key and cannot be used on a
    // const map.
    template <class Value>
    static Value valueOf(const std::map<int, Value>& values, int key) {
        const auto found = values.find(key);
        return found == values.end() ? Value{} : found->second;
    }

    int _level = 0;
    std::string _levelName;
    int _island = -1;
    int _score = 0;
    int _stars = 0;
    int _steps = 0;
    int _bubbleCount = -1;
    int _buddyCount = -1;
    // Until the real standards are set, a positive score lies above all three and earns three
    // stars.
    std::array<int, 3> _starStandards{-1, -1, -1};
    // Like the two below, starts under 0 so that even a first result of 0 is recorded.
    int _highScore = -1;
    int _highCombo = -1;
    int _highDrop = -1;
    bool _hasShot = false;
    bool _noChange = true;
    bool _allBounce = true;
    LevelOutcome _outcome;
    std::map<int, bool> _usedItems;
    std::map<int, bool> _usableItems;
    std::map<int, int> _itemCounts;
    std::map<int, int> _countsByType;
    std::map<int, bool> _flagsByType;
};
