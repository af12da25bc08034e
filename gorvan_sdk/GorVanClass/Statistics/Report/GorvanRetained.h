#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <array>

/// Tells the retention gateway on which days the user came back, and how much they played on the last one. Days are UTC
/// day numbers. All that it keeps lies in the Java side's store; the level type and the spares may be set before
/// `init`.
class GorvanRetained : public gorvan::Singleton<GorvanRetained> {
public:
    void init();
    void applicationOnResume();
    void applicationOnPause();

    /// Whether the retention report is due: it is once a day, and after `resetSendDay`.
    bool isIntervalSendDayFinished() const;
    /// The day on which it was last acknowledged; 0 after a reset.
    int getSendDay() const;
    void resetSendDay();
    /// Sends the report when it is due.
    void handSendRequest();

    void setGroup1_10(int userGroup) { _userGroup = userGroup; }

    // A new value of these makes the report due.
    void setLevelType(int levelType);
    int getLevelType() const;
    void setIntSpare(int index, int value);
    void setStringSpare(int index, const std::string& text);

    int getFirstVersionCode() const { return _firstVersionCode; }
    /// Days since that of the first launch.
    int getCurIntervalLoginDay() const;
    int getIntervalLoginDayForDay(int day) const;
    /// The gateway's second at the first request; 0 until it has answered.
    int getServerLoginDate() const;
    int getLoginNumForDay(int day) const { return _logins.get(day); }
    int getUseSecForDay(int day) const { return _useSeconds.get(day); }
    // The gateway is told of the device, and of its id, only until it has acknowledged that.
    bool isSendDeviceInfoFinished() const;
    bool isSendGoogleIdFinished() const;

    // For callers outside this repository.
    int getGroup1_10() const { return _userGroup; }
    /// -1 for an index outside 0 to 4.
    int getIntSpare(int index) const;
    /// The day of the first launch.
    int getClientLoginDay() const;

private:
    /// Bit k - 1 tells of a report on the k-th day after the first launch.
    using ReturnArray = std::array<int, 10>;

    /// A JSON object of numbers by day.
    struct CountsByDay {
        gorvan::PlatformValue<std::string> stored;
        engine::Json::Object counts;

        void load();
        int get(int day) const;
        void add(int day, int amount);
    };

    void initRetainedFromPlatformDataAndroid();
    void takeOverOldCounts();
    void listenToJava();
    void enterGame();
    void exitGame();
    void addLoginNumForDay(int day) { _logins.add(day, 1); }
    void addUseSecForDay(int day, int seconds) { _useSeconds.add(day, seconds); }
    void setSendDay();
    int getLastLoginDay() const;
    void setLastLoginDay(int day);
    static ReturnArray loadReturnArray();
    static void saveReturnArray(const ReturnArray& words);
    void createReturnArray();

    void sendRequest(bool updateReturnArray);
    engine::Json::Array describeUser() const;
    engine::Json::Array describeDevice() const;
    std::string reportedDeviceId() const;
    void sendEverydayRequest();
    void saveTimeForServer();

    int _firstVersionCode = 0;
    std::optional<int> _oldClientLoginDay; ///< As an earlier version has noted it.
    int _userGroup = 1;
    int _totalMemory = -1;
    std::optional<int> _enterSecond; ///< Of this run.
    CountsByDay _logins{{"c1_nfd"}};
    CountsByDay _useSeconds{{"c2_sfd"}};
    bool _isAskingForDate = false;
};
