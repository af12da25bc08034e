/*
 * Gathers facts about the user, the device and the current run behind one singleton, so that
 * callers need not know where each one is kept. Run figures sit in its own fields and start afresh
 * with each process. Progress and install data are passed through to GorvanFile, device data to
 * GorvanPlatform, and the last ad preload to Settings. Apart from the run figures, it holds no
 * copies, so a getter asks its source on each call.
 */
#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

/// The one place to ask what is known about the user and this run.
class GorvanUserData : public gorvan::Singleton<GorvanUserData> {
public:
    // This run only.
    void setCurLoginGameTimeSec(int second) { _startSecond = second; }
    // Gives -1 until setCurLoginGameTimeSec was called in this run.
    int getCurLoginGameTimeSec() const { return _startSecond; }
    // Adds to a running sum, so callers pass the seconds since their last call, not the total.
    void addCurPlayGameTimeSec(int seconds) { _playSeconds += seconds; }
    int getCurPlayGameTimeSec() const { return _playSeconds; }
    // The first count of a type creates its entry at 0 and then raises it to 1.
    void incrementLaunchAdRequestCount(ad::AdShowType type) { ++_adRequests[type]; }
    int getLaunchAdRequestCount(ad::AdShowType type) const;
    void incrementLaunchAdShowCount(ad::AdShowType type) { ++_adShows[type]; }
    int getLaunchAdShowCount(ad::AdShowType type) const;

    // How the last preload went, for the ad rules of this run and of later ones.
    void setLastAdRequestStatus(ad::AdShowType type, bool success);
    /// 1 or 0; -1 before the first one.
    int getLastAdRequestStatus(ad::AdShowType type) const;
    void setLastAdPreloadSuccessEcpm(ad::AdShowType type, float ecpm);
    float getLastAdPreloadSuccessEcpm(ad::AdShowType type) const;

    int getPlayNumForLevel(int level) const { return file().getPlayNumForLevel(level); }
    int getCurLevel() const { return file().getCurLevel(); }
    // Writes straight through to GorvanFile; getMaxLevel asks the same store, and no level is kept
    // here.
    void setCurLevel(int level) { file().setCurLevel(level); }
    int getMaxLevel() const { return file().getMaxLevel(); }
    int getLoginGameNum() const { return file().getLoginGameNum(); }
    int getFirstLaunchSec() const { return file().getFirstLaunchSec(); }
    int getGameTotalTimeSec() const { return file().getGameTotalTimeSec(); }
    int getLevelTotalTimeSec() const { return file().getLevelTotalTimeSec(); }
    int getFirstAppVersion() const { return file().getFirstVersionCode(); }
    // Compares the running version with the one noted first, so it turns false once the app runs
    // under a different version number.
    bool getIsFirstInstallVersion() const { return getAppVersion() == getFirstAppVersion(); }
    std::string getRandomUUID() const { return file().getRandomUUID(); }
    int getAdShowForDay(int day) const { return file().getAdShowForDay(day); }
    int getCurEnterLevelTimeSec() const;

    std::string getDeviceName() const { return GorvanPlatform::getDeviceName(); }
    std::string getDeviceResolution() const { return GorvanPlatform::getDeviceResolution(); }
    int getAndroidAPIVersion() const { return GorvanPlatform::getAndroidAPIVersion(); }
    std::string getAndroidVersion() const { return GorvanPlatform::getAndroidVersion(); }
    std::string getCountryCode() const { return GorvanPlatform::getCountryCode(); }
    int getAppVersion() const { return GorvanPlatform::getAppVersion(); }
    std::string getInstallReferrer() const { return GorvanPlatform::getInstallReferrer(); }
    int getReferrerMaxLevel() const { return GorvanPlatform::getReferrerMaxLevel(); }
    std::string getCurrentLanguageCode() const;

    // For callers outside this repository.
    void setCurLevelLeave() {}

private:
    static GorvanFile& file() { return *GorvanFile::getInstance(); }

    // Starts at -1 rather than 0, so that a start at second 0 can be told from one not yet set.
    int _startSecond = -1;
    int _playSeconds = 0;
    std::map<ad::AdShowType, int> _adRequests;
    std::map<ad::AdShowType, int> _adShows;
};
