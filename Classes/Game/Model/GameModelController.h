#pragma once

#include "Classes/Game/Model/GameModel.h"
#include "engine/base/Geometry.h"

#include <cstdint>
#include <vector>

/// Owns the current game, and keeps its score, combo and shots together with what the player sees of them.
class GameModelController {
public:
    static GameModelController* getInstance();

    void newGameModel();
    /// Never null: before the first game it is a blank one.
    GameModel* getGameModel();
    void reset() {
        _combo = 0;
        _pastCombos.clear();
    }

    int getGameLevel() { return getGameModel()->getLevel(); }
    void setLevel(int level) { getGameModel()->setLevel(level); }
    void setLevelName(int number);
    void setGameIsLand(int island) { getGameModel()->setIsland(island); }
    bool isUsedPower(int type) { return getGameModel()->isUsedPower(type); }

    bool isGameWin() { return getGameModel()->getGameWinFlag(); }
    int getGameScore() { return getGameModel()->getScore(); }
    int getGameStars() { return getGameModel()->getStars(); }
    void saveStar(int stars) { getGameModel()->setStars(stars); }

    void addScore(int points) { getGameModel()->addScore(points); }
    /// The points count at once; the number shows after the delay, at a point of the board or of the screen.
    void addScore(engine::Vec2 position, int points, int bubbleId, float delay);
    void addScreenScore(engine::Vec2 position, int points, int bubbleId, float delay);
    void addCurExplodeScore(int points) { _curExplodeScore += points; }
    void addCurDropScore(int points) { _curDropScore += points; }

    int getCombo() const { return _combo; }
    /// A turn lasts from one shot's release to the next. Scores that come late take the combo of their own turn, so
    /// that they do not depend on how soon the player shoots again.
    void beginTurn() { _pastCombos.push_back(_combo); }
    size_t getTurn() const { return _pastCombos.size(); }
    int getComboOfTurn(size_t turn) const { return turn < _pastCombos.size() ? _pastCombos[turn] : _combo; }
    void gainCombo(engine::Vec2 position, int count, float delay);
    void missCombo() { _combo = 0; }
    int getDropCombo(size_t turn = SIZE_MAX) const { return std::max(getComboOfTurn(turn) - 1, 0); }

    void gainDrop();
    void missDrop() { _dropStreak = 0; }
    void addCurDropNum() { ++_curDropNum; }
    void resetCurDropNum() { _curDropNum = 0; }

    int getStepNum() { return getGameModel()->getStepNum(); }
    /// Leaves the display as it is, for effects that fly to it first.
    void setStepNum(int steps) { getGameModel()->setStepNum(steps); }
    void addBubbleNum(int count);
    void subBubbleNum(int count) { addBubbleNum(-count); }
    void updateStepNum();
    void refillSteps();
    /// A shot costs one step, however many bubbles it sends off.
    void spendShot() { subBubbleNum(1); }
    bool outOfStep() { return getStepNum() <= 0; }

    void setBubbleNum(int count) { getGameModel()->setBubbleNum(count); }
    void setBuddyNum(int count) { getGameModel()->setBuddyNum(count); }
    void setGameScoreStandard();

    /// What the shot of this turn has dropped and burst.
    float getDropNumStatistics() const { return _dropped; }
    void setDropNumStatistics(float count) { _dropped = count; }
    float getEliminateNumStatistics() const { return _eliminated; }
    void setEliminateNumStatistics(float count) { _eliminated = count; }

    // For callers outside this repository.
    void setGameWin(bool won) { getGameModel()->setGameWinFlag(won); }
    int getLevelBubbleSum() { return getGameModel()->getBubbleSum(); }
    void setCombo(int combo) { _combo = combo; }
    void deleteGameModel() { _model = nullptr; }
    std::string getLevelName();
    int getGameIsland() { return std::max(getGameModel()->getIsland(), 1); }
    void resetCurScore() { _curExplodeScore = _curDropScore = 0; }
    int getComboMultiple() const;
    int getComboScore() const;
    int getCurDropNum() const { return _curDropNum; }
    bool isPlayBubbleSoundForJump() const { return _curDropNum % 2 == 1; }
    bool isPlayBubbleSoundForDrop() const { return isPlayBubbleSoundForJump() && _curDropNum <= 30; }
    int getScreenHeight() const { return 960; }
    bool isSuperShooter() const { return false; }
    int getBubbleMissCombeNum() const { return 0; }
    void addSkillPoint(int) {}
    void addCoin(int) {}
    void saveGameOverType(int) {}
    void showComboScore(engine::Vec2) {}

private:
    GameModelController() = default;

    engine::RefPtr<GameModel> _model;
    int _combo = 0;
    std::vector<int> _pastCombos;
    int _dropStreak = 0;
    int _curDropNum = 0;
    int64_t _curExplodeScore = 0;
    int64_t _curDropScore = 0;
    float _dropped = 0;
    float _eliminated = 0;
};
