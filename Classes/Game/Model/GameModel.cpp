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
    engine::NotificationCenter::getInstance()->post(kScoreNotification);
}

int GameModel::getBubbleSum() {
    MMapData* levels = MMapData::getInstance();
    if (_level >= levels->getMaxLevel())
        return 0;
    setStepNum(levels->getStepsNum(_level));
    return _steps;
}
