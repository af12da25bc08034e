#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/Instructions.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/PatchFiles.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "tests/gorvan_sdk/GorVanClass/HotUpdate/UpdatingApp.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/FullDisk.h"

using namespace engine;
using namespace QZHotUpdate;
using namespace support;
using namespace testing;
using standin::Reply;
using standin::Updates;

namespace {

// The server counts requests and scripts replies by route; downloads go under the separate route
// "file", so spoiling one leaves the other alone.
const std::string kRoute = "hot update";

// The md5 is taken from the same contents that the server offers, so the entry is valid as it
// stands. A test that needs a mismatch spoils one member afterwards through with().
Json download(const std::string& id, const std::string& contents) {
    return Json::Object{
        {"file_id", id}, {"md5", md5Hex(contents)}, {"url", server().offerFile(md5Hex(contents), contents)}};
}

Json with(const Json& object, const std::string& name, const Json& value) {
    return mergeJson(object.asObject(), {{name, value}});
}

/// Brings the download "f" to "/f.txt", unless the members say otherwise.
Json patch(const std::string& name, int version, const Json::Object& members = {}) {
    // A test that passes only "file_download_list" still gets the step that puts "f" in its place.
    // One that wants no such step has to pass an empty "add".
    return mergeJson({{"patch_name", name},
                      {"to_version", version},
                      {"add", Json::Array{Json::Object{{"file_assetId", "f"}, {"config_path", "/f.txt"}}}},
                      {"file_download_list", Json::Array{download("f", "good")}}},
                     members);
}

Json replyOf(const Json::Array& patches) {
    return Json::Object{{"patch", patches}};
}

/// The start's run is over, and has found nothing.
struct HotUpdate : Test {
    // Declared before app, which is built with it and so is destroyed before it.
    Phone phone;
    UpdatingApp app{phone};
    FileUtils& files = *FileUtils::getInstance();
    Settings& settings = *Settings::getInstance();

    // That run's request stays on the server's record, so requests(kRoute).at(0) is the one from
    // the start until a test calls forgetRequests(). EXPECT is needed here and in the destructor,
    // as gtest's ASSERT macros return from the function and do not compile in either.
    HotUpdate() { EXPECT_TRUE(app.finishRun().success); }
    ~HotUpdate() override { EXPECT_THAT(server().complaints(), IsEmpty()); }

    // Each call carries the event's name as its first argument and its members as JSON text in the
    // second; the order of the calls is kept.
    std::vector<Json> events(const std::string& name) const {
        std::vector<Json> found;
        for (const java::Arguments& call : phone.java.calls("SendGoogleAnalyticsEventLog")) {
            if (call[0].as<std::string>() == name)
                found.push_back(Json::parse(call[1].as<std::string>()));
        }
        return found;
    }

    // Paths are relative to the app's folder, and the update's own "qz_hot_update_" files are left
    // out. The set is sorted, which is why tests can list several names in ElementsAre.
    std::set<std::string> patchFiles() const {
        auto names = filesBelow(app.folder());
        std::erase_if(names, [](const std::string& name) { return name.starts_with("qz_hot_update_"); });
        return names;
    }
};

} // namespace

TEST(HotUpdateWithoutAHost, DoesNothingAtAll) {
    Phone phone;
    server().takeOverNetwork();
    phone.startSdk();
    // Long enough for a return to start a run if there were a host:
    // RunsKeepTheirDistanceUnlessForced sees one start after about 1200 seconds.
    phone.leaveFor(5000);
    HotUpdateController::getInstance()->forceUpdate();
    EXPECT_FALSE(HotUpdateController::getInstance()->startHotUpdate());
    skip(10);
    EXPECT_THAT(server().requests(kRoute), IsEmpty());
    EXPECT_FALSE(FileUtils::getInstance()->folderExists(UpdatingApp::folder()));
}

TEST_F(HotUpdate, TheRequestTellsWhoAsksAndWhatTheyHave) {
    const standin::Request first = server().requests(kRoute).at(0);
    EXPECT_EQ(first.path, "/hot-update/OnStart");
    EXPECT_EQ(first.header("User-Agent"), "GorvanSDK/1.0");
    EXPECT_EQ(first.json["package_name"], GorvanPlatform::getPackageName());
    EXPECT_EQ(first.json["client_group"], std::to_string(Phone::kUserGroup));
    // The fallback of -1 would show up as a mismatch if the id had been sent without being stored.
    EXPECT_EQ(first.json["rollout_id"], settings.getInt(kRolloutIDKey, -1));

    updates().publishPatch("ui", 8, {{"a", "1"}});
    updates().publishValues("a1", {});
    // The patch and the values must be applied by a finished run first, since the next request
    // reports what is already in place.
    app.run();
    GorvanFile::getInstance()->setCurLevel(17);
    EXPECT_TRUE(app.controller->startHotUpdate({{"version", 99}, {"beta", true}}));
    app.finishRun();
    const standin::Request last = server().requests(kRoute).back();
    EXPECT_EQ(last.path, "/hot-update/Normal");
    // Compared as raw text to pin the spelling and the order of the members: they come sorted by
    // name, so the caller's "beta" falls in behind the two "applied_" lists.
    EXPECT_THAT(last.body, StartsWith(R"({"applied_hotfix_patch_info": [{"id": "ui", "ver": 8}], )"
                                      R"("applied_kv_update_info": [{"id": "a1"}], "beta": true, )"));
    EXPECT_EQ(last.json["current_level"], 17);
    EXPECT_EQ(last.json["version"], 99);

    // Stored ids from 0 to 100 are kept, both ends included. For -1 and 101 a new id from 0 to 99
    // is made and stored, so a later call gives the same one.
    for (const int stored : {0, 100, -1, 101}) {
        settings.setInt(kRolloutIDKey, stored);
        const int id = getRolloutID();
        EXPECT_TRUE(stored == 0 || stored == 100 ? id == stored : id >= 0 && id < 100) << stored;
        EXPECT_EQ(settings.getInt(kRolloutIDKey), id);
    }
}

TEST_F(HotUpdate, OtherAppsLearnAllThatTheServerIsToldAndWhetherACopyStands) {
    EXPECT_EQ(Json(getHotUpdateDefaultClientInfo({})), server().requests(kRoute).at(0).json);
    const std::string state = app.folder() + kLocalStateFile;
    // Nothing here creates "copies" beforehand, so the copy has to succeed although the test has
    // not made its target folder.
    EXPECT_TRUE(copyFile(state, app.folder() + "/copies/state"));
    EXPECT_FALSE(copyFile(state + ".missing", app.folder() + "/copies/none"));
}

TEST_F(HotUpdate, RunsKeepTheirDistanceUnlessForced) {
    // Lets a second pass before counting, so that a run that was just started has time to send its
    // request.
    const auto asked = [] { return skip(1, 0.125f), server().requests(kRoute).size(); };
    int started = 0;
    app.controller->hotUpdateStartObservers.append([&] { ++started; });
    // Half a second short of 1200 seconds after kSomeNoon, so this return starts nothing. The
    // second spent in asked() then carries the clock past the limit, and the next leaveFor(0) is
    // late enough.
    phone.leaveFor(kSomeNoon + 1199.5 - Clock::wallSeconds());
    EXPECT_EQ(asked(), 1u);
    phone.leaveFor(0);
    EXPECT_FALSE(app.controller->startHotUpdate());
    app.controller->onResume();
    app.controller->forceUpdate();
    EXPECT_EQ(asked(), 3u);
    // One less than the requests, because the observer was added after the start's run.
    EXPECT_EQ(started, 2);
    // Puts the clock back 25 hours, so the last run seems to lie in the future. Counting the time
    // since then would give a negative number and hold runs back for more than a day.
    Clock::shiftWall(-90'000);
    phone.leaveFor(0);
    EXPECT_EQ(asked(), 4u) << "the clock had been ahead";
}

TEST_F(HotUpdate, APatchGoesThroughItsStagesAndInFrontOfThePackagedFiles) {
    std::vector<int> stages;
    // A stage can be announced more than once in a row; repeats are folded so that only the
    // changes are compared.
    app.controller->stateObservers.append([&](const DownloadState& state) {
        if (stages.empty() || stages.back() != state.stage())
            stages.push_back(state.stage());
    });
    updates().publishPatch("fx", 3, {{"gray.txt", "fx"}, {"twin/a", "same"}, {"twin/b", "same"}});
    updates().publishPatch("ui", 8, {{"gray.txt", "ui"}, {"empty", ""}}, Updates::Packing::Zipped);
    const auto earlierPaths = files.getSearchPaths();
    const DownloadSummary summary = app.run();

    EXPECT_THAT(stages, ElementsAre(Start, SyncComplete, FetchListComplete, DownloadResourcesComplete, CommitComplete,
                                    HotUpdateComplete));
    EXPECT_TRUE(summary.success);
    // Two for "fx", whose "twin" files have the same contents and need one download, and one for
    // "ui", which comes as a single zip.
    EXPECT_EQ(summary.downloadedCount, 3);
    EXPECT_THAT(summary.updatedFiles, ElementsAre("gray.txt", "twin/a", "twin/b", "empty", "gray.txt"));
    EXPECT_THAT(patchFiles(), UnorderedElementsAre("fx___3/gray.txt", "fx___3/twin/a", "fx___3/twin/b", "ui___8/empty",
                                                   "ui___8/gray.txt"));
    // The later patch leads, and within a patch the folder of the fresh version comes before the
    // merged one. That is why "gray.txt" is read from "ui" although "fx" has one too.
    std::vector paths{app.folder() + "ui___8/", app.folder() + "ui/", app.folder() + "fx___3/", app.folder() + "fx/"};
    paths.insert(paths.end(), earlierPaths.begin(), earlierPaths.end());
    EXPECT_EQ(files.getSearchPaths(), paths);
    EXPECT_EQ(contentOf("gray.txt") + contentOf("twin/a") + contentOf("twin/b"), "uisamesame");
    EXPECT_EQ(app.controller->getCurrentHotUpdatePatchInfo(), "fx:3_ui:8");
    // This run brought no values; the event shows up once a run has written some, as in
    // ValuesAreWrittenByTheirTypeAndOncePerId.
    EXPECT_THAT(events("HotUpdateComplete"), IsEmpty());

    updates().publishValues("any", {});
    app.controller->forceUpdate();
    Worker::waitUntilAllIdle();
    // Asked before finishRun(), while the run is still under way: the answer is empty then, not
    // the "fx:3_ui:8" of before.
    EXPECT_EQ(app.controller->getCurrentHotUpdatePatchInfo(), "");
    app.finishRun();
    std::erase_if(paths, [](const std::string& path) { return path.find("___") != path.npos; });
    EXPECT_EQ(files.getSearchPaths(), paths) << "this run has merged the downloads of the last one";
}

TEST_F(HotUpdate, VersionsAreMergedAndVersionZeroTakesAllBack) {
    const std::string packaged = contentOf("gray.txt");
    updates().publishPatch("ui", 1, {{"gray.txt", "1"}, {"a/b", "1"}, {"a/old", "1"}, {"older", "1"}});
    app.run();
    updates().publishPatch("ui", 2, {{"gray.txt", "2"}, {"a/b", "1"}, {"a/c", "2"}});
    app.run();
    // "ui___1" has been merged into "ui", and only what differs went into "ui___2": "a/b" is
    // unchanged and stays where it was. The two files that version 2 no longer has were moved to
    // "ui___1_delete", out of reach of the search paths.
    EXPECT_THAT(patchFiles(), UnorderedElementsAre("ui/gray.txt", "ui/a/b", "ui___2/gray.txt", "ui___2/a/c",
                                                   "ui___1_delete/a/old", "ui___1_delete/older"));
    EXPECT_EQ(contentOf("gray.txt") + contentOf("a/old"), "2");
    const Json described = app.controller->getCurrentLocalStateDebugInfo()["patches"][0];
    EXPECT_EQ(described["temp_paths"], Json::Array{app.folder() + "ui___2"});
    // The parentheses make an array of two equal entries: the folder is listed once for "a/old"
    // and once for "older".
    EXPECT_EQ(described["need_delete_temp_paths"], Json::Array(2, app.folder() + "ui___1_delete"));

    EXPECT_TRUE(app.run().success);
    EXPECT_THAT(patchFiles(), UnorderedElementsAre("ui/gray.txt", "ui/a/b", "ui/a/c"));
    EXPECT_EQ(contentOf("gray.txt"), "2");

    server().forgetRequests();
    const Json one = Json::Object{{"config_path", "/a/b"}};
    // patch() still lists the download "f" here, yet version 0 must not fetch it, as the check for
    // "file" requests shows. The packaged "gray.txt" is back after this run; that the folder is
    // empty is checked after one more.
    EXPECT_TRUE(app.run(replyOf({patch("ui", 0, {{"add", {}}, {"delete", Json::Array{one}}})})).hasChanged("a/b"));
    EXPECT_EQ(contentOf("gray.txt"), packaged);
    EXPECT_THAT(server().requests("file"), IsEmpty());
    app.run(Json::Object());
    EXPECT_THAT(patchFiles(), IsEmpty());

    // Version 2 is still published, so after being taken back it comes again in full: "2" from
    // "gray.txt" and "1" from "a/b".
    app.run();
    EXPECT_EQ(contentOf("gray.txt") + contentOf("a/b"), "21");
}

TEST_F(HotUpdate, APatchThatAFullDiskCutsKeepsItsOldVersionAndComesAgain) {
    updates().publishPatch("ui", 1, {{"a", "1"}, {"old", "1"}});
    EXPECT_TRUE(app.run().success);
    updates().publishPatch("ui", 2, {{"a", "2"}, {"shares/its", "2"}, {"download", "2"}});
    updates().publishPatch("fx", 1, {{"spark", "1"}});
    std::optional<FullDisk> disk;
    // Fills the disk once the downloads are done, so that the commit is what fails. The check of
    // disk keeps a repeated announcement from setting it up anew.
    app.controller->stateObservers.append([&](const DownloadState& state) {
        if (state.stage() == DownloadResourcesComplete && !disk)
            disk.emplace();
    });
    EXPECT_FALSE(app.run().success);
    disk.reset();
    EXPECT_THAT(app.state.lasterrormsg(), StartsWith("资源提交失败: /"));
    // The patches fail and succeed one by one: "ui" stays at version 1 while "fx" is committed in
    // the same run. "download" is new in version 2, so it adds nothing to the "111" below.
    EXPECT_EQ(app.controller->getCurrentHotUpdatePatchInfo(), "ui:1_fx:1");
    EXPECT_EQ(contentOf("a") + contentOf("old") + contentOf("spark") + contentOf("download"), "111");

    // The first observer is still attached and would fill the disk again, as disk is empty by now.
    // This one is appended behind it and frees the disk before the commit.
    app.controller->stateObservers.append([&](const auto&) { disk.reset(); });
    EXPECT_TRUE(app.run().success);
    EXPECT_EQ(contentOf("a") + contentOf("old") + contentOf("shares/its") + contentOf("download"), "222");
}

TEST_F(HotUpdate, TheLastPatchLeadsAndOfEachTheVersionThatHolds) {
    // Version 0 is published without files, which takes the patch back.
    const auto patchWith = [&](const std::string& name, int version) {
        updates().publishPatch(name, version,
                               version ? Updates::Files{{"both", name + std::to_string(version)}} : Updates::Files());
        EXPECT_TRUE(app.run().success);
    };
    patchWith("ui", 3);
    patchWith("ui", 0);
    patchWith("ui", 2);
    // Goes back to a version that was there before the patch was taken back; nothing left of the
    // earlier 3 or of 2 may win.
    patchWith("ui", 3);
    EXPECT_EQ(contentOf("both"), "ui3");
    patchWith("fx", 1);
    // A new version does not move its patch to the front: "fx" was added after "ui" and still
    // leads, so "fx1" is read until "fx" is taken back.
    patchWith("ui", 4);
    EXPECT_EQ(contentOf("both"), "fx1");
    patchWith("fx", 0);
    EXPECT_EQ(contentOf("both"), "ui4");
}

TEST_F(HotUpdate, APatchOutlivesTheOneWhoseFolderHoldsItsOwn) {
    updates().publishPatch("ui", 1, {{"a", "1"}, {"dark/b", "1"}});
    updates().publishPatch("ui/skin", 1, {{"c", "1"}});
    app.run();
    // The new file "skin" wants the very path where the patch "ui/skin" has its folder. Two runs
    // follow, one to bring the version and one to merge it, and neither may harm the other patch.
    updates().publishPatch("ui", 2, {{"skin", "a file of that name"}});
    EXPECT_TRUE(app.run().success && app.run().success);
    updates().withdrawPatch("ui");
    EXPECT_TRUE(app.run().success && app.run().success);
    EXPECT_EQ(contentOf("c"), "1");
    EXPECT_THAT(patchFiles(), ElementsAre("ui/skin/c"));
}

TEST_F(HotUpdate, TwoEntriesForOneVersionBringTheFilesOfBoth) {
    // Same name and version as the first entry but another file; treating the second as already
    // done would lose "g.txt".
    const Json second = patch("ui", 1,
                              {{"add", Json::Array{Json::Object{{"file_assetId", "g"}, {"config_path", "/g.txt"}}}},
                               {"file_download_list", Json::Array{download("g", "too")}}});
    EXPECT_TRUE(app.run(replyOf({patch("ui", 1), second})).success);
    EXPECT_EQ(app.state.lasterrormsg(), "");
    EXPECT_EQ(contentOf("f.txt") + contentOf("g.txt"), "goodtoo");
}

TEST_F(HotUpdate, ValuesAreWrittenByTheirTypeAndOncePerId) {
    // Type, value and what the setting holds afterwards, where "none" is the fallback and means
    // that nothing was written. An int takes its leading digits, so "3.9" gives 3, but 3000000000
    // is above the largest 32-bit int, 2147483647, and is dropped. 1e99 is likewise beyond a
    // float's range of about 3.4e38. An empty string is a value and is written.
    const std::vector<std::array<std::string, 3>> cases{
        {"int", "12abc", "12"},   {"int", " 7", "7"},         {"int", "3.9", "3"},
        {"int", "", "none"},      {"int", "abc", "none"},     {"int", "3000000000", "none"},
        {"bool", "true", "true"}, {"bool", "false", "false"}, {"bool", "True", "none"},
        {"bool", "1", "none"},    {"float", "1e99", "none"},  {"string", "", ""},
        {"double", "1", "none"},  {"INT", "1", "none"},
    };
    std::vector<Updates::Value> values{{"speed", "float", "1.5e3"}, {"shared", "string", "first"}};
    for (const auto& [type, value, written] : cases)
        values.push_back({type + value, type, value});
    updates().publishValues("a1", values);
    updates().publishValues("b2", {{"shared", "string", "second"}});
    EXPECT_TRUE(app.run().success);
    for (const auto& [type, value, written] : cases)
        EXPECT_EQ(settings.getString(type + value, "none"), written) << type << ' ' << value;
    EXPECT_EQ(settings.getFloat("speed"), 1500);
    // Both ids write "shared", and the later one wins.
    EXPECT_EQ(settings.getString("shared"), "second");

    settings.setString("shared", "the player's");
    // The id "a1" has been applied already, so its values are not written again, even though they
    // differ now. That protects what the player has changed since, and no second event is sent.
    app.run(Json::parse(R"({"key_value":[{"id":"a1","key_value":[{"key":"shared","type":"string","value":"x"}]}]})"));
    EXPECT_EQ(settings.getString("shared"), "the player's");
    ASSERT_THAT(events("HotUpdateComplete"), SizeIs(1));
    EXPECT_EQ(events("HotUpdateComplete")[0]["kivctm_hotupdate_kv_info"], "a1_b2");
}

TEST_F(HotUpdate, TheServerCanAskForAnUpgrade) {
    // An empty config must not open the dialog: the single call expected below belongs to the
    // second run.
    app.run(Json::parse(R"({"ask_upgrade_config":{}})"));
    updates().askForUpgrade("org.bubble.next", true);
    app.run();
    EXPECT_THAT(phone.java.calls("showUpdateGameDialog"), ElementsAre(java::Arguments{"org.bubble.next", true}));
}

TEST_F(HotUpdate, ARequestIsTriedThreeTimesAndItsFailureReported) {
    server().forgetRequests();
    server().answerWith(kRoute, Reply{503, "<html>"}, 3);
    EXPECT_FALSE(app.run().success);
    const auto tries = server().requests(kRoute);
    ASSERT_THAT(tries, SizeIs(3));
    // The wait doubles, 2 seconds before the second try and 4 before the third.
    EXPECT_NEAR(tries[1].time - tries[0].time, 2, 0.2);
    EXPECT_NEAR(tries[2].time - tries[1].time, 4, 0.2);
    EXPECT_EQ(events("HotUpdateFail").at(0)["kivctm_error_msg"], "请求失败: 503 body: <html>");

    // A body of 1 MB must not end up whole in the message, which is held to 1000 at most.
    server().answerWith(kRoute, Reply{500, std::string(1 << 20, 'x')}, 3);
    app.run();
    EXPECT_THAT(app.state.lasterrormsg(), AllOf(StartsWith("请求失败: 500 body: xxx"), SizeIs(Le(1000u))));
    server().delay(kRoute, 16, 3);
    app.run();
    EXPECT_EQ(app.state.lasterrormsg(), "timed out");
    // These two spoiled replies are enough to fail the run, whereas the two refusals further down
    // still leave a third try, which succeeds.
    server().refuse(kRoute, 1, 204);
    server().garble(kRoute, 1);
    EXPECT_FALSE(app.run().success);
    server().refuse(kRoute, 2);
    EXPECT_TRUE(app.run().success);
    EXPECT_EQ(app.state.lasterrormsg(), "");
    // One event for each failed run, not for each try: 503, 500, the time-out and the garbled
    // reply.
    EXPECT_THAT(events("HotUpdateFail"), SizeIs(4));
}

TEST_F(HotUpdate, WhatHasArrivedIsKeptForTheNextRunAndAnErrorPageIsNot) {
    // Only "f" has a place to go, through the step that patch() adds by itself; "g" and "h" are
    // fetched without one.
    const Json::Array downloads{download("f", "0123456789"), download("g", "refused"), download("h", "whole")};
    const Json reply = replyOf({patch("ui", 1, {{"file_download_list", downloads}}), patch("later", 1)});
    server().answerWith("file", Reply::text("0123456789"), 1);
    server().answerWith("file", Reply{404, "<html>"}, 1);
    EXPECT_FALSE(app.run(reply).success);
    EXPECT_EQ(app.state.lasterrormsg(), "下载资源失败: ui");
    // One each for "f", "g" and "h". The 404 is not tried again, and "later" is not fetched once
    // "ui" has failed.
    EXPECT_THAT(server().requests("file"), SizeIs(3));

    // Downloads wait under their file id in the version's folder. Cutting "f" to 4 of its 10 bytes
    // makes it look like a broken transfer.
    files.writeFile(app.folder() + "ui___1/f", "0123");
    server().forgetRequests();
    EXPECT_TRUE(app.run(reply).success);
    std::vector<std::string> ranges;
    for (const auto& request : server().requests("file"))
        ranges.push_back(request.header("Range"));
    // "f" goes on from byte 4. "g" starts at 0, as nothing of the error page was kept. "h" was
    // complete with 5 bytes, so its range begins at its end. The "f" of "later" has no file yet
    // and sends no range.
    EXPECT_THAT(ranges, ElementsAre("bytes=4-", "bytes=0-", "bytes=5-", ""));
    EXPECT_EQ(contentOf(app.folder() + "ui___1/f.txt"), "0123456789");
    EXPECT_THAT(patchFiles(), ElementsAre("later___1/f.txt", "ui___1/f.txt")) << "what has no place goes";
}

TEST_F(HotUpdate, AnAbandonedVersionLeavesNothing) {
    server().answerWith("file", Reply::text("good"), 1);
    server().refuse("file", 1);
    app.run(replyOf(
        {patch("ui/skin", 1, {{"file_download_list", Json::Array{download("f", "good"), download("g", "")}}})}));
    // Without a reply the run cannot tell that the version was abandoned, so the leftovers have to
    // stay. They go with the next reply, which no longer names "ui/skin".
    server().refuse(kRoute, 3);
    EXPECT_FALSE(app.run().success);
    EXPECT_THAT(patchFiles(), ElementsAre("ui/skin___1/f", "ui/skin___1/g"));
    EXPECT_TRUE(app.run(replyOf({patch("ui", 1)})).success);
    EXPECT_THAT(patchFiles(), ElementsAre("ui___1/f.txt"));
}

TEST_F(HotUpdate, AWrongFileIsDroppedAndFetchedAfresh) {
    // "bad" is shorter than "good" and is resumed, giving "badd", whose md5 is wrong; the other is
    // longer than the whole download. Both fail one run, and dropping the file lets the same
    // instructions succeed in the next.
    for (int version = 0; const std::string left : {"bad", "bad and too long"}) {
        const std::string folder = app.folder() + "ui___" + std::to_string(++version);
        files.createFolder(folder);
        files.writeFile(folder + "/f", left);
        EXPECT_FALSE(app.run(replyOf({patch("ui", version)})).success);
        EXPECT_TRUE(app.run(replyOf({patch("ui", version)})).success);
        EXPECT_EQ(contentOf(folder + "/f.txt"), "good");
    }
}

TEST_F(HotUpdate, BadInstructionsEndInTheirErrorAndTouchNothingOutside) {
    const std::string save = files.getWritablePath() + "save";
    files.writeFile(save, "progress");
    // Looks for files by what is in them, since a bad instruction decides the name and place
    // itself: "good" is what patch() downloads, "evil" what zipOf() packs. The update's own folder
    // is not counted.
    const auto strays = [&] {
        auto names = filesBelow(phone.java.dataFolder());
        std::erase_if(names, [&](const std::string& name) {
            const std::string contents = contentOf(phone.java.dataFolder() + '/' + name);
            return name.find("/qz_hot_update/") != name.npos || (contents != "good" && contents != "evil");
        });
        return names;
    };
    const auto fetching = [](const Json& entry) { return Json::Object{{"file_download_list", Json::Array{entry}}}; };
    const auto unpacking = [](const std::string& zip) {
        return Json::Object{{"zip_download_list", Json::Array{download("zip", zip)}}};
    };
    const auto operation = [](const char* list, const std::string& id, const std::string& path) {
        return Json::Object{{list, Json::Array{Json::Object{{"file_assetId", id}, {"config_path", path}}}}};
    };
    const auto zipOf = [](const std::string& name) { return gorvan::archive::pack({{name, "evil"}}).value(); };
    // Its directory promises 2 GB.
    std::string bomb = zipOf("bomb");
    // Offsets 24 to 27 of a central directory entry and 22 to 25 of the local header at the start
    // hold the unpacked size, lowest byte first. Setting the top byte to 0x7f turns the 4 bytes of
    // "evil" into 0x7f000004, while the archive itself stays tiny.
    bomb[bomb.find("PK\1\2") + 27] = bomb[25] = 0x7f;

    const std::string failed = "下载资源失败: p";
    // Each case has the error that the state ends with and, where the cause shows only in the
    // output, a text to find there. The versions of "p" differ, so that no case picks up the
    // folder of another.
    const struct {
        Json patch;
        std::string error;
        std::string line;
    } cases[] = {
        {patch("", 1), "补丁名为空"},
        {patch("..", 0), "补丁名为空"},
        {patch(".", 0), "补丁名为空"},
        {patch("/tmp", 1), "补丁名为空"},
        {patch("p", 1, fetching(with(download("f", "x"), "md5", md5Hex("y")))), failed},
        {patch("p", 2, fetching(with(download("f", "x"), "md5", "9DD4E461268C8034F5C8564E155C67A6"))), failed},
        {patch("p", 3, fetching(with(download("f", "x"), "url", "file:///etc/passwd"))), failed},
        {patch("p", 4, fetching(with(download("f", "x"), "url", "http://host"))), failed},
        {patch("p", 5, fetching(download("../../save", "progress and evil"))), failed},
        {patch("p", 6, unpacking(zipOf("../../save"))), failed, "Could not open destination file"},
        {patch("p", 7, unpacking(zipOf("folder/file"))), failed, "Could not open destination file"},
        {patch("p", 8, unpacking(zipOf(std::string(512, 'n')))), failed, "Could not read file info"},
        {patch("p", 9, unpacking("<html>")), failed, "Cannot open ZIP file!"},
        {patch("p", 10, unpacking(bomb)), failed, "too large"},
        {patch("p", 11, operation("add", "f", "/../../evil")), "资源提交失败: /../../evil"},
        {patch("p", 12, operation("add", "../../save", "/stolen")), "资源提交失败: /stolen"},
        {patch("p", 13, operation("delete", "", "/../../save")), "资源提交失败: /../../save"},
        {patch("p", 14, operation("add", "other", "/x")), "Commit错误:下载资源不存在: /x"},
        {patch("qz_hot_update_data.bin/p", 1), "补丁名为空"},
        {patch("qz_hot_update_local_state.bin.draft", 1), "补丁名为空"},
    };
    for (const auto& [bad, error, line] : cases) {
        SCOPED_TRACE(bad.dump());
        // Has to be paired with GetCapturedStdout() in every round, as gtest allows only one
        // capture of stdout at a time.
        internal::CaptureStdout();
        app.run(replyOf({bad}));
        EXPECT_THAT(internal::GetCapturedStdout(), HasSubstr(line));
        EXPECT_EQ(app.state.lasterrormsg(), error);
        EXPECT_EQ(contentOf(save), "progress");
        EXPECT_THAT(strays(), IsEmpty());
    }
    // The same patch name must still work after all its failures.
    EXPECT_TRUE(app.run(replyOf({patch("p", 20)})).success);
    EXPECT_EQ(contentOf("f.txt"), "good");
}

TEST_F(HotUpdate, DamagedRepliesDoNotKeepTheNextPatchAway) {
    updates().publishPatch("ui", 1, {{"a/b", "1"}, {"c", "2"}});
    updates().publishValues("set", {{"number", "int", "5"}});
    const std::string good = updates().instructionsFor({}).dump();
    // The fixed seed gives the same damage in each execution, so a failure can be repeated.
    Random random(1);
    for (int round = 0; round < longRun(20, 200); ++round) {
        const std::string body = round % 2 ? damaged(good, random) : withWildNumbers(good, random);
        server().answerWith(kRoute, Reply{.body = body, .delay = 0.1}, 1);
        // The result is left unchecked, since some damage may leave a usable reply. What counts is
        // that the run ends and that the patch after the loop gets through.
        app.run();
    }
    EXPECT_TRUE(app.run(replyOf({patch("next", 1)})).success);
    EXPECT_EQ(contentOf("f.txt"), "good");
}

TEST_F(HotUpdate, AFileMayTakeThePlaceOfAFolderAndAFolderThatOfAFile) {
    for (int version = 0; const std::string path : {"/a/b", "/a", "/a/c/d"}) {
        const Json operation = Json::Object{{"file_assetId", "f"}, {"config_path", path}};
        // No "delete" is given, so adding the new path must itself clear what stands in the way:
        // the folder "a" for the file "/a", then that file for "/a/c/d". The run after it merges
        // the version into "ui".
        app.run(replyOf({patch("ui", ++version, {{"add", Json::Array{operation}}})}));
        EXPECT_TRUE(app.run().success);
        EXPECT_THAT(patchFiles(), ElementsAre("ui" + path));
    }
}

TEST_F(HotUpdate, AFileWhereAPatchHasItsFolderFailsOnlyWhileItIsThere) {
    app.run(replyOf({patch("ui", 1)}));
    files.removeFolder(app.folder() + "ui");
    // A plain file now stands where the merge needs a folder. The merge fails, but the patch is
    // still read from "ui___1", so "f.txt" stays available until the way is free.
    files.writeFile(app.folder() + "ui", "no folder");
    EXPECT_FALSE(app.run().success);
    EXPECT_EQ(app.state.lasterrormsg(), "整理本地补丁失败: " + app.folder() + "ui");
    EXPECT_EQ(contentOf("f.txt"), "good");
    files.removeFile(app.folder() + "ui");
    EXPECT_TRUE(app.run().success);
    EXPECT_THAT(patchFiles(), ElementsAre("ui/f.txt"));

    // The folder of this patch would have to be where "ui" has its file "f.txt", so it cannot be
    // created.
    app.run(replyOf({patch("ui/f.txt", 1)}));
    EXPECT_EQ(app.state.lasterrormsg(), "创建本地补丁失败: ui/f.txt");
}

TEST(AsyncWorker, CancellingWaitsForTheRunningTaskAndDropsTheRest) {
    Clock::fix(kSomeNoon);
    AsyncWorker worker;
    // Declared after worker and so destroyed before it, while the tasks write to it by reference:
    // none may be left to run when the test ends.
    std::string done;
    worker.submitTask([&] {
        done += 'a';
        // Submitted from inside a running task, which the worker has to allow without blocking
        // itself.
        worker.submitTask([&] {
            Worker::sleep(1);
            done += 'b';
        });
    });
    Worker::waitUntilAllIdle();
    worker.submitTask([&] { done += 'c'; });
    EXPECT_TRUE(worker.isPending());
    // Returns only after the sleeping task has added its 'b', and drops 'c', which was still
    // waiting. A task submitted afterwards is not taken up either, so 'd' is missing and nothing
    // is pending.
    worker.cancelPendingTasks();
    worker.submitTask([&] { done += 'd'; });
    EXPECT_FALSE(worker.isPending());
    EXPECT_EQ(done, "ab");
}
