#pragma once

#include <functional>
#include <string>

namespace engine {

/// The device's vibration motor. Silent until it is enabled.
class Vibrator {
public:
    /// What shakes the device; handed in by the platform.
    struct Motor {
        std::function<void(int duration, int strength)> pulse;
        std::function<void(const std::string& name)> pattern;
    };

    static Vibrator* getInstance();

    void setMotor(Motor motor) { _motor = std::move(motor); }
    void setEnable(bool enabled) { _enabled = enabled; }

    void vibrate(int duration, int strength) const;
    void vibrate(const std::string& name) const;

private:
    Motor _motor;
    bool _enabled = false;
};

} // namespace engine
