/*
 * Keeps the numbered counters in maps backed by stored settings: the init methods load the keys
 * that the event file names, and the setters write map and setting together. An impression passes
 * through _addUserOldTotalWorth, which weights its price for each worth key in memory, adds that
 * to the key's total and lets _rangeByTotalSentWorth decide how much joins the unsent worth. Worth
 * is held as eCPM throughout and converted only where a method speaks of dollars.
 */
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace gorvan;

namespace ad::event {
namespace {

const Family<Setting<float>, int> kTotalSentWorth{"adwedu_total_send_worth_%d"};
const Family<Setting<float>, int> kSentWorthLevel{"adwedu_sended_worth_level_%d"};
const Family<Setting<int>, int, int> kCopied{"isHaveCopyWorthKey%dTo%d"};

/// These were once single values, so key 0 has no number and key 1 is the second.
std::string _getRenameIntKey(const std::string& base, int key) {
    // Key 1 gives base + "2". The sum is made in 64 bits so that the largest int does not
    // overflow.
    return key == 0 ? base : base + std::to_string(std::int64_t{key} + 1);
}

Setting<int> storedStamp(int key) {
    return {_getRenameIntKey("oldInGameTotalTimeName", key)};
}

Setting<float> storedWorth(int key) {
    return {_getRenameIntKey("adwdu_213_oldTotal", key)};
}

float valueOrZero(const std::map<int, float>& values, int key) {
    const auto entry = values.find(key);
    return entry == values.end() ? 0 : entry->second;
}

void reportUnless(bool isKnownKey) {
    if (!isKnownKey)
        QZASSERT(false, "不存在的 key!");
}

} // namespace

void AdWorthEventDataUtils::initAllTimeKey(const std::set<int>& keys) {
    for (const int key : keys)
        _timeStamps[key] = storedStamp(key).get();
}

void AdWorthEventDataUtils::initAllWorthKey(const std::set<int>& keys) {
    for (const int key : keys) {
        _unsentWorth[key] = storedWorth(key).get();
        _totalSentWorth[key] = kTotalSentWorth(key).get();
    }
}

// The weight types have to go as well, since createWorthRightType keeps the first definition of a
// name and would ignore a changed one on the next read.
void AdWorthEventDataUtils::clearAllKeysWhenRestart() {
    clearTimeKey();
    clearWorthKey();
    _weightTypes.clear();
    _totalSentRanges.clear();
}

int AdWorthEventDataUtils::getLastTimeStampSec(int key) {
    reportUnless(_timeStamps.contains(key));
    // Reading an unknown key also adds it to the map with a stamp of 0, so it is reported only the
    // first time.
    return _timeStamps[key];
}

void AdWorthEventDataUtils::updateTimeStampSec(int key, int seconds) {
    if (key >= 0)
        storedStamp(key).set(_timeStamps[key] = seconds);
}

float AdWorthEventDataUtils::getUnsendWorthUSD(int key) const {
    reportUnless(_unsentWorth.contains(key));
    return valueOrZero(_unsentWorth, key) / kWorthPerDollar;
}

// A key that is new to the map joins it here and gathers impressions from then on. Load its total
// first, or _addUserOldTotalWorth starts from 0 and overwrites the stored total.
void AdWorthEventDataUtils::setUnsentWorth(int key, float worth) {
    if (key >= 0)
        storedWorth(key).set(_unsentWorth[key] = worth);
}

void AdWorthEventDataUtils::updataUnsendWorthUSD(int key, float usd) {
    setUnsentWorth(key, usd * kWorthPerDollar);
}

void AdWorthEventDataUtils::updataWorthMinusIntervalUSD(int key, float usd) {
    // With 2500 unsent and an interval of 1 dollar, 1500 remains, so the surplus counts towards
    // the next sending.
    setUnsentWorth(key, std::fma(usd, -kWorthPerDollar, valueOrZero(_unsentWorth, key)));
}

// This is the sum of eCPMs, not dollars, unlike getUnsendWorthUSD.
float AdWorthEventDataUtils::getTotalWorth(int key) const {
    return valueOrZero(_totalSentWorth, key);
}

void AdWorthEventDataUtils::initV3SendedWorthLevel(int key) {
    _sentWorthLevels[key] = kSentWorthLevel(key).get();
}

float AdWorthEventDataUtils::getV3SendedWorthLevel(int key) const {
    return valueOrZero(_sentWorthLevels, key);
}

void AdWorthEventDataUtils::setV3SendedWorthLevel(int key, float level) {
    kSentWorthLevel(key).set(_sentWorthLevels[key] = level);
}

void AdWorthEventDataUtils::_addUserOldTotalWorth(float price) {
    constexpr int kKeyInTheUsersRecord = 393;
    constexpr int kItsPlaceThere = 24;
    for (const auto& [key, unsent] : _unsentWorth) {
        const float weighted = _weightTheWorth(key, price);
        const float oldTotal = getTotalWorth(key);
        const float newTotal = _totalSentWorth[key] = oldTotal + weighted;
        kTotalSentWorth(key).set(newTotal);
        if (key == kKeyInTheUsersRecord)
            gtuser2::GTUser::getInstance()->QZInternalsetCustomInt(kItsPlaceThere, truncated(newTotal));
        // The key is already in the map, so this write inserts nothing and the loop stays valid.
        // The total above takes the full weighted worth even when the range lets none of it
        // through here.
        setUnsentWorth(key, unsent + _rangeByTotalSentWorth(key, weighted, oldTotal, newTotal));
    }
}

// Take a range of 1 to 3 dollars, so 1000 to 3000. Going from 900 to 1100 counts all 1100, from
// 2900 to 3100 counts 100, and from 900 straight to 3500 counts 3000.
float AdWorthEventDataUtils::_rangeByTotalSentWorth(int key, float worth, float oldTotal, float newTotal) const {
    const auto range = _totalSentRanges.find(key);
    if (range == _totalSentRanges.end())
        return worth;
    const float lower = range->second.lower * kWorthPerDollar;
    const float upper = range->second.upper * kWorthPerDollar;
    if (newTotal < lower)
        return 0;
    // On entering the range, all that has gathered below it counts too.
    const float counted = oldTotal < lower ? std::min(upper, newTotal) : newTotal <= upper ? worth : upper - oldTotal;
    // Once the old total is past the upper bound the difference is negative, and without this it
    // would eat into the unsent worth.
    return std::max(counted, 0.0f);
}

// Replaces whatever the target held and leaves the source as it is. The flag belongs to this pair
// in this direction and is set after the copy, so an interrupted copy is made again.
void AdWorthEventDataUtils::_copyWorthKeyToNewKeyWorkOnlyOnce(int source, int target) {
    if (kCopied(source, target).get() == 1)
        return;
    setUnsentWorth(target, std::trunc(storedWorth(source).get()));
    kCopied(source, target).set(1);
}

} // namespace ad::event
