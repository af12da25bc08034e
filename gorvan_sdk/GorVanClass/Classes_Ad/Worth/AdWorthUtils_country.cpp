/*
 * Finds out the user's country and passes it on. The sources at hand are tried first; only if none
 * offers a new code is the server asked, whose answer is stored and then read back through _init()
 * like the other sources. A change is told to the log, the analytics and the price service before
 * a waiting callback hears of it.
 */
#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Fetch.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <utility>

using namespace engine;
using namespace gorvan;

namespace ad {
namespace {

const Setting<std::string> kCountryByIp{"awu_2oi2_ci1"};
// Only others write these two: an older version, a hot update, the Java side.
const Setting<std::string> kSecondCountry{"awu_2oi2_ci2"};
const Setting<std::string> kThirdCountry{"awu_2oi2_ci3"};

constexpr std::size_t kLongestCode = 3;
constexpr double kPauseAfterFailure = 30;

} // namespace

std::string AdWorthUtils::getUserCountry() {
    if (_country.empty())
        _readCountry();
    return _country;
}

void AdWorthUtils::getCountry(std::function<void(const std::string&)> callback) {
    if (!_country.empty())
        return callback(_country);
    // Stored before reading, because _readCountry() may find a country at once and the answer goes
    // out through `_onCountry`.
    _onCountry = std::move(callback);
    _readCountry();
}

void AdWorthUtils::_readCountry() {
    for (const std::string& candidate : {adsource::AdSourceUtils::getInstance()->getCountryCode(), kCountryByIp.get(),
                                         kSecondCountry.get(), kThirdCountry.get()})
        if (!candidate.empty() && candidate != _country)
            return _onCountryReallyChanged(candidate);
    // Also reached when a country is held and no source names a different one.
    _getCountryFromIp1();
}

void AdWorthUtils::_onCountryReallyChanged(const std::string& country) {
    _country = country;
    AdWorthLogSender::getInstance()->onAdWorthCountryGot(country);
    kivAnalytics::KivGoogleAnalytics::getInstance()->onAdWorthCountryGot(country);
    readEcpmFromServer();
    // Emptied before the call, so that a callback is answered only once and may itself ask again.
    if (const auto waiting = std::exchange(_onCountry, nullptr))
        waiting(country);
}

// While the country is unknown, every look at a unit or a price leads here.
void AdWorthUtils::_getCountryFromIp1() {
    if (Clock::monotonicSeconds() < _nextCountryRequest)
        return;
    _nextCountryRequest = std::numeric_limits<double>::infinity(); // One at a time.
    // After a failure at 100 seconds on the clock, the next request may go out from 130 on.
    const auto pause = [this] { _nextCountryRequest = Clock::monotonicSeconds() + kPauseAfterFailure; };
    const auto takeCode = [=, this](const std::string& code) {
        // A body longer than a code, such as an error page, counts as a failure and is not stored.
        if (code.empty() || code.size() > kLongestCode)
            return pause();
        _nextCountryRequest = 0;
        kCountryByIp.set(code);
        if (code != _country)
            _init();
    };
    fetch(Deployment::getInstance()->hosts[Gateway::AdsAccount], "/adsaccount/www/getCountry.php", takeCode, pause);
}

} // namespace ad
