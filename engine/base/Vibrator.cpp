/*
 * Passes vibration requests on to the motor functions handed in, and drops them while disabled or
 * while the function is not set.
 */
#include "engine/base/Vibrator.h"

namespace engine {

Vibrator* Vibrator::getInstance() {
    static auto* instance = new Vibrator;
    return instance;
}

void Vibrator::vibrate(int duration, int strength) const {
    if (_enabled && _motor.pulse)
        _motor.pulse(duration, strength);
}

void Vibrator::vibrate(const std::string& name) const {
    if (_enabled && _motor.pattern)
        _motor.pattern(name);
}

} // namespace engine
