#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTime.h"
#include "gorvan_sdk/GorVanClass/Tool/SdkRandom.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace engine {
class Node;
}

/// The SDK's toolbox. Main thread only.
class GorvanTool : public gorvan::Singleton<GorvanTool>, public gorvan::SdkRandom {
public:
    virtual ~GorvanTool() = default;

    // The forms of Scrambler.h.
    virtual std::string decrypt(const std::string& text);
    virtual std::string encrypt(const std::string& text);
    virtual std::string compress(const std::string& text);

    static void SetLogMode(bool on) { _logMode = on; }
    static bool IsLogMode() { return _logMode; }

    /// Lower-case letters and digits.
    std::string randomString(int length);
    /// Distinct numbers of the range; zeros where it has too few.
    static std::vector<int> randomIntVector(int min, int max, int count);

    // A/B buckets that are drawn in the first run and read back, as 0 when absent, in every later one.
    static int getABTestForFirstLaunchRandom(const std::string& key, int min, int max);
    static int getABTestForFirstLaunchRandom(const std::string& key, const std::set<int>& values);
    // A/B buckets that are drawn again whenever the stored one is not on offer.
    static int getABTestRandomValue(const std::string& key, const std::set<int>& values);
    static int getABTestRandomInt(const std::string& key, int min, int max);

    // Named stopwatches; one that is not running reads 0.
    void setStartTime(const std::string& name);
    void resetStartTime(const std::string& name) { _stopwatches.erase(name); }
    int getIntervalTimeForStart(const std::string& name) const;
    /// Measures the processor's time, not the player's.
    void setStartTimeMsec(const std::string& name);
    int getIntervalTimeMsecForStart(const std::string& name) const;

    static std::int64_t getClientTimestamp() { return GorvanTime::getClientTimestamp(); }
    static std::int64_t getCurTimeSec() { return getClientTimestamp(); }
    static GorvanTimeInfo getTimeInfo() { return GorvanTime::getInstance()->getTimeInfo(); }
    static int getIntervalSecForFirstLaunch();
    static int getIntervalMinForFirstLaunch();
    /// Periods of 24 hours, counted from 1.
    static int getIntervalDayForFirstLaunch();
    /// UTC midnights passed.
    static int getIntervalDayForFirstLaunchUTC(std::int64_t second = getClientTimestamp());
    /// Local midnights passed.
    static int getIntervalDayForFirstLaunchByRealDate();
    /// UTC midnights passed.
    static int getIntervalDayForInstall();

    static bool isPath(const std::string& text);
    static std::string getFileNameForPath(const std::string& path);
    static std::string getFileNameNoSuffix(const std::string& path);
    static std::string getSuffix(const std::string& path);
    /// The names of the folder's regular files.
    static std::vector<std::string> getFilePathVector(const std::string& folder);
    /// Copies a packaged archive into the writable folder, unless it is there, and unpacks it.
    static bool loadZIP(const std::string& zipName, const std::string& password);
    static bool loadZIP(const std::string& zipPath, const std::string& assetName, const std::string& password);
    /// Unpacks an archive into its own folder and deletes it. An entry that would leave that folder fails it.
    static bool unCompress(const std::string& zipPath, const std::string& password);
    /// Empty for the empty text.
    static std::string getMD5(const std::string& text);

    static std::string getCurrentLanguageCode();
    static void swallowTouches(engine::Node* node);
    static void smartScaleHeightNoContentSize(engine::Node* node);
    static void openGorvanCpiUrl();
    /// Whether there is room for an ad, as far as the platform tells.
    static bool isMemorySafe();

    // For callers outside this repository.
    virtual std::string decompress(const std::string& text);
    static float randomFloat(float min, float max);
    /// Drawn in the first run, like `getABTestForFirstLaunchRandom`.
    static int getABCTestForFirstLaunchRandom(const std::string& key, const int* values, int count);
    static std::int64_t getCalibrateTimestamp() { return getTimeInfo().timestamp; }

private:
    int readStopwatch(const std::string& name, std::int64_t now) const;

    static inline bool _logMode = false;
    std::map<std::string, std::int64_t> _stopwatches;
};
