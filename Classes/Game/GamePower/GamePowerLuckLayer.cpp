/*
 * Runs the box offered before a level. setContent() resets it and picks its look by level index:
 * below 7 it is still filling, at 7 it becomes usable once the filling animation ends, and above 7
 * it can be opened at once. The first tap draws an item, stores its count in GamePowerController
 * and marks it as used in the game model, which the item bar asks when it is built. A later tap
 * starts the level.
 */
#include "Classes/Game/GamePower/GamePowerLuckLayer.h"

#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GamePower/GamePowerLuckCell.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/Weights.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/VqPlantformController.h"
#include "engine/base/NotificationCenter.h"
#include "engine/base/Strings.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

namespace {

/// The index of the level at which the box is full for the first time.
constexpr int kIntroLevel = 7;
/// What the prize cell takes for an item that is not counted, and for both items at once.
constexpr int kUncounted = -1;
// The same number as kUncounted does no harm, since this one stands in place of a type and the
// other in place of a count.
constexpr int kBothItems = -1;

GamePowerLuckController* luck() {
    return GamePowerLuckController::getInstance();
}

MLevelLayer* levelDialog() {
    return MapLevelController::getInstance()->getMLevelLayer();
}

// The count is set, not added, so an item left from an earlier draw does not pile up. Without the
// mark in the game model, the item bar would not show a button for it.
void takeIntoLevel(int type, int count) {
    GamePowerController::getInstance()->setPowerNumForType(type, count);
    screen::game()->setIsUsedPower(type, true);
}

} // namespace

GamePowerLuckLayer::GamePowerLuckLayer() {
    bindMember("btnLuck", _button);
    bindMember("btnAdDeclare", _adDeclareButton);
    bindMember("sbxLuckCell", _prize);
    bindMember("hammer", _hammer);
    bindMember("ads", _adMark);
    bindControl("onLuckClick", &GamePowerLuckLayer::onLuckClick);
    bindControl("onAdDeclareClick", &GamePowerLuckLayer::onAdDeclareClick);
}

GamePowerLuckLayer* GamePowerLuckLayer::Layer() {
    return SceneFile("GamePowerLuckLayer").read<GamePowerLuckLayer>();
}

void GamePowerLuckLayer::setContent(int level) {
    // The level dialog keeps one box for all levels, so nothing of the last showing may stay.
    unscheduleAllCallbacks();
    _opened = false;
    // Asking has effects: it can restart the counters and store the special flag. The answer is
    // therefore kept for the whole showing, and later steps read _special.
    _special = checkIsSpecialBox();
    screen::setVisible(_hammer, level > kIntroLevel && luck()->getGuidFingerState() == "failed");
    screen::setEnabled(_button, level > kIntroLevel);
    screen::setEnabled(_adDeclareButton, level != kIntroLevel);
    screen::setVisible(_adMark, level != kIntroLevel);

    if (level < kIntroLevel) {
        playAnim(format("active%d", level));
    } else if (level == kIntroLevel) {
        // Hammer and button wait for the end of the animation, so the box cannot be opened before
        // it looks full.
        screen::playThen(this, "active7", [this] {
            playAnim("1");
            screen::setVisible(_hammer, true);
            screen::setEnabled(_button, true);
        });
    } else {
        playAnim(_special ? "1_1" : "1");
        umEvent(_special ? "SpecialLuckOutShow" : "NormalLuckOutShow");
    }
    if (level == kIntroLevel || level == kIntroLevel + 1)
        umEvent(format("LuckOutShow_Level%d", level + 1));
}

bool GamePowerLuckLayer::checkIsSpecialBox() {
    return luck()->decideSpecialBox();
}

void GamePowerLuckLayer::onLuckClick() {
    luck()->addOpenBoxTime(luck()->getOpenBoxTime() + 1);
    luck()->setIsPlayerOpenBox(true);
    // Disabled against a second tap during the opening. openFiniehd() enables it again, or the
    // network check does if the opening is called off.
    screen::setEnabled(_button, false);
    screen::setVisible(_hammer, false);
    if (!_opened)
        onLuckClickHandel();
    else if (levelDialog() && !stage::scene())
        levelDialog()->onStartClick(nullptr);
}

void GamePowerLuckLayer::onLuckClickHandel() {
    auto* player = MPlayerData::getInstance();
    player->addCurSkill();
    player->addTotalSkill();

    const int level = screen::game()->getLevel();
    // The first box opens without a network. Elsewhere a failed check leaves _opened false, so the
    // next tap tries again.
    if (level != kIntroLevel && !screen::requireNetwork()) {
        screen::setEnabled(_button, true);
        return;
    }
    if (level == kIntroLevel && levelDialog())
        levelDialog()->setBtnStartBtnVisble();

    NotificationCenter::getInstance()->post("NOTIFICATION_LUCKBOXCLICK");
    // A player with no lives left gets one, so the item can be used in a level, unless the
    // platform controller reports a heart power type other than 0.
    if (player->getLife() == 0 && VqPlantformController::getInstance()->getHertPowerType() == 0)
        player->addLife(1);

    _opened = true;
    givePrize();
    reportOpened(level);
    screen::showInterstitial("Luck");
    // The guide finger comes before the button is enabled at 2 seconds. Both callbacks are dropped
    // if setContent() shows the box anew in the meantime.
    scheduleOnce([this](float) { handleGuideFinger(); }, 5.0f / 6, "finger");
    scheduleOnce([this](float) { openFiniehd(); }, 2, "opened");
}

void GamePowerLuckLayer::givePrize() {
    // The weights add up to 100: extra shots come with 60 and the swap with 40. A weight of 0
    // keeps the aim line and the pair out of the draw.
    const int type = drawOneOf({power::kExtraShots, power::kAimLine, power::kSwap, kBothItems}, {60, 0, 40, 0});
    const int count = type == power::kExtraShots ? drawExtraShots() : 1;
    if (type == kBothItems) {
        takeIntoLevel(power::kAimLine, count);
        takeIntoLevel(power::kSwap, count);
    } else {
        takeIntoLevel(type, count);
    }

    if (_prize)
        _prize->setGamePowerType(type, type == power::kExtraShots ? count : kUncounted);
    // The space belongs to the animation's name: a special box with one item plays "open1 copy".
    playAnim(format("open%d%s", type == kBothItems ? 2 : 1, _special ? " copy" : ""));
}

int GamePowerLuckLayer::drawExtraShots() const {
    // The index runs from 0 to 4. Index 0 has weight 5 of 45 in a special box against 30 of 66 in
    // an ordinary one, so special boxes tend to give more.
    const int drawn = _special ? drawIndex({5, 20, 10, 8, 2}) : drawIndex({30, 20, 10, 5, 1});
    // Luck 6 and index 1 make 6 / 3 + 1 = 3, so 4 shots. With no luck the indices 0, 1 and 2 all
    // end at 3, the least a box can give.
    return std::max(luck()->getGameLevelLuckValue(screen::game()->getLevel()) / 3 + drawn, 2) + 1;
}

void GamePowerLuckLayer::reportOpened(int level) const {
    umEvent("luck_aim");
    umEvent(_special ? "SpecialLuckOutClick" : "NormalLuckOutClick");
    if (level == kIntroLevel || level == kIntroLevel + 1)
        umEvent(format("LuckOutClick_Level%d", level + 1));
}

void GamePowerLuckLayer::openFiniehd() {
    // _opened is set by now, so the next tap goes to the level dialog instead of the draw.
    screen::setEnabled(_button, true);
}

void GamePowerLuckLayer::handleGuideFinger() {
    // This runs from a timer, by which time the dialog may have gone.
    if (levelDialog())
        levelDialog()->showGuideFingerLayer();
}

void GamePowerLuckLayer::onAdDeclareClick() {
    ShowAdDeclare();
}
