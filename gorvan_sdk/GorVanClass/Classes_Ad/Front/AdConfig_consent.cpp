/*
 * Settles whether the player must be asked for consent before ads start. Once initGDPR has set the
 * lowest level and the consent platform, autoCheckPrivacyBanner weighs country and level, and
 * requestPrivacyBanner hands the result to AdPlatformUtils. The path ends in
 * updateGDPRConsentCallBack, which marks consent as settled and lets AdUtils go on. Two shared
 * flags tell a request that has been made from one that has been settled.
 */
#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdPlatformUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"

using namespace engine;

namespace ad {
namespace {

constexpr float kCountryWait = 10;
constexpr float kAnswerWait = 180;

} // namespace

bool AdConfig::isEUCountry(const std::string& code) {
    static const std::set<std::string_view> kCodes{"AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI",
                                                   "FR", "GB", "GR", "HR", "HU", "IE", "IT", "LT", "LU", "LV",
                                                   "MT", "NL", "PL", "PT", "RO", "SE", "SI", "SK"};
    return kCodes.contains(code);
}

bool AdConfig::shouldShowGDPR() {
    return needsGDPRConsent(AdWorthUtils::getInstance()->getUserCountry());
}

void AdConfig::initGDPR() {
    const auto* app = GorvanAppConfig::getInstance();
    _minBannerLevel = gorvan::truncated(static_cast<double>(app->getGDPRMinLevel()));
    _privacyBannerChecked = false;
    AdPlatformUtils::initGDPRCMP(app->getUsercentricsRulesetID());
}

void AdConfig::autoCheckPrivacyBanner(int level) {
    if (_privacyBannerRequested || _privacyBannerChecked)
        return;
    auto* worth = AdWorthUtils::getInstance();
    // A known country without a consent rule is handled at any level: "US" passes here even at
    // level 0. An empty name means the country is still unknown, so it goes on to the lookup.
    if (const std::string country = worth->getUserCountry(); !country.empty() && !needsGDPRConsent(country))
        return AdPlatformUtils::autoShowPrivacyBanner(false);
    if (level < _minBannerLevel)
        return;

    worth->getCountry([](const std::string& country) { requestPrivacyBanner(needsGDPRConsent(country)); });
    // The ads wait neither for a country that is never named nor for an answer that is never given.
    const auto withoutCountry = [](float) {
        if (!_privacyBannerRequested)
            requestPrivacyBanner(false);
    };
    // An earlier request does not stop this one; only settled consent does, in
    // requestPrivacyBanner. So a banner left unanswered for 180 seconds is followed by a request
    // that needs no consent.
    const auto withoutAnswer = [](float) { requestPrivacyBanner(false); };
    auto* scheduler = Scheduler::getInstance();
    scheduler->schedule(&_privacyBannerChecked, "getCountryTimeoutCheck", withoutCountry, Timing::once(kCountryWait));
    scheduler->schedule(&_privacyBannerChecked, "autoCheckPrivacyBanner", withoutAnswer, Timing::once(kAnswerWait));
}

// A country that arrives after the ten seconds still gets through here, as long as consent is not
// settled.
void AdConfig::requestPrivacyBanner(bool needed) {
    if (_privacyBannerChecked)
        return;
    _privacyBannerRequested = true;
    AdPlatformUtils::autoShowPrivacyBanner(needed);
}

void AdConfig::manualShowGDPRBanner() {
    AdPlatformUtils::manualShowGDPRBanner();
}

void AdConfig::updateGDPRConsentCallBack() {
    _privacyBannerChecked = true;
    AdUtils::shared()->passGDPRCheck();
    adsource::AdSourceUtils::getInstance()->callGoogleS2SAPI();
}

} // namespace ad
