/*
 * Follows install sources from the Java callbacks through parsing and ranking to the requests that
 * reach the test server. A text comes in through fromJava, is stored under its kind of source, and
 * the source of the highest priority decides the current channel. The state is shared through
 * singletons and Settings, so a test stores the advertising ids before it expects the install
 * match to be asked for. Most tests use one phone and have their requests checked at teardown,
 * while the last one starts the same installation several times to see what outlives a run.
 */
#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/ReferrerParser.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

using namespace adsource;
using namespace engine;
using namespace testing;
using standin::Reply;
using standin::Server;
using support::Installation;
using support::Phone;

namespace {

const std::string kPrefix = "dizurir://bubble";

AdSourceUtils& sources() {
    return *AdSourceUtils::getInstance();
}

AdSourceData& stored() {
    return *AdSourceData::getInstance();
}

// ASSERT_TRUE needs a function that returns void and leaves only this helper. If the native cannot
// be called, the tick is skipped and the test itself goes on.
void fromJava(const std::string& native, const java::Arguments& arguments = {}) {
    ASSERT_TRUE(java::callNative(native, arguments));
    support::tick();
}

void giveAdvertisingIds() {
    Settings::getInstance()->setString("adsource_idfa", "ad-id");
    Settings::getInstance()->setString("adsource_idfa_real", "real-id");
}

/// Which of its install sources the Java side has been asked since the last look.
std::vector<std::string> takeQuestions(Phone& phone) {
    // Keeps just the method names that begin with "call" or "requestGoogle" and then forgets the
    // calls, so the next look shows only newer questions.
    std::vector<std::string> asked = phone.java.calledMethods();
    std::erase_if(
        asked, [](const std::string& name) { return !name.starts_with("call") && !name.starts_with("requestGoogle"); });
    phone.java.forgetCalls();
    return asked;
}

struct Attribution : Test {
    Phone phone;
    Server& server = support::connectToStandInServer();

    void TearDown() override {
        // Adds a check of the request format to each test of this fixture. A route that was not
        // asked has no requests and passes.
        for (const char* route : {"install match", "ignore match", "install sources"})
            for (const standin::Request& request : server.requests(route))
                EXPECT_THAT(request.complaints, IsEmpty()) << route;
    }

    // The reply has to be in place before the native asks for it, and it serves a single request.
    // The ticks afterwards give the answer time to arrive and be stored.
    void match(const Reply& reply) {
        server.answerWith("install match", reply, 1);
        fromJava("nativeCallS2S");
        support::tick(2);
    }

    void uploadSources() {
        // A login date must be set first: with 0 in its place, nativeSendLog asks Java for the
        // server date and uploads nothing.
        GorvanPlatform::setLongForKey("ReturnServerLoginDate2", 20250616);
        fromJava("nativeSendLog");
        support::tick(2);
    }
};

} // namespace

TEST_F(Attribution, AReferrerNamesItsChannelAndThatItsFamily) {
    // Several keys can name the channel, and the cases fix which one wins. An utm_source that is
    // present but empty still beats gclid, and mat_click_id beats adsplayload. The app's own
    // prefix counts only at the very start, so an "x" before it turns "facebook" into plain
    // "mat_click_id". The family depends on exact spelling: "Applovin" is known, "AppLovin" is
    // not.
    const std::tuple<std::string, std::string, ChannelPlatform> cases[] = {
        {"", "", kChannelNone},
        {"utm_source=google-play&utm_medium=organic", "google-play", kChannelGoogle},
        {"x_utm_source=(not%20set)", "(not%20set)", kChannelFacebook},
        {kPrefix + "?utm_source=Applovin", "Applovin", kChannelApplovin},
        {"utm_source=AppLovin", "AppLovin", kChannelUnknown},
        {kPrefix + "?mat_click_id=1", "facebook", kChannelFacebook},
        {"x" + kPrefix + "?adsplayload=CAE&mat_click_id=1", "mat_click_id", kChannelUnknown},
        {"a=1&adsplayload=CAE", "adsplayload", kChannelGoogle},
        {"campaigntype=a&network=g", "campaigntype=a", kChannelUnknown},
        {"gclid=x&pcampaignid=inline|youtubeads", "youtubeads", kChannelGoogle},
        {"gclid=x&utm_medium=cpc", "gclid", kChannelGoogle},
        {"utm_source=&gclid=x", "", kChannelNone},
    };
    // The cases share one stored source, so each broadcast has to replace what the case before it
    // left. The last one must even clear "gclid" back to an empty channel.
    for (const auto& [referrer, channel, family] : cases) {
        fromJava("receiveGoogleReferrerBroadcast", {referrer});
        EXPECT_EQ(stored().getSource(GoogleReferrerApi)->_channel, channel) << referrer;
        EXPECT_EQ(stored().getSource(GoogleReferrerApi)->getChannelPlatform(), family) << referrer;
    }
    // Answers by broadcast are stored under GoogleReferrerApi but do not mark that source as
    // finished.
    EXPECT_FALSE(stored().isSourceRequestFinished(GoogleReferrerApi));
}

TEST_F(Attribution, ADeepLinkIsTakenApartAndShortenedForItsEvent) {
    const auto receive = [&](const std::string& link) {
        fromJava("receiveFacebookApi", {link});
        return Json(stored().getSource(FacebookApi)->toJson());
    };
    const std::string named = kPrefix + "?pid=fb_ads&creative_name=ad7&ecpm=12.5x&country=US&campaign_id=99";
    // The text "null" is told apart from a link by its ft of 99; the other texts here give 0.
    EXPECT_EQ(receive("null")["ft"], 99);
    EXPECT_EQ(receive("x").dump(), R"({"c":"","ch":"facebook","cmpid":"","fbdl":"","ft":0,"p":0,"scc":"","scf":""})");
    // Parameters land in short keys: country in c, campaign_id in cmpid, creative_name in scc and
    // pid in scf. The price is read up to the first character that does not fit, so "12.5x" gives
    // 12.5. In the next link video fills scc, and price wins over ecpm with 3 instead of 9.
    EXPECT_EQ(receive(named).dump(), R"({"c":"US","ch":"facebook","cmpid":"99","fbdl":")" + named +
                                         R"(","ft":0,"p":12.5,"scc":"ad7","scf":"fb_ads"})");
    EXPECT_EQ(receive(kPrefix + "?video=v&price=3&ecpm=9").dump(),
              R"({"c":"","ch":"facebook","cmpid":"","fbdl":"","ft":0,"p":3,"scc":"v","scf":""})");
    // C's strtod would accept all of these but "abc", so a plain conversion could let a NaN, 16 or
    // 1e99 through as a price. Each has to end as 0.
    for (const char* price : {"abc", "nan", "0x10", "1e99"})
        EXPECT_EQ(receive(kPrefix + "?price=" + price)["p"], 0) << price;

    // Pads the link with x to an exact length, which must be at least 83 because the named part
    // takes 82 and the "&" one more. A link of 100 is reported whole. At 101 the 16 characters of
    // the prefix go. At 117 that would still leave 101, so creative_name goes too. At 200 pid is
    // removed as well, and the rest is cut to 99.
    const auto reported = [&](std::size_t length) {
        receive(named + '&' + std::string(length - named.size() - 1, 'x'));
        return support::analyticsEvents(phone, "ANA_kAdSourceGot").back()["fb_deeplink"].asString();
    };
    EXPECT_THAT(reported(100), AllOf(StartsWith(named), SizeIs(100)));
    EXPECT_THAT(reported(101), StartsWith("?pid=fb_ads&creative_name=ad7&"));
    EXPECT_THAT(reported(117), StartsWith("?pid=fb_ads&ecpm="));
    EXPECT_THAT(reported(200), AllOf(StartsWith("?&ecpm="), SizeIs(99)));
}

TEST_F(Attribution, TheFirstAnswerOfTheHighestPriorityCounts) {
    const std::tuple<std::string, java::Arguments, std::string> steps[] = {
        {"receiveGoogleReferrerApi", {"utm_source=first"}, "first/"},
        {"receiveGoogleReferrerApi", {"utm_source=Facebook"}, "first/"},
        {"receiveAdjustAdSource", {"network", "campaign", "creative", 1.5}, "network/campaign"},
        {"receiveGoogleReferrerBroadcast", {kPrefix + "?pid=referred"}, "facebook/referred"},
        {"receiveFacebookApi", {kPrefix + "?pid=linked"}, "facebook/referred"},
        {"receiveFacebookContentProvider", {"id", "provided"}, "facebook/provided"},
        {"receiveAdjustAdSource", {"late", "", "", 0.0}, "facebook/provided"},
    };
    // The third column is the channel that counts after each step, so the order of the steps is
    // part of the test. A second answer from the same referrer call changes nothing, Adjust
    // outranks it, and the broadcast outranks Adjust. The Facebook link does not displace the
    // broadcast, but the content provider does, and a late Adjust answer comes to nothing.
    for (const auto& [native, arguments, counting] : steps) {
        fromJava(native, arguments);
        EXPECT_EQ(sources().getCurrentChannel() + '/' + sources().getCurrentSubChannelFrom(), counting);
    }
    EXPECT_EQ(stored().getMaxPrioritySource()->_campaignId, "id");
    // The counting source changes in four of the seven steps, and only those are passed on to
    // Java, while analytics hears of all seven.
    EXPECT_THAT(phone.java.calls("sendUserRetain"), SizeIs(4));
    EXPECT_THAT(support::analyticsEvents(phone, "ANA_kAdSourceGot"), SizeIs(std::size(steps)));
}

TEST_F(Attribution, AnInstallFromBeforeItsStartIsLeftAlone) {
    // Puts the starting version one above the installed one. The advertising ids are stored as
    // well, so their absence cannot be what keeps the server from being asked.
    Phone::configure("", "adSourceStartAppVersion", std::to_string(GorvanPlatform::getAppVersion() + 1));
    giveAdvertisingIds();
    sources().requestAllSource();
    fromJava("receiveGoogleReferrerApi", {"utm_source=unasked"});
    EXPECT_THAT(takeQuestions(phone), IsEmpty());
    EXPECT_THAT(server.requests(), IsEmpty());
    EXPECT_EQ(sources().getCurrentChannel(), "");
}

TEST_F(Attribution, AMatchIsAskedForUntilItComesAndWithdrawnWhenOutranked) {
    fromJava("nativeCallS2S");
    EXPECT_THAT(server.requests("install match"), IsEmpty()) << "there is no advertising id yet";
    giveAdvertisingIds();
    // This reply is not accepted as a match, so the next call asks again. The one after it is
    // accepted, and the third call then sends nothing, which makes two requests in all.
    match(Reply::text(R"({"status":"1","data":["a","b","c","d","e","f"]})"));
    match(Reply::ok(Json::Array{"vungle", "sub", "creative", "DE", "2.5", "campaign", "", "", "42"}));
    fromJava("nativeCallS2S");
    const auto matches = server.requests("install match");
    ASSERT_THAT(matches, SizeIs(2));
    EXPECT_EQ(matches[0].payload, R"([{"ia":"ad-id","pn":")" + GorvanPlatform::getPackageName() + R"(","ud":")" +
                                      GorvanFile::getInstance()->getRandomUUID() + R"("}])");
    // Traces the columns of the accepted match: channel, sub channel, creative, country and price
    // come first, then the campaign. The price arrives as the text "2.5" and is stored as a
    // number.
    EXPECT_EQ(Json(stored().getMaxPrioritySource()->toJson()).dump(),
              R"({"c":"DE","ch":"vungle","cmpid":"campaign","fbdl":"","ft":1,"p":2.5,"scc":"creative","scf":"sub"})");
    EXPECT_THAT(server.requests("ignore match"), IsEmpty());

    // The first withdrawal is answered with 600 x's, which does not count as success, so the
    // second Facebook answer sends it again. That one is accepted and the third sends nothing. The
    // log keeps 476 of the x's and marks the cut.
    server.answerWith("ignore match", Reply::text(std::string(600, 'x')), 1);
    for (int answer = 0; answer < 3; ++answer) {
        fromJava("receiveFacebookApi", {"x"});
        support::tick(2);
    }
    ASSERT_THAT(server.requests("ignore match"), SizeIs(2));
    EXPECT_EQ(server.requests("ignore match")[1].json[0]["cn"], "vungle");
    EXPECT_THAT(stored().getSourceLogString(),
                HasSubstr("@@_@@ignoreS2SUser_finish@_@" + std::string(476, 'x') + "_cutted@@_@@"));
}

TEST_F(Attribution, AMatchOfAnotherLengthEndsTheAskingForThisRunOnly) {
    giveAdvertisingIds();
    // Seven columns are no usable match, and asking again would not help, so this run stops. The
    // source stays unfinished, which leaves a later run free to ask.
    match(Reply::ok(Json::Array{"a", "b", "c", "d", "e", "f", "g"}));
    fromJava("nativeCallS2S");
    EXPECT_THAT(server.requests("install match"), SizeIs(1));
    EXPECT_FALSE(stored().isSourceRequestFinished(ServerToServer));
}

TEST_F(Attribution, TheSourcesAreUploadedWhenTheyHaveChanged) {
    giveAdvertisingIds();
    match(Reply::ok(Json::Array{"push", "s1", "c1", "", "1", "", "", "", "0"}));
    fromJava("receiveGoogleReferrerApi", {kPrefix + "?pid=s3&video=c3&price=3"});
    fromJava("receiveFacebookApi", {kPrefix + "?pid=s0&video=c0&country=FR&price=0.5"});
    GorvanPlatform::setLongForKey("ReturnServerLoginDate2", 0);
    // Java has no date to give here, so the call ends with the question and no upload follows.
    phone.java.answer("requestServerDate", {});
    fromJava("nativeSendLog");
    EXPECT_THAT(phone.java.calls("requestServerDate"), SizeIs(1));

    // The first upload is still under way when the second call comes, so only one request may be
    // out. The second call is remembered: after the delay one more upload goes out, and the call
    // after that finds nothing new to send.
    server.delay("install sources", 1, 1);
    uploadSources();
    uploadSources();
    ASSERT_THAT(server.requests("install sources"), SizeIs(1));
    // The row begins with the date, the UUID and the real advertising id. Then comes the source
    // that counts, here the referrer with s3, followed by the values of the Facebook link (s0),
    // the server match (push) and the referrer once more.
    EXPECT_EQ(server.requests("install sources")[0].json[0]["i"].dump(),
              R"([20250616,")" + GorvanFile::getInstance()->getRandomUUID() +
                  R"(","real-id","facebook","s3","c3","",3,"","","","","s0","c0","FR",0.5,"push","s1","c1","",1,)"
                  R"("","","",0,"s3","c3","",3,""])");
    support::runFor(2);
    uploadSources();
    uploadSources();
    EXPECT_THAT(server.requests("install sources"), SizeIs(2)) << "once more for the call that came meanwhile";
}

TEST_F(Attribution, HostileTextsArriveAsTheyAreAndChangeNoOtherParameter) {
    giveAdvertisingIds();
    for (const std::string text : {"a&act=1&test=0#", "\"],\"x\":[\\", "%22%2C%22+%", "line\r\nHost: x\t",
                                   "'; DROP TABLE ad_show;--", "日本 😀"}) {
        sources().debugSetAdSource(create<AdSource>(Adjust, text, text, text, "", 0, "", ""));
        // Marks the log as not yet uploaded; otherwise the next round might find nothing to send.
        stored().setLogSynched(false);
        uploadSources();
        const standin::Request upload = server.requests("install sources").back();
        EXPECT_EQ(upload.json[0]["i"][3], text);
        // The query has three parameters, act, data and test, and therefore two separators. A
        // third "&" would mean that the text had broken out of data.
        EXPECT_EQ(std::ranges::count(upload.query, '&'), 2) << upload.query;
    }
    // The last two bytes begin a three-byte UTF-8 character that never ends. The text before them
    // has to survive.
    sources().debugSetAdSource(create<AdSource>(Adjust, "cut \xE6\x97", "", "", "", 0, "", ""));
    EXPECT_THAT(stored().getMaxPrioritySource()->_channel, StartsWith("cut "));
}

TEST_F(Attribution, HugeAndDamagedInputCrashesNothing) {
    giveAdvertisingIds();
    const std::string link = kPrefix + "?utm_source=facebook&creative_name=é&ecpm=1.5&country=US&campaign_id=9&pid=";
    std::string huge = link + '&';
    // Grows the link past one mebibyte. The reported link must still fit into 99 bytes, and its
    // cut must not split a character, which would show as a replacement character.
    while (huge.size() < (1 << 20))
        huge += "pid=日本";
    fromJava("receiveFacebookApi", {huge});
    EXPECT_THAT(support::analyticsEvents(phone, "ANA_kAdSourceGot").at(0)["fb_deeplink"].asString(),
                AllOf(SizeIs(Le(99)), Not(HasSubstr("�"))));
    fromJava("receiveAdjustAdSource", {"", "", "", std::nan("")});

    // The fixed seed repeats the same damage in each run, so a failure can be reproduced.
    Random random(3);
    const std::string reply = R"({"status":1,"data":["unityads","s","c","US","1.5","id","rid","game","1"]})";
    for (int round = 0; round < support::longRun(50, 1000); ++round) {
        sources().platformCallback_onGoogleReferrerApiGot(support::damaged(link, random));
        // Clears the stored entry and sets the net state back to idle, so that an answer from an
        // earlier round does not keep this one from asking.
        Settings::getInstance()->remove("asd213_c1_1");
        AdSourceNetStates::getInstance()->onNetStateChanged(NET_S2S, NET_STATE_IDLE);
        // Odd rounds damage the reply's text, even ones put wild numbers into it, so both the JSON
        // parser and the reading of values are exercised.
        match(Reply::text(round % 2 ? support::damaged(reply, random) : support::withWildNumbers(reply, random)));
    }
    // The log has to stay within a fixed size however many rounds have added to it.
    EXPECT_THAT(stored().getSourceLogString(), SizeIs(AllOf(Ge(2000), Lt(2520))));
}

TEST(AttributionOverRuns, FinishedSourcesAreNotAskedAgainAndADamagedRecordCountsAsNone) {
    Installation app;
    app.run([](Phone& phone) {
        const support::LogCapture log;
        giveAdvertisingIds();
        // Asking twice in a row repeats only the broadcast and the content provider; the other two
        // calls are already under way and go out once.
        sources().requestAllSource();
        sources().requestAllSource();
        EXPECT_THAT(takeQuestions(phone), ElementsAre("callFacebookApi_vexel", "callGoogleReferrerApi",
                                                      "requestGoogleReferrerBroadcast", "callFacebookContentProvider",
                                                      "requestGoogleReferrerBroadcast", "callFacebookContentProvider"));
        support::tick(3);
        EXPECT_EQ(stored().getSourceLogString(), "") << "without hosts nothing is tried";
        EXPECT_EQ(parseGoogleReferrerApi("dizurir://bubble"), "") << "and no link is the app's";
        EXPECT_THAT(log.lines(), IsEmpty());
    });
    // A second run on the same installation: the channel is known again, and of the install
    // sources only the content provider is still asked.
    app.run([](Phone& phone) {
        phone.startSdk();
        EXPECT_EQ(sources().getCurrentChannel(), "google-play");
        EXPECT_THAT(takeQuestions(phone), AllOf(Not(IsEmpty()), Each("callFacebookContentProvider")));
        // Leaves a record that breaks off in the middle of its JSON for the next run. That run
        // must start without a channel and name the key in its log.
        Settings::getInstance()->setString("asd213_z1", R"({"ft":3,"ch":"goo)");
    });
    app.run([](Phone& phone) {
        const support::LogCapture log;
        phone.startSdk();
        EXPECT_EQ(sources().getChannelPlatform(), kChannelNone);
        EXPECT_GT(log.countOf("asd213_z1"), 0);
    });
}
