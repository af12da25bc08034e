/*
 * Binds and drives the music and effects switches shared by the derived dialogs. A tap changes the
 * model, then both switches are drawn again from what the model answers, not from the value just
 * asked for.
 */
#include "Classes/Game/Setting/SettingsDialog.h"

#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"

namespace {

MSettingModel* model() {
    return MSettingController::getController()->getModel();
}

} // namespace

void SettingsDialog::Switch::show(bool on) const {
    // One image of the pair is shown and the other hidden; setVisible bears a scene file that
    // lacks one.
    screen::setVisible(onImage, on);
    screen::setVisible(offImage, !on);
}

SettingsDialog::SettingsDialog() {
    bindMember("spMusicTag_open", _music.onImage);
    bindMember("spMusicTag_close", _music.offImage);
    bindMember("spSoundTag_open", _effects.onImage);
    bindMember("spSoundTag_close", _effects.offImage);
    bindWrapper("layerWrapper");
    bindControl("onMusicSwitch", &SettingsDialog::onMusicSwitch);
    bindControl("onEffectSwitch", &SettingsDialog::onEffectSwitch);
    unbindControl("onButtonClick");
}

void SettingsDialog::showSwitches() {
    setMusicEnable(model()->getMusicEnable());
    setEffectSwitch(model()->getEffectEnable());
}

void SettingsDialog::onMusicSwitch() {
    model()->setMusicEnable(!model()->getMusicEnable());
    showSwitches();
}

void SettingsDialog::onEffectSwitch() {
    model()->setEffectEnable(!model()->getEffectEnable());
    showSwitches();
}
