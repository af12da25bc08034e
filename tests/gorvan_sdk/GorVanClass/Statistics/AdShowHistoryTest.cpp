#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "tests/support/gorvan_sdk/Gateways.h"

#include <random>

using namespace engine;
using namespace testing;
using ad::AdShowType;

namespace {

struct AdShowHistory : support::ReportTest {
    AdShowHistory() {
        // Each show type gets one ad whose id is the type's own name, so "inter" or "video" can be
        // recorded directly. The platform name holds a quote and an SQL comment mark, and would
        // break any statement it was pasted into.
        for (const AdShowType type : ad::kAdShowTypes)
            ad::AdWorthStatistic::getInstance()->insertValueToMap(
                idOf(type), {.adId = idOf(type), .showType = type, .platformName = "o'net'); --", .priority = 4});
    }

    static std::string idOf(AdShowType type) { return ad::getAdshowTypeString(type); }

    GorvanAdStatistics& shows = *GorvanAdStatistics::getInstance();
    SQLiteManager& database = *SQLiteManager::getInstance();
};

} // namespace

TEST_F(AdShowHistory, KeepsKnownIdsOnlyAndOpensTheDatabaseAgain) {
    shows.recordAdShow("unknown", false, 9);
    database._closeDB();
    // -1 means that there was no answer, which differs from 0 shows. The question leaves the
    // database closed; the next recordAdShow opens it again.
    EXPECT_EQ(shows.queryAdShowCount(AdShowType::Video), -1);
    shows.recordAdShow("video", true, 1.23456f);

    EXPECT_EQ(database.queryValue<std::string>(
                  "SELECT group_concat(printf('%d|%d|%s|%s|%d|%d', time_stamp, type, platform, worth, priority, bid)) "
                  "FROM ad_show"),
              "1750075200|2|o'net'); --|1.235|4|1");
    EXPECT_EQ(shows.queryAdShowCount(AdShowType::Video), 1);
}

// The questions take short cuts; here each is put again in the plainest SQL, while the history grows.
TEST_F(AdShowHistory, AnswersAsAWalkThroughAllRowsWould) {
    // In this notation a minus sign means east of Greenwich, so local dates change at 22:00 UTC.
    // That keeps the count of local dates apart from the questions about UTC days.
    support::useTimeZone("EAST-2");
    std::minstd_rand random(7);
    const auto plain = [&](const std::string& query, const gorvan::SqlValues& values) {
        return database.queryValue<float>(query, values).value();
    };
    // The first round asks before anything is recorded, so the answers for an empty history are
    // compared too.
    for (int round = 0; round < 14; ++round) {
        for (const AdShowType type : ad::kAdShowTypes) {
            const int code = static_cast<int>(type);
            const std::int64_t today = gorvan::UtcDay::today().firstSecond();
            const std::string ofType = " FROM ad_show WHERE type = ?1 ";
            const std::string ofToday = ofType + "AND time_stamp >= ?2 AND time_stamp < ?2 + 86400 ";
            EXPECT_EQ(shows.queryAdShowCount(type), plain("SELECT COUNT(*)" + ofType, {code}));
            EXPECT_EQ(shows.queryAdShowCountInDay(type), plain("SELECT COUNT(*)" + ofToday, {code, today}));
            EXPECT_EQ(shows.getHistoryMaxPriceOfAdShow(type), plain("SELECT MAX(worth)" + ofType, {code}));
            // SQLite takes a negative LIMIT as no limit, so -1 has to mean all shows, while 0
            // means none and 500 is more than there are.
            for (const int n : {-1, 0, 1, 3, 500}) {
                // Puts one choice of rows to both AVG and MAX. The parameters are numbered, so a
                // selection that does not care for today simply leaves ?2 out.
                const auto both = [&](const std::string& rows, float average, float highest) {
                    const std::string selection = "(worth) FROM (SELECT worth" + rows + " LIMIT ?3)";
                    EXPECT_FLOAT_EQ(average, plain("SELECT AVG" + selection, {code, today, n})) << rows << n;
                    EXPECT_FLOAT_EQ(highest, plain("SELECT MAX" + selection, {code, today, n})) << rows << n;
                };
                both(ofType + "ORDER BY time_stamp DESC", shows.getAvgPriceOfAdShow(type, n),
                     shows.getMaxPriceOfAdShow(type, n));
                both(ofType + "ORDER BY time_stamp", shows.getAvgPriceOfAdShowAfterRegister(type, n),
                     shows.getMaxPriceOfBeginAdShow(type, n));
                both(ofToday + "AND worth > 0 ORDER BY time_stamp", shows.getAvgPriceOfTodayBeginAdSHow(type, n),
                     shows.getMaxPriceOfTodayBeginAdShow(type, n));
                // The two numbers treat -1 differently: as the count of days it is a LIMIT and
                // means all, but as the count per day it is compared with places that begin at 1
                // and so selects nothing.
                for (const int days : {-1, 0, 2})
                    EXPECT_FLOAT_EQ(
                        shows.getAvgPriceOfAdShowAfterRegisterInDays(type, n, days),
                        plain("WITH shown AS (SELECT time_stamp / 86400 AS day, worth, row_number() OVER (PARTITION BY "
                              "time_stamp / 86400 ORDER BY time_stamp) AS place" +
                                  ofType +
                                  ") SELECT AVG(worth) FROM "
                                  "shown WHERE place <= ?2 AND day IN (SELECT DISTINCT day FROM shown ORDER BY day "
                                  "LIMIT ?3)",
                              {code, n, days}));
            }
        }
        EXPECT_EQ(shows.queryAdShowDays(),
                  plain("SELECT COUNT(DISTINCT date(time_stamp, 'unixepoch', 'localtime')) FROM ad_show", {}));

        // Round 6 goes back by more than four days, so later rows carry earlier times and the
        // order of insertion no longer matches the order of time.
        Clock::shiftWall(round == 6 ? -400'000 : round % 4 * 70'000);
        for (int show = 0; show < 12; ++show) {
            // At least a second passes before each show, so no two of a round share a time_stamp
            // and the first or last n are never in doubt.
            Clock::advance(static_cast<double>(1 + random() % 6000));
            // Worths run from -2 to 7.75 in quarters, which a float holds exactly. Zero and
            // negative ones occur, as today's questions must skip them.
            shows.recordAdShow(idOf(ad::kAdShowTypes[random() % 3]), false, static_cast<float>(random() % 40) / 4 - 2);
        }
    }
    const int dates = shows.queryAdShowDays();
    EXPECT_GT(dates, 10);
    // A date long before all the others has to count as a new one.
    Clock::shiftWall(-100 * gorvan::kSecondsPerDay);
    shows.recordAdShow("inter", false, 1);
    EXPECT_EQ(shows.queryAdShowDays(), dates + 1);
    // The same rows fall on other local dates in the new zone, so a count remembered from the old
    // zone would be wrong.
    support::useTimeZone("FAR-13");
    EXPECT_EQ(shows.queryAdShowDays(),
              plain("SELECT COUNT(DISTINCT date(time_stamp, 'unixepoch', 'localtime')) FROM ad_show", {}));
}

TEST_F(AdShowHistory, CountsFullScreenShowsWithBothEndsIncluded) {
    const auto first = Clock::now();
    for (const char* id : {"inter", "banner", "video", "inter"}) {
        shows.recordAdShow(id, false, 1);
        Clock::advance(1);
    }
    // The shows lie at seconds 0 to 3. From 0 to 2 there are an inter and the video, from 1 to 3
    // the video and the other inter; the banner at 1 is left out both times.
    EXPECT_EQ(shows.queryInterVideoShowCount(first, first + 2), 2);
    EXPECT_EQ(shows.queryInterVideoShowCount(first + 1, first + 3), 2);
}

TEST_F(AdShowHistory, ReportsPositionsAndTheLastDaysCountUntilTheGatewaySaysOne) {
    const auto show = [&](const std::string& page) {
        shows.sendAdPositionShow(page);
        settle();
    };
    show("Off");
    EXPECT_EQ(count("ad position"), 0u);

    shows.setOpenAdPositionShowAdStatistics();
    show("A&b=\"\n");
    show("A&b=\"\n");
    EXPECT_EQ(last("ad position")["pos"].asString(), "A&b=\"\n_2");
    EXPECT_EQ(count("ads of a day"), 0u);

    // The count of a day is reported only once that day is over. Three more shows cause two
    // requests, as the report is repeated until it is acknowledged.
    Clock::advance(gorvan::kSecondsPerDay);
    server.answerWith("ads of a day", standin::Reply::text("1 "), 1);
    for (int again = 0; again < 3; ++again)
        show("Fail");
    EXPECT_EQ(count("ads of a day"), 2u);
    // Still the two shows of the day before: neither the one made while reporting was off nor
    // those of the new day are added.
    EXPECT_THAT(server.requests("ads of a day").back().query, EndsWith("&times=2&spareDay=1"));
}

TEST_F(AdShowHistory, ReportsAUserFromTheTenthClickUntilAcknowledged) {
    GorvanFile::getInstance()->setDeviceId("device");
    server.answerWith("keen clicker", standin::Reply::text(R"({"status":"1"})"), 1);
    for (std::size_t click = 1; click <= 13; ++click) {
        GorvanFile::getInstance()->addTotalInterstitialAdClickNum();
        shows.sendAdVipUser();
        settle();
        // Gives 0 up to the ninth click, 1 at the tenth and 2 from the eleventh on, because the
        // second report is the one acknowledged.
        EXPECT_EQ(count("keen clicker"), std::clamp<std::size_t>(click, 9, 11) - 9);
    }
    EXPECT_EQ(last("keen clicker")["gghm"].asString(), "device");
}
