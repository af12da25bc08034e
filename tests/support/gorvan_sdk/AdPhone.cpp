/*
 * Builds the ad configuration of a test, starts the SDK on it and turns the calls that reach the
 * Java side into short texts. Pools, bidders and prices gather in memory until `startAds` writes
 * them as files, so they must be complete by then. After that, `watch` runs frames and collects
 * the calls with their times, and `report` plays the Java side's answers. `expectCalls` compares
 * what was collected with what a test expects.
 */
#include "tests/support/gorvan_sdk/AdPhone.h"

#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBidderFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <gtest/gtest.h>

using namespace engine;

namespace support {
namespace {

// These carry a number as second argument, which becomes part of the text.
const std::set<std::string> kPricedCalls{"bidQueryPrice", "bidNotifyWin", "bidNotifyLoss"};
const std::set<std::string> kPlainCalls{"preload", "show", "showBanner", "hideBanner", "destructCallback"};

// The Java side lists the method names in order but keeps the arguments by method, so `seen`
// counts how far each method has been read. For preload, show, preload, the third name takes the
// second entry of preload's calls.
std::vector<std::string> takeAdCalls(JavaSide& java) {
    std::vector<std::string> texts;
    std::map<std::string, std::size_t> seen;
    for (const std::string& method : java.calledMethods()) {
        if (!kPricedCalls.contains(method) && !kPlainCalls.contains(method))
            continue;
        const java::Arguments arguments = java.calls(method).at(seen[method]++);
        texts.push_back(method + ' ' + arguments[0].as<std::string>());
        if (kPricedCalls.contains(method))
            texts.back() += format(" %g", arguments[1].as<float>());
    }
    // Also drops the calls that were skipped above. The next round then counts from zero again, as
    // `seen` does.
    java.forgetCalls();
    return texts;
}

std::vector<std::string> textsOf(const std::vector<AdPhone::Call>& calls) {
    std::vector<std::string> texts;
    for (const AdPhone::Call& call : calls)
        texts.push_back(call.text);
    return texts;
}

} // namespace

AdPhone::AdPhone() {
    // The same country is the key under which `startAds` writes the prices and the bidder
    // defaults.
    gorvan::Setting<std::string>{"awu_2oi2_ci1"}.set("US");
}

// The section must be "banners", "interstitials" or "videos"; `at` throws for others. A name used
// again replaces the pool. Prices are shared by all sections, so an id listed twice has the price
// given last.
void AdPhone::addPool(const std::string& section, const std::string& name, const Units& units,
                      const std::string& strategy, const std::string& timing) {
    Json::Array ids;
    for (const auto& [id, price] : units) {
        ids.push_back(id);
        _prices[id] = price;
    }
    _sections.at(section).pools[name] =
        Json::Object{{"preload_strategy", strategy}, {"preload_timing", timing}, {"ad_unit_list", ids}};
}

void AdPhone::addBidder(const std::string& section, const std::string& platform, const std::string& adId) {
    _sections.at(section).bidders[platform][adId] = 0;
}

// The actions are pasted in as they are, so they must be a complete JSON value.
void AdPhone::setRules(const std::string& actions) const {
    assets.write("ad_rule.json", R"({"version": "1", "global_config": {}, "ruleSet": {"set": )" + actions +
                                     R"(}, "groups": [{"name": "all", "ruleSets": ["set"], "condition": {}}]})");
}

void AdPhone::activateEvents(const std::vector<std::string>& names) const {
    Json::Object activated;
    for (const std::string& name : names)
        activated[name] = true;
    assets.write("sdk_event.json",
                 Json(Json::Object{{"base_properties", Json::Array()}, {"activated", activated}}).dump());
}

// Pages name pools and bidders in one list. The set sorts them and keeps a name only once: pool
// "admob" with bidders "admob" and "bigo" gives "admob", "bigo".
Json AdPhone::sectionJson(const std::string& name, const std::vector<std::string>& pageNames) const {
    const Section& section = _sections.at(name);
    std::set<std::string> sources;
    for (const auto& [pool, config] : section.pools)
        sources.insert(pool);
    for (const auto& [platform, ids] : section.bidders)
        sources.insert(platform);
    Json::Object pages;
    for (const std::string& page : pageNames)
        pages[page] = Json::Object{{"ctrl", ctrl}, {"pools", Json::Array(sources.begin(), sources.end())}};
    return Json::Object{{"pools", section.pools}, {"bidders", section.bidders}, {"pages", pages}};
}

std::string AdPhone::adFile() const {
    const Json::Object ad{{"platform_ids", Json::Array{Json::Object{{"p", 9}, {"aid", "meta app"}}}},
                          {"global", global},
                          {"banners", sectionJson("banners", {"banner"})},
                          {"interstitials", sectionJson("interstitials", {"After", "OnResume"})},
                          {"videos", sectionJson("videos", {"LevelFail"})}};
    return Json(Json::Object{{"version", "10.0.0"}, {"package", GorvanPlatform::getPackageName()}, {"ad", ad}}).dump();
}

// Both files have to be there before the SDK starts, since it reads them at once.
void AdPhone::startAds() {
    const Json worth = Json::Object{{"package", GorvanPlatform::getPackageName()},
                                    {"countries", Json::Object{{"US", _prices}}},
                                    {"bidder_default", Json::Object{{"US", bidderDefaults}}}};
    assets.write("ad.json", adFile());
    assets.write("ad_worth.json", worth.dump());
    startSdk();
}

void AdPhone::startAndLoad() {
    startAds();
    // Well beyond the first cycle's start at 5 s, in about 200 frames. Its calls are then
    // forgotten, so that a test sees only what comes later.
    skip(20, 0.1f);
    java.forgetCalls();
}

std::vector<AdPhone::Call> AdPhone::watch(double seconds) {
    // A power of two, so that adding it up brings no rounding errors into the times.
    constexpr float kFrame = 1.0f / 128;
    std::vector<Call> calls;
    for (double second = 0; second < seconds; second += kFrame) {
        // Calls are taken before each frame. What the test itself has just caused is therefore
        // timed 0, what the first frame causes 1/128, and the calls of the last frame are left for
        // the next watch.
        for (std::string& text : takeAdCalls(java))
            calls.push_back({second, std::move(text)});
        step(kFrame);
    }
    return calls;
}

std::vector<std::string> AdPhone::callsWithin(double seconds) {
    return textsOf(watch(seconds));
}

void AdPhone::report(const std::string& native, const java::Arguments& arguments) {
    java::callNative(native, arguments);
    tick();
}

ad::AdAdapter& AdPhone::unit(const std::string& adId) {
    return *ad::AdAdapterFactory::getInstance()->getAdapter(adId);
}

ad::AdBidder& AdPhone::bidder(const std::string& adId) {
    return *ad::AdBidderFactory::getInstance()->getBidder(adId);
}

// Different texts end the function here, so the loop can rely on equal lengths. The caller goes on
// nevertheless. The times may differ by 0.15 s, about 19 frames of `watch`.
void expectCalls(const std::vector<AdPhone::Call>& made, const std::vector<AdPhone::Call>& expected) {
    ASSERT_EQ(textsOf(made), textsOf(expected));
    for (std::size_t i = 0; i < made.size(); ++i)
        EXPECT_NEAR(made[i].second, expected[i].second, 0.15) << made[i].text;
}

} // namespace support
