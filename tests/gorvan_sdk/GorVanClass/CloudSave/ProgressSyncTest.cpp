#include "engine/base/Codecs.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/Compression.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ThirdPartyLogin.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "tests/support/gorvan_sdk/Analytics.h"

#include <gmock/gmock.h>

#include <random>

using namespace engine;
using namespace GorvanSDK;
using namespace testing;
using namespace std::string_literals;
using enum SyncDownloadCommitType;

namespace {

// The generator starts from its default seed, so the bytes are the same each time. They hardly
// shrink when compressed, which lets a test choose the size of a snapshot.
std::string noise(std::size_t size) {
    std::string bytes(size, '\0');
    std::ranges::generate(bytes, std::mt19937());
    return bytes;
}

// Works on its own copy, since the compression replaces the string it is given.
std::string compressed(std::string data) {
    EXPECT_TRUE(QZUtils::compressStringInplace(data));
    return data;
}

// Turns the delegate's calls into short words in one list, so that a test can compare their order.
// The list belongs to the fixture and is merely referred to here.
struct Listener : ProgressSyncDelegate {
    explicit Listener(std::vector<std::string>& heard) : heard(heard) {}

    void onUploadStart() override { heard.push_back("upload"); }
    void onUploadFinish(const SaveSnapshotResult& result) override { note(result.success, result.message); }
    void onDownloadStart() override { heard.push_back("download"); }
    void onDownloadFinish(const LoadSnapshotResult& result) override { note(result.success, result.message); }
    void onCommitFinish(const CommitSnapshotResult& result) override {
        heard.push_back(result.success ? "committed" : "not committed");
    }
    // A failure is noted by its own message, so the tests also fix the wording that the delegate
    // gets.
    void note(bool success, const std::string& message) { heard.push_back(success ? "done" : message); }

    std::vector<std::string>& heard;
};

/// The manager without the app's own saves, signed in to the stand-in's cloud.
struct ProgressSync : Test {
    ProgressSync() {
        manager.setEnable(true);
        // The app's own two entries would add their data to the snapshots and their commits to the
        // downloads, and the exact bytes and steps expected below would not hold.
        for (const char* key : {"__gorvan_data_sync", "__user_default_sync"}) {
            manager.removeSaveCallback(key);
            manager.removeDownloadCommitCallback(key);
        }
        manager.registerProgressSyncDelegate("test", std::make_unique<Listener>(_heard));
        try3PTLogin(ThirdPartyPlatform::GameService, [](const auto& result) { EXPECT_TRUE(result.success); });
        support::tick(4);
    }

    /// Since the last call, once all has settled.
    std::vector<std::string> heard() {
        support::tick(4);
        // Hands the messages over and leaves an empty list, so the next call starts from here.
        return std::exchange(_heard, {});
    }

    void saves(const std::string& key, const std::string& data) {
        manager.registerSaveCallback(key, [data] { return SyncData{true, data}; });
    }

    // The progress is always "11" and the level 0. Tests about falling behind compare their own
    // progress with this one.
    std::vector<std::string> upload(bool force = false) {
        EXPECT_TRUE(manager.startSyncUploading(force, "11", 0));
        return heard();
    }

    std::vector<std::string> download(SyncDownloadCommitType type) {
        EXPECT_TRUE(manager.startSyncDownloading(type));
        return heard();
    }

    static std::int64_t stored(const char* key) { return DataSave::getInstance()->InsyncSpace()->getInt64ForKey(key); }

    // Switches the event log on before connecting, and runs while the members are being built,
    // when phone already exists.
    static standin::Server& openEventLog() {
        support::Phone::configure("KivGoolgLog", "type", "logging_all");
        return support::connectToStandInServer();
    }

    /// The cloud save's, as the server got them.
    std::vector<Json> events() {
        // Over a minute goes by so that the collected log entries are sent, and the ticks let the
        // requests arrive.
        support::skip(61, 20);
        support::tick(10);
        std::vector<Json> found;
        for (const auto& request : server.requests("events"))
            for (const Json& entry : request.json["entries"].asArray())
                if (entry["jsonPayload"]["event_name"].asString().starts_with("GSYNC_"))
                    found.push_back(entry["jsonPayload"]);
        return found;
    }

    // The order matters: the phone must exist before the server is connected, and both before the
    // manager is fetched.
    support::Phone phone;
    standin::Server& server = openEventLog();
    ProgressSyncManager& manager = *ProgressSyncManager::getInstance();

private:
    std::vector<std::string> _heard;
};

// Compares as text, so a number in an event is given here as a string, such as "1".
MATCHER_P2(Has, key, value, "") {
    return arg[key].asString() == value;
}

auto named(const char* name) {
    return Has("event_name", "GSYNC_K"s + name);
}

} // namespace

TEST(SnapshotCompression, IsOneWholeZlibStream) {
    EXPECT_EQ(compressed(""), "\x78\xDA\x03\0\0\0\0\x01"s);
    EXPECT_EQ(compressed("abc"), "\x78\xDA\x4B\x4C\x4A\x06\0\x02\x4D\x01\x27"s);
    for (const std::string& plain : {""s, noise(100'000)}) {
        // Whatever follows the end of the stream is left out of the result.
        std::string data = compressed(plain) + "ignored";
        EXPECT_TRUE(QZUtils::decompressStringInplace(data));
        EXPECT_EQ(data, plain);
    }
    const std::string good = compressed("abc");
    // Plain text, a stream one byte short, and one that would unpack to 65 MiB, which is more than
    // is accepted. In each case the string must stay as it was.
    for (const std::string& bad : {"plain"s, good.substr(0, good.size() - 1), compressed(std::string(65 << 20, 'a'))}) {
        std::string data = bad;
        EXPECT_FALSE(QZUtils::decompressStringInplace(data));
        EXPECT_TRUE(data == bad);
    }
}

TEST_F(ProgressSync, AnUploadCarriesTheBlobsAndTheTimeOfTheLastOne) {
    saves("a", "b");
    GorvanFile::getInstance()->setMaxLevel(9);
    // In milliseconds this is 3,000,000,000, more than a signed 32-bit number holds, so the play
    // time has to travel as 64 bits.
    GorvanFile::getInstance()->addGameTotalTimeSec(3'000'000);
    const std::string snapshot = compressed("\x0A\x06\x0A\x01\x61\x12\x01\x62");
    EXPECT_EQ(manager.getSyncDataSize(), std::ssize(snapshot));
    EXPECT_THAT(upload(), ElementsAre("upload", "done"));
    const std::int64_t first = stored("SyncTime");
    EXPECT_NEAR(first / 1000, support::kSomeNoon, 1);
    // A forced upload goes through a Java method of its own. The level 40 is passed on, whereas
    // the 0 of the first upload gave way to the highest level, 9.
    EXPECT_TRUE(manager.startSyncUploading(true, "x", 40));
    EXPECT_THAT(heard(), ElementsAre("upload", "done"));

    const auto sent = [&](const char* description, std::int64_t level, std::int64_t lastSync) {
        return ElementsAre(java::Arguments{"AutoSaveSnapshot", description, level, lastSync,
                                           std::int64_t{3'000'000'000}, toBytes(snapshot)});
    };
    EXPECT_THAT(phone.java.calls("saveSnapshot"), sent("11", 9, 0));
    // The first upload has no predecessor and carries 0; this one carries the time at which the
    // first was saved.
    EXPECT_THAT(phone.java.calls("forceSaveSnapshot"), sent("x", 40, first));
    EXPECT_THAT(events(), ElementsAre(AllOf(named("SaveSnapShot"), Has("savedTime", std::to_string(first)),
                                            Has("success", "1"), Has("onConflict", "0")),
                                      named("SaveSnapShot")));
}

TEST_F(ProgressSync, ProgressThatFellBehindTheLastUploadReplacesNothingUnlessForced) {
    EXPECT_THAT(upload(), ElementsAre("upload", "done"));
    const auto uploadOf = [&](const char* progress, bool force = false) {
        EXPECT_TRUE(manager.startSyncUploading(force, progress, 0));
        return heard().back();
    };
    // Progress is compared as a number: as text "2" would come after "11". Equal progress is
    // accepted, as the next line shows.
    EXPECT_EQ(uploadOf("2"), "conflict");
    EXPECT_EQ(uploadOf("11"), "done");
    // Forcing also lowers the mark to 2, and therefore 3 passes without force.
    EXPECT_EQ(uploadOf("2", true), "done");
    EXPECT_EQ(uploadOf("3"), "done");

    // From here on the last known progress no longer counts, so even 4 is refused although 3 was
    // the last upload. The committed download settles it at 3 again.
    SyncHistory::getInstance()->doubtProgress();
    EXPECT_EQ(uploadOf("4"), "conflict");
    EXPECT_THAT(download(AtOnce), ElementsAre("download", "done", "committed"));
    EXPECT_EQ(uploadOf("2"), "conflict");
    EXPECT_EQ(uploadOf("3"), "done");
}

TEST_F(ProgressSync, WhatOneCloudHasToldPermitsNothingInAnother) {
    const auto* files = FileUtils::getInstance();
    EXPECT_THAT(upload(), ElementsAre("upload", "done"));
    const std::string system = phone.java.dataFolder() + "/system/";
    const auto stored = files->listFolder(system);
    const std::string cloud =
        *std::ranges::find_if(stored, [](const std::string& file) { return file.find("snapshot-") != file.npos; });
    const std::string own = files->readText(cloud);
    // Another save in place of the own one, with no data and a time one less, as if written by
    // somebody else.
    Json::Object other = Json::parse(own).asObject();
    other["data"] = "";
    other["savedTime"] = other["savedTime"].asInt64() - 1;

    const std::function<void()> changes[] = {
        [] { try3PTLogin(ThirdPartyPlatform::GameService, {}); }, [this] { phone.leaveFor(5); },
        [] { GorvanSdk::getInstance()->enterBackground(); }, // Where an upload may go on.
    };
    for (const auto& change : changes) {
        for (const bool isOther : {true, false}) {
            // The cloud's file is exchanged before the change, so the manager can notice the
            // difference only by asking anew. Both uploads have the progress "11", which therefore
            // cannot be the cause of the conflict.
            files->writeFile(cloud, isOther ? Json(other).dump() : own);
            change();
            EXPECT_THAT(upload(), ElementsAre("upload", isOther ? "conflict" : "done"));
        }
    }
}

TEST_F(ProgressSync, HoweverManyUploadsAreLostTheCloudsOwnSaveIsKnown) {
    saves("a", "as the cloud has it");
    EXPECT_THAT(upload(), ElementsAre("upload", "done"));
    const auto own = phone.java.calls("saveSnapshot")[0].back().as<Bytes>();
    const std::string earlier = "that of the version before";
    DataSave::getInstance()->InsyncSpace()->setVectorForKey("SyncSentSnapshots", {md5Hex(earlier)});
    // From now on the platform gives no answer, so the uploads that follow end by their timeout.
    phone.java.answer("saveSnapshot", {});
    for (int lost = 0; lost < 20; ++lost) {
        saves("a", std::to_string(lost));
        EXPECT_THAT(upload(), ElementsAre("upload"));
        support::skip(30);
        EXPECT_THAT(heard(), ElementsAre("上传超时"));
    }
    // Index 0 is the upload that succeeded, so 1 is the first of the twenty lost ones. It must
    // still be known after nineteen more.
    const auto unanswered = phone.java.calls("saveSnapshot")[1].back().as<Bytes>();
    for (const std::string& held : {std::string(asText(own)), std::string(asText(unanswered)), earlier}) {
        EXPECT_THAT(upload(), ElementsAre("upload"));
        phone.java.forgetCalls();
        const SaveSnapshotResult refusal{
            .onConflict = true, .onConflictData = held, .onConflictDescription = "11", .onConflictLastModified = 5};
        // The cloud refuses because it holds a save that came from here. The manager then sends
        // once more by itself, and the delegate hears nothing of it.
        GorvanPlatform::getInstance()->saveSnapshotCallback(refusal);
        EXPECT_THAT(heard(), IsEmpty());
        EXPECT_THAT(phone.java.calls("saveSnapshot"), SizeIs(1)) << "to replace it";
        // A second refusal ends the attempt. Without it the manager would still be busy and the
        // next round could not upload.
        GorvanPlatform::getInstance()->saveSnapshotCallback(refusal);
        heard();
    }
}

TEST_F(ProgressSync, RefusesSilentlyWhileDisabledBusyOrShortOfMemory) {
    const auto expectRefusal = [&] {
        EXPECT_FALSE(manager.startSyncUploading(false, "", 0));
        EXPECT_FALSE(manager.startSyncDownloading(AtOnce));
    };
    manager.setEnable(false);
    expectRefusal();
    manager.setEnable(true);
    // 300 is still too little; the memory has to be above it, as 301 shows.
    phone.java.answer("getAvailableMemory", 300);
    expectRefusal();
    phone.java.answer("getAvailableMemory", 301);
    EXPECT_TRUE(manager.startSyncUploading(false, "", 0));
    // The size is 0 while a transfer runs, although compressing even nothing gives eight bytes.
    EXPECT_EQ(manager.getSyncDataSize(), 0);
    expectRefusal();
    // One upload and no more: the refusals before and during it have told the delegate nothing.
    EXPECT_THAT(heard(), ElementsAre("upload", "done"));
}

TEST_F(ProgressSync, ASaveCallbackThatFailsOrThrowsEndsTheUpload) {
    saves("a", "");
    // Registered before "b" but may not be called: the callbacks go by key, and the failure of "b"
    // ends the collection first.
    manager.registerSaveCallback("c", [] { return ADD_FAILURE(), SyncData(); });
    const ProgressSyncManager::SaveCallback failures[] = {[] { return SyncData(); },
                                                          []() -> SyncData { throw std::runtime_error("no"); }};
    for (const auto& failure : failures) {
        manager.registerSaveCallback("b", failure);
        // The first message names the key that failed and the second reports the upload as a
        // whole. Throwing counts the same as returning a failure.
        EXPECT_THAT(upload(), ElementsAre("upload", "【b】数据同步保存失败", "数据收集失败"));
    }
    EXPECT_THAT(phone.java.calls("saveSnapshot"), IsEmpty());
}

TEST_F(ProgressSync, ASnapshotBeyondTheLimitIsReportedWithTheLargestFiles) {
    const auto* files = FileUtils::getInstance();
    const std::string folder = files->getNativeWritablePath();
    files->createFolder(folder + "a/deeper");
    for (const char* name : {"a/1", "a/2", "a/deeper/3", "b"})
        files->writeFile(folder + name, std::string(7600, ' '));
    // Noise of the full limit does not shrink, so with the wrapping around it the snapshot is over
    // the limit.
    saves("a", noise(ProgressSyncManager::kMostBytes));
    EXPECT_THAT(upload(), ElementsAre("upload", "数据过大，上传失败"));
    const std::string size = std::to_string(manager.getSyncDataSize()) + ".000000";
    // The two files directly in "a" make 15200 bytes and give 15, and the one in "b" gives 7. The
    // file in a/deeper is not part of the 15.
    EXPECT_THAT(events(), ElementsAre(AllOf(named("SyncDataTooLarge"), Has("size", size),
                                            Has("top20", "a:15_b:7__game_data:0_"))));
    EXPECT_THAT(phone.java.calls("saveSnapshot"), IsEmpty());
}

TEST_F(ProgressSync, ASilentPlatformTimesOutAndItsLateAnswerChangesNothing) {
    EXPECT_THAT(upload(), ElementsAre("upload", "done"));
    const std::int64_t syncTime = stored("SyncTime");
    support::skip(10);
    phone.java.answer("saveSnapshot", {});
    phone.java.answer("loadDefaultSnapshot", {});

    EXPECT_THAT(upload(), ElementsAre("upload"));
    // The limit is 30 seconds: after 29 nothing has been reported, and one second later the
    // timeout is.
    support::skip(29);
    EXPECT_THAT(heard(), IsEmpty());
    support::skip(1);
    EXPECT_THAT(heard(), ElementsAre("上传超时"));
    // The answer comes after the upload was given up. It may neither be reported nor put its 5 in
    // place of the stored time.
    GorvanPlatform::getInstance()->saveSnapshotCallback({.success = true, .savedTime = 5});

    EXPECT_THAT(download(AtNextStart), ElementsAre("download"));
    support::skip(30);
    EXPECT_THAT(heard(), ElementsAre("下载超时"));
    GorvanPlatform::getInstance()->loadSnapshotCallback({.success = true, .savedTime = 5});
    EXPECT_THAT(heard(), IsEmpty());
    EXPECT_EQ(stored("SyncTime"), syncTime);
    // The late download would have been due at the next start, so a mode other than None would
    // mean that it was staged after all.
    EXPECT_EQ(getWaitCommitMode(), None);
}

TEST_F(ProgressSync, ADownloadOnlyStagesAndItsCommitComesWhenAsked) {
    std::vector<std::string> steps;
    bool accepts = false;
    saves("a", "A");
    // Saved but without a load callback, while "absent" has a callback but no data. Neither may
    // make a download fail.
    saves("unknown", "?");
    manager.registerLoadCallback("a", [&](const std::string& data) { return steps.push_back(data), accepts; });
    manager.registerLoadCallback("absent", [](const std::string&) { return false; });
    // Registered out of order on purpose of the check below: commits run by key, 1, 2, 3, and stop
    // at the first that returns false.
    for (const std::string key : {"2", "1", "3"})
        manager.registerDownloadCommitCallback(key, [&, key] { return steps.push_back(key), key != "2" || accepts; });

    EXPECT_THAT(download(AtOnce), ElementsAre("download", "no snapshot"));
    upload();
    const std::int64_t savedTime = stored("SyncTime");
    // An easily recognised value, which shows that downloading alone leaves the time untouched and
    // a successful commit replaces it.
    DataSave::getInstance()->InsyncSpace()->setInt64ForKey("SyncTime", 1);
    EXPECT_THAT(download(AtNextStart), ElementsAre("download", "数据解压应用失败"));
    // The data was refused by its load callback, so nothing has been staged.
    EXPECT_FALSE(manager.manualStartCommit());

    accepts = true;
    EXPECT_THAT(download(AtNextStart), ElementsAre("download", "done"));
    EXPECT_EQ(getWaitCommitMode(), AtNextStart);
    accepts = false;
    EXPECT_TRUE(manager.manualStartCommit());
    EXPECT_THAT(heard(), ElementsAre("not committed"));
    // The first "A" is from the refused download and the second from the accepted one. Then 1
    // agrees, 2 refuses and 3 is not reached.
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre("A", "A", "1", "2"));
    // A failed commit is not kept for another try, and the time of the last sync stays at 1.
    EXPECT_EQ(getWaitCommitMode(), None);
    EXPECT_EQ(stored("SyncTime"), 1);

    accepts = true;
    EXPECT_THAT(download(AtOnce), ElementsAre("download", "done", "committed"));
    EXPECT_THAT(steps, ElementsAre("A", "1", "2", "3"));
    EXPECT_EQ(stored("SyncTime"), savedTime);
    EXPECT_EQ(stored("SyncTimeTemp"), 0);
    EXPECT_THAT(events(),
                ElementsAre(AllOf(named("LoadSnapshotFailed"), Has("message", "no snapshot")), named("SaveSnapShot"),
                            named("DecompressDataFailed"), named("LoadSnapshotSuccess"),
                            AllOf(named("LoadSnapshotResult"), Has("result", "0")),
                            Has("snapshotName", "AutoSaveSnapshot"), Has("result", "1")));
}

TEST_F(ProgressSync, OnlyTheGameServiceSignsInAndNoAdGreetsTheReturnFromIt) {
    // Stands for the return from the sign-in that the fixture made. The last line expects that no
    // ad may be shown for it.
    ad::AdConditionGameResume::shared()->onResume();
    phone.java.forgetCalls();
    std::string refusal;
    // The refusal reaches the callback before the call returns, and Java is not asked to sign in.
    EXPECT_FALSE(try3PTLogin(ThirdPartyPlatform{2}, [&](const auto& result) { refusal = result.message; }));
    EXPECT_EQ(refusal, "Not supported platform");
    EXPECT_THAT(phone.java.calls("tryGameServiceLogin"), IsEmpty());
    EXPECT_FALSE(ad::AdConditionGameResume::shared()->isResumeCanShow());
}
