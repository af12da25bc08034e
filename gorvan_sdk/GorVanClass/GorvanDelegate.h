#pragma once

#include <functional>
#include <string>

/// How the SDK calls back into the game.
class GorvanDelegate {
public:
    virtual ~GorvanDelegate() = default;

    /// The Java side wants the house interstitial of this position shown.
    virtual void gorvanInterstitialAdCallback(const std::string& position) = 0;
    /// An ad has covered the game, and has gone again.
    virtual void gorvanInterstitialAdOpen() = 0;
    virtual void gorvanInterstitialAdClose() = 0;
    virtual void bannerFirstShowCallback() = 0;

    /// The game's chance to ask for consent; the SDK's start goes on when the continuation is called.
    virtual void showGDPRAcceptTip(std::function<void()> continuation) {
        if (continuation)
            continuation();
    }
    virtual void attAuthorizationCallback(int /*status*/) {}
};
