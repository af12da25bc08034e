/*
 * Checks the small pieces that the SDK rests on: singletons, kinds of days, stored values, bound
 * SQL, query text and the numbering of ad kinds. The tests do not build on each other. Each feeds
 * in the values at an edge, such as the last second of a day or a list cut off halfway, and
 * compares what comes out.
 */
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace gorvan;
using namespace testing;

namespace {

struct SelfAsking : Singleton<SelfAsking> {
    // Asks for the instance while it is still being set up. It has to get the same object, not
    // start a second one or recurse.
    void _init() override { seenWhileStarting.push_back(getInstance()); }

    std::vector<SelfAsking*> seenWhileStarting;
};

} // namespace

TEST(Singleton, MayBeAskedForWhileItStarts) {
    EXPECT_THAT(SelfAsking::getInstance()->seenWhileStarting, ElementsAre(SelfAsking::getInstance()));
}

TEST(Days, EachKindTurnsAtItsOwnMoment) {
    setenv("TZ", "Europe/Berlin", 1);
    tzset();
    // Midnight in Berlin is 23:00 UTC of the day before, so the local day turns here while the UTC
    // day does not.
    constexpr std::int64_t kShortDayBegins = 1'743'289'200; // 30 March 2025 in Berlin, a day of 23 hours.
    const LocalDay shortDay = LocalDay::at(kShortDayBegins);
    EXPECT_EQ(shortDay - LocalDay::at(kShortDayBegins - 1), 1);
    EXPECT_EQ(shortDay.firstSecond(), kShortDayBegins);
    EXPECT_EQ((shortDay + 1).firstSecond(), kShortDayBegins + 23 * 3600);
    EXPECT_EQ(LocalDay::at(kShortDayBegins + 23 * 3600), shortDay + 1);
    EXPECT_EQ(UtcDay::at(kShortDayBegins), UtcDay::at(kShortDayBegins - 1));
    // The second argument counts minutes: a first launch at minute 10 is second 600, so launch day
    // 2 starts at 600 + 86400 = 87000.
    EXPECT_EQ(LaunchDay::at(600 + kSecondsPerDay - 1, 10).number, 1);
    EXPECT_EQ(LaunchDay::at(600 + kSecondsPerDay, 10).number, 2);
}

TEST(StoredValues, AListKeepsItsNewestAndAFamilyItsMembersApart) {
    const support::JavaSide java;
    const StoredList<> list{"list", 2};
    // The stored text is broken JSON and has to read as an empty list. Of 2, 3 and 4 the limit of
    // two then keeps the newest.
    Setting<std::string>{"list"}.set("[1, cut");
    for (const int item : {2, 3, 4})
        list.append(item);
    EXPECT_THAT(list.get(), ElementsAre(3, 4));

    const Family<PlatformValue<int>, std::string, int> shows{"%s_%d", -1};
    // Adds to the default: -1 + 5 = 4, stored under "a_1". Reading "a_2" gives the default and
    // writes nothing.
    EXPECT_EQ(shows("a", 1).add(5), 4);
    EXPECT_EQ(shows("a", 2).get(), -1);
    EXPECT_THAT(java.calls("setIntForKey"), ElementsAre(java::Arguments{"a_1", 4}));
}

TEST(BoundSql, ValuesStayValuesAndAFailedTransactionLeavesNothing) {
    auto& db = *SQLiteManager::getInstance();
    const std::string hostile = "x'); drop table t; --";
    const std::string insert = "insert into t values (?, ?)";
    ASSERT_TRUE(db.execute("create table t (name text primary key, at integer)"));
    EXPECT_TRUE(db.transaction([&] { return db.execute(insert, {hostile, 1LL << 40}); }));
    // The first insert succeeds and the second breaks the primary key. Were "new" kept, the sum
    // below would be one higher.
    EXPECT_FALSE(db.transaction([&] { return db.execute(insert, {"new", 1}) && db.execute(insert, {hostile, 2}); }));
    EXPECT_THAT(db.getErrorMsg(), HasSubstr("UNIQUE"));
    EXPECT_EQ(db.queryValue<std::int64_t>("select sum(at) from t"), 1LL << 40);
    EXPECT_EQ(db.queryValue<std::string>("select name from t where at > ?", {0.5}), hostile);
    EXPECT_EQ(db.queryValue<int>("select at from missing"), std::nullopt);
}

TEST(Query, NoValueAddsAParameter) {
    // Only what would break the text apart is escaped. The "=" stays, and the "%2F" that is
    // already escaped is not escaped again.
    EXPECT_EQ(Query().add("a", "1&b=2\n%2F").add("n", 3).text(), "a=1%26b=2%0A%2F&n=3");
}

TEST(AdKinds, AreClassedByTheirNumber) {
    using namespace ad;
    int known = 0;
    for (int code = 0; code < 999; ++code) {
        const auto kind = static_cast<AdType>(code);
        if (findAdType(getAdTypeName(kind)) != kind) {
            EXPECT_EQ(getAdshowTypeString(kind), "unknown");
            continue;
        }
        ++known;
        // The hundreds decide: 3xx is video, 4xx is banner, and other known codes are
        // interstitials.
        EXPECT_EQ(getAdshowTypeString(kind), code / 100 == 3 ? "video" : code / 100 == 4 ? "banner" : "inter");
        EXPECT_EQ(isAdBidder(kind), getAdTypeName(kind).ends_with("_Bid") || getAdTypeName(kind).ends_with("_MAX"));
    }
    // Has to be raised or lowered along with the table of names.
    EXPECT_EQ(known, 57);
    EXPECT_FALSE(isAdTypeIntersitialAd(AdType_Interstitial_Unity));
    EXPECT_TRUE(isAdTypeAdmobAd(AdType_AppOpenAds_Admob));
    EXPECT_EQ(getAdPlatform(AdType_Video_IronSource_Bid), 7);
}
