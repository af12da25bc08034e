#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <vector>

/// The game's music and sound effects, and the player's two switches for them.
class Sound : public engine::Ref {
public:
    static Sound* Shared();

    bool isMusicEnable() const { return _musicOn; }
    void enableMusic(bool on);
    void switchMusic();

    bool isSoundEffectEnable() const { return _effectsOn; }
    void enableSoundEffect(bool on);
    /// Returns the new setting.
    bool switchSound();

    /// Loops the file in place of whatever music plays.
    int playBackgroundMusic(const std::string& file);
    /// Loops the file beside the music that plays.
    int playMoreBackgroundMusic(const std::string& file);
    void stopBackgroundMusic();
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();

    /// Returns the audio id, or 0 when nothing plays.
    int playSoundEffect(const std::string& file);
    /// Plays the file at most once in `minInterval` milliseconds.
    int playSoundEffect(const std::string& file, int minInterval);
    void playSoundEffectForDelay(float delay, const std::string& file, int minInterval);
    void stopSoundEffect(int id);

    void preload(const std::string& file);
    void preloadSoundEffect(const std::string& file) { preload(file); }
    void preloadBackgroundMusic(const std::string& file) { preload(file); }

private:
    Sound();

    bool _musicOn;
    bool _effectsOn;
    std::vector<int> _tracks;
};
