#pragma once

#include <cstdint>

namespace ad {

class ShowTime;

/// One condition of a page.
class AdChecker {
public:
    virtual ~AdChecker() = default;
    virtual bool check() const = 0;
};

/// The player has reached this level.
class AdLevelChecker : public AdChecker {
public:
    explicit AdLevelChecker(int level) : _level(level) {}
    bool check() const override;

private:
    int _level;
};

/// This day has come; day 1 is the 24 hours after the first launch.
class AdLaunchDayChecker : public AdChecker {
public:
    explicit AdLaunchDayChecker(int day) : _day(day) {}
    bool check() const override;

private:
    int _day;
};

/// So many seconds have passed since an ad was on screen.
class AdShowGapChecker : public AdChecker {
public:
    explicit AdShowGapChecker(std::int64_t seconds) : _gapMs(seconds * 1000) {}
    bool check() const override;

private:
    virtual const ShowTime& lastShow() const = 0;

    std::int64_t _gapMs;
};

class AdInterstitialShowGapChecker : public AdShowGapChecker {
    using AdShowGapChecker::AdShowGapChecker;
    const ShowTime& lastShow() const override;
};

class AdAnyAdShowGapChecker : public AdShowGapChecker {
    using AdShowGapChecker::AdShowGapChecker;
    const ShowTime& lastShow() const override;
};

} // namespace ad
