/*
 * Runs the quit dialog, whose timelines are chosen by the number of lives. The close button plays
 * the closing timeline and leaves the level running, while the ok button shows an interstitial and
 * then quits through the game centre controller. Closing and leaving exclude each other, whichever
 * comes first.
 */
#include "Classes/Game/HertSytem/HertLayer.h"

#include "Classes/AdController.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/base/Strings.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

namespace {

/// The first levels of a run end with the page "Before", all later ones with "After".
constexpr int kEarlyLevelEnds = 3;

// Counts as it answers: starting from 0, three calls give "Before" and raise the count to 3, and
// the fourth gives "After" and leaves it there.
const char* takeInterstitialPage() {
    AdController* ads = AdController::getInstance();
    if (ads->getLevelFinishNum() >= kEarlyLevelEnds)
        return "After";
    ads->setLevelFinishNum(ads->getLevelFinishNum() + 1);
    return "Before";
}

} // namespace

HertLayer::HertLayer() {
    bindWrapper("m_pLyWrapper");
    bindText("lbDescribe", "1093");
    bindMember("btnClose", _closeButton);
    bindMember("btnOk", _okButton);
    bindControl("onCloseClick", &HertLayer::onCloseClick);
    bindControl("onOkClick", &HertLayer::onOkClick);
}

HertLayer* HertLayer::Layer(bool forRetry) {
    auto* dialog = SceneFile("HertLayer").read<HertLayer>();
    if (dialog) {
        dialog->_forRetry = forRetry;
        dialog->setContent();
    }
    return dialog;
}

void HertLayer::setContent() {
    // The timeline shows the lives as they are after the loss: 3 lives play "open2". With none
    // left it is "open0", never a negative number.
    screen::play(this, format("open%d", std::max(MPlayerData::getInstance()->getLife() - 1, 0)));
}

void HertLayer::playCloseAnim() {
    closeWith(format("close%d", MPlayerData::getInstance()->getLife()),
              [] { HertController::getInstance()->closeHertLayerFinished(); });
}

void HertLayer::onCloseClick() {
    screen::setEnabled(_closeButton, false);
    playCloseAnim();
    umEvent("HeartClose");
}

void HertLayer::onOkClick() {
    // The exchange sets the flag and returns its old value, so only the first click gets past. A
    // click during the closing leaves the flag alone.
    if (isClosing() || std::exchange(_leaving, true))
        return;
    // The close button stays, in case the ad never answers.
    screen::setEnabled(_okButton, false);
    screen::showInterstitial(takeInterstitialPage(), whileAlive(this, [this] { leaveLevel(); }));
}

void HertLayer::leaveLevel() {
    // The player may have closed the dialog while the ad was up; its late answer must not quit the
    // level then.
    if (isClosing() || !getParent())
        return;
    // In a level it goes with that, beneath the clouds.
    if (!screen::gameScene())
        HertController::getInstance()->closeHertLayerFinished();
    GameCenterController::getInstance()->quit(_forRetry);
}
