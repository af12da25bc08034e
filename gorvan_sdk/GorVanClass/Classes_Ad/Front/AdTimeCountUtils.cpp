/*
 * Adds up foreground seconds across runs by closing a segment at each pause and storing the new
 * total. The current time is that total plus the open segment. Level times and the Facebook mark
 * are differences between two such readings, so time in the background does not count in them.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdTimeCountUtils.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <utility>

namespace ad {
namespace {

const gorvan::Setting<int> kTotal{"AdTimeCountUtils_InGameTimeTotal_savekey", -1};

} // namespace

void AdTimeCountUtils::onAppPause() {
    addInGameTimeTotal(secondNow() - _segmentStart);
    // The segment starts afresh so that a second pause without a resume adds only the seconds
    // since this one.
    setInGameTimeStart();
    _isPaused = true;
}

void AdTimeCountUtils::onAppResume() {
    // With a pause at second 100 and a resume at 160, a pause at 190 adds 30 seconds.
    if (std::exchange(_isPaused, false))
        setInGameTimeStart();
}

void AdTimeCountUtils::addInGameTimeTotal(std::int64_t seconds) {
    _total = getInGameTimeTotal() + seconds;
    kTotal.set(static_cast<int>(*_total));
}

std::int64_t AdTimeCountUtils::getInGameTimeTotal() const {
    // The stored default of -1 reads as 0.
    return std::max<std::int64_t>(_total ? *_total : kTotal.get(), 0);
}

std::int64_t AdTimeCountUtils::getInGameTimeTotalNow() const {
    return getInGameTimeTotal() + secondNow() - _segmentStart;
}

void AdTimeCountUtils::countLevelStartTime() {
    constexpr int kOnlyLookedAt = 5;
    const auto seconds = static_cast<int>(getInGameTimeTotalNow() - _levelStart);
    if (seconds > kOnlyLookedAt)
        _lastLevelTime = seconds;
    else if (seconds < 0)
        kivAnalytics::KivGoogleAnalytics::getInstance()->onFacebookBannerBid(static_cast<int>(_levelStart), seconds);
}

void AdTimeCountUtils::setFacebookShowTime(bool on) {
    _facebookShowMark = on ? std::optional(getInGameTimeTotalNow()) : std::nullopt;
}

int AdTimeCountUtils::getFacebookShowTime() const {
    constexpr int kNever = 9999999;
    return _facebookShowMark ? static_cast<int>(getInGameTimeTotalNow() - *_facebookShowMark) : kNever;
}

} // namespace ad
