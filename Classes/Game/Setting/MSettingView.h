#pragma once

#include "Classes/Game/Setting/SettingsDialog.h"

/// The menu of a paused level. Its "quit" and "reset" both ask first, in the quit-level dialog.
class MSettingView : public SettingsDialog {
public:
    MSettingView();

    static MSettingView* Layer();
    void playCloseAnim() override;

    // For callers outside this repository.
    void onCloseClick() { playCloseAnim(); }

private:
    void setContent();
    void askToLeave(bool forRetry);
};

using MSettingViewLoader = LoaderOf<MSettingView>;
