#pragma once

#include "Classes/Game/PromptBox/DialogSlot.h"
#include "Classes/Game/Setting/MSettingModel.h"

class MSettingView;
class MSettingViewUI;

/// The owner of the in-game menu ("view") and of the home settings ("view UI").
class MSettingController : public engine::Ref {
public:
    static constexpr int kHomeSettingsZ = 10001;

    static MSettingController* getController();

    /// Only in a level that is not decided yet.
    void openView();
    bool isSettingView() const { return _menu.isOpen(); }
    void closeViewFinish() { _menu.remove(); }
    void onExit() { _menu.forget(); }

    void openViewUI();
    bool isSettingViewUI() const { return _homeSettings.isOpen(); }
    void closeViewUIFinish() { _homeSettings.remove(); }
    /// Closes the home settings into the rate-us dialog; answers how long that takes.
    float closeViewByEvaluate();

    MSettingModel* getModel() { return &_model; }

    // For callers outside this repository.
    /// As the menu's close button.
    void closeClick();
    /// Puts the banner back where it was before the menu.
    void closeView();
    /// Both flip a switch and report it.
    void changeMusicEnable();
    void changeEffectEnable();

private:
    MSettingController() = default;

    MSettingModel _model;
    DialogSlot<MSettingView> _menu;
    DialogSlot<MSettingViewUI> _homeSettings;
};
