// The values whose meaning is the game's: custom integers, the dictionary and the debug text.

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

#include <algorithm>

using engine::Scheduler;
using engine::Timing;

namespace gtuser2 {
namespace {

constexpr char kBadSlot[] = "CustomInt位置不合法";
constexpr char kUseCountTimer[] = "log_custom_for_gt_use_count";
// Lies within 20 to 40, so it has to be written through QZInternalsetCustomInt; setCustomInt would
// trip its assert on it.
constexpr int kUseCountSlot = 22;

/// More are accepted than the record has room for.
bool isAccepted(int index) {
    return index >= 3 && index <= 300;
}

bool belongsToSdk(int index) {
    return index >= 20 && index <= 40;
}

void assertBelongsToGame(int index) {
    QZASSERT(isAccepted(index), kBadSlot);
    QZASSERT(!belongsToSdk(index), "不要使用QZ内部CustomInt位置");
}

bool isFirstDayOfInstall() {
    // Counts elapsed hours, not calendar days: after an install at 22:00, noon of the next day is
    // 14 hours on and still belongs to the first day.
    return (getTime() - GorvanFile::getInstance()->getFirstInstallTime()) / 3600 <= 23;
}

std::string withoutQuotes(const std::string& text) {
    QZASSERT(text.find('\'') == std::string::npos, "不可以包含特殊字符【'】");
    // Matters where the assert does not stop the program: the text is then still stored, but with
    // the quotes taken out.
    return GTReplace(text, "'", "");
}

} // namespace

int GTUser::getCustomInt(int index) const {
    // A number without a slot reads as 0, just like a slot that holds 0.
    return GTDataUser::isSlot(index) ? _record->customInts[index] : 0;
}

// Returns false only when there is no current day. A number without a slot still counts as a login
// and returns true, but changes no slot.
bool GTUser::storeCustomInt(int index, int value) {
    GTDataDay* day = today();
    if (!day)
        return false;
    day->loginGame();
    if (GTDataUser::isSlot(index))
        _record->customInts[index] = value;
    return true;
}

void GTUser::setCustomInt(int index, int value) {
    assertBelongsToGame(index);
    if (isAccepted(index) && storeCustomInt(index, value))
        _sendDataToServer();
}

void GTUser::QZInternalsetCustomInt(int index, int value) {
    QZASSERT(belongsToSdk(index), kBadSlot);
    if (isAccepted(index) && storeCustomInt(index, value))
        _sendDataToServer();
}

// Starts no upload; the value leaves with the next call that reaches _sendDataToServer.
void GTUser::setCustomIntAndNoAtOnceSendToServer(int index, int value) {
    assertBelongsToGame(index);
    if (isAccepted(index))
        storeCustomInt(index, value);
}

void GTUser::customInt(int index, int value) {
    QZASSERT(GTDataUser::isSlot(index), "index的范围为【】");
    if (storeCustomInt(index, value))
        _sendDataToServer();
}

// Writes back through setCustomInt, so the asserts on the game's range and the upload apply here
// too.
void GTUser::addToCustomInt(int index, int amount) {
    int value = getCustomInt(index);
    gorvan::increase(value, amount);
    setCustomInt(index, value);
}

void GTUser::setCustomIntSoon(int index, int value) {
    constexpr float kOneFrame = 0.016f;
    // The value is in the record at once. Only the upload waits for the timer, one frame later.
    if (storeCustomInt(index, value))
        Scheduler::getInstance()->schedule(this, &GTUser::timerCallback, Timing::once(kOneFrame));
}

void GTUser::timerCallback(float) {
    packToServer();
}

void GTUser::_testSendCustomIntForGameCount() {
    if (!GorvanAppConfig::getInstance()->isTestOpen(kUseCountTimer, true) || !isFirstDayOfInstall())
        return;
    // Tests the day again on each tick, because a run can outlast the first day. The timer then
    // ends itself, under the same name it was scheduled with.
    const auto noteUseCount = [this](float) {
        if (isFirstDayOfInstall())
            QZInternalsetCustomInt(kUseCountSlot, getUserTotalUseCount());
        else
            Scheduler::getInstance()->unschedule(this, kUseCountTimer);
    };
    Scheduler::getInstance()->schedule(this, kUseCountTimer, noteUseCount, Timing::every(60));
}

int GTUser::getCustomIntDic(int key, int fallback) {
    // The load has to come first, since the record is read only if it succeeds. A key stored with
    // 0 gives 0, not the fallback.
    return _loadCurrentDayIndex() && _record->dictionary.contains(key) ? _record->dictionary.at(key) : fallback;
}

void GTUser::updateCustomIntDic(int key, int value, bool persist) {
    GTDataDay* day = today();
    if (!day)
        return;
    day->loginGame();
    _record->dictionary[key] = value;
    if (persist)
        _sendDataToServer();
}

void GTUser::updateCustomIntDic(const std::map<int, int>& entries) {
    // all_of is also true for an empty map, so a map that is empty or holds only zeros causes no
    // upload.
    if (!_loadCurrentDayIndex() || std::ranges::all_of(entries, [](const auto& entry) { return entry.second == 0; }))
        return;
    // Zeros are skipped and leave an older value standing: {5: 0, 7: 3} writes key 7 only. Passing
    // false for persist lets the whole map go out in the single upload below.
    for (const auto& [key, value] : entries)
        if (value != 0)
            updateCustomIntDic(key, value, false);
    _sendDataToServer();
}

void GTUser::dbgInfo(const std::string& text) {
    if (!_loadCurrentDayIndex())
        return;
    _record->debugText.clear();
    appendDbgInfo(text);
}

void GTUser::appendDbgInfo(const std::string& text) {
    _record->debugText += withoutQuotes(text);
    _sendDataToServer();
}

} // namespace gtuser2
