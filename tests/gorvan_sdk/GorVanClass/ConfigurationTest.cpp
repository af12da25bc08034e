/*
 * Checks how settings from asset files and from the server become answers: unusable values fall
 * back to defaults, broken files are reported in a dialog or in the log, and a broken reload keeps
 * what was known before. A test writes its files first and then creates, inits or reloads the
 * object that reads them, or asks it its first question. JavaSide records the calls to Java, and
 * complaints() takes the dialog messages from that record.
 */
#include "engine/base/Device.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"
#include "gorvan_sdk/GorVanClass/Config/CountryUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanLanguage.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using java::Arguments;

namespace {

struct Configuration : Test {
    /// The messages of the dialogs since the last call.
    std::vector<std::string> complaints() {
        std::vector<std::string> messages;
        for (const Arguments& call : java.calls("showDialog"))
            messages.push_back(call[1].as<std::string>());
        java.forgetCalls();
        return messages;
    }

    static std::string withParameters(const Json::Object& parameters) {
        // The parameters travel as JSON text inside a JSON string, hence the two dumps. The
        // package has to be this app's own, or init complains, as the test with "other" shows.
        return Json(
                   Json::Object{{"package", GorvanPlatform::getPackageName()}, {"parameters", Json(parameters).dump()}})
            .dump();
    }

    support::JavaSide java;
    support::AssetFolder assets;
};

} // namespace

TEST_F(Configuration, UnusableSettingsReadAsTheirDefaults) {
    assets.write("app.txt", "version = 0x3\n[facebookbid]\nREFRESHTIME = 12.5\n[ad]\nisUseAdSdk = maybe\n"
                            "[banner_refresh_time]\nunit = 12s\nlong = " +
                                std::string(64, '1') +
                                "\n"
                                "[init_sdk]\ntiktok = on\n[ab_test]\ngroup = 3,,1,3,\n");
    const GorvanAppConfig config;
    EXPECT_THAT(complaints(), IsEmpty());
    EXPECT_EQ(config.getFacebookRefreshTime(), 12.5f);
    // "12s" is no whole number and 64 ones overflow, so both read as 50.
    EXPECT_EQ(config.getBannerRefreshTime("unit"), 50);
    EXPECT_EQ(config.getBannerRefreshTime("long"), 50);
    EXPECT_TRUE(config.isUseAdSdk());
    EXPECT_TRUE(config.isInitSDK("tiktok"));
    // From "3,,1,3," the empty parts count as 0, the repeated 3 is kept once and the result is
    // sorted.
    EXPECT_THAT(config.getAdTestGroup(), ElementsAre(0, 1, 3));

    EXPECT_EQ(config.getAdSourceStartAppVersion(), 1);
    java.answer("getAppVersion", 2);
    // The first answer is remembered: the app is at 2 by now, but it started at 1.
    EXPECT_EQ(config.getAdSourceStartAppVersion(), 1);

    config.getGoogleS2SDeviceToken();
    EXPECT_THAT(complaints(), ElementsAre(HasSubstr("token")));
}

TEST_F(Configuration, ABrokenFileIsReportedOnceWithItsName) {
    // Or the packaged ones would take the place of the broken ones.
    FileUtils::getInstance()->setPackageFolder(FileUtils::getInstance()->makeTemporaryFolder());
    for (const auto& [text, reason] : {std::pair("", "未能读取"), {"version = 3.0", "版本号为3"}}) {
        const support::LogCapture log;
        assets.write("app.txt", text);
        EXPECT_THAT(GorvanAppConfig().getAdTestGroup(), IsEmpty());
        EXPECT_THAT(complaints(), ElementsAre(HasSubstr(reason)));
        EXPECT_EQ(log.countOf("app.txt: "), 1);
    }
    for (const auto& [text, reason] :
         {std::pair("{", "读取错误(ad.json)"), {R"({"package":"other"})", "得到：other"}}) {
        assets.write("ad.json", text);
        GorvanServerConfig().init(0);
        EXPECT_THAT(complaints(), ElementsAre(HasSubstr(reason)));
    }
}

TEST_F(Configuration, SamplingIsDecidedOnce) {
    GorvanServerConfig config;
    assets.write("ad.json", withParameters({{"LSR", "1000"}}));
    config.init(0);
    // The second file would reverse both decisions, but LSR was decided as 1 and GTSR, absent at
    // first, as 0.
    assets.write("ad.json", withParameters({{"LSR", "0"}, {"GTSR", "1000"}}));
    config.reloadConfig();
    EXPECT_EQ(GorvanFile::getInstance()->getLevelStatisticsUserState(), 1);
    EXPECT_EQ(GorvanFile::getInstance()->getGTStatisticsUserState(), 0);
}

TEST_F(Configuration, TheServerMayOfferOrForceAnUpdate) {
    GorvanServerConfig config;
    config.updateJsonParameters(withParameters({{"GV", "1"}, {"IFU", "true"}, {"FUTPN", "new.app"}}));
    EXPECT_FALSE(config.isGameUpdatePrompt());
    config.updateJsonParameters(withParameters({{"GV", "2"}, {"IFU", "1"}}));
    // The inner text is broken JSON, so the parameters from the call before stay and the prompt is
    // still offered.
    config.updateJsonParameters(R"({"parameters":"{broken"})");
    EXPECT_TRUE(config.isGameUpdatePrompt());
    EXPECT_THAT(java.calls("forceUpdateGame"), IsEmpty());

    config.gameUpdateToStore();
    EXPECT_THAT(java.calls("showUpdateGameDialog"), ElementsAre(Arguments{GorvanPlatform::getPackageName(), true}));
    java.answer("isNetworkAvailable", false);
    // Without a network the update is not offered, though the parameters still ask for it.
    EXPECT_FALSE(config.isGameUpdatePrompt());

    config.updateJsonParameters(withParameters({{"IFU", "1"}, {"FUTPN", "new.app"}}));
    EXPECT_THAT(java.calls("forceUpdateGame"), ElementsAre(Arguments{"new.app"}));
}

TEST_F(Configuration, ABrokenCountryListKeepsTheOneBefore) {
    CountryUtils countries;
    assets.write("developed_countries.json", R"({"version":"7","developed_countries":["NZ",4]})");
    // This question makes the list be read, which has to happen before the file is broken below.
    // Case counts, so "nz" does not match "NZ", and the 4 is skipped because it is no text.
    EXPECT_FALSE(countries.isDevelopedCountry("nz"));
    assets.write("developed_countries.json", "{");
    const support::LogCapture log;
    countries.reloadConfig();
    EXPECT_EQ(log.countOf("developed_countries.json: "), 1);
    EXPECT_THAT(countries.getDevelopedCountries(), ElementsAre("NZ"));
    EXPECT_EQ(countries.getVersion(), "7");
}

TEST_F(Configuration, ConsentTextsFollowTheDevice) {
    for (const auto& [code, button] : {std::pair("pl", "Akceptuj"), {"nl", "Accept"}, {"zh-cn", "接受"}}) {
        // init() picks the texts for the current language, so it has to follow the change: Polish
        // and Chinese have their own, and "nl" falls back to English.
        Device::current().fullLanguageCode = code;
        GorvanLanguage::getInstance()->init();
        EXPECT_STREQ(GorvanLanguage::_privacyButton, button);
    }
}
