#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace gorvan {

/// Keeps the ads silent while another app plays music.
class KivMusic : public Singleton<KivMusic> {
public:
    void _init() override;
    bool isCanPlayGameMusic() const { return !_otherMusicPlaying; }

    void onGameLaunch();
    void onAppBecomeActive();
    /// The game pauses its own music round an ad, through `GorvanDelegate`.
    void onAdShowStart() {}
    void onAdShowClosed() {}

private:
    bool _otherMusicPlaying = false;
};

} // namespace gorvan
