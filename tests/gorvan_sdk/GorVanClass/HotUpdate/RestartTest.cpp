#include "engine/base/Codecs.h"
#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "tests/gorvan_sdk/GorVanClass/HotUpdate/UpdatingApp.h"

using namespace engine;
using namespace QZHotUpdate;
using namespace support;
using namespace testing;
using standin::Updates;

namespace {

// Lies directly in the update folder. One test below writes a damaged one there before the app
// starts.
constexpr char kLocalStateFile[] = "qz_hot_update_local_state.bin";

/// Files that change, stay, come and go from version to version; the twins share a download.
Updates::Files filesOf(const std::string& folder, int version) {
    // Repeats a word by doubling: "a1" with 13 doublings makes 2 * 8192 = 16,384 bytes, and
    // "twin1" with 16 makes 327,680. Contents of that length make a partly written file show.
    const auto content = [](const std::string& word, int doublings) {
        std::string text = word;
        while (doublings-- > 0)
            text += text;
        return text;
    };
    const std::string number = std::to_string(version);
    // Between two versions "stays" is the same, "only1" gives way to "only2", and the others keep
    // their name but change their contents.
    Updates::Files files{
        {folder + "/stays", "for ever"},
        {folder + "/deep/only" + number, number},
        {folder + "/twin1", content("twin" + number, 16)},
        {folder + "/deep/twin2", content("twin" + number, 16)},
    };
    for (const char letter : {'a', 'b', 'c'})
        files[folder + '/' + letter] = content(letter + number, 13);
    return files;
}

/// One patch of loose files and one in an archive.
void publish(int version) {
    // The files sit in a folder named like their patch, so the two patches never claim the same
    // file.
    updates().publishPatch("loose", version, filesOf("loose", version));
    updates().publishPatch("zipped", version, filesOf("zipped", version), Updates::Packing::Zipped);
}

// Each file of the newer version must hold either its new or its old contents in full, or be
// absent if the older version lacks it. Passing the same version twice demands exactly that
// version.
void expectWholeFilesOfEither(int older, int newer) {
    for (const char* folder : {"loose", "zipped"}) {
        const auto oldFiles = filesOf(folder, older);
        for (const auto& [name, content] : filesOf(folder, newer)) {
            const std::string found = contentOf(name);
            EXPECT_TRUE(found == content || found == (oldFiles.contains(name) ? oldFiles.at(name) : "")) << name;
        }
    }
}

/// A download under its own name, or a file that only a version in between had.
std::vector<std::string> straysAmong(const std::set<std::string>& files, int older, int newer) {
    std::vector<std::string> strays;
    for (const std::string& file : files) {
        // Drops the first folder, which belongs to the patch's storage: "loose/loose/a" becomes
        // "loose/a", whose own first part "loose" tells which patch to look in. A download still
        // under its id has no such part and matches nothing.
        const std::string name = file.substr(file.find('/') + 1);
        const auto isIn = [&](int version) { return filesOf(name.substr(0, name.find('/')), version).contains(name); };
        if (!file.starts_with("qz_hot_update_") && !isIn(older) && !isIn(newer))
            strays.push_back(file);
    }
    return strays;
}

/// In which a notice of the run says that it stands.
std::string phaseOf(const DownloadState& state) {
    // A single zip that has arrived but has not been unpacked yet.
    const auto isUnpacking = [](const PatchUpdateInfo& patch) {
        return patch.downloads_size() == 1 && patch.downloads(0).iszip() &&
               patch.downloads(0).stage() == ASSET_DOWNLOADED;
    };
    // A notice names the stage just reached, while the phase is the work that follows: once the
    // downloads are complete, the commit is next.
    switch (state.stage()) {
    case Start: return "tidying";
    case FetchListComplete: return std::ranges::any_of(state.patches(), isUnpacking) ? "unpacking" : "download";
    case DownloadResourcesComplete: return "commit";
    default: return "other";
    }
}

} // namespace

TEST(HotUpdateRestart, APatchHoldsFromTheStartEvenWithoutAServerOrInAnotherFolder) {
    Installation first;
    updates().publishPatch("ui/skin_", 1, {{"gray.txt", "patched"}});
    first.run([](Phone& phone) {
        UpdatingApp(phone).finishRun();
        // Reports the update folder relative to the data folder, because the second installation
        // has its data elsewhere.
        Installation::report(UpdatingApp::folder().substr(phone.java.dataFolder().size()));
    });

    Installation second;
    const std::string place = first.reports().at(0).asString();
    // `remove` deletes a folder only when it is empty, which frees the name for the rename. After
    // it, any absolute path that was stored would point to a place that no longer exists.
    std::filesystem::remove(second.dataFolder());
    std::filesystem::rename(first.dataFolder(), second.dataFolder());
    server().refuse("hot update");
    // Two starts, since the first might still work from leftovers that it then tidies away. The
    // patch must hold before any run has finished.
    for (int start = 0; start < 2; ++start) {
        second.run([](Phone& phone) {
            UpdatingApp app(phone);
            EXPECT_EQ(contentOf("gray.txt"), "patched");
        });
    }
    EXPECT_THAT(filesBelow(second.dataFolder() + place),
                UnorderedElementsAre("qz_hot_update_data.bin", kLocalStateFile, "ui/skin_/gray.txt"));
}

TEST(HotUpdateRestart, APatchFromBeforeTheSaveSpacesMovesIntoThem) {
    Installation installation;
    updates().publishPatch("ui", 1, {{"gray.txt", "patched"}});
    installation.run([](Phone& phone) {
        // With this file the first run keeps its patch outside the save spaces. The second run
        // lacks it, and so finds the patch in the old place.
        phone.assets.write("data_sync_config.json", "{}");
        UpdatingApp(phone).finishRun();
        EXPECT_THAT(UpdatingApp::folder(), Not(HasSubstr("_game_data")));
    });
    installation.run([](Phone& phone) {
        UpdatingApp app(phone);
        EXPECT_THAT(FileUtils::getInstance()->fullPath("gray.txt"), HasSubstr("_game_data/sync/"));
        EXPECT_TRUE(app.finishRun().success);
        // The file has to be moved, not downloaded again.
        EXPECT_THAT(server().requests("file"), IsEmpty());
    });
}

TEST(HotUpdateRestart, ACloudSaveBringsItsOwnPatchesAndValuesAndTheServerMakesUpTheRest) {
    const auto cloud = [] { return GorvanSDK::ProgressSyncManager::getInstance(); };
    updates().publishPatch("ui", 1, {{"gray.txt", "1"}});
    updates().publishValues("gift", {{"coins", "int", "500"}});
    const auto uploaded = Installation().run([&](Phone& phone) {
        UpdatingApp(phone).finishRun();
        // The gift made it 500. The 7 stands for what the player has left and has to survive the
        // trip to the other device.
        Settings::getInstance()->setInt("coins", 7);
        cloud()->startSyncUploading(false, "", 0);
        tick();
        // The snapshot is raw bytes, and base64 lets it travel in a report as text.
        Installation::report(base64Encode(asText(phone.java.calls("saveSnapshot").at(0).back().as<Bytes>())));
    });

    Installation second;
    updates().publishPatch("ui", 2, {{"gray.txt", "2"}});
    updates().publishPatch("fx", 1, {{"spark", "1"}});
    second.run([&](Phone& phone) {
        UpdatingApp(phone).finishRun();
        phone.java.answer("loadDefaultSnapshot", {});
        // The save is only fetched in this run. What is in use stays as it was, hence still "2"
        // and "1" below.
        cloud()->startSyncDownloading(GorvanSDK::SyncDownloadCommitType::AtNextStart);
        tick();
        GorvanPlatform::getInstance()->loadSnapshotCallback(
            {.success = true, .data = std::string(asText(base64Decode(uploaded.at(0).asString())))});
        tick();
        EXPECT_EQ(contentOf("gray.txt") + contentOf("spark"), "21");
    });
    second.run([](Phone& phone) {
        UpdatingApp app(phone);
        // The save brings version 1 of "ui" and knows nothing of "fx", whose file reads as empty.
        // One run later the server has made up for both.
        EXPECT_EQ(contentOf("gray.txt") + contentOf("spark"), "1");
        EXPECT_TRUE(app.finishRun().success);
        EXPECT_EQ(contentOf("gray.txt") + contentOf("spark"), "21");
        EXPECT_EQ(Settings::getInstance()->getInt("coins"), 7) << "the gift was taken on the other device";
    });
}

TEST(HotUpdateRestart, ValuesThatWereCommittedButNotAppliedAreWrittenByTheNextStart) {
    Installation installation;
    updates().publishValues("gift", {{"coins", "int", "500"}});
    installation.run([](Phone& phone) {
        UpdatingApp app(phone);
        // Ends the app between the commit and the writing of the values, so the next start is the
        // first that can write them.
        app.controller->stateObservers.append([](const DownloadState& state) {
            if (state.stage() == CommitComplete)
                Installation::killNow();
        });
        app.finishRun();
    });
    installation.run([](Phone& phone) {
        // Still 0 here, as the update has not started in this life. It is 500 as soon as the app
        // is up, before any run.
        EXPECT_EQ(Settings::getInstance()->getInt("coins"), 0);
        UpdatingApp app(phone);
        EXPECT_EQ(Settings::getInstance()->getInt("coins"), 500);
        // Marks the value as spent. If a later run or start applied the gift again, it would be
        // back at 500.
        Settings::getInstance()->setInt("coins", 1);
        EXPECT_TRUE(app.finishRun().success);
        EXPECT_TRUE(app.finishRun().success) << "such a start has two runs";
    });
    installation.run([](Phone& phone) {
        UpdatingApp(phone).finishRun();
        EXPECT_EQ(Settings::getInstance()->getInt("coins"), 1);
    });
}

TEST(HotUpdateRestart, ACommitThatWasCutLeavesTheOldVersionWholeFromTheStartOn) {
    Installation installation;
    updates().publishPatch("ui", 1, {{"gray.txt", "1"}, {"spark", "1"}});
    installation.run([](Phone& phone) {
        UpdatingApp app(phone);
        app.finishRun();
        app.run(); // Merges what the first has brought.
        // Version 2 no longer has "spark", so its commit must take that file away. The observer
        // uses the disappearance as the sign that the commit is under way.
        updates().publishPatch("ui", 2, {{"gray.txt", "2"}});
        app.controller->stateObservers.append([](const auto&) {
            if (contentOf("spark").empty())
                Installation::killNow();
        });
        app.run();
        // Reached only if the kill never came, in which case the rest of the test would prove
        // nothing.
        ADD_FAILURE() << "the file was never taken out";
    });
    installation.run([](Phone& phone) {
        // Sets the app up by hand, because the files have to be held before the SDK starts and its
        // first run begins.
        server().takeOverNetwork();
        Phone::configure("hot_update", "host", server().address());
        GorvanSDK::ProgressSyncManager::getInstance()->setEnable(true);
        const auto held = DataSave::holdSyncedFiles(); // So the first run cannot tidy up as yet.
        phone.startSdk();
        // Both files are back at version 1, including the one already taken out, although no run
        // has been able to repair anything.
        EXPECT_EQ(contentOf("gray.txt") + contentOf("spark"), "11");
    });
}

TEST(HotUpdateRestart, ADamagedOrForeignStateFileLeadsNowhereElse) {
    Installation installation;
    const std::string victim = FileUtils::getInstance()->makeTemporaryFolder();
    FileUtils::getInstance()->writeFile(victim + "/save", "progress");
    LocalState stored;
    stored.set_stateversion(7);
    // One ordinary name, one that would lead to the parent folder, and a last one that the cut is
    // meant to hit. All three point at a folder outside the app.
    for (const char* name : {"fine", "..", "cut"}) {
        LocalPatchInfo* patch = stored.add_patches();
        patch->set_patchname(name);
        patch->set_version(3);
        patch->set_mainpath(victim);
        patch->add_temppaths(victim);
        // Climbs far enough to reach the root from any likely depth and then descends into the
        // foreign folder, asking for it to be deleted.
        patch->add_needdeletetemppaths("___/../../../../../../../../../../../.." + victim);
    }
    const std::string bytes = stored.SerializeAsString();

    installation.run([&](Phone& phone) {
        FileUtils::getInstance()->createFolder(UpdatingApp::folder());
        // Nine bytes short, so the message cannot be parsed to its end, though the patches before
        // the cut can still be read.
        FileUtils::getInstance()->writeFile(UpdatingApp::folder() + kLocalStateFile, bytes.substr(0, bytes.size() - 9));
        internal::CaptureStderr();
        UpdatingApp app(phone);
        EXPECT_THAT(internal::GetCapturedStderr(), HasSubstr("Failed to parse hot update state.\n"));
        EXPECT_TRUE(app.finishRun().success);
        // The patch "fine" keeps its version 3, while ".." counts as version 0.
        EXPECT_THAT(app.controller->getCurrentHotUpdatePatchInfo(), StartsWith("fine:3_..:0"));
        EXPECT_EQ(app.controller->getCurrentLocalState().stateversion(), 1);
        // The foreign folder must not serve as a source of files either, so its "save" is not
        // found through the search paths.
        EXPECT_EQ(contentOf("save"), "");
    });
    EXPECT_EQ(contentOf(victim + "/save"), "progress");
}

// A notice comes right before the run's next work on a file, so a kill shortly after one falls into that work.
TEST(HotUpdateRestart, AfterAKillAtAnyMomentTheAppStartsAndOneRunBringsThePatchWhole) {
    // How many notices a run can be relied on to give in each phase. The kill waits for one of
    // them at random, so a number set too high would leave some rounds without a kill.
    const std::pair<std::string, int> noticesByPhase[] = {
        {"download", 10}, {"unpacking", 1}, {"commit", 16}, {"tidying", 1}};
    // The upper bound of the random delay between the notice and the kill.
    constexpr int kMostMicroseconds = 1500;
    Installation installation;
    publish(1);
    installation.run([](Phone& phone) { UpdatingApp(phone).finishRun(); });

    Random random(1);
    // Four rounds are the least that visits each phase once, since the phase is picked by the
    // round number modulo 4.
    const int kills = longRun(4, 200);
    for (int kill = 0; kill < kills && !HasFailure(); ++kill) {
        // Round 0 goes from version 1 to 2, and each later round builds on the version that the
        // round before has completed.
        const int version = kill + 2;
        const auto& [phase, notices] = noticesByPhase[kill % std::size(noticesByPhase)];
        int noticesLeft = random.between(1, notices);
        SCOPED_TRACE(phase + ", notice " + std::to_string(noticesLeft));
        publish(version);
        const auto reports = installation.runAndKill(random.below(kMostMicroseconds), [&, phase = phase](Phone& phone) {
            UpdatingApp app(phone);
            app.controller->stateObservers.append([&](const DownloadState& state) {
                // The count passes zero just once and then goes negative, so the kill is armed a
                // single time.
                if (phaseOf(state) == phase && --noticesLeft == 0) {
                    Installation::report("armed");
                    Installation::armKill();
                }
            });
            app.finishRun();
            app.run();
        });
        // Fails when the chosen notice never came, which would otherwise look like a round
        // survived.
        EXPECT_THAT(reports, ElementsAre("armed"));

        installation.run([&](Phone& phone) {
            UpdatingApp app(phone);
            // Right after the start either version will do, file by file, but none may be half
            // written. After one full run it has to be the new version throughout.
            expectWholeFilesOfEither(version - 1, version);
            EXPECT_TRUE(app.finishRun().success);
            EXPECT_EQ(app.state.lasterrormsg(), "");
            expectWholeFilesOfEither(version, version);
            // Files of the older version may still lie on disk here, but nothing older than that
            // and no download under its id.
            EXPECT_THAT(straysAmong(filesBelow(app.folder()), version - 1, version), IsEmpty());
            // The old version's own file must no longer be found by the app, even if it has not
            // been deleted yet.
            for (const std::string folder : {"loose", "zipped"})
                EXPECT_EQ(contentOf(folder + "/deep/only" + std::to_string(version - 1)), "");
        });
    }
}
