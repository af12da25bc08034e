/*
 * Runs the in-level menu: Layer reads it from its scene file and plays the opening timeline, and
 * each way out plays a closing one whose callback has MSettingController remove the menu. Quit and
 * reset then go on to the HertController dialog.
 */
#include "Classes/Game/Setting/MSettingView.h"

#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"

MSettingView::MSettingView() {
    bindControl("onCloseClick", &MSettingView::playCloseAnim);
    bindControl("onQuitClick", [this] { askToLeave(false); });
    bindControl("onResetClick", [this] { askToLeave(true); });
}

MSettingView* MSettingView::Layer() {
    auto* menu = SceneFile("SettingLayer").with<MSettingView>("MSettingView").read<MSettingView>();
    if (menu)
        menu->setContent();
    return menu;
}

void MSettingView::setContent() {
    screen::play(this, "set_game_open");
}

void MSettingView::playCloseAnim() {
    closeWith("set_game_close", [] { MSettingController::getController()->closeViewFinish(); });
}

void MSettingView::askToLeave(bool forRetry) {
    // The callback captures forRetry by value and not the menu, which closeViewFinish has removed
    // by the time openHertLayer runs.
    closeWith("set_game_close1", [forRetry] {
        MSettingController::getController()->closeViewFinish();
        HertController::getInstance()->openHertLayer(HertController::kOnGameScene, forRetry);
    });
}
