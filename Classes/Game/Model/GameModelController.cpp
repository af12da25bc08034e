/*
 * Holds the current GameModel together with the running combo and drop streak, and is where
 * scoring, steps and level names are set. Scoring adds the points first and then shows a pop-up,
 * unless the bubble has no colour for one. Step changes reach the display through updateStepNum().
 * newGameModel() replaces the model, so level, name and score standards have to be set after it.
 */
#include "Classes/Game/Model/GameModelController.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/Model/MMapData.h"
#include "engine/base/Strings.h"

using namespace engine;

namespace {

constexpr std::array kComboMultiples{1, 1, 2, 2, 2, 3, 3, 3, 4, 4, 4, 5, 5, 5, 6, 6, 6, 7};
// Indexed by combo: nothing below 3, then 150 for 3 and 200 for 4.
constexpr std::array kComboScores{0, 0, 0, 150, 200, 300, 400, 600, 900, 1200, 1600, 2200};
constexpr int kScorePerComboBeyondTable = 2000;

/// The timeline of the score pop-up: the bubble's colour, or the one after the colours. Negative for none.
int popUpColorOf(int bubbleId) {
    // A special bubble keeps its id, which the minimum brings down to kColorCount if larger; a
    // negative id stays negative and shows no pop-up.
    const bool colored = BubbleId::Predicates::isNotSpecialBubble(bubbleId);
    return std::min(colored ? BubbleId::colorOf(bubbleId) : bubbleId, BubbleId::kColorCount);
}

std::string levelNameOf(int number) {
    return format("lv%d_1.tmx", number);
}

} // namespace

GameModelController* GameModelController::getInstance() {
    static auto* instance = new GameModelController;
    return instance;
}

void GameModelController::newGameModel() {
    _model = GameModel::create();
    reset();
}

GameModel* GameModelController::getGameModel() {
    // Creates a model on demand, without the reset() of newGameModel().
    if (!_model)
        _model = GameModel::create();
    return _model;
}

std::string GameModelController::getLevelName() {
    const std::string& name = getGameModel()->getLevelName();
    return name.empty() ? levelNameOf(1) : name;
}

void GameModelController::setLevelName(int number) {
    getGameModel()->setLevelName(levelNameOf(number));
}

void GameModelController::addScore(Vec2 position, int points, int bubbleId, float delay) {
    addScore(points);
    if (const int color = popUpColorOf(bubbleId); color >= 0)
        AnimationController::getInstance()->playAnimationExplodeScoreEffect(position, points, color, delay);
}

void GameModelController::addScreenScore(Vec2 position, int points, int bubbleId, float delay) {
    addScore(points);
    if (const int color = popUpColorOf(bubbleId); color >= 0)
        AnimationController::getInstance()->playAnimationExplodeScreenScoreEffect(position, points, color, delay);
}

void GameModelController::gainCombo(Vec2, int count, float) {
    if (count == 0)
        return;
    _combo += count;
    getGameModel()->setHighCombo(_combo);
}

int GameModelController::getComboMultiple() const {
    // A combo of 8 multiplies by 4; from 17 on the multiple stays at 7.
    return kComboMultiples[std::clamp<int>(_combo, 0, kComboMultiples.size() - 1)];
}

int GameModelController::getComboScore() const {
    constexpr int tableSize = kComboScores.size();
    if (_combo < tableSize)
        return kComboScores[std::max(_combo, 0)];
    return kComboScores.back() + (_combo - tableSize) * kScorePerComboBeyondTable;
}

void GameModelController::gainDrop() {
    // Counts first, so the new drop is already part of the value compared with the best.
    getGameModel()->setHighDrop(++_dropStreak);
}

void GameModelController::addBubbleNum(int count) {
    setStepNum(getStepNum() + count);
    // Setting the count does not by itself redraw it here, so it is pushed to the game layer.
    updateStepNum();
}

void GameModelController::updateStepNum() {
    if (MGameLayer* layer = stage::gameLayer())
        layer->setRestBubbleCount(getStepNum());
}

void GameModelController::refillSteps() {
    getGameModel()->refillSteps();
    updateStepNum();
}

void GameModelController::setGameScoreStandard() {
    GameModel* model = getGameModel();
    // The targets belong to the model's level, so setLevel() has to come first.
    const auto [oneStar, twoStars, threeStars] = MMapData::getInstance()->getTargetScores(model->getLevel());
    model->setOneStarStandard(oneStar);
    model->setTwoStarStandard(twoStars);
    model->setThreeStarStandard(threeStars);
}
