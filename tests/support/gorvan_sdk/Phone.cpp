/*
 * Puts the SDK on a phone whose time stands still until a test moves it. Construction fixes the
 * clock, starts the Java side on the data folder and then makes a fresh stage for the same time.
 * After that the calls go to the SDK singleton, with this object as its delegate.
 */
#include "tests/support/gorvan_sdk/Phone.h"

#include "engine/base/Clock.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"

using namespace engine;

namespace support {
namespace {

/// The Java side notes the time of the installation, so the clock is set before it starts.
const std::string& atTime(double wallSeconds, const std::string& dataFolder) {
    Clock::fix(wallSeconds);
    return dataFolder;
}

} // namespace

Phone::Phone() : Phone(FileUtils::getInstance()->makeTemporaryFolder(), kSomeNoon) {}

// The clock is fixed while the argument for java is evaluated, which is before the constructor of
// java runs; in the body it would come too late.
Phone::Phone(const std::string& dataFolder, double wallSeconds) : java(atTime(wallSeconds, dataFolder)) {
    freshStage(wallSeconds);
}

void Phone::configure(const std::string& section, const std::string& key, const std::string& value) {
    GorvanAppConfig::overrideSetting(section, key, value);
}

void Phone::startSdk(int levelType, int userGroup) {
    GorvanSdk::getInstance()->init(this, levelType, userGroup);
}

void Phone::leaveFor(double seconds) {
    GorvanSdk::getInstance()->enterBackground();
    // Time moves between the two calls, so the whole gap counts as time in the background.
    Clock::advance(seconds);
    GorvanSdk::getInstance()->enterForeground();
    GorvanSdk::getInstance()->becomeActive();
}

} // namespace support
