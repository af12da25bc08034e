#include "gorvan_sdk/GorVanClass/Store/FirstMoment.h"

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

namespace gorvan {
namespace {

/// Unparsed, since every reader asks while the clock is wrong.
bool hasLaterDays() {
    return Setting<std::string>{kPlayByLaunchDayKey}.get().find(',') != std::string::npos;
}

} // namespace

// One that lies ahead of now, but has later days on record, is right: it is today's clock that is behind. A clock that
// shows a time before this version has lost its own, and soon finds it again.
bool isFirstMoment(std::int64_t noted) {
    constexpr std::int64_t kOldestInstallation = 1'451'606'400;    // 1 January 2016.
    constexpr std::int64_t kFirstDayOfThisVersion = 1'735'689'600; // 1 January 2025.
    const std::int64_t now = engine::Clock::now();
    const bool mayBeRight = noted >= kOldestInstallation && (noted <= now || hasLaterDays());
    return noted == 0 || (!mayBeRight && now >= kFirstDayOfThisVersion);
}

} // namespace gorvan
