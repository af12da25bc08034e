#pragma once

#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataDay.h"

#include <array>
#include <optional>

namespace gtuser2 {

/// The user's totals and their first 730 days, stored as one JSON text in the settings.
struct GTDataUser {
    static constexpr int kDays = 730;
    static constexpr int kCustomInts = 75;

    static constexpr bool isSlot(int index) { return index >= 1 && index <= kCustomInts; }

    /// Takes what is known of the device, and what is stored. A text that cannot be read gives a fresh record.
    void init();
    void loadAllLocalData();
    std::string toJsonString();
    void save();
    /// Makes that day today, the only one that may be changed. Whether it is new to the record.
    bool turnTo(int day);

    std::string getPropsString() const;
    /// Brings the ads' figures in the dictionary up to date first.
    std::string getCustomIntsString();

    // Stored.
    std::map<int, GTDataDay> days;
    /// For each day, on how many later days an upload with it was acknowledged.
    std::array<int, kDays> submitCounts{};
    int firstLoginTime = 0;
    std::string deviceId;
    std::string randomUUID;
    int totalSeconds = 0;
    int totalUseCount = 0;
    int totalAdShow = 0;
    /// By slot; there is no slot 0.
    std::array<int, kCustomInts + 1> customInts{};
    std::map<int, int> dictionary;
    std::string debugText;
    int firstPayLv = 0;
    float totalPay = 0;
    int totalPayCount = 0;
    int totalCostGem = 0;
    int gemCount = 0;
    std::map<int, int> props;

    // Of this run.
    std::string languageCode;
    std::string packageName;
    std::string deviceName;
    std::string deviceResolution;
    std::string androidVersion;
    int firstAppVersion = 0;
    int appVersion = 0;
    int maxLevel = 0;
    int userGroup = 0;
    /// The last index of today that lay within the record.
    int todayIndex = 0;

private:
    /// The text of the days whose keys come before and after today's.
    struct OtherDays {
        std::string before;
        std::string after;
    };

    void _fillCustomIntDicWithAdWorthDatas();
    OtherDays writeOtherDays() const;
    /// Puts the days into the text of an object that has all other members.
    std::string withDays(const std::string& object);

    /// Kept, since they are nearly all of a record that is saved at every change.
    std::optional<OtherDays> _otherDays;
};

} // namespace gtuser2
