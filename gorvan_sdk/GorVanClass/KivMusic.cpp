#include "gorvan_sdk/GorVanClass/KivMusic.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

namespace gorvan {

void KivMusic::_init() {
    _otherMusicPlaying = GorvanPlatform::is3rdAppMusicPlaying();
}

void KivMusic::onGameLaunch() {
    _init();
    ad::AdUtils::shared()->setMuteAd(_otherMusicPlaying);
}

void KivMusic::onAppBecomeActive() {
    const bool wasPlaying = _otherMusicPlaying;
    _init();
    if (_otherMusicPlaying != wasPlaying)
        ad::AdUtils::shared()->setMuteAd(_otherMusicPlaying);
}

} // namespace gorvan
