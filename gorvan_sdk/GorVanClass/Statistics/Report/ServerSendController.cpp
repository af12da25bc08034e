/*
 * Decides whether a report may go out now, from the time of its last success and the age of the
 * install. The times live in memory only, so the first upload of each run is not held back.
 */
#include "gorvan_sdk/GorVanClass/Statistics/Report/ServerSendController.h"

#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

namespace {

constexpr int kFirstThrottledDay = 3;
constexpr int kFirstSlowDay = 6;
constexpr int kThrottledGap = 300;
constexpr int kSlowGap = 600;

} // namespace

bool ServerSendController::isSendCheckOk(SERVER_TYPE type) const {
    const int firstLaunch = GorvanFile::getInstance()->getFirstLaunchSec();
    return !_lastSendSec.contains(type) ||
           isSendCheckOk(_lastSendSec.at(type), firstLaunch, gorvan::UtcDay::at(firstLaunch).number, getTime());
}

bool ServerSendController::isSendCheckOk(int lastSendSec, int, int firstLaunchDay, int nowSec) const {
    if (lastSendSec == 0)
        return true;
    const int day = gorvan::UtcDay::at(nowSec).number - firstLaunchDay;
    // Days 0 to 2 have no gap; days 3 to 5 use 300 seconds and later ones 600. A clock before the
    // day of the first launch blocks the upload.
    if (day < kFirstThrottledDay)
        return day >= 0;
    return gorvan::isDueAgain(lastSendSec, day < kFirstSlowDay ? kThrottledGap : kSlowGap, nowSec);
}

void ServerSendController::onSendSuccess(SERVER_TYPE type) {
    _lastSendSec[type] = getTime();
}

void ServerSendController::resetAllOnPause() {
    if (!ad::AdUtils::shared()->getAdShowing())
        _lastSendSec.clear();
}
