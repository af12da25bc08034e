#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "java/standin/AdNetwork.h"
#include "tests/support/gorvan_sdk/Phone.h"

namespace support {

/// A phone in a country that needs no consent, with an ad configuration that the test puts together.
///
///     phone.addPool("interstitials", "admob", {{"i0", 1}, {"i1", 2}});
///     phone.addBidder("interstitials", "bigo", "bid");
///     phone.network.setDefault({.fills = true, .price = 3});
///     phone.startAds();
///
/// Every pool and bidder serves its format's pages: "banner", "After" and "OnResume", "LevelFail".
struct AdPhone : Phone {
    /// Ad ids with their eCPM.
    using Units = std::vector<std::pair<std::string, double>>;

    /// A call of the ad layer that names an ad id, such as "preload i0" or "bidNotifyWin bid 2.5".
    struct Call {
        double second;
        std::string text;
    };

    AdPhone();
    AdPhone(const AdPhone&) = delete;

    void addPool(const std::string& section, const std::string& name, const Units& units,
                 const std::string& strategy = "Static", const std::string& timing = "");
    void addBidder(const std::string& section, const std::string& platform, const std::string& adId);
    /// One rule set that always holds.
    void setRules(const std::string& actions) const;
    /// Switches these analytics events on.
    void activateEvents(const std::vector<std::string>& names) const;
    std::string adFile() const;
    /// Writes the files and starts the SDK, which reads them at once. The first cycle follows after 5 s.
    void startAds();
    /// The same, and lets that cycle end.
    void startAndLoad();

    /// Lets time pass in small frames, and returns the calls made meanwhile, timed from now.
    std::vector<Call> watch(double seconds);
    /// The texts alone.
    std::vector<std::string> callsWithin(double seconds);
    /// A report of the Java side, delivered.
    static void report(const std::string& native, const java::Arguments& arguments = {});

    static ad::AdUtils& ads() { return *ad::AdUtils::shared(); }
    static ad::AdUtilsInterstitial& interstitials() { return *ads().getInterstitialUtils(); }
    static ad::AdUtilsVideo& videos() { return *ads().getVideoUtils(); }
    static ad::AdUtilsBanner& banner() { return *ads().getBannerAdUtils(); }
    static ad::AdAdapter& unit(const std::string& adId);
    static ad::AdBidder& bidder(const std::string& adId);

    java::AdNetwork& network = *java::AdNetwork::getInstance();
    engine::Json::Object global{{"showGap", 0}, {"bci", 30}};
    /// Of every page.
    engine::Json::Object ctrl;
    /// By ad id: the least that a bidder may offer.
    engine::Json::Object bidderDefaults;

private:
    struct Section {
        engine::Json::Object pools;
        std::map<std::string, engine::Json::Object> bidders;
    };

    engine::Json sectionJson(const std::string& name, const std::vector<std::string>& pageNames) const;

    std::map<std::string, Section> _sections{{"banners", {}}, {"interstitials", {}}, {"videos", {}}};
    engine::Json::Object _prices;
};

/// The same calls in the same order, each within a few frames of its time.
void expectCalls(const std::vector<AdPhone::Call>& made, const std::vector<AdPhone::Call>& expected);

} // namespace support
