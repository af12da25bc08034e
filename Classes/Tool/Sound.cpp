/*
 * Plays looping music and one-shot effects through the engine's audio, under two saved switches.
 * The ids of the looping tracks are kept in one list, which stopping empties and which pausing and
 * resuming walk through. Music that starts while its switch is off runs at volume 0, so that it is
 * already there to be made audible when the switch is turned on.
 */
#include "Classes/Tool/Sound.h"

#include "Classes/Tool/CoreFunc.h"
#include "engine/audio/Audio.h"
#include "engine/base/EngineConfig.h"

using namespace engine;

namespace {

constexpr const char* kMusicKey = "BT_SND_KEY_MUSIC_ENABLED";
constexpr const char* kEffectsKey = "BT_SND_KEY_SOUND_ENABLED";
constexpr float kMusicVolume = 1;
constexpr float kEffectVolume = 1;

} // namespace

Sound* Sound::Shared() {
    static auto* sound = new Sound;
    return sound;
}

Sound::Sound()
    : _musicOn(CoreFunc::getUserDataBool(kMusicKey, true)), _effectsOn(CoreFunc::getUserDataBool(kEffectsKey, true)) {
    // The engine keeps its own audio flag, so the saved setting is passed on at the start, as
    // enableSoundEffect does later.
    EngineConfig::setSBXAudioEnable(_effectsOn);
}

void Sound::enableMusic(bool on) {
    // Set before anything else, because resumeBackgroundMusic returns at once while this flag is
    // false.
    _musicOn = on;
    CoreFunc::setUserDataBool(kMusicKey, on);
    if (on)
        resumeBackgroundMusic();
    else
        pauseBackgroundMusic();
}

void Sound::switchMusic() {
    enableMusic(!_musicOn);
}

void Sound::enableSoundEffect(bool on) {
    _effectsOn = on;
    EngineConfig::setSBXAudioEnable(on);
    CoreFunc::setUserDataBool(kEffectsKey, on);
}

bool Sound::switchSound() {
    enableSoundEffect(!_effectsOn);
    return _effectsOn;
}

int Sound::playBackgroundMusic(const std::string& file) {
    stopBackgroundMusic();
    _lastMusic = file;
    return playMoreBackgroundMusic(file);
}

int Sound::playMoreBackgroundMusic(const std::string& file) {
    return _tracks.emplace_back(Audio::getInstance()->play(file, true, _musicOn ? kMusicVolume : 0));
}

void Sound::stopBackgroundMusic() {
    for (const int track : _tracks)
        Audio::getInstance()->stop(track);
    _tracks.clear();
}

void Sound::restartBackgroundMusic() {
    // Stopping keeps the name of the last main music, which makes a restart possible. Music that
    // was added beside it is not remembered.
    if (_tracks.empty() && !_lastMusic.empty())
        playMoreBackgroundMusic(_lastMusic);
}

void Sound::pauseBackgroundMusic() {
    for (const int track : _tracks) {
        Audio::getInstance()->pause(track);
        Audio::getInstance()->setVolume(track, 0);
    }
}

void Sound::resumeBackgroundMusic() {
    if (!_musicOn)
        return;
    for (const int track : _tracks) {
        Audio::getInstance()->resume(track);
        Audio::getInstance()->setVolume(track, kMusicVolume);
    }
}

int Sound::playSoundEffect(const std::string& file) {
    return _effectsOn ? Audio::getInstance()->play(file, false, kEffectVolume) : 0;
}

int Sound::playSoundEffect(const std::string& file, int minInterval) {
    return CoreFunc::IsIntervalTimeFinished(file, static_cast<float>(minInterval)) ? playSoundEffect(file) : 0;
}

void Sound::playSoundEffectForDelay(float delay, const std::string& file, int minInterval) {
    // The file name is captured by copy, as the caller's string may be gone when the delay ends.
    // The effects switch is read at that time too, not now.
    CoreFunc::DelaySchedule([=, this](float) { playSoundEffect(file, minInterval); }, this, delay);
}

void Sound::stopSoundEffect(int id) {
    Audio::getInstance()->stop(id);
}

void Sound::preload(const std::string& file) {
    Audio::getInstance()->preload(file);
}
