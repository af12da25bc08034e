/*
 * Exercises the save spaces behind DataSave: values and documents in a synced and a local folder,
 * the move of old files into those folders, and the packing, loading and committing of the synced
 * part as one archive. Tests that need a restart run one Installation twice on the same data; the
 * others hold a Phone and stay within a single run. The first spaces() call of a run moves old
 * files if the configuration permits it, and getWritablePath then answers differently, so assets
 * and old files have to be in place before it.
 */
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/Utils.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace engine;
using namespace testing;
using support::Installation;
using support::Phone;
namespace fs = std::filesystem;

namespace {

const std::string kSynced = "_game_data/sync/document/vexel_data_default/";
const std::string kLocal = "_game_data/local/document/vexel_data_default/";

FileUtils& files() {
    return *FileUtils::getInstance();
}

// Stays at the platform's own folder after getWritablePath has moved on to the synced one, so a
// test can name both the old and the new place of a file.
std::string native(const std::string& path = {}) {
    return files().getNativeWritablePath() + path;
}

/// Each holds its own name.
void putOldFiles(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        files().createFolder(fs::path(native(name)).parent_path());
        files().writeFile(native(name), name);
    }
}

DataSave& spaces() {
    return *DataSave::getInstance();
}

struct SaveSpaces : Test {
    Phone phone;
};

} // namespace

// The second run can know these values only from storage. The key "long" is set in both groups of
// a space named "x", to 1LL << 40 and then to 7; a shared store would give back 7 for both.
TEST(SpaceValues, OutliveTheRunAndTheTwoGroupsNeverMeet) {
    Installation app;
    app.run([](Phone&) {
        DataSaveSpace* space = spaces().SyncSpace("x");
        EXPECT_EQ(spaces().SyncSpace("x"), space);
        space->setInt64ForKey("long", 1LL << 40);
        space->setFloatForKey("float", 0.1f);
        space->setVectorForKey("list", {"a", ""});
        space->setDataForKey("data", "ab");
        spaces().InsyncSpace("x")->setIntegerForKey("long", 7);
        spaces().convertKVString("old", "value");
    });
    app.run([](Phone&) {
        DataSaveSpace* space = spaces().SyncSpace("x");
        bool present = false;
        EXPECT_EQ(space->getInt64ForKey("long"), 1LL << 40);
        EXPECT_EQ(spaces().InsyncSpace("x")->getIntegerForKey("long"), 7);
        EXPECT_EQ(space->getFloatForKey("float"), 0.1f);
        EXPECT_THAT(space->getVectorForKey("list", {"fallback"}, &present), ElementsAre("a", ""));
        EXPECT_TRUE(present);
        // Data is stored as Base64 text: the two bytes of "ab" fill 16 bits, which become three
        // characters and one "=". The default of getDataForKey is decoded in the same way, so
        // "YWJj" comes back as "abc".
        EXPECT_EQ(space->getStringForKey("data"), "YWI=");
        EXPECT_EQ(space->getDataForKey("absent", "YWJj", &present), "abc");
        EXPECT_FALSE(present);
        // A default that is no proper Base64 throws: "YWI" lacks its padding, "Y===" leaves six
        // bits for a byte, and the other two hold a character outside the alphabet.
        for (const char* broken : {"YWI", "Y===", "YW*=", "YW I="})
            EXPECT_THROW(space->getDataForKey("absent", broken), std::invalid_argument) << broken;

        EXPECT_EQ(spaces().SyncSpace()->getStringForKey("old"), "value");
        EXPECT_THAT(spaces().SyncSpace()->getVectorForKey("__vexeldata__all_space__"),
                    ElementsAre("vexel_data_default", "x"));
        EXPECT_TRUE(fs::exists(native("_game_data/local/mmkv/x/_local_x")));

        EXPECT_TRUE(space->backupMMKV() && space->setDataForKey("data", "changed") && space->restoreMMKV());
        EXPECT_EQ(space->getDataForKey("data"), "ab");
    });
}

TEST_F(SaveSpaces, KeepDocuments) {
    putOldFiles({"_game_data/sync/document/x/found", "_game_data/sync/document/x/folder/deeper"});
    DataSaveSpace* space = spaces().SyncSpace("x");
    EXPECT_TRUE(space->persistFile("a", "12345"));
    EXPECT_FALSE(space->persistFile("no folder/a", "1"));
    std::vector<std::string> heard;
    // The reads are asked for without waiting for the write, yet must come after it: "b" already
    // reads as "later". A missing file is heard as an empty string.
    space->persistFile("b", "later", [&](bool written) { heard.push_back(written ? "written" : "failed"); });
    for (const char* name : {"b", "missing"})
        space->readFile(name, [&](const std::string& content) { heard.push_back(content); });
    support::tick();
    EXPECT_THAT(heard, ElementsAre("written", "later", ""));

    std::string content;
    // The offset comes before the length: 3 and 2 take "45" from "12345". Below, the failed
    // readFile leaves content alone, while asking for 4 bytes where 2 remain fails and leaves it 4
    // long.
    EXPECT_TRUE(space->readPartialFile("a", content, 3, 2));
    EXPECT_FALSE(space->readFile("missing", content));
    EXPECT_EQ(content, "45");
    EXPECT_FALSE(space->readPartialFile("a", content, 3, 4));
    EXPECT_THAT(content, SizeIs(4));
    EXPECT_TRUE(space->removeFile("a"));
    EXPECT_FALSE(space->removeFile("a"));
    EXPECT_THAT(space->listAllFiles(), ElementsAre("b", "found"));
}

TEST_F(SaveSpaces, OldFilesGoWhereTheConfigurationSays) {
    phone.assets.write("data_sync_config.json", R"({"enableOldDataConvert": true, "insyncExactFiles": ["a/exact"],
                                                    "insyncContainsFiles": ["logs/"]})");
    // An empty folder means that the file stays where it was. insyncExactFiles compares the whole
    // path, so "b/a/exact" is synced although it ends in "a/exact"; insyncContainsFiles needs just
    // a part of it, as "logs/" in "old logs/1.txt". A file that no rule names, such as
    // "database.db", is synced.
    const std::map<std::string, std::string> folderOf = {
        {"database.db", kSynced},   {"b/a/exact", kSynced}, {"a/exact", kLocal},
        {"old logs/1.txt", kLocal}, {"ads/TTCache/1", ""},
    };
    for (const auto& [name, folder] : folderOf)
        putOldFiles({name});
    spaces();
    for (const auto& [name, folder] : folderOf) {
        EXPECT_EQ(files().readText(native(folder + name)), name);
        EXPECT_EQ(fs::exists(native(name)), folder.empty()) << name;
    }
    EXPECT_EQ(files().getWritablePath(), native(kSynced));
    EXPECT_EQ(files().getInsyncPath(), native(kLocal));
    EXPECT_THAT((std::array{files().getSearchPaths()[0], files().getSearchPaths()[1]}),
                ElementsAre(native(kSynced), native(kLocal)));
}

TEST_F(SaveSpaces, NothingMovesOrSyncsUnlessTheConfigurationAllowsIt) {
    // The text "true" is not the boolean true and must not switch the move on.
    phone.assets.write("data_sync_config.json", R"({"enableOldDataConvert": "true"})");
    putOldFiles({"old"});
    EXPECT_EQ(spaces().getSyncData(), std::pair(false, std::string()));
    EXPECT_EQ(files().getWritablePath(), native());
    EXPECT_TRUE(fs::exists(native("old")));

    spaces().tryConvertOldData(spaces().syncConfig, true);
    EXPECT_EQ(files().readText(files().getWritablePath() + "old"), "old");
    EXPECT_TRUE(spaces().getSyncData().first);
}

TEST(Conversion, ThatFailsLeavesEveryFileInTheOldFolderAndIsTriedAgain) {
    std::vector<std::string> names = {"folder/file"};
    for (int number = 0; number < 20; ++number)
        names.push_back(std::to_string(number));
    const auto expectAllAtTheWritablePath = [&] {
        spaces();
        for (const std::string& name : names)
            EXPECT_EQ(files().readText(files().getWritablePath() + name), name);
    };
    // A folder that cannot be made, as on a full disk, and files that cannot be moved.
    for (const std::string obstacle : {"folder", "3/full", "12/full"}) {
        Installation app;
        app.run([&](Phone&) {
            putOldFiles(names);
            // A file named "folder" stands where a folder is needed; "3/full" makes a non-empty
            // folder where the file 3 has to go.
            putOldFiles({kSynced + obstacle});
            expectAllAtTheWritablePath();
            EXPECT_EQ(files().getWritablePath(), native());
            fs::remove(native(kSynced + obstacle));
        });
        app.run([&](Phone&) {
            expectAllAtTheWritablePath();
            EXPECT_EQ(files().getWritablePath(), native(kSynced));
        });
    }
}

TEST_F(SaveSpaces, ACommitBringsBackExactlyWhatWasPacked) {
    spaces().SyncSpace("x")->setIntegerForKey("level", 12);
    spaces().SyncSpace()->persistFile("kept", "then");
    const std::string archive = spaces().getSyncData().second;
    spaces().SyncSpace("x")->setIntegerForKey("level", 3);
    spaces().SyncSpace()->persistFile("later", "now");
    spaces().InsyncSpace()->setIntegerForKey("local", 1);

    const std::string leavesItsFolder = *gorvan::archive::pack({{"fine", ""}, {"../sync/document/x/a", "a"}});
    for (const std::string& bad : {std::string("no archive"), archive.substr(0, archive.size() / 2), leavesItsFolder}) {
        EXPECT_FALSE(spaces().loadSyncData(bad));
        EXPECT_FALSE(spaces().commitSyncData());
        EXPECT_EQ(spaces().SyncSpace("x")->getIntegerForKey("level"), 3);
    }
    // A second load replaces the first, so "abandoned" must not be among the files after the
    // commit.
    EXPECT_TRUE(spaces().loadSyncData(*gorvan::archive::pack({{"document/vexel_data_default/abandoned", ""}})));
    EXPECT_TRUE(spaces().loadSyncData(archive));
    EXPECT_EQ(spaces().SyncSpace("x")->getIntegerForKey("level"), 3);

    EXPECT_TRUE(spaces().commitSyncData());
    EXPECT_EQ(spaces().SyncSpace("x")->getIntegerForKey("level"), 12);
    EXPECT_THAT(spaces().SyncSpace()->listAllFiles(), ElementsAre("kept"));
    EXPECT_EQ(spaces().InsyncSpace()->getIntegerForKey("local"), 1);
    support::tick();
    EXPECT_THAT(files().listFolder(Utils::getRootDir()), ElementsAre(EndsWith("local/"), EndsWith("/sync/")));
}

TEST_F(SaveSpaces, TakeValuesAgainAfterACommitThatFails) {
    EXPECT_TRUE(spaces().loadSyncData(spaces().getSyncData().second));
    // Without the synced folder the commit fails; the spaces have to take values again afterwards
    // instead of staying closed for it.
    fs::remove_all(Utils::getSyncDir());
    EXPECT_FALSE(spaces().commitSyncData());
    EXPECT_TRUE(spaces().SyncSpace()->setIntegerForKey("level", 3));
}
