#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <atomic>
#include <cstdint>
#include <ctime>
#include <mutex>

/// The time server as "host" or "host:port". While it is empty no query is made.
extern const char* NTP_SERVER;

struct GorvanTimeInfo {
    std::int64_t timestamp = 0; ///< Seconds since 1970.
    std::tm utcTime{};
    std::tm localTime{};
    std::int64_t clientTimestamp = 0; ///< The device's clock.
    bool calibrated = false;          ///< A query has succeeded in this run.
    bool serverTime = false;          ///< `timestamp` is the network's estimate and not the device's clock.
    std::int64_t chosenTimestamp = 0;
};

/// One blocking SNTP query of `NTP_SERVER`.
bool queryNtpTime(std::int64_t& seconds);
/// Fills the record with the server's time, or with the device's when the two agree within three seconds.
void updateTimeInfo(GorvanTimeInfo& info, std::int64_t serverSeconds);

/// An estimate of the true time, renewed from the time server in the background.
class GorvanTime : public gorvan::Singleton<GorvanTime> {
public:
    GorvanTime();

    /// Starts a query unless one is under way; returns at once.
    void calibrateTime();
    bool isCalibrating() const { return _calibrating; }
    GorvanTimeInfo getTimeInfo();
    /// The device's clock, whatever the calibration.
    static std::int64_t getClientTimestamp();

    // For callers outside this repository.
    void addTime(int seconds) { _addedSeconds += seconds; }
    void resetTime() { _addedSeconds = 0; }

private:
    void tick();
    void _updateTimeInfoWithServer();

    std::mutex _mutex;
    GorvanTimeInfo _calibration;
    double _calibratedAt; ///< On the monotonic clock.
    std::atomic<bool> _calibrating = false;
    int _ticks = 0;
    int _addedSeconds = 0;
};
