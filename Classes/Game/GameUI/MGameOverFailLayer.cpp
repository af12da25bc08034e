/*
 * Shows why a level was lost and waits for a touch or a key, both of which end in onTouchBegan.
 * Layer reads the popup and fills it by setContent. Closing plays the "close" timeline and then
 * hands over to the retry dialog.
 */
#include "Classes/Game/GameUI/MGameOverFailLayer.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/MGameRestartLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Tool/CoreFunc.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

using namespace engine;

MGameOverFailLayer::MGameOverFailLayer() {
    bindMember("m_pLyWrapper", _wrapper);
    bindMember("lostLife", _lostLife);
    bindMember("chinUp", _chinUp);
    bindMember("outOfShots", _outOfShots);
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
    // The lost life is shown only if the loss costs one and the player still has more than 0
    // lives.
    screen::setVisible(_lostLife,
                       GameCenterController::doesLossCostLife() && MPlayerData::getInstance()->getLife() > 0);
    // Exactly one of the two messages shows.
    const bool outOfShots = GameModelController::getInstance()->outOfStep();
    screen::setVisible(_chinUp, !outOfShots);
    screen::setVisible(_outOfShots, outOfShots);
}

bool MGameOverFailLayer::onTouchBegan(Touch*) {
    // A popup that plays nothing at all would never come to its waiting timeline.
    const nimbrel::KIVAnimationManager* player = getKIVAnimationManager();
    const bool waits = screen::isPlaying(this, "normal") || !player || !player->getRunningSequenceName();
    // A touch before the waiting timeline leaves _closing untouched, so a later one still works.
    // Once it is set, further touches do nothing.
    if (waits && !std::exchange(_closing, true)) {
        screen::playThen(this, "close", [this] {
            // The dialog opens before the popup goes, as the removal may be the end of this
            // object.
            MGameRestartLayer::openOver(nullptr);
            removeFromParent();
        });
    }
    return true;
}
