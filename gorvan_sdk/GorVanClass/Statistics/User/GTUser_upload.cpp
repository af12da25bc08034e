/*
 * Saves the user's record and uploads it as one encrypted JSON payload, together with the days
 * that still need sending. _sendDataToServer is the entry: it refreshes and saves the record, asks
 * the throttle, mirrors the totals into settings and, for statistics users, calls upload. That
 * picks the days, builds the payload and leaves the bookkeeping to the reply. Only an acknowledged
 * reply advances the submit counts, the day's upload count and the throttle, so the days of a
 * failed upload are picked again later. _todayIndex has to be set before the day's upload count is
 * loaded.
 */
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Net/GameToolNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/ServerSendController.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/AdFigures.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <algorithm>

using namespace gorvan;
using engine::Json;

namespace gtuser2 {
namespace {

constexpr auto kThrottle = ServerSendController::SERVER_TYPE::DailyRecord;
constexpr int kPayloadVersion = 203;
/// A past day is sent until it was acknowledged on so many days.
constexpr int kEnoughSubmits = 3;
/// After so many uploads of one day, the others carry only that day.
constexpr int kFullUploadsADay = 6;
/// From the second day on.
constexpr int kSecondsBetweenUploads = 120;

// The count is valid only together with this day; _initTodaySendCount starts from 0 when the
// stored day is another one.
const Setting<int> kSendCountDay{"user_date_gt_today_index"};
const Setting<int> kSendCount{"user_date_gt_today_send_to_server_count"};
const Setting<bool> kSubmitCountsUpdated{"user_date_gt_is_updated_hasSubmit"};

// Maps the day's index to that day's own JSON text. Days without an entry or without a login are
// left out, so the result can be empty.
Json::Object _makeSendDaysData(const GTDataUser& record, const std::vector<int>& days) {
    Json::Object texts;
    for (const int index : days)
        if (const auto day = record.days.find(index); day != record.days.end() && day->second.hasLogin())
            texts.emplace(std::to_string(index), day->second.toJsonString());
    return texts;
}

std::string makePayload(GTDataUser& record, const std::vector<int>& days) {
    const auto* source = adsource::AdSourceUtils::getInstance();
    // Play time is sent in minutes with a fraction: 90 seconds give 1.5. Here ci1 and ci2 are ad
    // values in thousandths, not custom integers of the record.
    Json::Object payload{
        {"days", _makeSendDaysData(record, days)},
        {"pps", record.getPropsString()},
        {"dcl", record.getCustomIntsString()},
        {"flt", record.firstLoginTime},
        {"llt", getTime()},
        {"di", DeviceIdUtils::getDeviceId()},
        {"ruid", record.randomUUID},
        {"lg", record.languageCode},
        {"cnt", ad::AdWorthUtils::getInstance()->getUserCountry()},
        {"lv", record.maxLevel},
        {"up", record.userGroup},
        {"pck", record.packageName},
        {"fst", record.firstAppVersion},
        {"lst", record.appVersion},
        {"device", record.deviceName},
        {"screen", record.deviceResolution},
        {"osVersion", record.androidVersion},
        {"channel", source->getCurrentChannel()},
        {"sc", source->getCurrentSubChannelFrom()},
        {"md", record.todayIndex},
        {"tm", record.totalSeconds / 60.0},
        {"tuc", record.totalUseCount},
        {"tas", record.totalAdShow},
        {"v", kPayloadVersion},
        {"tp", record.totalPay},
        {"tpc", record.totalPayCount},
        {"fpl", record.firstPayLv},
        {"gc", record.gemCount},
        {"tcg", record.totalCostGem},
        {"ci1", thousandths(ad::event::AdWorthEventDataUtils::getInstance()->getSumOfTheDailyValue())},
        {"ci2", thousandths(ad::AdWorthDataUtils::getInstance()->getUserTotalAdWorth())},
        {"dbg", record.debugText},
    };
    // Starts at 3 because ci1 and ci2 are already taken above. The upper bound is included, so
    // customInts needs an element at kCustomInts itself.
    for (int slot = 3; slot <= GTDataUser::kCustomInts; ++slot)
        payload.emplace("ci" + std::to_string(slot), record.customInts[slot]);
    return Json(std::move(payload)).dump();
}

} // namespace

bool GTUser::_isGTStatisticsUser() {
    return GorvanFile::getInstance()->getGTStatisticsUserState() > 0 &&
           !Deployment::getInstance()->hosts[Gateway::Statistics].empty();
}

// Earlier versions noted only whether a day had been sent, as 1.
void GTUser::_checkIsUpdatedOldUserSubmitCount() {
    if (!_loadCurrentDayIndex() || kSubmitCountsUpdated.get())
        return;
    // Covers the days before today only. With _todayIndex 3, the counts 1, 0, 1, 1 become 3, 0, 3,
    // 1, and days 0 and 2 are not sent again.
    std::ranges::replace(std::span(_record->submitCounts).first(_todayIndex), 1, kEnoughSubmits);
    // Makes this a one-time step. Run again, it would take a real count of 1 for an old mark and
    // raise it to 3.
    kSubmitCountsUpdated.set(true);
    _saveToFile();
}

void GTUser::_initTodaySendCount() {
    _todaySendCount = kSendCountDay.get() == _todayIndex ? kSendCount.get() : 0;
    _saveTodaySendCount();
}

void GTUser::_saveTodaySendCount() const {
    kSendCountDay.set(_todayIndex);
    kSendCount.set(_todaySendCount);
}

void GTUser::_sendDataToServer() {
    // Refreshing and saving come before the throttle, so a call that is held back still keeps its
    // figures on the device.
    _checkUserTimeAndCount();
    _saveToFile();
    if (!_loadCurrentDayIndex() || !ServerSendController::getInstance()->isSendCheckOk(kThrottle))
        return;
    mirrorTotals();
    adsource::AdSourceUtils::getInstance()->requestAllSource();
    GorvanRetained::getInstance()->resetSendDay();
    GorvanRetained::getInstance()->handSendRequest();
    if (_isGTStatisticsUser())
        upload();
}

void GTUser::mirrorTotals() const {
    constexpr Family<Setting<int>, int> kMirror{"gtu2128919_r_%d"};
    kMirror(1).set(getUserTotalUseCount());
    kMirror(2).set(getUserTotalUseDays());
    // Stored as a float under the third key of an otherwise whole-number family. The cast comes
    // before the division, so 4990 thousandths give 4.99 and not 4.
    Setting<float>{kMirror(3).key}.set(static_cast<float>(thousandths(getUserTotalPaySum())) / 1000);
    kMirror(4).set(getUserTotalPayCount());
    kMirror(5).set(getUserTotalCostGems());
    kMirror(6).set(getUserTotalGotGems());
}

void GTUser::upload() {
    // The gap runs from the last acknowledged reply: after one at second 500, the next upload may
    // start at second 620. Day 0, or a run without an acknowledged reply so far, does not wait.
    if (_todayIndex > 0 && _acknowledgedSecond && secondOfRun() - *_acknowledgedSecond < kSecondsBetweenUploads)
        return;
    const std::vector<int> days = _takeSendDayIndex();
    const std::string payload = makePayload(*_record, days);
    if (payload == _acknowledgedPayload)
        return;
    // Holds copies of the day, the list and the payload, so the reply is booked against what was
    // sent even if the record has moved on since.
    const auto takeReply = [this, dayIndex = _todayIndex, days, payload](const std::string& reply) {
        if (!isAcknowledged(reply))
            return;
        _addSubmitCount(dayIndex, days);
        _acknowledgedPayload = payload;
        _acknowledgedSecond = secondOfRun();
        _saveToFile();
        ServerSendController::getInstance()->onSendSuccess(kThrottle);
    };
    GameToolNet::getInstance()->sendHttp(NET_ACT::DailyRecord, GameToolNet::encrypt(payload), takeReply);
}

std::vector<int> GTUser::_takeSendDayIndex() const {
    if (_todaySendCount >= kFullUploadsADay)
        return {_todayIndex};
    std::vector<int> days;
    // With today at 4 and counts of 3, 3, 1, 0, 0, days 2, 3 and 4 are sent. Today's own count is
    // not raised while it is today.
    for (int day = 0; day <= _todayIndex; ++day)
        if (_record->submitCounts[day] < kEnoughSubmits)
            days.push_back(day);
    return days;
}

void GTUser::_addSubmitCount(int dayIndex, const std::vector<int>& days) {
    // A reply that arrives after the day has changed counts for neither day; the past days it
    // carried will be sent again.
    if (dayIndex != _todayIndex)
        return;
    // Only the first acknowledged upload of a day raises the past days' counts, so reaching 3
    // takes three different days. This test must stay ahead of the increase below.
    if (_todaySendCount == 0)
        for (const int day : days)
            if (day != _todayIndex)
                increase(_record->submitCounts[day], 1);
    increase(_todaySendCount, 1);
    _saveTodaySendCount();
}

// Sends an empty body and hands the reply text on as it is; judging it is up to the callback.
void GTUser::neworkIsOk(const std::function<void(const std::string&)>& callback) {
    GameToolNet::getInstance()->sendHttp(NET_ACT::NetworkCheck, {}, callback);
}

} // namespace gtuser2
