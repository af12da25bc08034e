#include "Classes/Game/GameUI/MGameOverFailLayer.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameRestartLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Tool/CoreFunc.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

MGameOverFailLayer::MGameOverFailLayer() {
    bindMember("m_pLyWrapper", _wrapper);
    bindMember("lostLife", _lostLife);
}

MGameOverFailLayer* MGameOverFailLayer::Layer() {
    auto* popup = screen::readOrBare<MGameOverFailLayer>(SceneFile("MGameOverFailLayer"));
    popup->setContent();
    return popup;
}

void MGameOverFailLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    screen::closeByKeys(this, [this] { onTouchBegan(nullptr); });
}

void MGameOverFailLayer::setContent() {
    setTouchEnabled(true);
    MPlayerData* player = MPlayerData::getInstance();
    const bool costsLife = GameCenterController::doesLossCostLife();
    screen::setVisible(_lostLife, costsLife && player->getLife() > 0);
    if (costsLife)
        player->subLife(1);
    GorvanLevelStatistics::getInstance()->levelFail_statistics(
        MapLevelController::getInstance()->getGameLevelType(), screen::game()->getLevel() + 1, player->getCurSkill(),
        player->getTotalSkill(),
        ScreenRecordController::getInstance()->textForStatistics(ScreenRecordController::kFailed));
}

bool MGameOverFailLayer::onTouchBegan(Touch*) {
    // A popup that plays nothing at all would never come to its waiting timeline.
    const nimbrel::KIVAnimationManager* player = getKIVAnimationManager();
    const bool waits = screen::isPlaying(this, "normal") || !player || !player->getRunningSequenceName();
    if (waits && !std::exchange(_closing, true)) {
        screen::playThen(this, "close", [this] {
            MGameRestartLayer::openOver(nullptr);
            removeFromParent();
        });
    }
    return true;
}
