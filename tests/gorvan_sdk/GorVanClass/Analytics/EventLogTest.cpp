/*
 * Tests the event log from the making of a record to its arrival at the Server: records wait in
 * memory, are sent in batches with a token, and go to a store when they cannot be sent or the app
 * pauses. Time and frames move only when a test moves them, so a flush needs ticks and the timer
 * needs a skipped minute before uploads can be read. Tests about restarts and kills run several
 * lives on one Installation and collect what arrived from each. The Ordeal at the end mixes these
 * troubles and compares, event by event, the arrivals with a forecast made beforehand.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Worker.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventStorage.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogTokenHandle.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "runtimes/store/MMKV.h"
#include "tests/support/engine/FullDisk.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

#include <numeric>
#include <thread>

using namespace engine;
using namespace kivAnalytics;
using namespace testing;
using kivlog::KivEventStorage;
using kivlog::KivLogTokenHandle;
using standin::Reply;
using standin::Request;
using standin::Server;
using support::Installation;
using support::Phone;

namespace {

// Key of the stored list. Its entries are texts of the form number|JSON, such as
// 7|{"kiv_idx":"7"}.
constexpr const char* kStoredEvents = "KivGoogleLogEventsV2";
/// Enough for a flush and what follows its reply.
constexpr int kFlushFrames = 8;

// Has to run before the first event is logged. The empty object in sdk_event.json switches no
// events on; a test that needs some overwrites the file before the front exists.
Server& openLog(Phone& phone) {
    phone.assets.write("sdk_event.json", "{}");
    Phone::configure("KivGoolgLog", "type", "logging_all");
    return support::connectToStandInServer();
}

/// Events that carry the numbers from `first` on.
void logNumbers(int first, int count) {
    for (int number = first; number < first + count; ++number)
        kivlog::sendEvent("numbered", {{"n", std::to_string(number)}});
}

// Keeps the order of the upload and passes over entries without n, such as the front's own events.
std::vector<int> numbersIn(const Request& upload) {
    std::vector<int> numbers;
    for (const Json& entry : upload.json["entries"].asArray())
        if (entry["jsonPayload"].contains("n"))
            numbers.push_back(std::stoi(entry["jsonPayload"]["n"].asString()));
    return numbers;
}

std::vector<int> range(int first, int count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

std::vector<std::string> storedEvents() {
    // Lets work still under way on other threads finish, so that the list read next is complete.
    Worker::waitUntilAllIdle();
    std::vector<std::string> entries;
    KivEventStorage::store().getVector(kStoredEvents, entries);
    return entries;
}

void waitForTheTimer() {
    // Passes the minute after which waiting events are sent; the frames that follow let the upload
    // and its reply go through.
    support::skip(60, 20);
    support::tick(kFlushFrames);
}

struct EventLog : Test {
    Phone phone;
    // Members are initialised in the order of their declaration, so phone has to stay above this
    // one.
    Server& server = openLog(phone);

    /// With a token, and with the front's first event out of the way, which an upload's report would bring on.
    void start() {
        KivGoogleAnalytics::getInstance();
        support::tick(kFlushFrames);
        server.forgetRequests();
    }

    std::vector<Request> takeUploads() {
        support::tick(kFlushFrames);
        EXPECT_THAT(server.complaints(), IsEmpty());
        const auto uploads = server.requests("events");
        // Forgets the token requests as well, so a test that counts those does so before it takes
        // uploads.
        server.forgetRequests();
        return uploads;
    }
};

} // namespace

TEST_F(EventLog, RecordsTravelAsTextsInTheOrderOfTheirMaking) {
    // Another test may have left its own zone in the environment, and local_time is expected in
    // UTC.
    setenv("TZ", "UTC", 1);
    tzset();
    phone.java.answer("getAppVersion", 40);
    start();
    // The caller's plt stands in the record beside the log's own, which is appended later under
    // the same key. The lone byte C3 is not valid UTF-8 and arrives as the replacement character.
    kivlog::sendEvent("named", {{"plt", "own"}, {"a", "\"é\"\n\xC3"}});
    // Values become texts: true is "1", an array is empty, 2.5 gets six decimals and 3.0 is "3".
    // 3e9 is above the 2147483647 that fits a 32-bit int and keeps its decimals. insertId is also
    // copied to the entry itself.
    kivlog::sendFirebaseEvent(
        "typed", ANA_kUpdateCountry,
        {{"big", 3e9}, {"half", 2.5}, {"insertId", "i"}, {"list", Json::Array{1}}, {"three", 3.0}, {"yes", true}});

    const auto uploads = takeUploads();
    ASSERT_THAT(uploads, SizeIs(1));
    EXPECT_EQ(uploads[0].body,
              R"({"resource":{"type":"generic_node","labels":{"project_id":"stand-in"}},"entries":[)"
              R"({"jsonPayload":{"event_name":"named","a":"\"é\"\n�","plt":"own","local_time":"2025-06-16 12:00:00",)"
              R"("kiv_idx":"2","time":"1750075200","user_id":")" +
                  GorvanFile::getInstance()->getRandomUUID() + R"(","ver":"40","pkg_n":")" +
                  GorvanPlatform::getPackageName() +
                  R"(","group":"0","plt":"Android"}},)"
                  R"({"jsonPayload":{"event_name":"typed","kiv_idx":"3","big":"3000000000.000000","half":"2.500000",)"
                  R"("insertId":"i","list":"","three":"3","yes":"1"},"insertId":"i"}],)"
                  R"("logName":"projects/stand-in/logs/events"})");
    EXPECT_EQ(kivlog::generateZuluTimeStamp(), "2025-06-16T12:00:00Z");
    EXPECT_THAT(kivlog::generateEventId(), MatchesRegex("20250616T120000-[1-9][0-9]{4}"));
}

TEST_F(EventLog, FlushesAtTwentyEveryMinuteAndOnResumeOneAtATime) {
    start();
    // One short of the twenty that set off a flush.
    logNumbers(0, 19);
    EXPECT_THAT(takeUploads(), IsEmpty());

    // Holds back the reply to the next upload. While that one is out, the 25 events logged below
    // may not start another, though they are more than twenty; they leave together once the timer
    // comes round.
    server.delay("events", 10, 1);
    logNumbers(19, 1);
    EXPECT_EQ(numbersIn(takeUploads().at(0)), range(0, 20));
    logNumbers(20, 25);
    EXPECT_THAT(takeUploads(), IsEmpty());
    waitForTheTimer();
    EXPECT_EQ(numbersIn(takeUploads().at(0)), range(20, 25));

    // With nothing waiting, the timer sends no empty upload.
    waitForTheTimer();
    EXPECT_THAT(takeUploads(), IsEmpty());
    logNumbers(45, 1);
    kivlog::onResume();
    EXPECT_EQ(numbersIn(takeUploads().at(0)), range(45, 1));
}

TEST_F(EventLog, TakesCustomEventsFromJavaAndReportsItsOwnUploads) {
    // Replaces the empty file from openLog, which works because this test does not call start()
    // and the front does not exist yet.
    phone.assets.write("sdk_event.json",
                       R"({"activated": {"KGL_SendToServer_Start": true, "KGL_SendToServer_Failed": true}})");
    server.refuse("events", 1, 503);
    logNumbers(0, 3);
    EXPECT_EQ(numbersIn(takeUploads().at(0)), range(0, 3));
    waitForTheTimer();

    std::map<std::string, Json> reports;
    // The uploads are held by a variable of the loop because the range refers into them; a
    // temporary would be gone before the first entry is read. If a name occurs twice, its last
    // report is kept.
    for (const auto uploads = takeUploads(); const Json& entry : uploads.at(0).json["entries"].asArray())
        reports[entry["jsonPayload"]["event_name"].asString()] = entry["jsonPayload"];
    EXPECT_EQ(reports["KGL_SendToServer_Start"]["kivctm_size"], "4");
    EXPECT_EQ(reports["KGL_SendToServer_Failed"]["kivctm_size"], "3");
    EXPECT_EQ(reports["KGL_SendToServer_Failed"]["kivctm_code"], "503");
    EXPECT_EQ(reports["KGL_SendToServer_Failed"]["kivctm_idx"], "1");
    // The log's reports about itself stay in the log and are not sent to Java as analytics events.
    EXPECT_THAT(support::analyticsEvents(phone, "KGL_SendToServer_Start"), IsEmpty());
}

TEST_F(EventLog, FilteredItTakesFewTypesAndSendsThemAtOnce) {
    Phone::configure("KivGoolgLog", "FilterOrNot", "true");
    start();
    // This type is not let through. Plain sendEvent records are, but they wait like any others
    // until the type below sends the whole batch at once, which gives 1 and 2.
    kivlog::sendFirebaseEvent("dropped", ANA_kUpdateCountry, {{"n", 0}});
    logNumbers(1, 1);
    EXPECT_THAT(takeUploads(), IsEmpty());
    kivlog::sendFirebaseEvent("kept", ANA_kKivGeneralEvent_5Mins_Ad_Shows, {{"n", 2}});
    EXPECT_EQ(numbersIn(takeUploads().at(0)), range(1, 2));
}

TEST_F(EventLog, RenewsItsTokenEarlyAndDropsItLate) {
    start();
    const std::string first = KivLogTokenHandle::getToken();
    // Asks twice in a row to show that a request under way is not doubled, and then gives the
    // reply two frames to arrive.
    const auto tokenAfter = [&](double seconds) {
        Clock::advance(seconds);
        Clock::shiftWall(-5000); // Which is nothing to the token.
        KivLogTokenHandle::updateToken();
        KivLogTokenHandle::updateToken();
        support::tick(2);
        return KivLogTokenHandle::getToken();
    };
    EXPECT_THAT(first, SizeIs(200));
    // At 2990 seconds the token is still young enough that no request is made. Twenty seconds
    // later, at 3010, renewal is tried, but the old token stays in use while the server refuses.
    EXPECT_EQ(tokenAfter(2990), first);
    EXPECT_THAT(server.requests("token"), IsEmpty());

    server.refuse("token", Server::kAlways, 500);
    EXPECT_EQ(tokenAfter(20), first);
    EXPECT_THAT(server.requests("token"), SizeIs(2)) << "one at a time, and another at the next look";
    // At 3610 seconds the old token is given up although no new one has come.
    EXPECT_EQ(tokenAfter(600), "");

    server.behave();
    support::tick(2);
    KivLogTokenHandle::updateToken();
    // The age counts from the request, so this token is already 3700 seconds old on arrival and is
    // not used.
    Clock::advance(3700); // The player is away before the reply is heard.
    support::tick(2);
    EXPECT_EQ(KivLogTokenHandle::getToken(), "") << "a token is as old as its request";
    support::tick(2);
    EXPECT_THAT(tokenAfter(1), AllOf(SizeIs(200), Ne(first)));
}

TEST_F(EventLog, NoBadReplyBecomesATokenAndNoSecretReachesTheLog) {
    std::string logged;
    log::setLevel(log::Level::Debug);
    log::setSink([&](log::Level, std::string_view, std::string_view text) { logged += text; });
    // None of these bodies may pass as a token: nothing at all, a page with a broken byte, two
    // texts of the wrong content and one of four mebibytes. Each is served once, so each event has
    // to cause a fresh request.
    for (const std::string& body : {std::string(), std::string("<html>\xFF"), std::string("QUJD"),
                                    std::string(172, 'B'), std::string(4 << 20, 'A')}) {
        server.answerWith("token", Reply::text(body), 1);
        logNumbers(0, 1);
        support::tick(kFlushFrames);
    }
    EXPECT_THAT(server.requests("token"), SizeIs(5));
    EXPECT_THAT(takeUploads(), IsEmpty());

    // A refused upload makes the log write about the failure, which is where a token might slip
    // into the text. The batch has six events, the five that waited and this one.
    server.refuse("events", 1, 401);
    logNumbers(0, 1);
    EXPECT_THAT(numbersIn(takeUploads().at(0)), SizeIs(6));
    // The sink writes to a local string by reference and must be gone before the test ends.
    log::setSink({});
    EXPECT_THAT(logged, Not(HasSubstr(KivLogTokenHandle::getToken())));
    EXPECT_THAT(logged, Not(HasSubstr("PRIVATE KEY")));
}

TEST_F(EventLog, ADamagedRecordTravelsAsNullAmongTheOthers) {
    // Stored out of order on purpose. The upload sorts them by number, with the two damaged
    // records ahead of 7, and each of those becomes null without spoiling the rest.
    KivEventStorage::store().set(kStoredEvents, {R"(7|{"event_name": "old", "kiv_idx": "7"})", "5|{\"cut", "junk"});
    KivEventStorage::store().set("kiv_google_log_count", UINT32_MAX);
    kivlog::confirmLoggingState();
    EXPECT_THAT(takeUploads().at(0).body, HasSubstr(R"([{"jsonPayload":null},{"jsonPayload":null},)"
                                                    R"({"jsonPayload":{"event_name":"old","kiv_idx":"7"}}])"));
    // The default of 1 makes sure that a missing entry cannot pass for the expected 0.
    EXPECT_EQ(KivEventStorage::store().getUInt32("kiv_google_log_count", 1), 0u)
        << "the front's first event wraps round";
}

TEST_F(EventLog, AFullStoreDropsTheOldestRecordWhicheverComesLast) {
    kivlog::EventList younger;
    // Numbers 2 to 401 are 400 records, exactly what the store holds.
    for (kivlog::KivLogEvent::Id id = 2; id <= 401; ++id)
        younger.push_back(std::make_shared<kivlog::KivLogEvent>(id, "{}"));
    KivEventStorage::onPausePersistAndRead(younger);
    const auto othersAfter = [](const std::string& record) {
        return KivEventStorage::onPausePersistAndRead({kivlog::KivLogEvent::makeEventFromString(record)});
    };
    // Age goes by number and not by arrival: 1 comes last but is the oldest, so it is the one
    // dropped. When 402 comes, 2 has to go and 3 leads.
    EXPECT_EQ(othersAfter("1|{}").front()->id(), 2u);
    EXPECT_EQ(othersAfter("402|{}").front()->id(), 3u);
}

TEST_F(EventLog, AnEventWhoseTextChangesWhenItIsReadBackIsStoredAndSentOnce) {
    start();
    server.refuse("events");
    kivlog::sendEvent("odd", {{"text", "é\x1B"}});
    // Each trip to the background stores the waiting event and reads it back. If the changed text
    // were taken for another event, every outage would add a copy.
    for (int outage = 0; outage < 3; ++outage) {
        phone.leaveFor(1);
        support::tick(kFlushFrames);
    }
    EXPECT_THAT(storedEvents(), Contains(HasSubstr("\"odd\"")).Times(1));
    server.behave();
    server.forgetRequests();
    waitForTheTimer();
    std::string sent;
    for (const Request& upload : takeUploads())
        sent += upload.body;
    // First and last place are the same if the event occurs once, but also if it does not occur,
    // which the next check rules out.
    EXPECT_EQ(sent.find("\"odd\""), sent.rfind("\"odd\""));
    EXPECT_NE(sent.find("\"odd\""), sent.npos);
}

TEST_F(EventLog, OnAFullDiskEachEventArrivesOnce) {
    start();
    phone.java.answer("isNetworkAvailable", false);
    logNumbers(0, 50);
    waitForTheTimer();
    EXPECT_THAT(storedEvents(), SizeIs(50));
    {
        const support::FullDisk full;
        // Fills the store with ever smaller pieces, from 65536 bytes down to 1, until not even a
        // single byte more can be written.
        for (int room = 1 << 16; room > 0; room /= 2)
            while (KivEventStorage::store().set("filler", std::string(room, 'x')))
                ;
        logNumbers(50, 300);
        waitForTheTimer();
        // The network returns while the disk is still full, so the events have to leave without
        // the store's help.
        phone.java.answer("isNetworkAvailable", true);
        for (int minute = 0; minute < 3; ++minute)
            waitForTheTimer();
    }
    std::vector<int> numbers;
    for (const Request& upload : takeUploads())
        std::ranges::copy(numbersIn(upload), std::back_inserter(numbers));
    // 350 events stay below the store's limit of 400, so none may be lost, and their order must
    // hold as well.
    EXPECT_EQ(numbers, range(0, 350));
    waitForTheTimer();
    // Uploaded records must also leave the store, or they would be sent again in a later life.
    EXPECT_THAT(storedEvents(), IsEmpty());
}

TEST_F(EventLog, ThreadsMayLogSideBySide) {
    start();
    {
        // The block ends by joining the threads, so all 400 events are made before the timer runs.
        // Meanwhile the test's own thread goes on with the frames.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < 4; ++thread)
            threads.emplace_back(logNumbers, thread * 100, 100);
        support::tick(kFlushFrames);
    }
    waitForTheTimer();
    std::multiset<int> numbers;
    std::set<std::string> ids;
    for (const Request& upload : takeUploads()) {
        std::ranges::copy(numbersIn(upload), std::inserter(numbers, numbers.end()));
        for (const Json& entry : upload.json["entries"].asArray())
            ids.insert(entry["jsonPayload"]["kiv_idx"].asString());
    }
    // The multiset would show a number that came twice, and the set of ids would shrink if two
    // records shared a kiv_idx.
    EXPECT_THAT(numbers, ElementsAreArray(range(0, 400)));
    EXPECT_THAT(ids, SizeIs(400));
}

TEST(EventLogSettings, DecideWhetherItOpens) {
    struct Case {
        const char* type;
        const char* isOpen;
        bool opens;
    };
    // Two types open the log, spelled exactly like this, and isOpen set to "false" overrules them.
    // Left empty, isOpen does not stand in the way.
    for (const Case& given : {Case{"", "", false},
                              {"logging_all", "", true},
                              {"logging_all", "false", false},
                              {"Logging_All", "", false},
                              {"firebase_all", "true", true}}) {
        // An installation of its own for each case keeps the log file of one from being found by
        // the next.
        Installation().run([&](Phone&) {
            Phone::configure("KivGoolgLog", "type", given.type);
            Phone::configure("KivGoolgLog", "isOpen", given.isOpen);
            logNumbers(0, 1);
            const auto* files = FileUtils::getInstance();
            EXPECT_EQ(kivlog::isLoggingOpen(), given.opens) << given.type << ' ' << given.isOpen;
            EXPECT_EQ(files->fileExists(files->getWritablePath() + "kiv.gorvan.log"), given.opens);
        });
    }
}

TEST(EventLogSettings, WithAnEmptyOneTheNewestRecordsWaitInSilence) {
    // Made before the runs, so that they share it.
    Server::getInstance();
    for (const auto& setting : {std::pair{"KivGoolgLog", "token_url"},
                                {"KivGoolgLog", "project_id"},
                                {"deployment", "event_log_host"},
                                {"deployment", "event_log_salt"},
                                {"deployment", "event_log_key_file"}}) {
        Installation().run([&](Phone& phone) {
            const Server& server = openLog(phone);
            // Emptied after openLog has set the log up and before the first event is logged.
            Phone::configure(setting.first, setting.second, "");
            const support::LogCapture log;
            logNumbers(0, 410);
            waitForTheTimer();
            EXPECT_THAT(server.requests(), IsEmpty()) << setting.second;
            EXPECT_THAT(log.lines(), IsEmpty());
            ASSERT_THAT(storedEvents(), SizeIs(400));
            // Of the records 1 to 410 the ten oldest have given way, so 11 is now the first.
            EXPECT_THAT(storedEvents().front(), StartsWith("11|"));
        });
    }
}

TEST(EventLogKill, DuringTheUploadOfABacklogCostsOnlyWhatNoPauseHasStored) {
    Server::getInstance(); // One key pair for all runs.
    for (const bool pauses : {false, true}) {
        Installation app;
        std::map<int, int> arrivals;
        const auto run = [&](const std::function<void(Phone&, Server&)>& life) {
            // What the observer reports during the run comes back as its result, one array of
            // numbers per upload.
            const Json::Array uploads = app.run([&](Phone& phone) {
                Server& server = openLog(phone);
                server.setObserver([](const Request& request) {
                    if (request.route == "events")
                        Installation::report(numbersIn(request));
                });
                life(phone, server);
                Worker::waitUntilAllIdle();
            });
            for (const Json& upload : uploads)
                for (const Json& number : upload.asArray())
                    ++arrivals[number.asInt()];
        };
        // First life: without a network the thirty events end up in the store.
        run([](Phone& phone, Server&) {
            phone.java.answer("isNetworkAvailable", false);
            logNumbers(0, 30);
            waitForTheTimer();
        });
        run([&](Phone&, Server& server) {
            // The backlog reaches the server, but the app ends before it hears the answer.
            server.delay("events", 600);
            kivlog::confirmLoggingState();
            waitForTheTimer();
            // These five cannot leave while the backlog's upload is out. Without a pause they are
            // only in memory and die with the app; a pause stores them for the third life.
            logNumbers(30, 5);
            if (pauses)
                kivlog::onPause();
        });
        run([](Phone&, Server&) {
            kivlog::confirmLoggingState();
            waitForTheTimer();
        });
        // The pause also stores the unanswered backlog again, so it arrives a second time. Without
        // it the backlog has come once and is not repeated.
        EXPECT_EQ(arrivals[0], pauses ? 2 : 1) << "stored again, for want of an answer";
        EXPECT_EQ(arrivals[29], arrivals[0]);
        EXPECT_EQ(arrivals[30], pauses ? 1 : 0);
        EXPECT_EQ(arrivals[34], arrivals[30]);
    }
}

namespace {

/// Puts one installation's log through spells of trouble, and says beforehand how often each event will arrive.
class Ordeal {
public:
    /// Until that many events have been made.
    void run(int events) {
        Server::getInstance(); // One key pair for all runs.
        // A run adds hundreds of events at a time, so the total may go past the number asked for.
        while (std::ssize(expected) < events)
            runOnce();
        // One more life without troubles, in which whatever the last ending left in the store is
        // sent.
        live({});
    }

    /// By number.
    std::vector<int> expected;
    // Grows to the size of expected after each run, so both can be read by the same number.
    std::vector<int> arrived;

private:
    // The last name in each enum is the count, which runOnce uses to go round the values in turn.
    enum Trouble { kNone, kOffline, kUnreachable, kUnauthorized, kUnavailable, kRejected, kSlow, kTroubles };
    enum End { kKilledInPlay, kKilledAfterPause, kKilledInOutage, kEnds };

    using Spell = std::function<void(Phone&)>;

    // Must match what the store holds, or outage() would forecast the wrong losses.
    static constexpr int kStored = 400;

    static Server& server() { return *Server::getInstance(); }

    /// A frame after every few events, and now and then a trip to the background.
    static void play(int first, int count, int frameEvery = 3, int pauseEvery = INT_MAX) {
        for (int made = 1; made <= count; ++made) {
            KivGoogleAnalytics::getInstance()->sendKFcEvent("numbered", {{"n", first + made - 1}});
            if (made % frameEvery == 0)
                support::tick();
            if (made % pauseEvery == 0) {
                // Lets earlier work finish, so that the pause meets a settled store.
                Worker::waitUntilAllIdle();
                kivlog::onPause();
                Clock::advance(500);
                kivlog::onResume();
            }
        }
    }

    static void fail(Phone& phone, Trouble trouble) {
        const std::map<Trouble, int> statuses{
            {kUnreachable, Reply::kNoConnection}, {kUnauthorized, 401}, {kUnavailable, 503}};
        if (trouble == kOffline)
            phone.java.answer("isNetworkAvailable", false);
        else
            server().refuse("events", Server::kAlways, statuses.at(trouble));
    }

    static void recover(Phone& phone) {
        phone.java.answer("isNetworkAvailable", true);
        server().behave();
        // The first may find that the token has run out.
        waitForTheTimer();
        waitForTheTimer();
    }

    /// Gives the first number.
    int expect(int count, int times) {
        // An event's number is its index in expected. With 100 entries present and a count of 12,
        // the new ones are 100 to 111 and 100 is returned.
        expected.insert(expected.end(), count, times);
        return static_cast<int>(expected.size()) - count;
    }

    Spell outage(Trouble trouble) {
        const int count = _random.between(350, 550);
        // Of 450 events, for example, the first 50 are expected not to arrive and the other 400
        // once. With 400 or fewer this adds nothing but still gives the right first number. The
        // sum holds only if the store is empty beforehand.
        const int first = expect(std::max(count - kStored, 0), 0); // The oldest give way.
        expect(std::min(count, kStored), 1);
        // The draws and numbers are settled when the spell is built and are copied into it, so the
        // forecast stands before the run begins.
        return [=, pauseEvery = _random.between(60, 200)](Phone& phone) {
            fail(phone, trouble);
            play(first, count, 35, pauseEvery);
            waitForTheTimer();
            waitForTheTimer();
        };
    }

    Spell spell(Trouble trouble) {
        if (trouble == kRejected) {
            // A batch answered with 400 is given up and not tried again. Twelve events stay under
            // the twenty that send a batch, so they leave together and the single refusal meets
            // them all.
            return [first = expect(12, 0)](Phone&) {
                server().refuse("events", 1, 400);
                play(first, 12);
                waitForTheTimer();
            };
        }
        if (trouble != kNone && trouble != kSlow)
            return outage(trouble);
        const int count = _random.between(100, 300);
        // Neither a slow server nor frequent pauses may lose or double an event here, so each is
        // expected once.
        return [=, first = expect(count, 1), pauseEvery = _random.between(7, 60)](Phone&) {
            if (trouble == kSlow)
                server().delay("events", 0.3);
            play(first, count, 3, pauseEvery);
        };
    }

    Spell ending(End end) {
        if (end == kKilledInOutage)
            return outage(kUnavailable);
        // In play they are only in memory. A pause stores and sends them, and the app does not live to see the reply.
        const int count = _random.between(1, 19);
        // At most 19, one short of the flush that would send them before the app is killed.
        return [=, first = expect(count, end == kKilledInPlay ? 0 : 2)](Phone&) {
            play(first, count);
            if (end == kKilledAfterPause)
                kivlog::onPause();
        };
    }

    void runOnce() {
        std::vector<Spell> spells;
        for (int count = 0; count < 3; ++count) {
            spells.push_back(spell(static_cast<Trouble>(_spells++ % kTroubles)));
            // Clears the backlog after each spell, so that the next one starts with an empty store
            // as its forecast assumes.
            spells.push_back(recover);
        }
        spells.push_back(ending(static_cast<End>(_runs++ % kEnds)));
        live(spells);
    }

    void live(const std::vector<Spell>& spells) {
        const Json::Array accepted = _app.run([&](Phone& phone) {
            openLog(phone).setObserver([](const Request& request) {
                EXPECT_THAT(request.complaints, IsEmpty());
                // Uploads with a description that ends in a bracket are left out, so they do not
                // count as arrivals.
                if (request.route == "events" && !request.description.ends_with(')'))
                    Installation::report(numbersIn(request));
            });
            KivGoogleAnalytics::getInstance();
            // Sends what the life before has left in the store, ahead of the first spell.
            kivlog::confirmLoggingState();
            support::tick(kFlushFrames);
            for (const Spell& spell : spells)
                spell(phone);
            Worker::waitUntilAllIdle();
        });
        // Keeps the counts so far and starts the newly forecast events at zero. A number beyond
        // the forecast makes at() throw.
        arrived.resize(expected.size());
        for (const Json& batch : accepted)
            for (const Json& number : batch.asArray())
                ++arrived.at(number.asInt());
    }

    Installation _app;
    // The fixed seed gives the same troubles each time, so a failure can be repeated.
    Random _random{17};
    int _spells = 0;
    int _runs = 0;
};

} // namespace

TEST(EventLogOrdeal, EveryEventArrivesOnceButThoseThatAreGivenUp) {
    Ordeal ordeal;
    ordeal.run(support::longRun(1500, 10'000));
    for (std::size_t number = 0; number < ordeal.expected.size(); ++number)
        ASSERT_EQ(ordeal.arrived[number], ordeal.expected[number]) << "event " << number;
    const auto times = [&](int arrivals) { return std::ranges::count(ordeal.arrived, arrivals); };
    std::cout << times(1) << " once, " << times(0) << " given up, " << times(2) << " twice\n";
    // Guards the test itself: without both losses and double arrivals the ordeal would not have
    // exercised those paths.
    EXPECT_TRUE(times(0) > 0 && times(2) > 0);
}
