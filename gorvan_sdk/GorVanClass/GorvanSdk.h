#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/GorvanDelegate.h"

/// The SDK's entry: its start-up, and the hooks through which it hears of the app's lifecycle and of levels.
class GorvanSdk : public gorvan::Singleton<GorvanSdk> {
public:
    enum LevelEndState { kLevelWon = 1, kLevelFailed = 2, kLevelQuit = 3 };

    /// Starts every service; called once, at launch. The delegate is not owned and may be null.
    void init(GorvanDelegate* delegate, int levelType, int userGroup);
    /// Asks the Java side for a device id unless one is stored.
    void requestDeviceId();
    void requestConfigDataFromServer();

    GorvanDelegate* getGorvanDelegate() const { return _delegate; }
    int getUserGroup() const { return _userGroup; }
    int getAdTestValue() const { return _adTestValue; }
    int getLevelType() const { return _levelType; }

    void enterBackground();
    void enterForeground();
    void becomeActive();

    void levelStart(int level);
    void levelEnd(int level, int endState);
    void levelShootStart();
    void levelShootEnd();

    void setLogMode(bool on);
    bool isLogMode() const;
    void setAdDebugMod(bool) {}
    bool isAdDebugMod() const { return false; }
    void setIsUserBehaviorData(bool on) { _isUserBehaviorData = on; }
    bool isUserBehaviorData() const { return _isUserBehaviorData; }

    bool isPrivacySettingsButtonEnabled() const;
    void showGDPRPrivacySettings();
    void requestATTPermission();
    int getATTAuthorizationStatus() const;

private:
    using Singleton::_init;
    void _init(GorvanDelegate* delegate, int levelType, int userGroup, int adTestValue);
    void _initBaseComponents();
    bool _needsAppLovinMAXPreInit() const;
    void _initGDPRAndRemaining();
    void _addOnAskUpgradeTrigger();

    bool _isUserBehaviorData = false;
    GorvanDelegate* _delegate = nullptr;
    int _userGroup = 0;
    int _adTestValue = 0;
    int _levelType = 0;
    bool _isPaused = false;
};
