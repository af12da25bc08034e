/*
 * Checks what the ad system does when it starts: which settings file it reads, which units it
 * hands to the networks, which pricing algorithm it settles on, and what makes it wait. A test
 * first arranges pools, stored settings, remote values and the phone's answers, then starts the
 * system and lets time pass before it looks at the calls made to java and at the statics of
 * AdConfig. The order matters, because a remote value that arrives later takes effect at the next
 * reading of the configuration, not at once. ConsentWait reuses the fixture with a country and a
 * waiting time as parameters.
 */
#include "engine/net/Exchange.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceData.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/StrategyConfigUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "java/standin/RemoteConfig.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

using namespace ad;
using namespace support;
using namespace testing;

namespace {

struct AdStart : Test, AdPhone {
    static void liveIn(const std::string& country) { gorvan::Setting<std::string>{"awu_2oi2_ci1"}.set(country); }
    // The same entry stands under both numbers, so a test gets it whichever of the two is looked
    // up.
    static void setRemoteChoice(const std::string& entry) {
        java::setRemoteValue("MediationType", "{\"1\":" + entry + ",\"2\":" + entry + "}");
    }
    static void endLevel(int level) { GorvanSdk::getInstance()->levelEnd(level, GorvanSdk::kLevelWon); }
};

} // namespace

TEST(AdVersions, CompareNumberByNumber) {
    // Parts that are left out count as zero, so "10" equals "10.0.0", and a fourth part only adds
    // to the version.
    for (const char* version : {"10.0.0", "10.0.1", "10.1", "10", "11.0.0", "10.0.0.1", "100"})
        EXPECT_TRUE(AdUtils::compareWithMinVersion(version, "10.0.0")) << version;
    // Compared as text, "9.9.9" would come after "10.0.0". What holds no number does not reach the
    // minimum either.
    for (const char* version : {"9.9.9", "9", "", "ten"})
        EXPECT_FALSE(AdUtils::compareWithMinVersion(version, "10.0.0")) << version;
}

TEST_F(AdStart, ThePackagedFilesPriceEveryUnitAndAreQuietWithoutAds) {
    const LogCapture log;
    startSdk();
    skip(120, 0.5f);
    EXPECT_THAT(interstitials().getPageNames(), ElementsAre("After", "Before", "Luck", "OnResume"));
    EXPECT_THAT(java.calls("show"), IsEmpty());
    EXPECT_THAT(java.calls("preload"), Not(IsEmpty()));
    EXPECT_THAT(log.lines(), IsEmpty());

    const auto* worth = AdWorthUtils::getInstance();
    // In an init call, argument 0 is the unit's id and argument 2 its type. A bidder is checked by
    // its default price, since a real one comes only with a bid.
    for (const java::Arguments& call : java.calls("init")) {
        const auto id = call[0].as<std::string>();
        const auto kind = static_cast<AdType>(call[2].as<int>());
        EXPECT_NE(kind, AdType_Unknown) << id;
        EXPECT_GT(isAdBidder(kind) ? worth->getBidderDefaultEcpm(id) : worth->getEcpmForAdKey(id), 0) << id;
    }
}

TEST_F(AdStart, ReadsPoolsAndBiddersButNotTheNetworkThatMusicRulesOut) {
    addPool("videos", "admob", {{"a0", 1}, {"a1", 2}, {"a2", 3}});
    addPool("videos", "fyber", {{"b0", 1}, {"b1", 2}});
    addPool("videos", "ironsource", {{"loud", 1}});
    addBidder("videos", "ironsource", "loud bidder");
    // While another app plays music, ironsource is left out both as a pool and as a bidder, which
    // leaves the three admob and two fyber units, hence five init calls.
    java.answer("is3rdAppMusicPlaying", true);
    startAds();
    std::vector<std::string> keys;
    for (const AdPoolItem& item : videos().getAllPoolMap())
        keys.push_back(item.adKey);
    // The dearest comes first: 3, 2, 2, 1, 1. Between equals, admob stays ahead of fyber, as in
    // the order the pools were added.
    EXPECT_THAT(keys, ElementsAre("a2", "a1", "b1", "a0", "b0"));
    EXPECT_THAT(java.calls("init"), AllOf(SizeIs(5), Contains(java::Arguments{"b1", "b1", 316})));
    EXPECT_EQ(AdWorthStatistic::getInstance()->getPriority("a2"), 2);
    EXPECT_THAT(java.calls("initPlatformAdapters"), ElementsAre(java::Arguments{9, "meta app"}));
    EXPECT_EQ(AdConfig::_facebookAppId, "meta app");
}

TEST_F(AdStart, SaysWhatTheFileLacks) {
    addPool("videos", "admob", {{"v", 1}});
    startAds();
    // Each case holds the text to find in the file, what to put there, and the complaint that must
    // follow. The first lowers the version below the minimum; the others damage or remove one
    // entry.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"10.0.0", "9.9.9", "version低于最低版本号"}, {"platform_ids", "x", "没有platform配置"},
        {"showGap", "x", "没有插屏展示间隔配置"},     {"bci", "x", "没有banner刷新间隔配置"},
        {"videos", "x", "没有奖励视频配置"},          {"pools", "x", "缺少配置pools"},
        {"Static", "", "池admob缺少预加载策略"},      {"ad_unit_list", "x", "池admob缺少广告单元"},
    };
    for (const auto& [part, replacement, complaint] : cases) {
        // The replacement starts from the whole file each time, so no case inherits the damage of
        // the one before.
        assets.write("ad.json", replaceString(adFile(), part, replacement));
        const LogCapture log;
        // A fresh AdUtils reads the file again, with the capture already listening.
        AdUtils().passGDPRCheck();
        EXPECT_GT(log.countOf(complaint), 0) << part;
    }
}

TEST_F(AdStart, TheFileGoesByTheRemoteChoiceElseByChannelAndMemory) {
    for (const char* variant : {"no_ads", "low_memory", "unity"})
        configure("ad_init", std::string("file_path_") + variant, variant);
    // Memory is answered anew at each call, but a channel once saved stays: an empty one leaves
    // the last in force.
    const auto fileWith = [&](int megabytes, const std::string& channel) {
        java.answer("getTotalMemory", megabytes);
        if (!channel.empty())
            adsource::AdSourceData::getInstance()->saveMaxPrioritySource(
                engine::create<adsource::AdSource>(adsource::Adjust, channel, "", "", "", 0.f, "", ""));
        AdConfig::reloadAdConfig();
        return AdConfig::getAdConfigFileName();
    };
    // Without a channel 1800 gives the plain file, although memory between 1501 and 2001 could
    // call for "low_memory".
    EXPECT_EQ(fileWith(1800, ""), "ad.json");
    // For "Organic", 1500 still means no ads and 1501 already the low memory file, while 2001 is
    // enough for the plain one. An answer of 0 is not taken for little memory.
    EXPECT_EQ(fileWith(1500, "Organic"), "no_ads");
    EXPECT_EQ(fileWith(1501, "Organic"), "low_memory");
    EXPECT_EQ(fileWith(2001, "Organic"), "ad.json");
    EXPECT_EQ(fileWith(0, "Organic"), "ad.json");
    EXPECT_EQ(fileWith(1800, "unityads"), "unity");

    java::setRemoteValue("MediationType", R"({"0": {"mediation": "amm", "file_path": "remote"}})");
    // The remote entry does not ask for dynamic prices, so it is passed over, and the channel
    // saved above still decides.
    EXPECT_EQ(fileWith(1800, ""), "unity");
    EXPECT_FALSE(AdConfig::isAdmobMediation());
    java::setRemoteValue("MediationType",
                         R"({"0": {"mediation": "amm", "file_path": "remote", "use_dy_pricing": true}})");
    EXPECT_EQ(fileWith(1800, ""), "remote");
    EXPECT_TRUE(AdConfig::isAdmobMediation());
    // Either algorithm and either run type may come out, so four names are accepted.
    EXPECT_THAT(AdConfig::_nowAdStrategyStr, MatchesRegex("dynamic_[rd]c_[23]"));
}

TEST_F(AdStart, AFetchIsReportedAndTakesEffectAtTheNextReading) {
    activateEvents({"Remote_Updated"});
    gorvan::Setting<int>{"KivDypricingAlgoRunType"}.set(2);
    startAds();
    setRemoteChoice(R"({"mediation": "amm", "file_path": "ad.json", "use_dy_pricing": true})");
    // The strategy and the run type of this entry make up the name expected at the end,
    // "dynamic_dc_7".
    java::setRemoteValue("DyPricingConfig", R"({"2": {"strategy": "dc", "runType": 7}})");
    runFor(1);
    const auto events = analyticsEvents(*this, "Remote_Updated");
    // One event for each of the two remote values, the mediation choice first and the pricing
    // second.
    ASSERT_THAT(events, SizeIs(2));
    EXPECT_EQ(events[0]["kivctm_a_mediation"], "amm");
    EXPECT_FALSE(events[0].contains("kivctm_a_filePath"));
    EXPECT_TRUE(events[1].contains("kivctm_a_runtype"));
    // The fetch has been reported, yet the session goes on with the strategy it started with.
    EXPECT_EQ(AdConfig::_nowAdStrategyStr, "static");
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::_nowAdStrategyStr, "dynamic_dc_7");
}

TEST_F(AdStart, TheModelIsChosenForTheNextStartOnlyWhenItCanBeHad) {
    std::atomic<int> downloads = 0;
    engine::Exchange::setTransport([&](const engine::HttpRequest&) {
        ++downloads;
        // No download ever succeeds here, so a model can arrive only by the callback called by
        // hand below.
        return engine::HttpResponse{.error = "gone"};
    });
    // The last number is the running total of downloads, which is not reset between cases. A
    // missing md5 or an empty url starts none and leaves DC; version 0 needs none and allows RC;
    // the complete entry starts one, which fails, so DC remains.
    const std::tuple<const char*, int, int> cases[] = {
        {R"({"url": "http://host/model.zip", "ver": 9})", kAdStrategyDC, 0},
        {R"({"url": "http://host/model.zip", "md5": "0", "ver": 0})", kAdStrategyRC, 0},
        {R"({"url": "", "md5": "0", "ver": 9})", kAdStrategyDC, 0},
        {R"({"url": "http://host/model.zip", "md5": "0", "ver": 9})", kAdStrategyDC, 1},
    };
    for (const auto& [files, algorithm, requests] : cases) {
        java::setRemoteValue("DyPricingConfig", std::string(R"({"0": {"strategy": "DC"}, "RCFiles": )") + files + '}');
        // This makes the choice and starts any download; the reading after it is what puts the
        // choice into effect.
        AdConfig::initAdConfig();
        runFor(1);
        AdConfig::reloadAdConfig();
        EXPECT_EQ(AdConfig::_dyPricingAlgorithm, algorithm) << files;
        EXPECT_EQ(downloads, requests) << files;
    }
    EXPECT_NE(StrategyConfigUtils::getModelConfigVersion(), 9);

    // Once the download of version 9 is reported as a success, the next reading turns to RC.
    AdConfig::configDownloadCompletedCallback(9, true);
    AdConfig::reloadAdConfig();
    EXPECT_EQ(AdConfig::_dyPricingAlgorithm, kAdStrategyRC);
    EXPECT_EQ(StrategyConfigUtils::getModelConfigVersion(), 9);
}

TEST_F(AdStart, TheSessionAndTheModelVersionAreKnownWithoutTheModelToo) {
    configure("DyPricing", "model_ver", "7");
    gorvan::Setting<int>{"KivDypricingAlgoType"}.set(kAdStrategyDC);
    // Four earlier sessions are stored, so this start must count as the fifth, although DC is the
    // algorithm in use.
    gorvan::Setting<int>{"ad_strategy_v5_session_num"}.set(4);
    AdConfig::initAdConfig();
    EXPECT_EQ(StrategyConfigUtils::_sessionNum, 5);
    EXPECT_EQ(StrategyConfigUtils::getModelCurVersion(), 7);
}

TEST_F(AdStart, TheFirstLaunchWithDynamicPricesWaitsForTheFetchInFull) {
    configure("ad_init", "use_dy_pricing", "true");
    startAds();
    // The second away must not cut the wait short: after 14 seconds of running the ads are still
    // held back, after 16 they have started.
    leaveFor(1);
    skip(14);
    EXPECT_FALSE(ads().isInitialized());
    skip(2);
    EXPECT_TRUE(ads().isInitialized());
}

TEST_F(AdStart, AdsThatAreSwitchedOffStartWhenSwitchedOn) {
    const gorvan::Setting<bool> isOn{"adutils_isase_2938"};
    // The switch is stored before the start, so no adapter is made for "v". Switching on then both
    // starts the ads and stores the new state.
    isOn.set(false);
    addPool("videos", "admob", {{"v", 1}});
    startAndLoad();
    EXPECT_EQ(AdAdapterFactory::getInstance()->getAdapter("v"), nullptr);
    ads().enableAdSystem(true);
    EXPECT_TRUE(ads().isInitialized());
    EXPECT_TRUE(isOn.get());
}

TEST_F(AdStart, WhereConsentIsNeededAdsWaitForTheLevelAndTheAnswer) {
    liveIn("BR");
    configure("GDPR", "min_banner_show_level", "3");
    network.setAsksForConsent(true);
    startAds();
    endLevel(2);
    // Level 2 is below the minimum of 3, so nobody is asked. These 200 seconds exceed the 180
    // after which DE gives up, so the wait cannot have begun yet.
    skip(200);
    EXPECT_FALSE(network.showsConsentDialog());
    endLevel(3);
    skip(100);
    EXPECT_FALSE(ads().isInitialized());
    ASSERT_TRUE(network.answerConsent());
    tick(3);
    EXPECT_TRUE(ads().isInitialized());
    EXPECT_TRUE(GorvanSdk::getInstance()->isPrivacySettingsButtonEnabled());
}

struct ConsentWait : AdStart, WithParamInterface<std::pair<const char*, int>> {};

TEST_P(ConsentWait, EndsWithoutACountryOrAnAnswer) {
    liveIn(GetParam().first);
    network.setAsksForConsent(true);
    startAds();
    endLevel(1);
    // Checking one second before the limit and one after it pins the limit down, for DE at 179 and
    // 181 seconds.
    skip(GetParam().second - 1);
    EXPECT_FALSE(ads().isInitialized());
    skip(2);
    EXPECT_TRUE(ads().isInitialized());
}

INSTANTIATE_TEST_SUITE_P(, ConsentWait, Values(std::pair{"", 10}, std::pair{"DE", 180}));
