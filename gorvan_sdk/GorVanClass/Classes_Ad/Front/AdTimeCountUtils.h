#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdClock.h"

#include <memory>
#include <optional>

namespace ad {

/// Counts in-game seconds: those with the app in the foreground, over all runs.
class AdTimeCountUtils : public gorvan::Singleton<AdTimeCountUtils> {
public:
    void onAppPause();
    void onAppResume();

    void setInGameTimeStart() { _segmentStart = secondNow(); }
    void addInGameTimeTotal(std::int64_t seconds);
    /// Up to the last pause.
    std::int64_t getInGameTimeTotal() const;
    std::int64_t getInGameTimeTotalNow() const;

    void setLevelStartTime() { _levelStart = getInGameTimeTotalNow(); }
    /// At the end of a level.
    void countLevelStartTime();

    void setFacebookShowTime(bool on);

    // For callers outside this repository.
    /// The next one counts afresh from what is stored.
    static void destroyInstance() {
        std::destroy_at(getInstance());
        std::construct_at(getInstance());
    }
    /// Of the last level that was really played; a guess before the first.
    int getLastLevelTime() const { return _lastLevelTime; }
    /// Seconds since that was switched on; very many while it is off.
    int getFacebookShowTime() const;

private:
    std::int64_t _levelStart = 0;
    int _lastLevelTime = 30;
    std::optional<std::int64_t> _facebookShowMark;
    std::optional<std::int64_t> _total;
    std::int64_t _segmentStart = secondNow();
    bool _isPaused = false;
};

} // namespace ad
