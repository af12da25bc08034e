/*
 * Guards the names under which values are stored in the settings and on the Java side. A renamed
 * key would make an updated app miss what players already have, and other tests would hardly
 * notice, since they would write and read the new name alike. leadABusyLife brings about the
 * events that write these values, then the test compares the names found with two fixed lists.
 * Names outside the lists do not fail it, so a new key is guarded only once it is added by hand.
 */
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;
using standin::Reply;
using support::Phone;

namespace {

/// In the settings.
constexpr const char* kSettings[] = {
    // Play time and levels.
    "GDTM_LastLoginSec", "GDTM_LastGameTime", "GDTM_CurrentSessionStartTime", "GameLoginAndPlayTimeVector",
    "GameLoginAndPlayTimeVector_UTC", "GameLoginAndSessionNum", "GameLoginAndSessionNumRealDate",
    "GameDataTimeMonitorTodayPlayTime", "GameDataTimeMonitorTodayPlayTime_UTC",
    "LevelActionStatistics_Temp_LevelAction_Data",
    // The user's record.
    "user_data_gt_214_201", "user_date_gt_today_index", "user_date_gt_today_send_to_server_count",
    "user_date_gt_is_updated_hasSubmit", "user_data_gt_last_startLevel_201",
    "user_data_gt_last_startLevel_finishState_201", "user_data_gt_autIndex_prop_202",
    "user_data_gt_autIndex_purchase_202", "user_data_gt_unsendList_prop_202", "user_data_gt_unsendList_purchase_203",
    "gtu2128919_r_1", "diu_did_21038", "ad_rule_last_request_status_1", "ad_rule_last_preload_success_ecpm_1",
    // Where the install came from, and its conversions.
    "asd213_a1", "asd213_b1_1", "asd213_c1_1", "asd213_d1", "asd213_z1", "adsource_logs2",
    "UnityEventsSaveKey_CampaignId", "UnityEventsSaveKey_GameRid", "UnityEventsSaveKey_GameId",
    "UnityEventsSaveKey_InstallTime", "UnityEventsSaveKey_SessionTsLog", "UnityEventsSaveKey_AdRevenueTsLog",
    "UnityEventsSaveKey_AdRevenueEcmpCount", "UnityEventsSaveKey_AdRevenueOldTime",
    // Analytics.
    "ana20201231_logindex", "ana20201231_adlogindex", "ana20201231_k1reg", "ana20201231_k2cou", "kAppStartTimesKey",
    "onGotIPAndServerTime_KivANAEventLog", "kivAnalytics_saveUserIdfa"};

/// On the Java side, of the retention report.
constexpr const char* kPlatformValues[] = {"ReturnIntervalSendDay2",
                                           "ReturnLastLoginDay",
                                           "ReturnExitGameSec",
                                           "ReturnIntervalLoginDay2",
                                           "ReturnServerLoginDate2",
                                           "return_levelType",
                                           "KIVReturnArray",
                                           "KIVIntSpare",
                                           "KIVStringSpare",
                                           "c999_ifod",
                                           "c01_sdi",
                                           "c0_isgif",
                                           "c1_nfd",
                                           "c2_sfd",
                                           "UploadReplayFirstTime"};

// The name is the first argument of every setter, whatever the type of value. Only calls are
// looked at, so a name counts even if its value was overwritten later, and repeated writes merge
// in the set.
std::set<std::string> namesWrittenTo(const support::JavaSide& java) {
    std::set<std::string> names;
    for (const char* set : {"setIntForKey", "setLongForKey", "setStringForKey", "setBoolForKey"})
        for (const java::Arguments& call : java.calls(set))
            names.insert(call[0].as<std::string>());
    return names;
}

/// Two days on which everything happens that is kept.
void leadABusyLife(Phone& phone) {
    auto& server = support::connectToStandInServer();
    auto* settings = Settings::getInstance();
    // The identifiers, the device id and the two sampling flags are set before the SDK starts, so
    // that its start already finds them.
    for (const char* id : {"adsource_idfa", "adsource_idfa_real"})
        settings->setString(id, "A");
    GorvanFile::getInstance()->setDeviceId("real");
    GorvanFile::getInstance()->setGTStatisticsUser(true);
    GorvanFile::getInstance()->setLevelStatisticsUser(true);
    // The matched install supplies a source and campaign data, without which the names for those
    // values would not be written.
    server.answerWith("install match", Reply::ok(Json::Array{"unityads", "s", "K", "R", "G", "50"}));
    // Refused props and purchases remain in their lists of unsent items. If the server took them,
    // nothing would have to be kept for another try.
    for (const char* route : {"props", "purchases"})
        server.refuse(route);
    phone.startSdk();
    support::tick(8);

    UnityEventManager::GetUnityEventManager()->UnityPurchaseEventCountEcpm(5);
    // Starting a level, but not ending it, is enough to store the last started level.
    GorvanLevelStatistics::getInstance()->levelStart_statistics(Phone::kLevelType, 1);
    gtuser2::GTUser::getInstance()->purchase(1, 2, 3, 4, {{5, 6}}, 7, 8);
    support::skip(30);
    // A full day away brings the second day, for values that are written on a return or a change
    // of date.
    phone.leaveFor(86400);
    support::skip(30);

    // From here on come values that neither the start nor play itself writes: a source reported by
    // the platform, the spares, the results of ad requests, a replay and the answers for
    // analytics.
    adsource::AdSourceUtils::getInstance()->platformCallback_onFacebookContentProvider("K", "s");
    GorvanRetained::getInstance()->setIntSpare(1, 2);
    GorvanRetained::getInstance()->setStringSpare(1, "x");
    GorvanUserData::getInstance()->setLastAdRequestStatus(ad::AdShowType::Interstitial, true);
    GorvanUserData::getInstance()->setLastAdPreloadSuccessEcpm(ad::AdShowType::Interstitial, 1);
    GorvanLevelStatistics::getInstance()->statistics_uploadReplay(1, 2, REPLAY_STATE{3}, "", {});
    kivAnalytics::KivGoogleAnalytics::getInstance()->onAdWorthCountryGot("NZ");
    kivAnalytics::KivGoogleAnalytics::getInstance()->onGotIPAndServerTime("1.2.3.4", 0);
    // The last ticks give delayed work time to store its values before the names are checked.
    support::tick(8);
}

} // namespace

TEST(StoredNames, AreThoseUnderWhichPlayersHaveTheirValues) {
    Phone phone;
    leadABusyLife(phone);
    // Each name is checked by itself and added to the message, so one run lists all the missing
    // ones.
    for (const char* name : kSettings)
        EXPECT_TRUE(Settings::getInstance()->contains(name)) << name;
    // The Java side is judged by the calls it received. Further names are allowed, but each listed
    // one must have been written.
    EXPECT_THAT(namesWrittenTo(phone.java), IsSupersetOf(kPlatformValues));
}
