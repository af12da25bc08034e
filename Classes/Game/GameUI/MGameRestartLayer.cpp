/*
 * Offers another try at the level just played. openOver creates the dialog and puts it on the game
 * scene, and setContent has by then already replaced the game model with a fresh one for the same
 * level. Start and Close both pass through leaveFor, which plays the closing timeline and then
 * restarts or goes to the map.
 */
#include "Classes/Game/GameUI/MGameRestartLayer.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GamePower/GamePowerLuckLayer.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/KivInterstitialAd/GorvanGameOverIconAdLayer.h"
#include "Classes/Scene/Clouds.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Strings.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kDialogZ = 2000;
// Above the dialog, so that the clouds hide its removal.
constexpr int kCloudsZ = 10011;

} // namespace

MGameRestartLayer::MGameRestartLayer() {
    bindMember("lbLevel", _levelLabel);
    bindMember("m_pLyWrapper", _wrapper);
    bindMember("tableView", _adHolder);
    bindMember("sbxGamePowerLuckLayer", _luckyBox);
    bindControl("onStartClick", &MGameRestartLayer::onStartClick);
    bindControl("onCloseClick", &MGameRestartLayer::onCloseClick);
}

// Unlike the other screens this one has no bare substitute: it returns null when the file cannot
// be read, and openOver then goes to the map.
MGameRestartLayer* MGameRestartLayer::Layer() {
    auto* dialog = SceneFile("MLevelRetry").with<MGameRestartLayer>("MGameRestartLayer").read<MGameRestartLayer>();
    if (dialog)
        dialog->setContent();
    return dialog;
}

void MGameRestartLayer::openOver(Node* covered) {
    // The dialog lives on the game scene; without one there is nothing to open it on.
    if (!stage::scene())
        return;
    MGameRestartLayer* dialog = Layer();
    if (!dialog) {
        TzSceneMng::getInstance()->startScene(TzSceneMng::kTargetMap);
        return;
    }
    dialog->_covered = covered;
    if (!covered)
        dialog->addChild(screen::effect("TitleSea")); // The loss has ended the music.
    stage::scene()->addChild(dialog, kDialogZ);
}

void MGameRestartLayer::setContent() {
    auto* games = GameModelController::getInstance();
    // Read before the new model takes over, then handed to it. Levels count from 0 and are shown
    // from 1, so level 4 gets the name 5.
    const int level = games->getGameLevel();
    games->newGameModel();
    games->setLevelName(level + 1);
    games->setLevel(level);

    if (_luckyBox)
        _luckyBox->setContent(level);
    // Kept for leaveFor, whose timeline must match the one played here: 2 stars open with "star2"
    // and close with "star2_close".
    _savedStars = MPlayerData::getInstance()->getUserLevel(level)->getStars();
    playAnim(format("star%d", _savedStars));
    screen::setNumber(_levelLabel, level + 1);
    CoreFunc::SmartScaleHeightNoContentSize(_wrapper);
    CoreFunc::swallowTouches(this);
    screen::closeByKeys(this, [this] { onCloseClick(nullptr); });
    if (_adHolder)
        screen::addTo(_adHolder, GorvanGameOverIconAdLayer::Layer());
}

void MGameRestartLayer::onStartClick(Ref* sender) {
    screen::setEnabled(sender, false);
    // leaveFor runs only after the ad, so Close still works in between and then wins over this
    // start.
    if (!_leaving)
        screen::showLevelInterstitial(this, [this] { leaveFor([this] { restartBehindClouds(); }); });
}

// The sender is null when a key closes the dialog.
void MGameRestartLayer::onCloseClick(Ref* sender) {
    screen::setEnabled(sender, false);
    leaveFor([] { TzSceneMng::getInstance()->startScene(TzSceneMng::kTargetMap); });
}

/// Only the first way out counts: an ad may end after the player has closed the dialog.
void MGameRestartLayer::leaveFor(std::function<void()> next) {
    if (!std::exchange(_leaving, true))
        screen::playThen(this, format("star%d_close", _savedStars), std::move(next));
}

// The swap happens while the clouds are closed: both popups go, the level restarts, and only then
// do the clouds open.
void MGameRestartLayer::restartBehindClouds() {
    const auto restart = [this](Node* closed) {
        screen::remove(_covered);
        // The covered popup has to go first, as it is reached through a member. After this line no
        // member is used, since the dialog may be gone.
        screen::remove(this);
        GameCenterController::getInstance()->restart();
        clouds::open(closed, kCloudsZ);
    };
    // The callback uses the dialog, so it is tied to the dialog's life.
    clouds::close(stage::scene(), kCloudsZ, whileAlive(this, restart));
}
