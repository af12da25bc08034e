#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GamePower/MGameItemCell.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Scene/GameSceneOrder.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/GetText.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr const char* kRescueBuddiesText = "1201";
constexpr const char* kRescueOneBuddyText = "1202";
constexpr const char* kClearTopText = "1119";
constexpr int kShotsForColourPreview = 3;

void describeGoal(QCoreLayer* prompt) {
    const auto* level = MMapData::getInstance();
    const bool buddies = level->getIsHaveBuddyLevel();
    const int count =
        buddies ? MBubbleMng::getInstance()->getNumOfBuddyBubbles() : MMapData::kMaxBuddyNum - level->getBuddyNum();
    const char* rescue = count == 1 ? kRescueOneBuddyText : kRescueBuddiesText;
    if (auto* label = prompt->getSbxVarByName<Label>("lbDec"))
        label->setString(GetText::Shared()->getStr(buddies ? rescue : kClearTopText));
    if (auto* label = prompt->getSbxVarByName<Label>("lbDiamond"))
        label->setString(std::to_string(count));
}

const char* openingTimeline() {
    const auto* level = MMapData::getInstance();
    if (level->getIsRotateLevel())
        return "open1";
    if (level->getIsColorLevel())
        return "open3";
    return level->getIsHaveBuddyLevel() ? "open" : "open2";
}

} // namespace

float MNorGameScene::showGameTips() {
    const float wait = usedPowerEffect(showReadyGo());
    if (wait == 0)
        showGuideLayer();
    else
        CoreFunc::DelayFunction([this] { showGuideLayer(); }, this, wait);
    return wait;
}

float MNorGameScene::showReadyGo() {
    if (_readyPromptRunning)
        return 0;
    QCoreLayer* prompt = nullptr;
    if (!GameCenterController::getInstance()->getGameplayModelRing()) {
        MPlayerData::getInstance()->setIsReadyGoFinish(true);
        prompt = QCoreLayer::Layer("efx_ReadyGo");
    }
    if (!prompt) {
        showBoxEffect();
        return 0;
    }

    _readyPromptRunning = true;
    addChild(prompt, GameSceneOrder::kPrompt);
    CoreFunc::SmartScaleHeightNoContentSize(prompt->getCoreLayer("controlNode"));
    describeGoal(prompt);
    prompt->playAnim(openingTimeline(), [this] { _readyPromptRunning = false; });
    const float seconds = prompt->getAnimTime("open") + prompt->getAnimTime("close");
    CoreFunc::DelayFunction([this, prompt] { showReadyGoFinish(prompt); }, prompt, seconds);
    return seconds;
}

void MNorGameScene::showReadyGoFinish(Node* prompt) {
    prompt->removeFromParent();
    showBoxEffect();
}

void MNorGameScene::showBoxEffect() {
    auto* itemBar = getGameItemLayer();
    if (!itemBar)
        return;
    for (MGameItemCell* cell : itemBar->getItemArray())
        cell->playAnim();
    itemBar->iPlayAnim("in");
}

float MNorGameScene::usedPowerEffect(float delay) {
    if (!_shootingRole)
        return delay;
    const auto* game = GameModelController::getInstance()->getGameModel();
    _shootingRole->setLocalZOrder(GameSceneOrder::kShooterDuringOpening);
    if (game->isUsedPower(power::kAimLine))
        _shootingRole->addAimLineEffect(delay);
    else
        MPlayerData::getInstance()->setIsAimlineFinish(true);
    if (game->isUsedPower(power::kSwap) && game->getStepNum() >= kShotsForColourPreview)
        _shootingRole->addThreeTurnEffect(delay);
    if (game->isUsedPower(power::kExtraShots))
        _shootingRole->addBubbleEffect(delay);
    return delay;
}

void MNorGameScene::showGuideLayer() {
    if (!_shootingRole)
        return;
    _shootingRole->setLocalZOrder(GameSceneOrder::kShooter);
    auto* guide = GuideLevelController::getInstence();
    const int level = GameModelController::getInstance()->getGameLevel();
    const int tutorial = MMapData::getInstance()->getGuideLevelType(level);
    if (!guide->isGuideLevelFinished(tutorial))
        guide->startGuideLayer(tutorial);
    if (guide->startCustomGuideLevel(level)) {
        initGameTouch();
        _shootingRole->setSwapEnabled(true);
    }
}
