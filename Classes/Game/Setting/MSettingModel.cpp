/*
 * Passes the switches through to Sound, and keeps a copy of the music switch in the settings to
 * compare with.
 */
#include "Classes/Game/Setting/MSettingModel.h"

#include "Classes/Tool/Sound.h"
#include "engine/files/Settings.h"

namespace {

constexpr const char* kMusicKey = "kMusic";

} // namespace

bool MSettingModel::getMusicEnable() {
    // A mismatch ends as on in both places: stored off while Sound is on, or stored on while Sound
    // is off, gives on.
    if (engine::Settings::getInstance()->getBool(kMusicKey) != Sound::Shared()->isMusicEnable())
        setMusicEnable(true);
    return Sound::Shared()->isMusicEnable();
}

void MSettingModel::setMusicEnable(bool on) {
    Sound::Shared()->enableMusic(on);
    engine::Settings::getInstance()->setBool(kMusicKey, on);
}

bool MSettingModel::getEffectEnable() const {
    return Sound::Shared()->isSoundEffectEnable();
}

void MSettingModel::setEffectEnable(bool on) {
    Sound::Shared()->enableSoundEffect(on);
}
