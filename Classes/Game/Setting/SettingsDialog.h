#pragma once

#include "Classes/Game/PromptBox/Dialog.h"

/// What both settings dialogs have: the switches of music and effects.
class SettingsDialog : public Dialog {
public:
    // Both only show a state.
    void setMusicEnable(bool on) { _music.show(on); }
    void setEffectSwitch(bool on) { _effects.show(on); }

protected:
    SettingsDialog();

private:
    struct Switch {
        engine::WeakPtr<engine::Node> onImage;
        engine::WeakPtr<engine::Node> offImage;

        void show(bool on) const;
    };

    void onLoaded() override { showSwitches(); }
    void showSwitches();
    void onMusicSwitch();
    void onEffectSwitch();

    Switch _music;
    Switch _effects;
};
