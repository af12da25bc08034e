/*
 * Decides when the rate-us dialog appears and keeps it in a slot. Changes to the count of unlocks
 * go through setShowTimes(), and openOnMapIfDue() compares it with the level reached and the
 * stored answer before it opens the dialog. The answer is kept in Settings, while the count is
 * held in memory and starts at 0 in a new run.
 */
#include "Classes/Game/PromptBox/EvaluateController.h"

#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/PromptBox/EvaluateLayer.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/MNorUIScene.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

constexpr int kDialogZ = 160;
constexpr int kUnlocksToAsk = 10;
constexpr int kFirstCountedLevel = 20;
constexpr int kFirstAskingLevel = 19;
constexpr const char* kAnsweredKey = "Data_EvaluateLayerShow";

} // namespace

EvaluateController* EvaluateController::getInstance() {
    static auto* controller = new EvaluateController;
    return controller;
}

void EvaluateController::open(bool outsideMap) {
    _dialog.remove();
    // The home settings stay open under the dialog that they ask for.
    const int z =
        MSettingController::getController()->isSettingViewUI() ? MSettingController::kHomeSettingsZ : kDialogZ;
    // The event is sent from inside the builder because the slot calls it only when it can show a
    // dialog. Without a front scene, or when the layer cannot be read, no opening is reported.
    const auto build = [=] {
        EvaluateLayer* dialog = EvaluateLayer::Layer(outsideMap);
        if (dialog)
            umEvent(outsideMap ? "EvaluateOpen" : "EvaluateOpenMap");
        return dialog;
    };
    MNorUIScene::adjustCenterNodePosition(_dialog.open(screen::frontScene(), z, build), 0.5f, 0.5f);
}

bool EvaluateController::openOnMapIfDue(int lastLevel) {
    if (lastLevel < kFirstAskingLevel || !isShow() || Settings::getInstance()->getBool(kAnsweredKey))
        return false;
    open(false);
    setShowTimes(0);
    // Asks the slot instead of answering true, since open() may have shown nothing.
    return isOpen();
}

void EvaluateController::closeEvaluateFinish() {
    if (_dialog.remove())
        SetBannerOffsetForLastPosition();
}

void EvaluateController::showEvaluateGame() {
    ShowEvaluateGame();
}

void EvaluateController::setAnswered() {
    Settings::getInstance()->setBool(kAnsweredKey, true);
}

bool EvaluateController::isShow() const {
    // Only a count of exactly ten is due: 9 and 11 both answer false.
    return _unlocks == kUnlocksToAsk;
}

void EvaluateController::setShowTimes(int unlocks) {
    // At level 19 addPlayTimes() leaves a count of 3 as it is; at level 20 it becomes 4.
    if (GameModelController::getInstance()->getGameLevel() >= kFirstCountedLevel)
        _unlocks = unlocks;
}
