#pragma once

#include "Classes/Game/Setting/SettingsDialog.h"

/// The settings of the map home: sound, sharing, rating, privacy, the cloud save and the way out of the game.
class MSettingViewUI : public SettingsDialog {
public:
    MSettingViewUI();

    static MSettingViewUI* Layer();
    void updateLoginBtn();
    void playCloseAnim() override;
    /// Closes into the rate-us dialog; answers how long that takes.
    float closeUIByEvaluate();

private:
    void setContent();
    void onCloseClick(engine::Ref* button);
    void onShareClick();
    void onSaveProcessClick();

    engine::WeakPtr<engine::Node> _privacyButton;
    engine::WeakPtr<engine::Node> _signInCaption;
    engine::WeakPtr<engine::Node> _signedInCaption;
};

using MSettingViewUILoader = LoaderOf<MSettingViewUI>;
