#include "engine/base/EngineConfig.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanIconAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivInterstitialAdLayer.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/gorvan_sdk/AdPhone.h"
#include "tests/support/gorvan_sdk/Analytics.h"
#include "tools/scene/SceneCompiler.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <future>

using namespace engine;
using namespace support;
using namespace testing;
using standin::Reply;
namespace fs = std::filesystem;

namespace {

using Files = std::map<std::string, std::string>;

// The name by which the tests set, refuse and count requests for the list. All of them have to use
// the same one.
constexpr const char* kList = "house-ad list";
// The node that the tests look up by name and tap to leave an ad. Layers built without it have to
// be left in some other way.
constexpr const char* kCloseButton =
    "<ControlButton name='btnClose' onClick='onCloseClick' size='80 80' at='100 900'/>";
// Half a second of closing animation, so a check made 0.4 seconds after the tap still falls inside
// it.
constexpr const char* kCloseTimeline = "<timeline name='close' length='0.5'/>";

// The download button and the strip's anchor are part of each layer, whatever is passed. An empty
// `nodes` therefore takes away just the close button, and an empty `timelines` just the closing
// animation.
std::string layerFile(const std::string& nodes = kCloseButton, const std::string& timelines = kCloseTimeline) {
    return tools::compileScene("<scene>" + timelines + "<Layer class='KivInterstitialAd'>" + nodes +
                               "<ControlButton name='btnDownload' onClick='onDownloadClick' size='80 80' at='300 300'/>"
                               "<Node name='nodeTableView' at='320 100'/></Layer></scene>");
}

/// The entries of an ad's archive.
Files adNamed(const std::string& name, const std::string& layer = layerFile()) {
    // Folder and icon names derive from the ad's name: "a" gives "a/KivInterstitialAd.sbxi",
    // "a/a_adIcon.sbxi" and "a/a_adIcon.plist".
    const std::string icon = name + '/' + name + "_adIcon";
    return {{name + "/KivInterstitialAd.sbxi", layer},
            {icon + ".sbxi", tools::compileScene("<Node class='" + name + "_adIcon' size='42 60'/>")},
            {icon + ".plist", "<plist><dict/></plist>"}};
}

struct HouseAds : Test {
    standin::Server& server = connectToStandInServer();
    AdPhone phone;
    GorvanAdController& positions = *GorvanAdController::getInstance();
    KivAdLayerController& layers = *KivAdLayerController::getInstance();
    // Later entries come later in the turn. Changing this has no effect on the controllers until
    // the list is requested again.
    Json::Array offers;

    HouseAds() {
        EngineConfig::setIgnoreSBXPath(true);
        // The lambda reads `offers` when a request comes in, not now, so tests may fill the list
        // after the fixture has been built.
        server.answerWith(kList,
                          [this](standin::Request&) { return Reply::ok(standin::scrambled(Json(offers).dump())); });
    }
    ~HouseAds() override { EXPECT_THAT(server.complaints(), IsEmpty()); }

    // Takes any JSON as the path, so that a test can offer a number or a malformed address as well
    // as the address of a real file.
    void offerPath(const std::string& name, const Json& path) {
        offers.emplace_back(Json::Object{{"productId", "app." + name}, {"adsId", name}, {"Path", path}});
    }
    // Packs the files and puts them on the server first, because the list entry needs the address
    // that `offerFile` returns.
    void offer(const std::string& name, const Files& files) {
        offerPath(name, server.offerFile(name + ".zip", *gorvan::archive::pack(files)));
    }
    void offer(const std::string& name) { offer(name, adNamed(name)); }

    /// The default position, with the list and the archives on offer.
    GorvanInterstitialAd& fetch() {
        // Ties position "0" to placement "161". Tests therefore ask the controller for "0" but
        // find "161" in the requests and in the stored list.
        positions.addAdInit("0", "161");
        positions.firstRequestAdMap("device");
        tick(10);
        return *positions.getGorvanInterstitialAd("0");
    }

    /// The house pool as the only source of interstitials.
    void startWithHousePool() {
        // Ads have to be offered before this call, since the pool loads here. The notices of the
        // start are dropped at the end, so that `told` holds just what the test causes.
        phone.addPool("interstitials", "gorvan", {{"0", 1}});
        GorvanFile::getInstance()->setDeviceId("device");
        phone.startAndLoad();
        phone.told.clear();
    }
    void showInterstitial() {
        // The callbacks append instead of assigning, so a caller that is told twice shows up as
        // "closedclosed" and fails the comparison.
        outcome.clear();
        phone.interstitials().show(
            "After", [this] { outcome += "closed"; }, [this] { outcome += "not shown"; });
        runFor(0.2f);
    }

    // Without a name it returns the layer itself. The result is null both when no ad is up and
    // when the ad has no such node, so a test that needs a node should assert it before using it.
    static Node* onScreen(const std::string& name = {}) {
        Node* layer = KivInterstitialAdLayer::getInstance();
        return layer && !name.empty() ? layer->findDescendant(name) : layer;
    }

    // One "cmd adsId" text per request in the order of arrival, such as "Click b".
    std::vector<std::string> reports() const {
        std::vector<std::string> all;
        for (const auto& request : server.requests("house-ad report"))
            all.push_back(request.json["cmd"].asString() + ' ' + request.json["adsId"].asString());
        return all;
    }

    // Callers append names directly, as in "house_ads", so they rely on the path ending in a
    // separator.
    static std::string localFolder() { return FileUtils::getInstance()->getInsyncPath(); }

    // What the caller of the latest show has heard. It stays empty for as long as the ad is up.
    std::string outcome;
};

} // namespace

TEST_F(HouseAds, TheSamplesOfTheStandInServerArriveAndAreKeptForTheNextRun) {
    // From here on the server answers with samples of its own, for `offers` is empty in this test.
    server.behave();
    GorvanInterstitialAd& ads = fetch();

    const Json request = server.requests(kList).at(0).json;
    EXPECT_EQ(request["placementId"], "161");
    EXPECT_EQ(request["DeviceID"], "device");
    EXPECT_EQ(request["launchDay"], 1);
    EXPECT_THAT(server.requests("file"), SizeIs(2)) << "once for both copies of an ad";
    // Each ad is entered twice, so ads 1 and 2 fill the indices 0 to 3, and index 3 below is the
    // second copy of ad 2.
    EXPECT_EQ(ads.getAdPlacementIdSavedAll(), ",1,1,2,2");
    EXPECT_EQ(ads.getAdResData(3)[1], Json(Json::Array{"petal_lagoon.plist"}));

    // With the list refused, a fresh object for the same placement can only live on what the first
    // one stored. Its request and one retry bring the count from 1 to 3, while the archives stay
    // at 2 because they are on disk already.
    server.refuse(kList);
    GorvanAd nextRun("161");
    nextRun.requestAdArray("device");
    skip(20);
    EXPECT_THAT(server.requests(kList), SizeIs(3)) << "one retry";
    EXPECT_THAT(server.requests("file"), SizeIs(2));
    // The strip takes one icon per ad, that of the first copy, hence the indices 0 and 2.
    nextRun.updateIconSbxiPathArray();
    EXPECT_THAT(nextRun.getIconSbxiPathArray(),
                ElementsAre(Field(&IconSbxiPathData::index, 0), Field(&IconSbxiPathData::index, 2)));
}

TEST_F(HouseAds, AReplyReplacesTheListOnlyWhenTheGatewayAcknowledges) {
    offer("a");
    offer("b");
    // The phone claims to have "app.a", so that ad drops out of the list and only the two copies
    // of b remain.
    phone.java.answerBy("isInstalledApp",
                        [](const java::Arguments& arguments) { return arguments[0].as<std::string>() == "app.a"; });
    GorvanInterstitialAd& ads = fetch();
    // Sends one raw reply and returns the ids held afterwards. It also compares them with those of
    // a newly built object, so the list in memory and the stored one cannot drift apart unnoticed.
    const auto idsAfter = [&](const std::string& reply) {
        server.behave();
        server.answerWith(kList, Reply::text(reply));
        positions.requestAdMap();
        skip(10);
        EXPECT_EQ(GorvanAd("161").getAdPlacementIdSavedAll(), ads.getAdPlacementIdSavedAll()) << "as stored";
        return ads.getAdPlacementIdSavedAll();
    };
    // Status 0 and a reply that is not JSON both leave the old list standing. Status 1 replaces it
    // even when its data is no list, and the result is then the empty list, written "0".
    EXPECT_EQ(idsAfter(R"({"status":0})"), ",b,b");
    EXPECT_EQ(server.requests(kList).back().json["adPList"], Json(Json::Array{"app.a"}));
    EXPECT_EQ(idsAfter("<html>"), ",b,b");
    EXPECT_EQ(idsAfter(R"({"status":1,"data":5})"), "0");

    server.forgetRequests();
    // The bound lies between the two values: 2700 gives 0 requests and 2701 gives 1, which is what
    // the subtraction yields.
    for (const int megabytes : {2700, 2701}) {
        phone.java.answer("getTotalMemory", megabytes);
        positions.requestAdMap();
        EXPECT_THAT(server.requests(kList), SizeIs(megabytes - 2700));
    }
}

TEST_F(HouseAds, LeaveTheDiskWithTheLastPlacementThatOffersThem) {
    offer("a");
    offer("b");
    fetch();
    // A second placement with the same ads, so that the folder has two users. Each placement
    // learns of a change only through its own request.
    GorvanAd strip("162");
    const auto namesAfterRequestOf = [&](GorvanAd& placement) {
        placement.requestAdArray("device");
        tick(10);
        // A set sorts the names, which makes the comparison independent of the order in which the
        // directory lists them.
        std::set<std::string> names;
        for (const auto& entry : fs::directory_iterator(localFolder() + "house_ads"))
            names.insert(entry.path().filename());
        return names;
    };
    EXPECT_THAT(namesAfterRequestOf(strip), ElementsAre("a", "b"));
    // Ad a is no longer offered, yet its folder has to survive the first placement's request
    // because the second still lists it. It goes once that one has asked too.
    offers.erase(offers.begin());
    EXPECT_THAT(namesAfterRequestOf(*positions.getGorvanInterstitialAd("0")), ElementsAre("a", "b"));
    EXPECT_THAT(namesAfterRequestOf(strip), ElementsAre("b"));
}

TEST_F(HouseAds, StayOnScreenForAsLongAsThePlayerLikes) {
    offer("a");
    startWithHousePool();
    showInterstitial();
    // Neither a stay outside the game nor a long wait may count as a close, so the caller has
    // heard nothing until the button is tapped.
    phone.leaveFor(30);
    skip(100);
    EXPECT_EQ(outcome, "");
    EXPECT_TRUE(phone.ads().getAdShowing());
    tap(onScreen("btnClose"));
    runFor(4);
    EXPECT_EQ(outcome, "closed");
    EXPECT_FALSE(phone.ads().getAdShowing());
}

TEST_F(HouseAds, TheyTakeTurnsAndThoseWithoutTheirFilesArePassedOver) {
    // Its archive arrives but holds no layer file. The ad keeps its indices 0 and 1 in the list,
    // both of which have to be skipped.
    offer("broken", {{"broken/picture.png", "x"}});
    Files files = adNamed("b");
    // Only s.plist, p.png, m.mp3 and j.jpg come back as resources below. The files kivAdPng1.png
    // and b_adIcon.png are left out, and so is P.PNG with its ending in capitals.
    for (const std::string name : {"s.plist", "p.png", "kivAdPng1.png", "b_adIcon.png", "m.mp3", "j.jpg", "P.PNG"})
        files["b/" + name] = "x";
    offer("b", files);
    offer("c");
    GorvanInterstitialAd& ads = fetch();

    // Position "7" was never registered, so the question falls back on the default one. The main
    // thread waits in `get` meanwhile, so the answer must not depend on work done there.
    EXPECT_TRUE(std::async([&] { return positions.isHasAd("7"); }).get())
        << "the default position, off the main thread";
    EXPECT_EQ(positions.getValidAdResData("7").dump(),
              "[\"" + localFolder() + R"(house_ads/b",["s.plist"],["j.jpg"],["m.mp3"],["p.png"]])");
    EXPECT_FALSE(fs::exists(localFolder() + "house_ads/broken"));

    auto* icons = GorvanIconAdController::getInstance();
    icons->init("160");
    tick(10);
    // Ad b holds the indices 2 and 3, ad c holds 4 and 5. Closing moves the turn on by one, and
    // after 5 it wraps past the unusable 0 and 1 to 2. Asking `isHasAd` repeatedly does not move
    // it.
    for (const int expected : {2, 3, 4, 5, 2, 3, 4}) {
        EXPECT_TRUE(positions.isHasAd("0"));
        EXPECT_EQ(ads.getCurShowAdIndex(), expected);
        EXPECT_EQ(icons->getNextIconPath().index, expected);
        ads.closeAd();
    }

    // The last ad shown was at index 4, but a list with b alone has just the indices 0 and 1, so
    // the turn has to be brought back into range.
    offers = {offers[1]};
    positions.requestAdMap();
    tick(10);
    EXPECT_TRUE(positions.isHasAd("0")) << "in a list that has become shorter than the index";
}

TEST_F(HouseAds, AHostileListOrArchiveTouchesNothingOutsideTheAdsOwnFolder) {
    offer("good");
    fetch();
    // The player's own files, placed next to the ads' folder under names that the offers below try
    // to reach. Their contents are compared at the end.
    FileUtils::getInstance()->writeFile(localFolder() + "save.zip", "a save");
    FileUtils::getInstance()->createFolder(localFolder() + "saves");
    FileUtils::getInstance()->writeFile(localFolder() + "saves/level", "a save");

    // Paths that yield no usable file name: empty ones, the folder itself, its parent, absolute
    // paths, names made of dots, and a scheme other than http.
    for (const std::string path : {"", ".", "..", "/", "/x", "../saves", "saves", "a\\..", "http://h/files/",
                                   "http://h/..", "http://h/...zip", "http://h/.zip", "file:///etc/passwd"})
        offerPath("odd", path);
    offerPath("number", 5);
    // A proper ad whose archive happens to be called save.zip like the player's file. It has to
    // work and leave that file alone.
    offer("save");
    offer("saves", {{"saves/other", "x"}});
    // One entry that leads out of the folder costs the ad its place, although its layer file is in
    // order.
    offer("climbs", {{"climbs/KivInterstitialAd.sbxi", layerFile()}, {"../../save.zip", "x"}});
    offer("absolute", {{localFolder() + "save.zip", "x"}});
    // This ad stays usable, but the entries outside its own folder are not written: neither
    // save.zip nor the layer of the ad "good" may change.
    offer("strays",
          {{"strays/KivInterstitialAd.sbxi", layerFile()}, {"save.zip", "x"}, {"good/KivInterstitialAd.sbxi", "x"}});
    // 33 MiB of zeros as a layer file, which has to be refused for its size.
    offer("bomb", {{"bomb/KivInterstitialAd.sbxi", std::string(33 << 20, '\0')}});
    offerPath("garbage", server.offerFile("garbage.zip", "no archive"));
    // The copies go behind the odd entries, so that those still fall within the part of the list
    // that is kept. Of more than 5000 entries, fewer than 200 may remain.
    offers.insert(offers.end(), 5000, offers[0]);
    GorvanInterstitialAd& ads = fetch();

    // A set, because an ad takes several indices. Entries without resource data are the ones that
    // were turned down.
    std::set<std::string> usable;
    for (int index = 0; index < ads.getAdMaxNum(); ++index)
        if (!ads.getAdResData(index).isNull())
            usable.insert(ads.getAdPlacementIdByMapIndex(index));
    EXPECT_THAT(usable, ElementsAre("good", "save", "strays"));
    EXPECT_LT(ads.getAdMaxNum(), 200);
    std::set<std::string> left;
    for (const fs::path& entry : fs::directory_iterator(localFolder() + "house_ads"))
        left.insert(entry.filename());
    // The folders on disk have to match the usable ads exactly, so a refused archive leaves not
    // even an empty folder behind.
    EXPECT_EQ(left, usable);
    const auto read = [](const std::string& name) { return FileUtils::getInstance()->readText(localFolder() + name); };
    EXPECT_EQ(read("save.zip"), "a save");
    EXPECT_EQ(read("saves/level"), "a save");
    EXPECT_EQ(read("house_ads/good/KivInterstitialAd.sbxi"), layerFile());
}

TEST_F(HouseAds, AnInterstitialIsShownClickedChangedAndClosed) {
    offer("a");
    offer("b");
    startWithHousePool();
    // Compared at the end: the ad's folder must not stay among the search paths, where its files
    // could hide the game's own.
    const auto searchPaths = FileUtils::getInstance()->getSearchPaths();

    showInterstitial();
    ASSERT_TRUE(onScreen());
    EXPECT_FALSE(phone.banner().isBannerVisible());
    EXPECT_FALSE(ad::AdConditionGameResume::shared()->isResumeCanShow());
    runFor(0.5f);
    EXPECT_FALSE(onScreen("a_adIcon")) << "the ad on screen is not in its own strip";
    ASSERT_TRUE(onScreen("b_adIcon"));
    EXPECT_EQ(onScreen("b_adIcon")->getScale(), 2);

    // A tap in the strip swaps the ad in place. That counts as an impression of b, and the click
    // that follows belongs to b, not to a.
    tap(onScreen("b_adIcon"));
    runFor(0.2f);
    tap(onScreen("btnDownload"));
    skip(12);
    // The back key does not end this ad, which is still there to be closed with its button below.
    pressBack();
    runFor(1);
    EXPECT_THAT(reports(), ElementsAre("Impressions a", "Impressions b", "Click b"));
    EXPECT_EQ(server.requests("house-ad tracking").at(0).json["pn"], "app.b");
    EXPECT_THAT(phone.java.calls("showMarketForGorvan"), ElementsAre(java::Arguments{"app.b"}));
    EXPECT_EQ(GorvanFile::getInstance()->getTotalInterstitialAdClickNum(), 1) << "the unit hears of it too";

    tap(onScreen("btnClose"));
    // The closing timeline lasts 0.5 seconds, so at 0.4 the caller must not have heard anything
    // yet.
    runFor(0.4f);
    EXPECT_EQ(outcome, "");
    runFor(4);
    EXPECT_EQ(outcome, "closed");
    EXPECT_FALSE(onScreen());
    EXPECT_TRUE(phone.banner().isBannerVisible());
    EXPECT_EQ(FileUtils::getInstance()->getSearchPaths(), searchPaths);
    // Indices 0 and 1 both belong to a. The turn goes one on from the ad that `show` opened, and
    // the change to b through the strip does not count.
    EXPECT_EQ(positions.getGorvanInterstitialAd("0")->getCurShowAdIndex(), 1);
}

/// By whether its prices are dynamic.
struct PackagedAdConfiguration : HouseAds, WithParamInterface<bool> {};

// No pool is added by hand here, unlike in `startWithHousePool`, so the ad on screen has to come
// from the configuration that the SDK starts with.
TEST_P(PackagedAdConfiguration, FallsBackOnHouseAdsWhenNoNetworkFills) {
    offer("a");
    GorvanFile::getInstance()->setDeviceId("device");
    GorvanFile::getInstance()->setMaxLevel(5);
    Phone::configure("GDPR", "min_banner_show_level", "0");
    // Has to be set before `startSdk`, like the other values, for the start to find it.
    if (GetParam()) {
        Phone::configure("ad_init", "file_path", "ad_dynamic.json");
        Phone::configure("ad_init", "use_dy_pricing", "true");
    }
    phone.startSdk();
    skip(60, 0.25f);
    phone.interstitials().show("Luck", [] {});
    runFor(0.2f);
    EXPECT_TRUE(onScreen());
}

INSTANTIATE_TEST_SUITE_P(StaticAndDynamic, PackagedAdConfiguration, Bool());

TEST_F(HouseAds, OnTheOtherRoadsTheGameIsToldAndTheLayerFitsTheWindow) {
    // The nodes passed here replace the close button, so this layer is taken down through
    // `removeSelf` further on.
    offer("a",
          adNamed("a", layerFile("<Node name='ndBg' size='320 320'/><Layer name='layerWrapper' size='320 320'/>")));
    phone.startAndLoad();
    fetch();
    phone.told.clear();

    layers.openCallbackAdLayer("any");
    // Had the first call's delay run on, the layer would be up at 0.14 seconds. It is not, and it
    // appears within 0.14 seconds of the second call, so each call restarts the wait.
    runFor(0.07f);
    layers.openCallbackAdLayer("any");
    runFor(0.07f);
    EXPECT_FALSE(onScreen()) << "the second call starts the delay again";
    runFor(0.07f);
    ASSERT_TRUE(onScreen());
    const Size window = Director::getInstance()->getWinSize();
    // Both nodes measure 320. The background covers the window by its longer side and the wrapper
    // fits into the shorter one: a window of 640 by 960 gives the scales 3 and 2.
    EXPECT_FLOAT_EQ(onScreen("ndBg")->getScale(), std::max(window.width, window.height) / 320);
    EXPECT_FLOAT_EQ(onScreen("layerWrapper")->getScale(), std::min(window.width, window.height) / 320);
    EXPECT_FALSE(onScreen("GorvanTableViewLayer")->isVisible()) << "there is no other ad";

    KivInterstitialAdLayer::getInstance()->removeSelf();
    runFor(4);
    // On this road there are no callbacks, so the game learns of the ad through these notices.
    EXPECT_THAT(phone.told, ElementsAre("ad opens", "ad closes"));
    EXPECT_THAT(phone.java.calls("setCanShowAdXall"), SizeIs(1));
}

TEST_F(HouseAds, WhateverTheLayerFileThePlayerGetsOutAndTheCallerHears) {
    // The first two files give no layer at all, so the caller must hear "not shown". The others do
    // open, and have to close even without a timeline, with one of 9999 seconds, or without a
    // button.
    const struct {
        std::string name;
        std::string file;
        std::string outcome;
    } cases[] = {
        {"unreadable", "no scene", "not shown"},
        {"other_root", tools::compileScene("<Node/>"), "not shown"},
        {"no_timeline", layerFile(kCloseButton, ""), "closed"},
        {"endless", layerFile(kCloseButton, "<timeline name='close' length='9999'/>"), "closed"},
        {"no_button", layerFile(""), "closed"},
    };
    // Gives the pool something to load at the start. Each case then replaces the list with its own
    // ad.
    offer("first");
    startWithHousePool();
    const auto searchPaths = FileUtils::getInstance()->getSearchPaths();
    for (const auto& [name, file, expected] : cases) {
        SCOPED_TRACE(name);
        offers.clear();
        offer(name, adNamed(name, file));
        fetch();
        phone.ads().preloadAllAdWithPageCheckFalse();
        skip(20, 0.5f);
        showInterstitial();
        // Without a button the back key has to do. Cases in which no layer came up take that
        // branch as well, and there the key must not change the outcome.
        if (const Node* button = onScreen("btnClose")) {
            tap(button);
        } else {
            pressBack();
        }
        skip(4, 0.5f);
        EXPECT_EQ(outcome, expected);
        EXPECT_FALSE(onScreen());
        // Also holds for an ad that never appeared: a failed opening has to undo what it had set
        // up, or later resumes would stay blocked.
        EXPECT_TRUE(ad::AdConditionGameResume::shared()->isResumeCanShow());
        EXPECT_EQ(FileUtils::getInstance()->getSearchPaths(), searchPaths);
    }
}

TEST_F(HouseAds, AnAdThatCannotBeReadIsFetchedAnew) {
    offer("a", adNamed("a", "no scene"));
    startWithHousePool();
    showInterstitial();
    EXPECT_EQ(outcome, "not shown");

    // Same ad and archive name as before. Only the failed showing can tell that the copy on disk
    // has to be replaced, hence the second file request.
    offers.clear();
    offer("a");
    fetch();
    EXPECT_THAT(server.requests("file"), SizeIs(2));
    EXPECT_TRUE(positions.isHasAd("0"));
}

TEST_F(HouseAds, AUnitHearsItsCloseWhenAnotherAdTakesOrFailsToTakeItsPlace) {
    offer("a");
    offer("b", adNamed("b", "no scene"));
    startWithHousePool();
    showInterstitial();
    // Index 2 is the first copy of b, whose layer cannot be read. Ad a is gone by then, so its
    // caller has to hear "closed" although nothing took its place.
    layers.changeInterstitialAdIndexLayer(2);
    runFor(0.2f);
    EXPECT_EQ(outcome, "closed");
    EXPECT_FALSE(onScreen());

    skip(20, 0.5f);
    showInterstitial();
    ASSERT_TRUE(onScreen());
    GorvanIconAdController::getInstance()->init("160");
    tick(10);
    // Picks the icon first, since `openIconAdLayer` takes no index of its own.
    GorvanIconAdController::getInstance()->getNextIconPath();
    layers.openIconAdLayer();
    runFor(0.2f);
    EXPECT_EQ(outcome, "closed");
    // Another ad is up now, but it no longer belongs to the unit that asked for the interstitial,
    // which has heard its close.
    EXPECT_TRUE(onScreen());
}

TEST_F(HouseAds, DamagedLayerFilesAreLeftByTheKeyUnlessTheyHaveAButton) {
    const std::string good = layerFile();
    const LogCapture log;
    // A fixed seed damages the files in the same way in each run, so a failing round can be
    // repeated.
    Random random(16);
    phone.startAndLoad();
    int shown = 0;
    for (int round = 0; round < longRun(25, 400); ++round) {
        // A new name per round keeps the copy of an earlier round from being used again.
        const std::string name = "ad" + std::to_string(round);
        offers.clear();
        offer(name, adNamed(name, damaged(good, random)));
        fetch();
        layers.openCallbackAdLayer("0");
        skip(1);
        shown += onScreen() != nullptr;
        pressBack();
        skip(5);
        // A layer that survives the back key must offer its button. It is removed by hand, so that
        // the next round starts with an empty screen.
        if (auto* layer = KivInterstitialAdLayer::getInstance()) {
            ASSERT_TRUE(onScreen("btnClose")) << name;
            layer->removeSelf();
        }
    }
    // Without at least one damaged file that still opens, the comparison of closes below would
    // hold trivially.
    EXPECT_GT(shown, 0);
    EXPECT_EQ(std::ranges::count(phone.told, "ad closes"), shown);
}

TEST(HouseAdsWithoutHosts, ThePackagedConfigurationSendsLogsAndShowsNothing) {
    standin::Server& server = *standin::Server::getInstance();
    server.takeOverNetwork();
    Phone::configure("GDPR", "min_banner_show_level", "0");
    AdPhone phone;
    // A list as an earlier run might have left it. It must come to nothing here: no ad is held
    // afterwards, and its archive is not requested.
    GorvanFile::getInstance()->setAdDataArrayString("161", R"([["app.a", "1", "http://host/a.zip"]])");
    GorvanFile::getInstance()->setDeviceId("device");
    const LogCapture log;
    phone.startSdk();
    skip(120, 0.5f);

    const GorvanInterstitialAd* ads = GorvanAdController::getInstance()->getGorvanInterstitialAd("161");
    ASSERT_TRUE(ads);
    EXPECT_EQ(ads->getAdMaxNum(), 0);
    EXPECT_THAT(server.requests(), IsEmpty());
    EXPECT_THAT(phone.java.calls("notifyAddRequestTiming"), IsEmpty());
    EXPECT_THAT(log.lines(), IsEmpty());
}
