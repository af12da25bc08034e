/*
 * Plays some forty days of visits in several time zones and compares the statistics with a small
 * model after each visit. planVisits fixes the starts, playVisit plays one through the SDK,
 * Model::add works out what it should add, and expectSameAs asks GameTimeDataMonitor, GTUser,
 * LevelActionStatistics and GorvanRetained. Three kinds of day are kept apart throughout: 24 hours
 * from the first launch, UTC days and local dates. A visit marked restarts begins a new run, the
 * others return from the background.
 */
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GameTimeDataMonitor.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/LevelActionStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "tests/support/gorvan_sdk/Gateways.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <random>

using namespace engine;
using support::Phone;

namespace {

constexpr int kHour = 3600;
constexpr int kDay = 24 * kHour;
constexpr int kDays = 40;
constexpr int kVisitSeconds = 20;
constexpr int kStepSeconds = 5;
/// 15 March 2025, 10:17 UTC. Europe's summer time begins 15 days later, and Sydney's ends after 21.
constexpr int kFirstLaunch = 1'742'033'820;

/// One won level, and back to the background.
struct Visit {
    int start;
    bool restarts;
};

/// Visits begin on a minute and so lie within one day of every kind. Once the clock is set back by two days.
std::vector<Visit> planVisits() {
    // Minutes from start to start, chosen around the limits in Model::add. With 20 seconds of
    // play, 2 and 3 minutes leave 100 and 160 seconds away, on both sides of 120; 60 and 61 leave
    // 3580 and 3640, on both sides of an hour.
    constexpr int kGapMinutes[] = {1, 2, 3, 45, 60, 61, 300, 500, 700, 900, 1400, 3100};
    std::minstd_rand random(5);
    std::vector<Visit> visits{{kFirstLaunch, true}};
    for (bool wasSetBack = false; visits.back().start < kFirstLaunch + kDays * kDay;) {
        const int last = visits.back().start;
        if (!wasSetBack && last > kFirstLaunch + 25 * kDay) {
            wasSetBack = true;
            // The visit set back has to restart, because within a run the test only moves the
            // clock forward.
            visits.push_back({last - 2 * kDay - 7 * 60, true});
        } else {
            visits.push_back({last + 60 * kGapMinutes[random() % std::size(kGapMinutes)], random() % 5 == 0});
        }
    }
    return visits;
}

int localDate(std::time_t second) {
    std::tm date{};
    localtime_r(&second, &date);
    // The day of the year is enough, as all visits lie in one year and only differences are used.
    return date.tm_yday;
}

/// What the visits should add up to, by day.
struct Model {
    using Counts = std::map<int, int>;

    // The order counts: the first seconds go to the days of the previous visit before these are
    // replaced, and the absence is taken before lastEnd moves. A return on a new day gives 5
    // seconds to the old day and 15 to the new one; after a restart all 20 go to the new.
    void add(const Visit& visit) {
        // Play is counted in steps, and within a run a new day is noticed only after one.
        const int onOldDay = visit.restarts ? 0 : kStepSeconds;
        launchSeconds[launchDay] += onOldDay;
        utcSeconds[utcDay] += onOldDay;

        // When the clock was set back, nobody knows how long the player was away.
        const int away = std::max(0, visit.start - lastEnd);
        // The three kinds of day part ways quickly: 14 hours after the first launch it is 00:17
        // UTC, so launchDay is still 0 while utcDay is already 1.
        launchDay = (visit.start - kFirstLaunch) / kDay;
        utcDay = visit.start / kDay - kFirstLaunch / kDay;
        localDay = localDate(visit.start) - localDate(kFirstLaunch);
        lastEnd = visit.start + kVisitSeconds;

        launchSeconds[launchDay] += kVisitSeconds - onOldDay;
        utcSeconds[utcDay] += kVisitSeconds - onOldDay;
        ++utcWins[utcDay];
        ++localWins[localDay];
        // A restart counts as a use however short the absence was, but as a login, below, only
        // after more than 120 seconds. On the very first visit lastEnd is 0, so the absence is
        // huge and all the counters begin.
        localUses[localDay] += visit.restarts || away > 120;
        utcLogins[utcDay] += away > 120;
        if (away > kHour || launchSessions[launchDay] == 0)
            ++launchSessions[launchDay];
        if (away > kHour || localSessions[localDay] == 0)
            ++localSessions[localDay];
        // Bit 0 stands for the day after the first. If day 3 has set bit 2 and the clock then goes
        // back to day 2, bit 1 stays clear.
        if (utcDay >= 1 && returnBits >> (utcDay - 1) == 0) // Only days after the last one marked.
            returnBits |= 1ULL << (utcDay - 1);
    }

    int launchDay = 0;
    int utcDay = 0;
    int localDay = 0;
    int lastEnd = 0;
    Counts launchSeconds, utcSeconds, launchSessions, localSessions, localWins, utcWins, localUses, utcLogins;
    std::uint64_t returnBits = 0;
};

// Takes a copy because operator[] adds an entry for each day it is asked about, and the caller's
// maps must hold only days that were played. For the same reason the sizes are compared before the
// loops below fill the gaps.
void expectSameAs(Model model) {
    auto* monitor = GameTimeDataMonitor::getInstance();
    auto* user = gtuser2::GTUser::getInstance();
    EXPECT_EQ(monitor->getCurrentDayIndex(), model.launchDay);
    EXPECT_EQ(user->getTodayIndex(), model.localDay);
    EXPECT_EQ(monitor->getTodaySessionCount(), model.launchSessions[model.launchDay]);
    EXPECT_EQ(monitor->getTodaySessionCountByRealDate(), model.localSessions[model.localDay]);
    // Leaves out days ahead of today, which exist after the clock was set back. The counts of used
    // and finished days below include them.
    EXPECT_EQ(monitor->getTotalLoginDays(true),
              std::distance(model.utcSeconds.begin(), model.utcSeconds.upper_bound(model.utcDay)));
    EXPECT_EQ(user->getUserTotalUseDays(), std::ssize(model.localWins));
    EXPECT_EQ(LevelActionStatistics::getInstance()->getLevelCountInDay(), model.localWins[model.localDay]);
    EXPECT_EQ(LevelActionStatistics::getInstance()->getLevelFinishedDays(), std::ssize(model.utcSeconds));

    for (int day = 0; day <= model.launchDay; ++day)
        EXPECT_EQ(monitor->getPlayTimeInDaySec(day, false), model.launchSeconds[day]) << day;
    for (int day = 0; day <= model.utcDay; ++day) {
        EXPECT_EQ(monitor->getPlayTimeInDaySec(day, true), model.utcSeconds[day]) << day;
        EXPECT_EQ(GorvanRetained::getInstance()->getUseSecForDay(kFirstLaunch / kDay + day),
                  model.utcWins[day] * kVisitSeconds);
        EXPECT_EQ(GorvanRetained::getInstance()->getLoginNumForDay(kFirstLaunch / kDay + day), model.utcLogins[day]);
    }
    for (int day = 0; day <= model.localDay; ++day) {
        EXPECT_EQ(user->getSomeDayGameTime(day), model.localWins[day] * kVisitSeconds) << day;
        EXPECT_EQ(user->getSomeDayUseCount(day), model.localUses[day]) << day;
    }

    const standin::Server& server = *standin::Server::getInstance();
    const Json reported = server.requests("retention").back().json[0]["i"];
    // The bits are sent as two halves of 32. The low one goes through an unsigned type, since day
    // 32 sets its highest bit and a negative int would spread ones over the upper half.
    EXPECT_EQ(std::uint32_t(reported[2].asInt()) | std::uint64_t(reported[3].asInt()) << 32, model.returnBits);
    EXPECT_THAT(server.complaints(), testing::IsEmpty());
}

void playVisit(int level) {
    GorvanLevelStatistics::getInstance()->levelStart_statistics(Phone::kLevelType, level);
    support::ReportTest::settle();
    support::skip(kVisitSeconds, kStepSeconds);
    GorvanLevelStatistics::getInstance()->levelFinish_statistics(Phone::kLevelType, level, 9, 100, 1, 0, 0, "");
    GorvanSdk::getInstance()->enterBackground();
    // The reports must have arrived before expectSameAs reads the latest retention request.
    support::ReportTest::settle();
}

struct FortyDays : testing::TestWithParam<const char*> {};

} // namespace

TEST_P(FortyDays, ComeOutAsTheModelSays) {
    support::useTimeZone(GetParam());
    const std::vector<Visit> visits = planVisits();
    support::Installation app;
    Model model;
    for (auto first = visits.begin(); first != visits.end() && !HasFailure();) {
        // A run lasts until just before the next visit that restarts.
        const auto end = std::find_if(first + 1, visits.end(), [](const Visit& visit) { return visit.restarts; });
        app.pass(first->start - app.wallSeconds());
        app.run([&](Phone& phone) {
            support::connectReportGateways();
            // Only the long run sends all the reports.
            const bool sendsEveryReport = support::longRun(false, true);
            GorvanFile::getInstance()->setLevelStatisticsUser(sendsEveryReport);
            GorvanFile::getInstance()->setGTStatisticsUser(sendsEveryReport);
            for (auto visit = first; visit != end && !HasFailure(); ++visit) {
                SCOPED_TRACE(testing::Message() << "visit " << visit - visits.begin() << " at " << visit->start);
                Clock::advance(visit->start - Clock::wallSeconds());
                visit == first ? phone.startSdk() : GorvanSdk::getInstance()->enterForeground();
                playVisit(static_cast<int>(visit - visits.begin()) + 1);
                model.add(*visit);
                expectSameAs(model);
            }
        });
        // What the run added to its model does not reach this one, so the same visits are added
        // again here for the next run to start from.
        for (; first != end; ++first)
            model.add(*first);
    }
    // Makes sure that the plan leads to enough returns for the comparison of the bits to mean
    // something.
    EXPECT_GT(std::popcount(model.returnBits), 20);
}

// The first two zones change their clocks during the forty days, in opposite directions. The third
// lies nine and a half hours west, where the first launch falls at 00:47, just after local
// midnight.
INSTANTIATE_TEST_SUITE_P(Zones, FortyDays,
                         testing::Values("CET-1CEST,M3.5.0,M10.5.0/3", "AEST-10AEDT,M10.1.0,M4.1.0/3", "WEST+9:30"));
