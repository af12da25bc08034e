/*
 * Checks how the ad rule file is turned into decisions: which groups and rule sets apply, what is
 * banned or paused, which price bounds hold and which user group is chosen. The tests load small
 * rule files through the fixture, write a history of shows with their worth, move the clock and
 * then query the rules. Groups are chosen when rules are loaded and again when updateGroup() is
 * called, so a new history changes their choice only after that. The last tests feed in damaged
 * files and look at the folders of the user groups.
 */
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdCombinationStrategyAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdGroupManager.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConditionCatalogue.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/gorvan_sdk/RuledPhone.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace ad {
namespace {

using enum AdShowType;
using AdRules = support::RuledPhone;

constexpr AdType kBid = AdType_Interstitial_Facebook_Bid;
constexpr int kDay = 86'400;

// Parses one condition and evaluates it at once against the recorded history and the current time,
// so the order of records and clock steps before the call matters.
bool holds(const std::string& condition) {
    return parseConfig(Json::parse(condition))->evaluate();
}

/// What is logged, at any level, while the work runs.
std::vector<std::string> complaintsOf(const std::function<void()>& work) {
    std::vector<std::string> lines;
    // Level and sink belong to the whole program. The level goes down so that quiet messages
    // arrive as well, and both are put back below, because the sink refers to the local `lines`.
    log::setLevel(log::Level::Debug);
    log::setSink([&](log::Level, std::string_view, std::string_view text) {
        if (text.find("config error") != text.npos || text.find("【ADRule】") != text.npos)
            lines.emplace_back(text);
    });
    work();
    log::setSink({});
    log::setLevel(log::Level::Info);
    return lines;
}

TEST_F(AdRules, EachNamespaceTakesItsBestGroupAndAChangeIsReportedOnce) {
    // A group without a namespace belongs to "default", so "low" and "high" compete there and the
    // higher priority wins once its condition holds. The unknown condition type keeps "never" out,
    // and the rule set "missing" is passed over.
    AdRule& rules = loadRules(R"({"version": "7", "global_config": {}, "groups": [
        {"name": "low", "priority": 5, "ruleSets": ["no_video", "missing", "no_banner"], "condition": {}},
        {"name": "high", "namespace": "default", "priority": 10.9, "ruleSets": ["no_video"],
         "condition": {"type": "inter_show_count", "operator": "GE", "value": 1}},
        {"name": "first", "namespace": "a", "ruleSets": ["x", "y"], "condition": {}},
        {"name": "never", "namespace": "b", "ruleSets": ["no_inter"], "condition": {"type": "?"}}],
        "ruleSet": {"x": {}, "y": {}, "no_video": {"StopPreload": {"adShowType": ["VIDEO"]}},
                    "no_banner": {"StopPreload": {"adShowType": ["BANNER"]}},
                    "no_inter": {"StopPreload": {"adShowType": ["INTERSTITIAL"]}}}})");
    EXPECT_EQ(rules.getVersion(), "7");
    // The single name comes from namespace "a", while "default" has an active group too. All of
    // them together are given by getActiveGroupsByNamespace().
    EXPECT_EQ(rules.getGroupName(), "first");
    EXPECT_EQ(rules.getRuleSetNameStr(), "x,y,");
    EXPECT_TRUE(rules.stopPreload(Banner));
    EXPECT_FALSE(rules.stopPreload(Video)) << "the later rule set replaces the earlier one's action";
    EXPECT_FALSE(rules.stopPreload(Interstitial));

    record(Interstitial, {1});
    EXPECT_TRUE(rules.adShowTypeStopShow(Banner)) << "nothing changes before the groups are chosen again";
    rules.updateGroup();
    // The second call chooses the same groups again and must not add a report, so the list below
    // has two entries: one from loading and one from the change.
    rules.updateGroup();
    EXPECT_FALSE(rules.adShowTypeStopShow(Banner));
    EXPECT_TRUE(rules.adShowTypeStopShow(Video));
    EXPECT_EQ(rules.getActiveGroupsByNamespace().at("default"), "high");
    EXPECT_THAT(reported("UpdateAdRuleGroups", "active_groups"),
                ElementsAre("a:first;default:low", "a:first;default:high"));
}

TEST_F(AdRules, AGroupThatAnEarlierRunHasReportedIsNotReportedAgain) {
    // The stored text has the form of a report, namespace and group. It must be in place before
    // the rules load, because loading is when the comparison is made.
    gorvan::Setting<std::string>{"ad_rule_group"}.set("default:all");
    loadRuleSet("{}");
    EXPECT_THAT(reported("UpdateAdRuleGroups", "active_groups"), IsEmpty());
}

TEST_F(AdRules, OnlyAHotUpdateThatBroughtTheFileReloadsIt) {
    const AdRule& rules = loadRuleSet("{}");
    assets.write("ad_rule.json", R"({"version": "new"})");
    const auto versionAfter = [&](bool success, const std::string& file) {
        QZHotUpdate::DownloadSummary summary;
        summary.success = success;
        // The path has to match exactly: "other/ad_rule.json" ends in the right name and still
        // reloads nothing.
        summary.updatedFiles = {file};
        QZHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers(summary);
        // A tick passes before the version is read, so that a reload put off to the next frame is
        // counted as well.
        support::tick();
        return rules.getVersion();
    };
    EXPECT_EQ(versionAfter(false, "ad_rule.json"), "1");
    EXPECT_EQ(versionAfter(true, "other/ad_rule.json"), "1");
    EXPECT_EQ(versionAfter(true, "ad_rule.json"), "new");
    // The new file has no groups, so the group of the old rules must be gone and not linger beside
    // the new version.
    EXPECT_EQ(rules.getGroupName(), "");
    const support::AssetFolder patch;
    // The text breaks off inside a string and cannot be parsed. The rules that are already loaded
    // then stay in force, version included.
    patch.write("ad_rule.json", R"({"version": "cut sho)");
    EXPECT_EQ(versionAfter(true, "ad_rule.json"), "new");
}

TEST_F(AdRules, ConditionsCombineAndFallBackOnTheirDefaults) {
    record(Interstitial, {10, 30, 20, 90});
    record(Video, {5});
    // Four interstitials and one video are on record. The value 4.7 is cut to 4, so GE holds for
    // four shows. A lower-case "gt" is not recognised: 4 > 4 would be false, but the default
    // operator lets it pass. Likewise "video" in lower case is not taken for the format, and the
    // four interstitials are counted. An unknown show_type counts all five shows, and 5 > 4 holds.
    const std::pair<const char*, bool> cases[] = {
        {"{}", true},
        {"7", true},
        {R"({"type": "or", "conditions": []})", true},
        {R"({"type": "or", "conditions": [{"type": "?"}, {}]})", true},
        {R"({"type": "or", "conditions": [{"type": "?"}]})", false},
        {R"({"type": "and", "conditions": [{}, {"type": "?"}]})", false},
        {R"({"type": "inter_show_count", "operator": "GE", "value": 4.7})", true},
        {R"({"type": "inter_show_count", "operator": "gt", "value": 4})", true},
        {R"({"type": "inter_show_count", "operator": "IN", "value": 4})", false},
        {R"({"type": "ecpm", "operator": "LT", "value": 30.5})", true},
        {R"({"type": "today_ad_show_count", "operator": "EQ", "value": 4, "adShowType": "video"})", true},
        {R"({"type": "today_ad_show_count", "operator": "?", "value": 4, "adShowType": "VIDEO"})", true},
        {R"({"type": "show_count", "operator": "?", "value": 1, "show_type": "VIDEO"})", true},
        {R"({"type": "show_count", "operator": "GT", "value": 4, "show_type": "Unknown"})", true},
        {R"({"type": "video_show_gap", "operator": "NE", "value": -5})", false},
        {R"({"type": "is_new_user"})", false},
    };
    for (const auto& [condition, expected] : cases)
        EXPECT_EQ(holds(condition), expected) << condition;
}

TEST_F(AdRules, EveryConditionReadsItsOwnQuantity) {
    // The country list and the configuration have to be there before startSdk().
    assets.write("developed_countries.json", R"({"version": "1", "developed_countries": ["US"]})");
    configure("ad", "isUseAdSdk", "false");
    startSdk();
    // These two videos belong to the first day. They count in video_show_count, which becomes 3,
    // but not in today_ad_show_count, which is 1 after the two days away.
    record(Video, {1, 1});
    leaveFor(2 * kDay);
    support::skip(6);
    leaveFor(100);
    record(Interstitial, {10, 30, 40, 90});
    record(Video, {5});
    // A failed level counts as completed too, so these four actions give two completed levels.
    for (const LEVEL_STATE state : {LEVEL_STATE::Start, LEVEL_STATE::Won, LEVEL_STATE::Start, LEVEL_STATE::Failed}) {
        Clock::advance(1);
        LevelActionStatistics::getInstance()->levelActionHandle(1, 7, state);
    }
    auto* user = GorvanUserData::getInstance();
    user->setLastAdRequestStatus(Video, true);
    for (int i = 0; i < 6; ++i)
        user->incrementLaunchAdRequestCount(Video);
    user->incrementLaunchAdShowCount(Video);
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    // The two steps set the gaps apart. The interstitial is 8 + 3.5 = 11.5 seconds back and the
    // video 3.5, and both are cut to whole seconds, 11 and 3.
    Clock::advance(8);
    AdGlobalData::getInstance()->updateLastVideoAdShowTime();
    Clock::advance(3.5);

    // The times add up from the steps above: 2 * 86,400 seconds and 100 seconds away plus 28 of
    // play make the 172,928 of time_limit, while play_time_sec has the 28 alone. The best of the
    // first two interstitials is 30, which is what inter_first_max finds with a showCount of 2.
    const std::pair<std::string, Json> quantities[] = {
        {"is_new_user", true},
        {"inter_show_count", 4},
        {"video_show_count", 3},
        {"inter_first_max", 30},
        {"max_level_id", user->getMaxLevel()},
        {"today_ad_show_count", 1},
        {"session_complete_level_count", 2},
        {"active_day_count", 1},
        {"login_day", 2},
        {"session_count", GameTimeDataMonitor::getInstance()->getTotalSessionCount()},
        {"last_session_day_interval", 2},
        {"time_limit", 2 * kDay + 128},
        {"launch_time_interval", 2 * kDay + 128},
        {"play_time_sec", 28},
        {"inter_show_gap", 11},
        {"video_show_gap", 3},
        {"total_login_count", 1},
        {"show_count", 3},
        {"ecpm", 40},
        {"is_developed_countries", 1},
        {"one_of_ecpm", 90},
        {"launch_count", 1},
        {"today_launch_count", 1},
        {"last_success", 1},
        {"launch_request_count", 6},
        {"launch_show_count", 1},
        {"today_level_complete_count", 2},
        {"last_foreground_seconds", 100},
        {"session_level_complete_count", 2},
        {"today_session_count", 1},
    };
    for (const auto& [type, value] : quantities) {
        // Every leaf carries the parameters of all types, and a condition picks out those it
        // knows. EQ is used so that a type reading a neighbour's quantity fails.
        const Json leaf = Json::Object{{"type", type},   {"operator", "EQ"},     {"value", value},
                                       {"showCount", 2}, {"show_type", "VIDEO"}, {"adShowType", "VIDEO"}};
        EXPECT_TRUE(holds(leaf.dump())) << type;
    }
}

TEST_F(AdRules, TheNarrowestBoundDecidesAndFollowsTheHistory) {
    // A target with an adId goes before one with an adType, and that before one with an
    // adShowType. The lower-case "activedayfix" is not a known type and must not displace the
    // valid rule for the same target. The days are deliberately listed out of order.
    AdRule& rules = loadRuleSet(R"({"BoundPrice": [
        {"type": "ActiveDayFix", "target": {"adId": "one", "adType": "AdType_Video_Admob"},
         "value": [{"activeDay": 1, "bound": 5}, {"activeDay": 0, "bound": 2}, {"activeDay": 3, "bound": 9}]},
        {"type": "first_max_ratio", "target": {"adType": "AdType_Interstitial_Facebook_Bid"},
         "ad_show_type": "INTERSTITIAL", "show_count": 3, "ratio": 0.8},
        {"type": "activedayfix", "target": {"adType": "AdType_Interstitial_Facebook_Bid"}},
        {"type": "active_day_ratio", "target": {"adShowType": "INTERSTITIAL"},
         "ad_show_type": "INTERSTITIAL", "show_count": 2, "value": [{"activeDay": 0, "ratio": 0.5}]}]})");
    EXPECT_EQ(rules.getBoundPrice(Interstitial, kBid, "other"), 0);
    record(Interstitial, {10, 30, 20, 90});
    // The id decides even though its target names another ad type. No active day has been
    // completed yet, so the entry for day 0 gives 2.
    EXPECT_EQ(rules.getBoundPrice(Interstitial, kBid, "one"), 2);
    // The best of the first three interstitials is 30, and 30 * 0.8 = 24. The fourth, worth 90,
    // comes too late to count.
    EXPECT_FLOAT_EQ(rules.getBoundPrice(Interstitial, kBid, "other"), 24);
    // No rule names this type, so the one for the format applies. The result agrees with half the
    // mean of the first two shows: (10 + 30) / 2 * 0.5 = 10.
    EXPECT_EQ(rules.getBoundPrice(Interstitial, AdType_Interstitial_Admob, "other"), 10);
    EXPECT_EQ(rules.getBoundPrice(Video, AdType_Video_Admob, "other"), 0);

    // Ten minutes of play make the day an active one.
    support::skip(700);
    EXPECT_EQ(rules.getBoundPrice(Interstitial, kBid, "one"), 5);
    // Nothing is checked after this. The minute of play only has to pass without trouble now that
    // the bounds are gone.
    loadRuleSet("{}");
    support::skip(60);
}

TEST_F(AdRules, ABiddingPoolLetsOnlyTheUnitsOfItsLevelsLoad) {
    // Level 1 names X without a bound, so X may load from the start. Level 4 has a bound of
    // unknown type and never lets Y load. Level 2 picks its unit from the pool by price, but its
    // bound needs a video on record first.
    AdRule& rules = loadRuleSet(
        R"({"BiddingPool": {"AdType_Interstitial_Facebook_Bid": [
            {"level": 1, "adid_type": "fixed", "adid": "X"},
            {"level": 4, "adid_type": "fixed", "adid": "Y", "bound": {"type": "?"}},
            {"level": 2, "adid_type": "biddingpool",
             "bound": {"type": "first_max_ratio", "ad_show_type": "VIDEO", "show_count": 1, "ratio": 1}}]}})",
        R"({"bidding_pool": [{"adType": "AdType_Interstitial_Facebook_Bid", "pool": {"R": 9, "P": 1, "Q": 5}}]})");
    // Joins the ids that may load in the fixed order of the list, so "QX" means exactly these two.
    const auto allowed = [&] {
        std::string ids;
        for (const char* id : {"P", "Q", "R", "X", "Y"})
            ids += rules.stopPreload(Interstitial, kBid, id) ? "" : id;
        return ids;
    };
    EXPECT_EQ(allowed(), "X");
    EXPECT_FALSE(rules.stopPreload(Interstitial, AdType_Interstitial_Admob, "P"));

    record(Video, {8});
    // The unit of level 2 is chosen anew here. The video worth 8 gives a bound of 8, and the
    // dearest unit within it is Q at 5, as R costs 9.
    rules.updateGroup();
    EXPECT_EQ(allowed(), "QX");
    EXPECT_EQ(rules.getBoundPrice(Interstitial, kBid, "Q"), 8);
    EXPECT_EQ(rules.getBoundPrice(Interstitial, kBid, "X"), 0);
    // A price equal to the bound still fits. Below the cheapest unit, P at 1, there is none to
    // give.
    EXPECT_EQ(rules.getBiddingPoolAdId(kBid, 5), "Q");
    EXPECT_EQ(rules.getBiddingPoolAdId(kBid, 0.5f), "");
}

TEST_F(AdRules, BansAndPausesHitOnlyWhatTheyName) {
    // An unknown ad type is passed over without spoiling the valid one after it. The adShowType is
    // a plain string here and not an array, so it bans no format, as the video with the id "good"
    // shows.
    AdRule& rules = loadRuleSet(R"({
        "StopPreload": {"adId": ["bad"], "adType": ["?", "AdType_Interstitial_Facebook_Bid"], "adShowType": "VIDEO"},
        "PauseShow": {"pause_show_type_fix_time": {"showTypes": ["INTERSTITIAL", "VIDEO"], "duration_seconds": 60},
                      "pause_show_type_normal": {"showTypes": ["BANNER"]}}})");
    EXPECT_TRUE(rules.stopPreload(Video, AdType_Video_Admob, "bad"));
    EXPECT_TRUE(rules.stopPreload(Interstitial, kBid, "good"));
    EXPECT_FALSE(rules.stopPreload(Video, AdType_Video_Admob, "good"));

    const auto paused = [&] {
        std::vector<AdShowType> formats;
        std::ranges::copy_if(kAdShowTypes, back_inserter(formats),
                             std::bind_front(&AdRule::adShowTypeStopShow, &rules));
        return formats;
    };
    // The normal pause for banners does not take effect while a timed pause stands beside it.
    // Further down, alone in its file, it does.
    EXPECT_THAT(paused(), IsEmpty());
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();
    Clock::advance(59.5);
    // Videos are in the same list but are not paused, since only the time of an interstitial was
    // noted. The pause covers 59.5 seconds and is over at exactly 60.
    EXPECT_THAT(paused(), ElementsAre(Interstitial));
    Clock::advance(0.5);
    EXPECT_THAT(paused(), IsEmpty());
    // Thirty days are 2,592,000,000 milliseconds, more than the 2,147,483,647 of a signed 32-bit
    // number. A wrapped, negative gap would look shorter than a minute and bring the pause back.
    Clock::advance(30 * kDay);
    EXPECT_THAT(paused(), IsEmpty()) << "more milliseconds than 32 bits hold";

    loadRuleSet(R"({"PauseShow": {"pause_show_type_normal": {"showTypes": ["BANNER"]}}})");
    EXPECT_THAT(paused(), ElementsAre(Banner));
}

TEST_F(AdRules, UserGroupsAreChosenByWorthDayAndCount) {
    // Loads a rule set with a single method and returns the group's name joined to its first id,
    // so "M2" checks both at once.
    const auto chosen = [&](const std::string& method, const std::string& groups, AdShowType format = Video) {
        const AdRule& rules =
            loadRuleSet(R"({")" + method + R"(": {"adShowType": ["VIDEO"], "groups": )" + groups + "}}");
        const UserGroupConfig* group = rules.getUserGroupResult(format);
        return group ? group->name + group->adIds.at(0) : "none";
    };
    // The groups are not sorted by worth, so their order in the file must not decide. In M the
    // entry `true` is no id and is dropped, which makes "2" the first.
    const std::string byWorth = R"([{"group": "L", "ecpm": 10, "value": [1]}, {"group": "H", "ecpm": 50, "value": [3]},
                                    {"group": "M", "ecpm": 30, "value": [true, "2"]}])";
    // A count gives the lowest and highest number of shows, both included, and -1 leaves the upper
    // end open. So [2, 3] takes three videos but not four, and [1, -1] takes any number from one
    // up.
    const std::string byDay = R"([{"group": "rich", "ecpm": 99, "count": [2, 3], "value": [9]},
        {"group": "d", "day": 1, "value": [1]}, {"group": "d", "day": 2, "count": [1, -1], "value": [2]}])";
    EXPECT_EQ(chosen("SetUserGroup", byWorth), "L1");
    EXPECT_EQ(chosen("SetUserGroupDayHour", byDay), "none");

    record(Interstitial, {30, 1, 1, 300});
    // The first three interstitials have 30 as their best, which reaches M but not H. The fourth,
    // worth 300, has no influence.
    EXPECT_EQ(chosen("SetUserGroup", byWorth), "M2");
    EXPECT_EQ(chosen("SetUserGroup", byWorth, Banner), "none");
    EXPECT_EQ(chosen("DynamicSetUserGroup", byWorth), "none");
    EXPECT_EQ(chosen("SetUserGroupDayHour", byDay), "d1");

    Clock::advance(kDay);
    record(Interstitial, {300.5f});
    EXPECT_EQ(chosen("DynamicSetUserGroup", byWorth), "L1");
    // The entry for day 2 asks for at least one show, and no video has been recorded yet. The
    // interstitial above does not count for this format.
    EXPECT_EQ(chosen("SetUserGroupDayHour", byDay), "none");

    Clock::advance(kDay);
    record(Video, {1, 1, 1});
    EXPECT_EQ(chosen("SetUserGroupDayHour", byDay), "d2") << "the last day stands for the later ones";
    EXPECT_EQ(chosen("DynamicSetUserGroupDayHour", byDay), "rich9");
    // The fourth video goes past the limit of "rich", so the choice falls back on the entry for
    // the day.
    record(Video, {1});
    EXPECT_EQ(chosen("DynamicSetUserGroupDayHour", byDay), "d2");
}

TEST_F(AdRules, AFormatsOwnNamespaceIsAskedFirstForItsStages) {
    const AdRule& rules =
        loadRules(R"({"groups": [{"namespace": "a", "ruleSets": ["a"]}, {"namespace": "b", "ruleSets": ["b"]}],
        "ruleSet": {"a": {"CombinationStrategy": [{"subStrategy": "reduce"}]}, "b": {"CombinationStrategy": {}}}})");
    // Namespace "b" does have the action, though with an object where an array belongs. It still
    // answers with an empty list of stages and is not passed over in favour of "a".
    EXPECT_THAT(rules.getCombinationStrategyConfig(Video, "b")->subStrategies, IsEmpty());
    // No group has the namespace "c", so the stages come from "a", where one is found.
    EXPECT_EQ(rules.getCombinationStrategyConfig(Video, "c")->subStrategies.size(), 1u);
    EXPECT_EQ(rules.getCombinationStrategyConfig(Unknown, "a"), nullptr);
}

TEST_F(AdRules, ThePackagedFileIsSoundAndAMistypedRuleCanBeFoundInTheLog) {
    EXPECT_THAT(complaintsOf([] { AdRule::getInstance()->init(); }), IsEmpty());
    EXPECT_EQ(AdRule::getInstance()->getActiveGroupsByNamespace().at("default"), "newcomer");

    // Both messages carry the name of the method and the reason, so a typing error in a rule file
    // leads to its place. A wrong entry is reported and does not stop the next action from being
    // read.
    EXPECT_THAT(
        complaintsOf([&] { loadRuleSet(R"({"StopPreload": {"adType": ["Admob"]}, "SetPiece": {"value": 1}})"); }),
        ElementsAre(testing::HasSubstr("AdBanFixAdTypeMethod config error, invalid ad type"),
                    testing::HasSubstr("AdSetPieceStandardMethod config error, value is not array")));
}

/// The value with about one member or item in twenty replaced by something else, so that the file still parses.
Json withWrongTypes(const Json& value, Random& random) {
    // Besides wrong types there are values of a fitting type that lie out of range, such as 1e300
    // and a text with a number beyond 32 bits, and "reduce", which is valid only in some places.
    const Json others[] = {nullptr, true, -1, 0, 1e300, "", "99999999999", "reduce", Json::Array{1}, Json::Object{}};
    // The draw is made at every level, starting with the whole document. An item three levels down
    // therefore keeps its place and value with a chance of 0.95 to the fourth power, about 81
    // percent.
    if (random.below(20) == 0)
        return others[random.below(std::size(others))];
    Json::Array items = value.asArray();
    for (Json& item : items)
        item = withWrongTypes(item, random);
    Json::Object members = value.asObject();
    for (auto& [key, member] : members)
        member = withWrongTypes(member, random);
    return value.isArray() ? Json(items) : value.isObject() ? Json(members) : value;
}

TEST_F(AdRules, SurviveDamagedFiles) {
    // One rule set with an action of nearly every kind, so that damage can strike each of their
    // parsers. The packaged file below adds the shapes that are really in use.
    const std::string everyAction = R"({"version": "1", "groups": [{"name": "g", "priority": 1, "ruleSets": ["r"],
        "condition": {"type": "or", "conditions": [{"type": "inter_first_max", "operator": "GT", "value": 1, "showCount": 2}]}}],
        "global_config": {"bidding_pool": [{"adType": "AdType_Interstitial_Facebook_Bid", "pool": {"P": 1, "Q": 5}}]},
        "ruleSet": {"r": {"StopPreload": {"adId": ["a"], "adType": ["AdType_Video_Admob"], "adShowType": ["BANNER"]},
        "PauseShow": {"pause_show_type_fix_time": {"showTypes": ["INTERSTITIAL"], "duration_seconds": 60}},
        "BoundPrice": [{"type": "ActiveDayFix", "target": {"adId": "P"}, "value": [{"activeDay": 0, "bound": 2}]}],
        "BiddingPool": {"AdType_Interstitial_Facebook_Bid": [{"level": 2, "adid_type": "biddingpool", "bound": {"type":
            "active_day_ratio", "ad_show_type": "VIDEO", "show_count": 2, "value": [{"activeDay": 0, "ratio": 1}]}}]},
        "SetUserGroupDayHour": {"adShowType": ["VIDEO"], "groups": [{"group": "d", "ecpm": 1, "day": 1, "count": [0, 9], "value": [3, "2"]}]},
        "CombinationStrategy": [{"subStrategy": "binary", "bottom": "1", "top": "7"}, {"subStrategy": "reduce", "step_reduce": 2,
            "start_layer": "country_start_price", "layer_adjustment": {"operation": "multiply", "value": 2}}]}}})";
    const std::string files[] = {everyAction, FileUtils::getInstance()->readText("ad_rule.json")};
    // The history is written before the loop so that bounds, counts and the timed pause have
    // something to work on in every round.
    record(Interstitial, {3});
    record(Video, {4});
    AdGlobalData::getInstance()->updateLastInstersitialAdShowTime();

    Random random(18);
    int requests = 0;
    for (int round = 0; round < support::longRun(120, 1500); ++round) {
        const std::string& good = files[round % 2];
        // With the choice of file by twos and of damage by threes, six rounds cover every pair.
        // Only the last kind is certain to give valid JSON, and it is written out as text again so
        // that it takes the same way in.
        const AdRule& rules = loadRules(round % 3 == 0   ? support::damaged(good, random)
                                        : round % 3 == 1 ? support::withWildNumbers(good, random)
                                                         : withWrongTypes(Json::parse(good), random).dump());
        EXPECT_GE(rules.getBoundPrice(Interstitial, kBid, "P"), 0);
        // The answer may be either, depending on the damage. The call only has to return.
        rules.adShowTypeStopShow(Interstitial);
        for (const char* name : {"Grouping", "Combination"})
            requests +=
                std::ssize(pass(*PreloadStrategy::createNamed(name, Video, "admob", layers(9)), round % 10 - 1));
        support::step(20);
        java.forgetCalls();
    }
    // Keeps the test from passing with strategies that ask for nothing. Even 120 rounds make 240
    // passes.
    EXPECT_GT(requests, 100);
}

TEST_F(AdRules, AUserGroupsFolderIsSearchedFirst) {
    auto* groups = AdGroupManager::getInstance();
    // Adds the folder for the user group and returns the path now at the front, which is searched
    // first. The search paths are shared, so each call builds on the ones before.
    const auto searchPathOf = [&](int userGroup) {
        groups->addAdSearchPathByUserGroup(userGroup);
        return FileUtils::getInstance()->getSearchPaths().front();
    };
    assets.write("ad_group_config.json", "{");
    EXPECT_EQ(groups->getAdFolderNameByUserGroup(2), "ad_group_default");

    assets.write(
        "ad_group_config.json",
        R"({"group_mappings": {"-2": {"folder_name": "ad_b"}, "3": {"folder_name": 1}}, "default_folder": "ad_a"})");
    EXPECT_TRUE(groups->reloadConfig()) << "the packaged file has stood in for the damaged one";
    // Group -2 has a folder of its own and 5 falls back on the default. The entry for 3 has a
    // number for a folder name, and neither "ad_b" nor "ad_a" is put in front for it.
    EXPECT_EQ(searchPathOf(-2), "assets/ad_b/");
    EXPECT_EQ(searchPathOf(5), "assets/ad_a/");
    EXPECT_THAT(searchPathOf(3), testing::StartsWith("assets/Resources/ad/"));

    assets.write("ad_group_config.json", R"({"default_folder": ""})");
    // Writing the file changes nothing yet, because the answers come from the configuration read
    // last. Only reloadConfig() takes up the new one.
    EXPECT_EQ(groups->getAdFolderNameByUserGroup(5), "ad_a");
    EXPECT_TRUE(groups->reloadConfig());
    EXPECT_EQ(groups->getAdFolderNameByUserGroup(5), "ad_group_default");
}

} // namespace
} // namespace ad
