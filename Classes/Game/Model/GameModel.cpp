/*
 * Keeps score, stars, steps and outcome of an attempt in step as they change.
 */
#include "Classes/Game/Model/GameModel.h"

#include "Classes/Game/Model/MMapData.h"
#include "engine/base/NotificationCenter.h"

bool GameModel::init() {
    _score = 0;
    _stars = 0;
    _level = 0;
    return true;
}

void GameModel::addScore(int points) {
    _score += points;
    // Comes before the notification, so that its receivers find stars that match the score.
    _stars = starsFor(_score);
    engine::NotificationCenter::getInstance()->post(kScoreNotification);
}

int GameModel::starsFor(int score) const {
    // With standards 1000, 2000 and 3000, a score of 2500 falls from 3 stars to 2 and stays there;
    // a score of 0 earns none even while the standards are unset.
    int stars = score == 0 ? 0 : 3;
    while (stars > 0 && score < _starStandards[stars - 1])
        --stars;
    return stars;
}

void GameModel::refillSteps() {
    MMapData* levels = MMapData::getInstance();
    setStepNum(_level < levels->getMaxLevel() ? levels->getStepsNum(_level) : 0);
}

void GameModel::setGameWinFlag(bool won) {
    if (won)
        _outcome.decide(LevelEnd::Won);
    else if (_outcome.isWon())
        _outcome = {};
}

void GameModel::setIsOver(bool over) {
    if (over)
        _outcome.kill(getDeadType());
    else
        _outcome.resume(false);
}

void GameModel::setDeadType(MDeadType type) {
    if (type != MDeadType::None)
        _outcome.kill(type);
}

int GameModel::getBubbleSum() {
    refillSteps();
    return _steps;
}
