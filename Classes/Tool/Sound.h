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

    bool isSoundEffectEnable() const { return _effectsOn; }
    void enableSoundEffect(bool on);

    /// Loops the file in place of whatever music plays.
    int playBackgroundMusic(const std::string& file);
    /// Loops the file beside the music that plays.
    int playMoreBackgroundMusic(const std::string& file);
    void stopBackgroundMusic();
    /// Plays the last music from its beginning, if it has been stopped.
    void restartBackgroundMusic();
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();

    /// Returns the audio id, or 0 when nothing plays.
    int playSoundEffect(const std::string& file);
    /// Plays the file at most once in `minInterval` milliseconds.
    int playSoundEffect(const std::string& file, int minInterval);
    void playSoundEffectForDelay(float delay, const std::string& file, int minInterval);

    void preload(const std::string& file);
    void preloadSoundEffect(const std::string& file) { preload(file); }

    // For callers outside this repository.
    void switchMusic();
    /// Returns the new setting.
    bool switchSound();
    void stopSoundEffect(int id);
    void preloadBackgroundMusic(const std::string& file) { preload(file); }

private:
    Sound();

    bool _musicOn;
    bool _effectsOn;
    std::string _lastMusic;
    std::vector<int> _tracks;
};
