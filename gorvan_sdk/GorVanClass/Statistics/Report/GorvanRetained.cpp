/*
 * Keeps by UTC day how often and how long the game was used, and decides when a retention report
 * is due. Resuming first sends a due report or asks for the gateway's date, then opens a use;
 * pausing closes the use and then sends the report if it is still due. The stored send day ties
 * this together: an acknowledged report sets it to today, while a changed level type or spare sets
 * it to 0, so the next trigger sends again.
 */
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"

#include "engine/base/Log.h"
#include "engine/input/EventDispatcher.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/PlatformLong.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/NumberList.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <utility>

using namespace engine;
using namespace gorvan;

namespace {

constexpr int kIntSpares = 5;
constexpr int kStringSpares = 4;
// In seconds. A break of 120 still belongs to the same use; one of 121 counts as a new login.
constexpr int kLongestBreakInUse = 120;

const PlatformLong kSendDay{"ReturnIntervalSendDay2"};
const PlatformLong kLastLoginDay{"ReturnLastLoginDay"};
const PlatformLong kExitSecond{"ReturnExitGameSec"};
const PlatformValue<std::string> kReturnArray{"KIVReturnArray"};
const PlatformValue<int> kLastMarkedDay{"ReturnIntervalLoginDay2"};
const PlatformValue<int> kLevelType{"return_levelType"};
const PlatformValue<std::string> kIntSpareList{"KIVIntSpare"};
const StoredList<PlatformStore> kStringSpareList{"KIVStringSpare"};

// What earlier versions have left.
const PlatformValue<int> kOldFirstVersionCode{"ReturnFirstVersionCode"};
const PlatformLong kOldClientLoginDay{"ReturnClientLoginDay2"};
constexpr Family<PlatformValue<int>, int> kOldUseSeconds{"ReturnUseTime_%d"};
constexpr Family<PlatformValue<int>, int> kOldLogins{"ReturnLoginDay_%d"};
const PlatformValue<bool> kOldCountsTakenOver{"c999_ifod"};

int today() {
    return UtcDay::today().number;
}

} // namespace

// Text that does not parse leaves `counts` as it was, and the next `add` overwrites it. Empty text
// is normal on a new install, hence no warning.
void GorvanRetained::CountsByDay::load() {
    const std::string text = stored.get();
    std::string error;
    const Json parsed = Json::parse(text, &error);
    if (error.empty())
        counts = parsed.asObject();
    else if (!text.empty())
        log::warn("The stored history %s is damaged and starts anew", stored.key.c_str());
}

int GorvanRetained::CountsByDay::get(int day) const {
    const auto count = counts.find(std::to_string(day));
    return count == counts.end() ? 0 : count->second.asInt();
}

void GorvanRetained::CountsByDay::add(int day, int amount) {
    int count = get(day);
    increase(count, amount);
    counts[std::to_string(day)] = count;
    stored.set(Json(counts).dump(Json::Layout::Spaced));
}

void GorvanRetained::init() {
    initRetainedFromPlatformDataAndroid();
    _logins.load();
    _useSeconds.load();
    _totalMemory = GorvanPlatform::getTotalMemory();
    // Leaves a full list of ten words in the store, even when nothing was there.
    saveReturnArray(loadReturnArray());
    listenToJava();
}

void GorvanRetained::initRetainedFromPlatformDataAndroid() {
    // A code of 1 or more shows that an earlier version ran here, and its client day is then kept.
    // Otherwise `_oldClientLoginDay` stays empty and the second of the first launch decides.
    if (const int oldVersion = kOldFirstVersionCode.get(); oldVersion >= 1) {
        _firstVersionCode = oldVersion;
        _oldClientLoginDay = kOldClientLoginDay.get();
        if (!kOldCountsTakenOver.get())
            takeOverOldCounts();
    } else {
        _firstVersionCode = GorvanFile::getInstance()->getFirstVersionCode();
    }
    // Set on both paths, so later starts skip the 400 days of lookups.
    kOldCountsTakenOver.set(true);
}

void GorvanRetained::takeOverOldCounts() {
    constexpr int kOldDays = 400;
    // Covers today and the 399 days before it. Days without a count are left out, since `get`
    // answers 0 for them anyway.
    for (int day = today(); day > today() - kOldDays; --day) {
        if (const int seconds = kOldUseSeconds(day).get(); seconds >= 1)
            _useSeconds.counts[std::to_string(day)] = seconds;
        if (const int logins = kOldLogins(day).get(); logins >= 1)
            _logins.counts[std::to_string(day)] = logins;
    }
}

void GorvanRetained::listenToJava() {
    auto* events = EventDispatcher::getInstance();
    // The event carries a string, and a 1 in it means that the network is there.
    // `sendRequest(false)` leaves the send day alone, so the report stays due for the next resume
    // or pause.
    events->addCustomListener("NetworkOnChange", [this](const CustomEvent& event) {
        const auto* isAvailable = static_cast<const std::string*>(event.userData);
        if (isAvailable && string2Int(*isAvailable) == 1 && isIntervalSendDayFinished())
            sendRequest(false);
    });
    events->addCustomListener("resetSendDay", [this](const CustomEvent&) { resetSendDay(); });
    events->addCustomListener("handSendRequest", [this](const CustomEvent&) { handSendRequest(); });
    events->addCustomListener("resetSendDayAndhandSendRequest", [this](const CustomEvent&) {
        // Without the reset, a report acknowledged today would make the next call do nothing.
        resetSendDay();
        handSendRequest();
    });
}

void GorvanRetained::applicationOnResume() {
    if (isIntervalSendDayFinished())
        getServerLoginDate() != 0 ? sendRequest(true) : saveTimeForServer();
    enterGame();
}

// A use that runs past midnight UTC makes the report due again, and it can go out here: opened at
// 23:50 and left at 00:10, say.
void GorvanRetained::applicationOnPause() {
    exitGame();
    handSendRequest();
}

void GorvanRetained::enterGame() {
    _enterSecond = secondOfRun();
    // The first start has no earlier day to report. Later the last day moves on only when the
    // gateway acknowledges the daily request, so each resume until then tries again.
    if (const int lastDay = getLastLoginDay(); lastDay == 0)
        setLastLoginDay(today());
    else if (lastDay != today())
        sendEverydayRequest();
    if (secondsSince(kExitSecond.get()) > kLongestBreakInUse)
        addLoginNumForDay(today());
}

// All of a use goes to the day on which it ends.
void GorvanRetained::exitGame() {
    kExitSecond.set(getTime());
    // Without an `enterGame` before it the length is 0. Lengths of 0 or less, or of a full day and
    // more, are dropped.
    const int seconds = _enterSecond ? secondOfRun() - *_enterSecond : 0;
    if (seconds > 0 && seconds < kSecondsPerDay)
        addUseSecForDay(today(), seconds);
}

int GorvanRetained::getLastLoginDay() const {
    return kLastLoginDay.get();
}

void GorvanRetained::setLastLoginDay(int day) {
    kLastLoginDay.set(day);
}

bool GorvanRetained::isIntervalSendDayFinished() const {
    // Any other day counts, not just an earlier one, so a clock set back does not block the
    // report.
    return getSendDay() != today();
}

int GorvanRetained::getSendDay() const {
    return kSendDay.get();
}

void GorvanRetained::setSendDay() {
    kSendDay.set(today());
}

void GorvanRetained::resetSendDay() {
    kSendDay.set(0);
}

void GorvanRetained::handSendRequest() {
    if (isIntervalSendDayFinished())
        sendRequest(true);
}

int GorvanRetained::getClientLoginDay() const {
    return _oldClientLoginDay.value_or(UtcDay::at(GorvanFile::getInstance()->getFirstLaunchSec()).number);
}

int GorvanRetained::getCurIntervalLoginDay() const {
    // Gives 0 on the first day, when that day is unknown, and when the clock stands before it.
    return getClientLoginDay() == 0 ? 0 : std::max(getIntervalLoginDayForDay(today()), 0);
}

int GorvanRetained::getIntervalLoginDayForDay(int day) const {
    return truncated(static_cast<double>(day) - getClientLoginDay());
}

GorvanRetained::ReturnArray GorvanRetained::loadReturnArray() {
    return numberlist::parse<std::tuple_size_v<ReturnArray>>(kReturnArray.get());
}

void GorvanRetained::saveReturnArray(const ReturnArray& words) {
    kReturnArray.set(numberlist::join(words));
}

// The last bit stands for every later day too.
void GorvanRetained::createReturnArray() {
    constexpr int kWordBits = 32;
    // Ten words of 32 bits hold 320 days; day 321 and later count as 320.
    const int day = std::min<int>(getCurIntervalLoginDay(), std::tuple_size_v<ReturnArray> * kWordBits);
    // Each day is marked once, and the shift below needs a day of at least 1.
    if (day <= kLastMarkedDay.get())
        return;
    ReturnArray words = loadReturnArray();
    // Day 40 sets bit 7 of word 1. Day 32 sets the sign bit of word 0, so stored words can be
    // negative.
    words[(day - 1) / kWordBits] |= 1 << (day - 1) % kWordBits;
    saveReturnArray(words);
    kLastMarkedDay.set(day);
}

int GorvanRetained::getLevelType() const {
    return kLevelType.get();
}

void GorvanRetained::setLevelType(int levelType) {
    // An unchanged value returns early, so repeated calls do not make the report due again on the
    // same day.
    if (levelType == getLevelType())
        return;
    kLevelType.set(levelType);
    resetSendDay();
}

int GorvanRetained::getIntSpare(int index) const {
    return index >= 0 && index < kIntSpares ? numberlist::parse<kIntSpares>(kIntSpareList.get())[index] : -1;
}

void GorvanRetained::setIntSpare(int index, int value) {
    if (index < 0 || index >= kIntSpares)
        return QZASSERT(false, "setIntSpare (index) 不在数组范围内!!!");
    auto spares = numberlist::parse<kIntSpares>(kIntSpareList.get());
    if (std::exchange(spares[index], value) == value)
        return;
    kIntSpareList.set(numberlist::join(spares));
    resetSendDay();
}

void GorvanRetained::setStringSpare(int index, const std::string& text) {
    if (index < 0 || index >= kStringSpares)
        return QZASSERT(false, "setStringSpare index 不在数组范围内!!!");
    const Json stored = kStringSpareList.get();
    if (stored[index].asString() == text)
        return;
    // All four places are written again, so the list stays complete however short the stored one
    // was.
    Json::Array spares;
    for (int place = 0; place < kStringSpares; ++place)
        spares.emplace_back(place == index ? text : stored[place].asString());
    kStringSpareList.set(std::move(spares));
    resetSendDay();
}
