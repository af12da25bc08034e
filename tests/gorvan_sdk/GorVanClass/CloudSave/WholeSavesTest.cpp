/*
 * Checks that a whole save travels between devices as one cloud snapshot and that afterwards it is
 * either wholly old or wholly new. saveProgress writes one level into the settings, the database,
 * an MMKV store and loose documents, and progress() reads it back, giving kMixed when they
 * disagree. A download as a rule just stages the snapshot; the start() of a later run commits it,
 * so tests stage in one app.run and look in another. In between they damage the data, fill the
 * disk or kill the app, and copyOf gives repeated tries the same starting state.
 */
#include "engine/base/Codecs.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/Compression.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ProgressSyncManager.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ThirdPartyLogin.h"
#include "gorvan_sdk/GorVanClass/CloudSave/schema/data_message.pb.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/SQLiteManager.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>
#include <sqlite3.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>

using namespace engine;
using namespace GorvanSDK;
using namespace testing;
using support::Installation;
using support::Phone;
namespace fs = std::filesystem;

namespace {

constexpr int kOld = 3;
constexpr int kNew = 12;
constexpr int kMixed = -1;
constexpr int kDocuments = 20;
/// They tell one device from another.
constexpr const char* kDeviceKeys[] = {"hot_update_rollout_id", "diu_did_21038", "adsource_idfa", "adsource_idfa_real"};

ProgressSyncManager& manager() {
    return *ProgressSyncManager::getInstance();
}

// Enabling the manager commits a download that an earlier run has staged, so a test that expects
// the new progress calls this before it looks.
void start() {
    manager().setEnable(true);
}

/// SQLite finds none, as on a phone.
void leaveNoFolderForTemporaryFiles() {
    sqlite3_vfs* system = sqlite3_vfs_find(nullptr);
    // The unary plus makes a plain function pointer of the lambda, which the cast below needs.
    // SQLite asks access whether a folder can be written; -1 tells it no, for the rest of the
    // process.
    const auto refuse = +[](const char*, int) { return -1; };
    system->xSetSystemCall(system, "access", reinterpret_cast<sqlite3_syscall_ptr>(refuse));
}

// Follows getWritablePath at the time of the call, so the same number names a file in the old
// folder before the conversion and in the synced one after it; 7 gives "folder1/7".
std::string document(int number) {
    return FileUtils::getInstance()->getWritablePath() + "folder" + std::to_string(number % 3) + '/' +
           std::to_string(number);
}

/// In every kind of place where the app keeps something.
void saveProgress(int level) {
    Settings::getInstance()->setInt("level", level);
    SQLiteManager::getInstance()->execute("CREATE TABLE progress (level)");
    SQLiteManager::getInstance()->execute("INSERT INTO progress VALUES (?)", {level});
    MMKV::mmkvWithID("events", FileUtils::getInstance()->getWritablePath())->set("level", level);
    for (int number = 0; number < kDocuments; ++number) {
        fs::create_directories(fs::path(document(number)).parent_path());
        std::ofstream(document(number)) << level;
    }
}

/// The level on which those places agree.
int progress() {
    // The set keeps one element when the 23 values agree. If the settings say 12 and the database
    // still says 3, it holds two and the answer is kMixed; an emptied document counts as 0 and has
    // the same effect.
    std::set<int> levels = {
        Settings::getInstance()->getInt("level"),
        SQLiteManager::getInstance()->getOneLineOneInt("SELECT level FROM progress"),
        MMKV::mmkvWithID("events", FileUtils::getInstance()->getWritablePath())->getInt32("level"),
    };
    for (int number = 0; number < kDocuments; ++number)
        levels.insert(std::atoi(FileUtils::getInstance()->readText(document(number)).c_str()));
    return levels.size() == 1 ? *levels.begin() : kMixed;
}

int progressAtNextStart(Installation& app) {
    const auto reported = app.run([](Phone&) {
        start();
        Installation::report(progress());
    });
    return reported.at(0).asInt();
}

/// What another device uploads.
std::string snapshotOf(int level) {
    const auto reported = Installation().run([=](Phone& phone) {
        start();
        saveProgress(level);
        for (const char* key : kDeviceKeys)
            Settings::getInstance()->setInt(key, 7);
        FileUtils::getInstance()->writeFile(Settings::getInstance()->folder() + "/other.xml", "stays");
        manager().startSyncUploading(false, "", 0);
        support::tick();
        Installation::report(base64Encode(asText(phone.java.calls("saveSnapshot").at(0).back().as<Bytes>())));
    });
    return std::string(asText(base64Decode(reported.at(0).asString())));
}

// Plays the cloud: the first tick lets the request go out, the callback then delivers the
// snapshot, and the second tick lets the manager work on it.
void download(Phone& phone, const std::string& snapshot,
              SyncDownloadCommitType type = SyncDownloadCommitType::AtNextStart) {
    phone.java.answer("loadDefaultSnapshot", {});
    EXPECT_TRUE(manager().startSyncDownloading(type));
    support::tick();
    GorvanPlatform::getInstance()->loadSnapshotCallback({.success = true, .savedTime = 1, .data = snapshot});
    support::tick();
}

/// The snapshot with one of its two archives replaced, or without it.
std::string altered(std::string snapshot, const std::string& key, const std::optional<std::string>& archive) {
    // A snapshot is a compressed message whose map holds the archives. It is packed up again
    // properly, so that a refusal can come just from the archive inside.
    DataMessage message;
    EXPECT_TRUE(QZUtils::decompressStringInplace(snapshot) && message.ParseFromString(snapshot));
    EXPECT_EQ(message.mutable_datamap()->erase(key), 1u);
    if (archive)
        (*message.mutable_datamap())[key] = *archive;
    snapshot = message.SerializeAsString();
    QZUtils::compressStringInplace(snapshot);
    return snapshot;
}

Installation copyOf(const Installation& original) {
    Installation copy;
    fs::copy(original.dataFolder(), copy.dataFolder(), fs::copy_options::recursive);
    return copy;
}

// Given as the answer to a Java call, so that the app dies right at that call; killNow does not
// come back, hence no return value.
java::JavaValue killsTheApp(const java::Arguments&) {
    Installation::killNow();
}

/// No file of this run can grow beyond that many bytes.
void fillDisk(rlim_t room) {
    // A write past the limit raises SIGXFSZ, which would end the process; ignored, it becomes an
    // ordinary write error.
    std::signal(SIGXFSZ, SIG_IGN);
    // The hard limit stays infinite, so a later call with RLIM_INFINITY can lift the soft one
    // again.
    const rlimit limit{room, RLIM_INFINITY};
    setrlimit(RLIMIT_FSIZE, &limit);
}

/// Kills starts of the app at moments spread over the time that one takes; each next start must have that progress.
void expectToSurviveKills(const Installation& original, int level) {
    using Time = std::chrono::steady_clock;
    const auto timedStart = [](Phone&) {
        const auto began = Time::now();
        Installation::armKill();
        start();
        Installation::report(std::chrono::duration<double, std::micro>(Time::now() - began).count());
    };
    const auto measure = [&] { return copyOf(original).run(timedStart).at(0).asDouble(); };
    // The shortest of three measurements keeps the moments within a start, as a slow one would put
    // many of them after its end.
    const double microseconds = std::min({measure(), measure(), measure()});
    const int kills = support::longRun(10, 200);
    int cutShort = 0;
    for (int kill = 0; kill < kills; ++kill) {
        Installation app = copyOf(original);
        // With 1000 microseconds and 10 kills the moments are 0, 100, up to 900.
        const auto moment = static_cast<int>(microseconds * kill / kills);
        // A run killed before its report gives back nothing and adds 1. At least one is needed, or
        // the loop has shown nothing about kills.
        cutShort += app.runAndKill(moment, timedStart).empty();
        EXPECT_EQ(progressAtNextStart(app), level) << "killed after " << moment << " microseconds";
        fs::remove_all(app.dataFolder());
    }
    EXPECT_GT(cutShort, 0);
    std::cout << cutShort << " of " << kills << " starts were cut short\n";
}

struct WholeSaves : Test {
    /// As an earlier version has left it: straight in the app's folder, and the database with its log.
    WholeSaves() {
        // start() is not called, so the files stay unconverted and the first start() of a test has
        // to move them.
        app.run([](Phone&) { saveProgress(kOld); });
    }

    // The run must still show kOld after the download: the snapshot waits, and the next start
    // commits it.
    void stage(const std::string& snapshot) {
        app.run([&](Phone& phone) {
            start();
            download(phone, snapshot);
            EXPECT_EQ(progress(), kOld);
        });
    }

    Installation app;
};

} // namespace

TEST_F(WholeSaves, ASnapshotBringsAnotherDevicesProgressAtTheNextStart) {
    const std::string snapshot = snapshotOf(kNew);
    stage(snapshot);
    app.run([](Phone&) {
        start();
        EXPECT_EQ(progress(), kNew);
        for (const char* key : kDeviceKeys)
            EXPECT_FALSE(Settings::getInstance()->contains(key)) << key;
        EXPECT_FALSE(fs::exists(Settings::getInstance()->folder() + "/other.xml"));
        // If the next start committed the same download once more, kNew would come back in place
        // of this.
        saveProgress(kNew + 1);
    });
    app.run([&](Phone& phone) {
        start();
        EXPECT_EQ(progress(), kNew + 1);
        phone.java.answer("saveSnapshot", {});
        manager().startSyncUploading(false, "", 0);
        support::tick();
        GorvanPlatform::getInstance()->saveSnapshotCallback(
            {.onConflict = true, .onConflictData = snapshot, .onConflictLastModified = 1});
        support::tick();
        EXPECT_EQ(phone.java.calls("saveSnapshot").at(1).at(3).as<std::int64_t>(), 1)
            << "or the snapshot that was taken would count as a conflict";
    });
}

TEST_F(WholeSaves, LostSettingsDoNotReplaceWhatTheCloudHas) {
    // Returns the fourth argument of the last saveSnapshot. The disk limit holds for the start
    // alone and is lifted before the level is set.
    const auto lastSyncOfAnUpload = [this](rlim_t roomAtTheStart) {
        const auto reported = app.run([=](Phone& phone) {
            fillDisk(roomAtTheStart);
            start();
            fillDisk(RLIM_INFINITY);
            Settings::getInstance()->setInt("level", 1);
            try3PTLogin(ThirdPartyPlatform::GameService, {});
            manager().startSyncUploading(false, "12", 0);
            support::tick(8);
            Installation::report(phone.java.calls("saveSnapshot").back().at(3).as<std::int64_t>());
        });
        return reported.at(0).asInt64();
    };
    lastSyncOfAnUpload(RLIM_INFINITY);
    const Installation original = app;
    // Above 0 before the loss, the value must be 0 once the settings file is gone. With no room at
    // the start the loss cannot be written down, so the next start has to come to the same answer
    // again.
    for (const rlim_t room : {RLIM_INFINITY, rlim_t{0}}) {
        app = copyOf(original);
        EXPECT_GT(lastSyncOfAnUpload(RLIM_INFINITY), 0);
        app.run([](Phone&) { fs::remove(Settings::getInstance()->folder() + '/' + Settings::kFileName); });
        EXPECT_EQ(lastSyncOfAnUpload(room), 0) << "the first start, with room for " << room;
        EXPECT_EQ(lastSyncOfAnUpload(RLIM_INFINITY), 0) << "the next";
    }
}

TEST_F(WholeSaves, ACommitAtOnceTakesTheOpenDatabaseAlong) {
    const std::string snapshot = snapshotOf(kNew);
    app.run([&](Phone& phone) {
        start();
        // This query opens the database before the download, so the commit has to replace a file
        // that is in use.
        EXPECT_EQ(SQLiteManager::getInstance()->getOneLineOneInt("SELECT level FROM progress"), kOld);
        download(phone, snapshot, SyncDownloadCommitType::AtOnce);
        EXPECT_EQ(progress(), kNew);
    });
}

TEST_F(WholeSaves, ADownloadLosesNoSettingThatWasJustMade) {
    const std::string snapshot = snapshotOf(kNew);
    app.run([&](Phone& phone) {
        start();
        Settings::getInstance()->flushAndWait(); // Or the writer may be using the name that is to be blocked.
        // A folder under the draft's name makes writing the settings fail, so the value set below
        // exists just in memory.
        fs::create_directory(Settings::getInstance()->folder() + '/' + Settings::kFileName + ".draft");
        Settings::getInstance()->setInt("unwritten", 1);
        EXPECT_EQ(manager().getSyncDataSize(), 0) << "a file that lacks a setting must not go to the cloud";
        download(phone, snapshot);
        EXPECT_EQ(Settings::getInstance()->getInt("unwritten"), 1);
    });
}

TEST_F(WholeSaves, CutDamagedAndForeignSnapshotsLeaveThemAsTheyWere) {
    const std::string good = snapshotOf(kNew);
    const auto strangeFiles = gorvan::archive::pack({{"strange.xml", "?"}});
    std::vector<std::string> snapshots = {"", "<html>", good.substr(0, good.size() / 2)};
    QZUtils::compressStringInplace(snapshots.emplace_back("no message"));
    // Eight snapshots: for each key the archive is missing, is no archive, climbs out by "../" or
    // holds a file of another name, while the other archive stays good.
    for (const char* key : {"__gorvan_data_sync", "__user_default_sync"})
        for (const auto& archive :
             {{}, std::optional<std::string>("no archive"), gorvan::archive::pack({{"../a", ""}}), strangeFiles})
            snapshots.push_back(altered(good, key, archive));
    snapshots.push_back(altered(good, "__user_default_sync", gorvan::archive::pack({{Settings::kFileName, "<map/>"}})));
    Random random(1);
    for (int round = 0; round < 3; ++round)
        snapshots.push_back(support::damaged(good, random));

    // After a restore that went well, whose traces must not vouch for the next one.
    stage(snapshotOf(kOld));
    EXPECT_EQ(progressAtNextStart(app), kOld);
    const Installation original = app;
    for (int number = 0; const std::string& snapshot : snapshots) {
        app = copyOf(original);
        stage(snapshot);
        EXPECT_EQ(progressAtNextStart(app), kOld) << "snapshot " << number++;
    }
}

TEST_F(WholeSaves, ADownloadThatWasGivenUpIsNotCommittedWithTheNextOne) {
    const std::string first = snapshotOf(kNew);
    const std::string second = snapshotOf(kNew + 1);
    std::string nothing;
    // Compressed empty text is a valid message without archives. The three snapshots thus lack
    // both archives or one of them, and what they lack must not be taken from the first download,
    // which would give kNew or kMixed.
    QZUtils::compressStringInplace(nothing);
    for (const std::string& next :
         {nothing, altered(second, "__gorvan_data_sync", {}), altered(second, "__user_default_sync", {})}) {
        app.run([&](Phone& phone) {
            start();
            download(phone, first);
            setCommitMode(SyncDownloadCommitType::None);
            download(phone, next);
        });
        EXPECT_EQ(progressAtNextStart(app), kOld);
    }
}

TEST_F(WholeSaves, ARefusalToReplaceTheSettingsLeavesAllAsItWas) {
    stage(snapshotOf(kNew));
    app.run([](Phone& phone) {
        // With the settings refused, the other places must stay at kOld too, and the download is
        // dropped: the level 4 saved below survives the next start.
        phone.java.answer("prepareReloadUserDefault", false);
        start();
        EXPECT_EQ(progress(), kOld);
        saveProgress(kOld + 1);
    });
    EXPECT_EQ(progressAtNextStart(app), kOld + 1);
}

TEST_F(WholeSaves, ADownloadThatAPowerCutHasEmptiedIsNotCommitted) {
    stage(snapshotOf(kNew));
    // The staged file keeps its name and loses its content, so its mere presence is not enough for
    // a commit.
    app.run([](Phone&) { fs::resize_file(Settings::getInstance()->folder() + "/temp/" + Settings::kFileName, 0); });
    EXPECT_EQ(progressAtNextStart(app), kOld);
}

TEST_F(WholeSaves, AKilledConversionIsFinishedByTheNextStart) {
    expectToSurviveKills(app, kOld);
}

TEST_F(WholeSaves, AKilledCommitIsFinishedByTheNextStart) {
    stage(snapshotOf(kNew));
    expectToSurviveKills(app, kNew);

    // The moments between two steps, which are too short to be hit by chance.
    Installation betweenRenames = copyOf(app);
    // The synced folder is already out of the way and the new one not yet in its place. DataSave
    // alone puts the old one back, and the start after it commits the download.
    betweenRenames.run([](Phone&) { fs::rename(Utils::getSyncDir(), Utils::getDropedDir()); });
    betweenRenames.run([](Phone&) {
        DataSave::getInstance();
        EXPECT_EQ(progress(), kOld);
    });
    EXPECT_EQ(progressAtNextStart(betweenRenames), kNew);
    for (const char* step : {"prepareReloadUserDefault", "wroteToUserDefaultFileSuccess"}) {
        Installation cut = copyOf(app);
        cut.run([&](Phone& phone) {
            phone.java.answerBy(step, killsTheApp);
            start();
            ADD_FAILURE() << step << " was never reached";
        });
        EXPECT_EQ(progressAtNextStart(cut), kNew) << step;
    }
    // The spaces are already new when the Java side refuses here, so the download is not dropped
    // as in the test of the refusal but waits for a start that may replace the settings.
    app.run([](Phone&) {
        setCommitMode(SyncDownloadCommitType::None); // As during a commit at once.
        EXPECT_TRUE(stagedSave::commitSpaces());
    });
    app.run([](Phone& phone) {
        phone.java.answer("prepareReloadUserDefault", false);
        start();
    });
    EXPECT_EQ(progressAtNextStart(app), kNew) << "after a start that could not replace the settings";
}

TEST_F(WholeSaves, WhatTheVersionBeforeHasStagedIsCommittedAfterTheUpdate) {
    stage(snapshotOf(kNew));
    // That version sealed nothing, and marked a commit that it began.
    const auto forget = [](Phone&) {
        DataSave::getInstance()->InsyncSpace()->getMMKV()->removeValueForKey("SyncSealed");
    };
    app.run(forget);
    Installation cut = copyOf(app);
    EXPECT_EQ(progressAtNextStart(app), kNew);

    cut.run([&](Phone& phone) {
        // Builds the state of a commit that stopped halfway: the spaces are new, the settings are
        // not, and just the mark tells of it.
        EXPECT_TRUE(stagedSave::commitSpaces());
        DataSave::getInstance()->InsyncSpace()->setBoolForKey("SyncCommitBegun", true);
        forget(phone);
    });
    EXPECT_EQ(progressAtNextStart(cut), kNew);
}

TEST_F(WholeSaves, TheJavaSideIsAskedEachTimeThatItsFilesAreMoved) {
    const std::string snapshot = snapshotOf(kNew);
    app.run([&](Phone& phone) {
        start();
        download(phone, snapshot);
        for (const size_t calls : {1, 2}) {
            EXPECT_TRUE(processAndroidSP());
            EXPECT_THAT(phone.java.calls("prepareReloadUserDefault"), SizeIs(calls));
        }
    });
}

TEST_F(WholeSaves, YearsOfPlayStillFitIntoASnapshot) {
    static constexpr int kShows = 400'000;
    const auto reported = app.run([](Phone& phone) {
        leaveNoFolderForTemporaryFiles();
        start();
        GorvanAdStatistics::getInstance();
        SQLiteManager::getInstance()->execute(
            "WITH RECURSIVE show(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM show LIMIT ?) INSERT INTO ad_show "
            "SELECT n, 1700000000 + n * 100 + random() % 50, n % 3, 'network', abs(random() % 9999) / 1000.0, 1, 0 "
            "FROM show",
            {kShows});
        const std::string patches = FileUtils::getInstance()->getWritablePath() + "qz_hot_update/ui";
        // Random bytes do not shrink, so this file alone would take up kMostBytes; the upload has
        // to go out all the same.
        std::string picture(ProgressSyncManager::kMostBytes, '\0');
        std::ranges::generate(picture, std::mt19937());
        fs::create_directories(patches);
        FileUtils::getInstance()->writeFile(patches + "/large.png", picture);
        manager().startSyncUploading(false, "", 0);
        support::tick();
        ASSERT_THAT(phone.java.calls("saveSnapshot"), SizeIs(1));
        Installation::report(base64Encode(asText(phone.java.calls("saveSnapshot")[0].back().as<Bytes>())));
    });
    ASSERT_THAT(reported, SizeIs(1));
    Installation other;
    other.run([&](Phone& phone) {
        start();
        download(phone, std::string(asText(base64Decode(reported[0].asString()))));
    });
    other.run([](Phone&) {
        leaveNoFolderForTemporaryFiles();
        start();
        EXPECT_EQ(progress(), kOld);
        auto* database = SQLiteManager::getInstance();
        EXPECT_EQ(database->getOneLineOneInt("SELECT MAX(id) FROM ad_show"), kShows);
        // Rows may be thinned out, but more than 80,000 of the 400,000 have to arrive, and the
        // newest one with them.
        EXPECT_GT(database->getOneLineOneInt("SELECT COUNT(*) FROM ad_show"), kShows / 5);
        // The index does not travel with the snapshot; GorvanAdStatistics makes it when it is
        // first asked for in this run.
        EXPECT_FALSE(database->indexIsExist("ad_show_type"));
        GorvanAdStatistics::getInstance();
        EXPECT_TRUE(database->indexIsExist("ad_show_type"));
    });
}

TEST_F(WholeSaves, ADownloadThatIsKilledOnTopOfAWaitingOneIsNotCommitted) {
    const std::string first = snapshotOf(kNew);
    const std::string second = snapshotOf(kNew + 1);
    app.run([&](Phone& phone) {
        start();
        download(phone, first);
        // Kills the second download while it brings its settings. The first was complete, but its
        // place is taken, so neither may be committed.
        phone.java.answerBy("wroteToUserDefaultFileSuccess", killsTheApp);
        download(phone, second);
    });
    EXPECT_EQ(progressAtNextStart(app), kOld);
}

TEST_F(WholeSaves, AFullDiskLeavesTheOldProgressOrTheNew) {
    const std::string snapshot = snapshotOf(kNew);
    const auto startOnFullDisk = [](Phone&) {
        fillDisk(0);
        start();
    };
    app.run(startOnFullDisk);
    EXPECT_EQ(progressAtNextStart(app), kOld) << "during the conversion";

    for (const rlim_t room : {0, 5000}) {
        app.run([&](Phone& phone) {
            start();
            fillDisk(room);
            download(phone, snapshot);
        });
        EXPECT_EQ(progressAtNextStart(app), kOld) << "during the download";
    }

    stage(snapshot);
    app.run(startOnFullDisk);
    EXPECT_EQ(progressAtNextStart(app), kNew) << "during the commit";
}
