/*
 * Hands out the advertising id and the referrer level, at once when they are there and otherwise
 * through a poll each second. Callers who have to wait share one queue and one poll per value, and
 * all are served when it arrives. The poll counters are not reset, so the limits hold for the
 * whole run.
 */
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"

#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <utility>

using namespace engine;

namespace {

/// The Java side writes it.
const gorvan::Setting<std::string> kAdvertisingId{"adsource_idfa_real"};

constexpr Timing kPoll = Timing::every(1);
// For the whole run: once they are used up, each new wait gets a single poll.
constexpr int kMostIdPolls = 30;
constexpr int kMostReferrerPolls = 10;

} // namespace

std::string IDFATool::getIDFAForUnity() const {
    return kAdvertisingId.get();
}

void IDFATool::getIdfa(IdCallback callback) {
    if (const std::string id = getIDFAForUnity(); !id.empty())
        return callback(id);
    _idWaiters.push_back(std::move(callback));
    Scheduler::getInstance()->schedule(this, &IDFATool::check, kPoll);
}

void IDFATool::check(float) {
    const std::string id = getIDFAForUnity();
    // At the 30th empty poll the timer stops, but the waiters stay queued, so a poll started by a
    // later wait can still serve them.
    if (id.empty() && ++_idPolls < kMostIdPolls)
        return;
    Scheduler::getInstance()->unschedule(this, &IDFATool::check);
    // The queue is emptied before the calls, so a waiter may ask again without changing the list
    // being walked.
    if (!id.empty())
        for (const IdCallback& waiter : std::exchange(_idWaiters, {}))
            waiter(id);
}

int IDFATool::getReferrerMaxLevelSync() const {
    return GorvanPlatform::getReferrerMaxLevel();
}

void IDFATool::getReferrerMaxLevel(LevelCallback callback) {
    if (const int level = getReferrerMaxLevelSync(); level >= 0)
        return callback(level);
    _referrerWaiters.push_back(std::move(callback));
    Scheduler::getInstance()->schedule(this, &IDFATool::checkReferrer, kPoll);
}

void IDFATool::checkReferrer(float) {
    // Any negative level becomes -1, the one value that tells waiters there is none.
    const int level = std::max(getReferrerMaxLevelSync(), -1);
    if (level < 0 && ++_referrerPolls < kMostReferrerPolls)
        return;
    Scheduler::getInstance()->unschedule(this, &IDFATool::checkReferrer);
    for (const LevelCallback& waiter : std::exchange(_referrerWaiters, {}))
        waiter(level);
}
