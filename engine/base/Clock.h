#pragma once

#include <cstdint>
#include <ctime>
#include <string>

namespace engine {

/// Every clock that the program reads. They are the machine's until `fix` hands them to the frames. Any thread.
class Clock {
public:
    static constexpr int64_t kProcessorTicksPerSecond = 1'000'000;

    /// Since 1970.
    static double wallSeconds();
    static int64_t wallMilliseconds() { return static_cast<int64_t>(wallSeconds() * 1000); }
    static int64_t now() { return static_cast<int64_t>(wallSeconds()); }
    /// Since the program started; never goes back, and runs on while the device sleeps.
    static double monotonicSeconds();
    static int64_t processorTicks();

    static std::tm localTime(std::time_t time);
    static std::tm utcTime(std::time_t time);
    static std::time_t fromLocalTime(std::tm time);
    /// `strftime` in the "C" locale.
    static std::string formatTime(const char* pattern, const std::tm& time);

    /// Stops all clocks, the wall clock at the given time. From now on only `advance` moves them.
    static void fix(double wallSeconds);
    static bool isFixed();
    /// Lets time pass on fixed clocks. The director calls it with every frame's time.
    static void advance(double seconds);
    /// Sets the wall clock forward or back, as a user can.
    static void shiftWall(double seconds);
};

} // namespace engine
