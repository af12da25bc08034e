/*
 * Holds one slot for the quit dialog and one for the heart dialog, and turns requests into
 * opening, closing or granting. The close methods only start the dialog's own animation; the slot
 * is emptied when the dialog reports back that it has finished.
 */
#include "Classes/Game/HertSytem/HertController.h"

#include "Classes/Game/HertSytem/AddHeartEffect.h"
#include "Classes/Game/HertSytem/HeartVideoLayer.h"
#include "Classes/Game/HertSytem/HertLayer.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/scene/Scene.h"

namespace {

constexpr int kGameDialogZ = 1500;
constexpr int kMapDialogZ = 55;
constexpr int kEffectZ = 10001;

} // namespace

HertController* HertController::getInstance() {
    static auto* controller = new HertController;
    return controller;
}

// Any other place opens nothing.
void HertController::openHertLayer(int place, bool forRetry) {
    const auto build = [=] { return HertLayer::Layer(forRetry); };
    if (place == kOnGameScene)
        _quitDialog.open(screen::gameScene(), kGameDialogZ, build);
    else if (place == kOnUIScene)
        _quitDialog.open(screen::uiScene(), kMapDialogZ, build);
}

void HertController::closeHertLayer() {
    if (HertLayer* dialog = _quitDialog.get())
        dialog->playCloseAnim();
}

void HertController::openHeartVideoLayer() {
    // Asked before the ad, so that no interstitial runs for a dialog that is already open.
    if (!isHeartVideoLayer())
        screen::showInterstitial(
            "After", [this] { _heartDialog.open(screen::uiScene(), kMapDialogZ, &HeartVideoLayer::Layer); });
}

void HertController::closeHeartVideoLayer(bool grant) {
    if (HeartVideoLayer* dialog = _heartDialog.get())
        dialog->playCloseAnim(grant);
}

void HertController::addHeartEffectAnim() {
    if (!screen::uiScene())
        return;
    if (AddHeartEffect* effect = AddHeartEffect::Layer()) {
        screen::uiScene()->addChild(effect, kEffectZ);
        effect->setContent();
    } else {
        // If the effect cannot be built, the hearts are still granted, only without their flight.
        MPlayerData::getInstance()->addLife(AddHeartEffect::drawCount());
    }
}
