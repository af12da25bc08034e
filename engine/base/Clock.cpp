/*
 * Gives wall, monotonic and processor time from the system's clocks or, after fix(), from a count
 * that moves only through advance(). wallShift is added to wall time in both modes and leaves the
 * other two alone.
 */
#include "engine/base/Clock.h"

#include <atomic>
#include <iomanip>
#include <sstream>

namespace engine {
namespace {

constinit std::atomic<bool> fixed = false;
constinit std::atomic<double> fixedStart = 0;
constinit std::atomic<double> fixedElapsed = 0;
constinit std::atomic<double> wallShift = 0;

/// `+=`, which a phone's standard library lacks.
void add(std::atomic<double>& sum, double seconds) {
    double before = sum;
    // A failed exchange loads the current value into before, so the next try adds to the fresh
    // sum.
    while (!sum.compare_exchange_weak(before, before + seconds)) {
    }
}

double secondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// The value itself is not used; the call makes monotonicSeconds() count from loading, not from its
// first caller.
[[maybe_unused]] const double startedAtLoad = Clock::monotonicSeconds();

} // namespace

double Clock::wallSeconds() {
    return (fixed ? fixedStart + fixedElapsed : secondsOf(CLOCK_REALTIME)) + wallShift;
}

double Clock::monotonicSeconds() {
    // This clock also counts the time the device spends asleep.
    static const double start = secondsOf(CLOCK_BOOTTIME);
    return fixed ? fixedElapsed.load() : secondsOf(CLOCK_BOOTTIME) - start;
}

int64_t Clock::processorTicks() {
    // Not std::clock(), which runs over after 36 minutes where a long has 32 bits.
    const double seconds = fixed ? fixedElapsed.load() : secondsOf(CLOCK_PROCESS_CPUTIME_ID);
    return static_cast<int64_t>(seconds * kProcessorTicksPerSecond);
}

std::tm Clock::localTime(std::time_t time) {
    std::tm parts{};
    localtime_r(&time, &parts);
    return parts;
}

std::tm Clock::utcTime(std::time_t time) {
    std::tm parts{};
    gmtime_r(&time, &parts);
    return parts;
}

std::time_t Clock::fromLocalTime(std::tm time) {
    return std::mktime(&time);
}

std::string Clock::formatTime(const char* pattern, const std::tm& time) {
    std::ostringstream text;
    // Keeps the names of days and months the same whatever the global locale is.
    text.imbue(std::locale::classic());
    text << std::put_time(&time, pattern);
    return text.str();
}

void Clock::fix(double wallSeconds) {
    // Elapsed time is taken off because wallSeconds() adds it again: after 5 seconds, fix(100)
    // stores 95 and the clock reads 100.
    fixedStart = wallSeconds - fixedElapsed;
    wallShift = 0;
    fixed = true;
}

bool Clock::isFixed() {
    return fixed;
}

void Clock::advance(double seconds) {
    if (fixed)
        add(fixedElapsed, seconds);
}

void Clock::shiftWall(double seconds) {
    add(wallShift, seconds);
}

} // namespace engine
