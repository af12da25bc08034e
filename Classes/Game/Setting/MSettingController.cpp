/*
 * Holds the two settings dialogs in one slot each, together with the model of their switches.
 * Opening fills a slot; the dialog's own closing timeline calls back to closeViewFinish or
 * closeViewUIFinish, which empties it.
 */
#include "Classes/Game/Setting/MSettingController.h"

#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingView.h"
#include "Classes/Game/Setting/MSettingViewUI.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/scene/Scene.h"

namespace {

constexpr int kMenuZ = 1500;

} // namespace

MSettingController* MSettingController::getController() {
    static auto* controller = new MSettingController;
    return controller;
}

void MSettingController::openView() {
    if (screen::gameScene() && !GameCenterController::getInstance()->isDecided())
        _menu.open(screen::gameScene(), kMenuZ, &MSettingView::Layer);
}

void MSettingController::closeClick() {
    if (MSettingView* menu = _menu.get())
        menu->playCloseAnim();
}

void MSettingController::closeView() {
    if (_menu.isOpen())
        SetBannerOffsetForLastPosition();
}

void MSettingController::openViewUI() {
    _homeSettings.open(screen::uiScene(), kHomeSettingsZ, &MSettingViewUI::Layer);
}

float MSettingController::closeViewByEvaluate() {
    MSettingViewUI* settings = _homeSettings.get();
    // 0 means that no home settings are open, so a caller has nothing to wait for.
    return settings ? settings->closeUIByEvaluate() : 0;
}

void MSettingController::changeMusicEnable() {
    // getMusicEnable may itself switch the music on to settle a mismatch, and this then flips the
    // result: stored off with Sound on reads as on, and ends as off.
    const bool on = !_model.getMusicEnable();
    _model.setMusicEnable(on);
    if (MSettingView* menu = _menu.get())
        menu->setMusicEnable(on);
    umEvent(on ? "PauseMusicOpen" : "PauseMusicClose");
}

void MSettingController::changeEffectEnable() {
    const bool on = !_model.getEffectEnable();
    _model.setEffectEnable(on);
    if (MSettingView* menu = _menu.get())
        menu->setEffectSwitch(on);
    umEvent(on ? "PauseEffectOpen" : "PauseEffectClose");
}
