#pragma once

#include "engine/scene/Application.h"
#include "gorvan_sdk/GorVanClass/GorvanDelegate.h"

/// The one application object: it starts the game, follows the app's lifecycle and hears the SDK.
class GameApplication : public engine::Application, public GorvanDelegate {
public:
    /// The developer's switch that opens every level; it is not stored.
    static void setIsLevelAllOpen(bool open);
    static bool getIsLevelAllOpen();
    /// The device's back key, which the screens hear as a key event of their own.
    static void onBackKeyPressed() {}

    /// Hands the engine and the scene reader what they need of the game: switches, packed assets, localization,
    /// screens. The first step of the launch.
    static void prepareEngine();

    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
    void applicationDidBecomeActive() override;

    void gorvanInterstitialAdCallback(const std::string& position) override;
    void gorvanInterstitialAdOpen() override;
    void gorvanInterstitialAdClose() override;
    void bannerFirstShowCallback() override;

private:
    void startSdk();
};

/// Both read the processor clock.
long StartTime();
long EndTime(char* text, long value);
