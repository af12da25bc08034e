/*
 * Tests the settings store on real files in a temporary folder, through restarts, kills, full
 * disks, damage and restored backups. The store is a singleton, so opening a folder again stands
 * in for a new start of the program. Three files matter: the settings file, the ".changes" journal
 * beside it that carries sets not yet saved, and the ".draft" that a save writes first. Tests
 * block, cut or replace one of these and then look at what the store answers and at what the disk
 * holds.
 */
#include "engine/files/Settings.h"

#include "engine/base/Clock.h"
#include "engine/base/Worker.h"
#include "engine/files/FileUtils.h"
#include "engine/files/KeyValueFile.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/FullDisk.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <climits>
#include <csignal>
#include <fstream>
#include <thread>

using namespace engine;

namespace {

struct SettingsStore : testing::Test {
    FileUtils* files = FileUtils::getInstance();
    Settings* settings = Settings::getInstance();
    std::string folder = files->makeTemporaryFolder();
    std::string path = folder + '/' + Settings::kFileName;

    // The singleton outlives each test, so a new folder for each is what keeps their values apart.
    SettingsStore() { settings->open(folder); }

    // Reads the file itself and goes round the store's memory, so that a value counts only once it
    // was saved. "(absent)" tells a missing key from an empty string.
    std::string onDisk(const std::string& key) const {
        const auto entries = keyValueFile::read(path).entries;
        return entries.contains(key) ? *entries.at(key) : "(absent)";
    }

    /// Stores "level" 40 and cuts the file's end off; answers what is left.
    std::string storeCutFile() const {
        settings->setInt("level", 40);
        settings->flushAndWait();
        // Three characters are enough to make the file count as damaged, while "level" is still
        // expected to come back as 40.
        const std::string cut = files->readText(path).substr(0, files->fileSize(path) - 3);
        files->writeFile(path, cut);
        return cut;
    }
};

} // namespace

TEST_F(SettingsStore, EveryKindOfValueComesBackExactly) {
    // The length has to be given because the text holds a NUL in its middle. The 23 are the
    // literal's 22 bytes and its terminator, so the string also ends in a NUL. It serves as key
    // and value, since both need the same escaping.
    const std::string awkward("  <a b=\"&\">\r\n\0\xff 保存", 23);
    settings->setString(awkward, awkward);
    settings->setString("plain", " <\"&'>  ");
    settings->setString("empty", "");
    settings->setInt("int", INT_MIN);
    settings->setFloat("float", 0.1f);
    settings->setDouble("double", 1.0 / 3);
    settings->setBool("off", false);
    settings->setInt("gone", 1);
    settings->remove("gone");
    // Nothing was flushed before this, so reopening must not lose the sets that were still
    // waiting.
    settings->open(folder);

    EXPECT_EQ(settings->getString(awkward), awkward);
    EXPECT_EQ(settings->getString("plain"), " <\"&'>  ");
    // A stored empty string is a value and must win over the default, whereas the removed "gone"
    // below must fall back to its default 7.
    EXPECT_EQ(settings->getString("empty", "default"), "");
    EXPECT_EQ(settings->getInt("int"), INT_MIN);
    // Compared with == on purpose: neither 0.1f nor 1.0 / 3 is a short decimal, so the stored text
    // needs enough digits to give back the same bits.
    EXPECT_EQ(settings->getFloat("float"), 0.1f);
    EXPECT_EQ(settings->getDouble("double"), 1.0 / 3);
    EXPECT_FALSE(settings->getBool("off", true));
    EXPECT_EQ(settings->getInt("gone", 7), 7);
}

TEST_F(SettingsStore, AValueReadsSensiblyAsAnotherType) {
    settings->setFloat("real", 12.7f);
    settings->setBool("on", true);
    settings->setString("text", "13");
    settings->setDouble("huge", 1e300);
    // A fraction is cut off, not rounded (12.7 gives 12), true counts as 1, text is parsed, and a
    // number beyond the range of int is clamped, as 1e300 is to INT_MAX.
    EXPECT_EQ(settings->getInt("real"), 12);
    EXPECT_EQ(settings->getInt("on"), 1);
    EXPECT_EQ(settings->getInt("text"), 13);
    EXPECT_TRUE(settings->getBool("text"));
    EXPECT_EQ(settings->getInt("huge"), INT_MAX);
}

TEST_F(SettingsStore, TheSetsOfSomeSecondsReachTheDiskTogetherAndUnasked) {
    // Time moves only by hand here. The sets come at seconds 0 to 9 and none is on disk by then.
    // At second 10 the file holds the 9, set just one second before, so later sets do not put the
    // save off.
    Clock::fix(0);
    for (int second = 0; second < 10; ++second) {
        settings->setInt("second", second);
        // With the workers idle, an absent value means that no save was due, not that one is still
        // running.
        Worker::waitUntilAllIdle();
        EXPECT_EQ(onDisk("second"), "(absent)") << second;
        Clock::advance(1);
    }
    Worker::waitUntilAllIdle();
    EXPECT_EQ(onDisk("second"), "9");
}

TEST_F(SettingsStore, TheFileIsWholeAtEveryMoment) {
    const support::LogCapture log;
    // A large value makes each save take longer, so the reader below has a better chance to meet
    // one in progress.
    settings->setString("big", std::string(200'000, 'x'));
    // Declared after the log, so at the end of the test the thread is stopped and joined before
    // the log goes away.
    std::jthread counter([&](std::stop_token stop) {
        for (int i = 0; !stop.stop_requested(); ++i) {
            settings->setInt("count", i);
            settings->flushAndWait();
        }
    });
    std::set<std::string> seen;
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    // Six different answers show that the reads went on across several saves. The deadline keeps a
    // store that saves nothing from hanging the test.
    while (seen.size() < 6 && std::chrono::steady_clock::now() < deadline)
        seen.insert(onDisk("count"));
    EXPECT_EQ(seen.size(), 6u);
    EXPECT_TRUE(log.lines().empty());
}

TEST(SettingsStoreDeathTest, AKillRightAfterASetLosesNothing) {
    const std::string folder = FileUtils::getInstance()->makeTemporaryFolder();
    Settings* settings = Settings::getInstance();
    // Runs in the child process of the death test. "gone" is flushed first, so that its removal,
    // too, has to be recovered from what was written after the flush. SIGKILL cannot be caught, so
    // no destructor or exit handler can help the store.
    const auto play = [&] {
        settings->open(folder);
        settings->setInt("gone", 1);
        settings->flushAndWait();
        settings->remove("gone");
        for (int level = 1; level <= 50; ++level)
            settings->setInt("level", level);
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(play(), testing::KilledBySignal(SIGKILL), "");

    // The parent has not opened this folder before, so all it finds comes from the files that the
    // killed child left.
    settings->open(folder);
    EXPECT_EQ(settings->getInt("level"), 50);
    EXPECT_FALSE(settings->contains("gone"));
}

TEST_F(SettingsStore, AFullDiskLosesNothingThatWasThere) {
    settings->setInt("coins", 5);
    settings->flushAndWait();

    // Writing past the file size limit raises SIGXFSZ, which ends the process by default. When it
    // is ignored, the write fails with an error instead, as the test needs.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit goes down to 20 bytes. The hard limit stays, because an ordinary process
    // could not raise it again.
    const rlimit tight{20, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    settings->setInt("coins", 6);
    settings->flushAndWait();
    // Only read here and checked later: the limit holds for all files of this process, which can
    // include the test's own output.
    const auto whileFull = onDisk("coins");
    setrlimit(RLIMIT_FSIZE, &before);

    EXPECT_EQ(whileFull, "5");
    // No new set comes before this flush, so the failed save must have stayed pending.
    settings->flushAndWait();
    EXPECT_EQ(onDisk("coins"), "6");
}

TEST_F(SettingsStore, AFailedSaveIsLoggedOnceAndItsSetsAreThereAtTheNextStart) {
    const support::LogCapture log;
    // A folder under the draft's name keeps the save from creating its file.
    files->createFolder(path + ".draft");
    settings->setInt("coins", 6);
    EXPECT_FALSE(settings->flushAndWait());
    EXPECT_FALSE(settings->flushAndWait());
    EXPECT_EQ(log.countOf("Cannot save " + path), 1);

    // No save succeeded, so the 6 can only come from the journal.
    settings->open(folder);
    EXPECT_EQ(settings->getInt("coins"), 6);
}

TEST_F(SettingsStore, FlushDoesNotWaitForADiskThatHangs) {
    const std::string draft = path + ".draft";
    ASSERT_EQ(mkfifo(draft.c_str(), 0600), 0); // Opening it blocks until somebody reads.
    settings->setInt("coins", 6);
    // The save now hangs in opening the pipe. A flush that waited for it would not return, as the
    // reader comes only below.
    settings->flush();

    const support::LogCapture log;
    std::ostringstream written;
    // Opening the pipe releases the save, and reading it to its end collects all that the save
    // wrote.
    written << std::ifstream(draft).rdbuf();
    EXPECT_NE(written.view().find("coins"), std::string::npos);
    EXPECT_TRUE(settings->flushAndWait());
}

TEST_F(SettingsStore, AfterAFullDiskNoKillBringsAnOlderValueBack) {
    Clock::fix(0);
    settings->setString("big", std::string(200'000, 'x')); // More than a pipe takes, so the save waits for this test.
    settings->setInt("level", 1);
    {
        // While the disk is full, the set of level 2 cannot be recorded in the usual way, which
        // leaves the older 1 as the value that might come back.
        const support::FullDisk full;
        settings->setInt("level", 2);
        Worker::waitUntilAllIdle();
    }
    const std::string draft = path + ".draft";
    ASSERT_EQ(mkfifo(draft.c_str(), 0600), 0);
    settings->flush();
    // Once the pipe is open the save starts writing, then stalls when the pipe is full. The
    // journal read next is therefore the one that a kill in the middle of the save would leave.
    std::ifstream save(draft);
    const std::string journal = files->readText(path + ".changes");
    const std::string file(std::istreambuf_iterator<char>(save), {});

    // A kill right before the new file takes its place, and right after.
    for (const std::string& found : {files->readText(path), file}) {
        // The same journal is laid beside the old file and beside the new one. It must bring the 2
        // to the former and must not put the 1 back over the latter.
        const std::string other = files->makeTemporaryFolder();
        files->writeFile(other + '/' + Settings::kFileName, found);
        files->writeFile(other + '/' + Settings::kFileName + ".changes", journal);
        settings->open(other);
        EXPECT_EQ(settings->getInt("level"), 2);
    }
}

TEST_F(SettingsStore, ASetMadeDuringASaveIsAlwaysInTheJournalOrTheFile) {
    // Half a million characters lengthen each save, so that more sets fall into one.
    settings->setString("big", std::string(500'000, 'x'));
    settings->flushAndWait();
    std::vector<std::string> keys;
    // Each round adds a key, so a new file size means a new save. Eight sizes show that the sets
    // were spread over several saves.
    std::set<size_t> savesSeen;
    while (savesSeen.size() < 8) {
        // The dot ends the key, so that a search for "key1." does not succeed on "key10.".
        keys.push_back("key" + std::to_string(keys.size()) + '.');
        settings->setBool(keys.back(), true);
        settings->flush();
        // Read in this order, a value that moves from the one to the other meanwhile is still found.
        const std::string journal = files->readText(path + ".changes");
        const std::string file = files->readText(path);
        // Drops the long run of x, which would otherwise be searched again for each key. This
        // needs the keys to stand behind "big" in the file.
        const std::string afterAKill = journal + file.substr(file.rfind("xxx"));
        for (const std::string& key : keys)
            ASSERT_NE(afterAKill.find(key), std::string::npos) << key;
        savesSeen.insert(file.size());
    }
}

TEST_F(SettingsStore, ARestoredFileIsNotOverwritten) {
    settings->setInt("level", 40);
    settings->prepareReload();
    const auto backup = files->readText(path);
    settings->reload();

    settings->setInt("level", 2);
    settings->prepareReload();
    EXPECT_EQ(onDisk("level"), "2");
    // This set falls between the preparation and the reload. Neither it nor the flush below may
    // write over the backup that has just been put in place.
    settings->setInt("meanwhile", 1);
    files->writeFile(path, backup);
    settings->flushAndWait();
    settings->reload();
    EXPECT_EQ(settings->getInt("level"), 40);
}

TEST_F(SettingsStore, AFailedRestoreLosesNothingThatTheDiskHadNoRoomFor) {
    // The value of 1000 characters makes the whole file larger than 500 bytes, while a journal
    // entry for "level" alone is far smaller.
    for (const rlim_t room : {0, 500}) { // None at all, or enough for the journal.
        settings->setString("big", std::string(1000, 'x'));
        settings->setInt("level", 1);
        settings->flushAndWait();
        const std::string backup = files->readText(path);
        // Without a replacement the restore has failed, and the 2 that found no room must survive.
        // With one, the backup's 1 must win over the 3. Opening the folder again checks that the
        // disk agrees with the memory.
        for (const bool isReplaced : {false, true}) {
            {
                const support::FullDisk full(room);
                settings->setInt("level", isReplaced ? 3 : 2);
                settings->prepareReload();
            }
            // The backup is written after the full disk has ended, since it would not fit before.
            if (isReplaced)
                files->writeFile(path, backup);
            settings->reload();
            EXPECT_EQ(settings->getInt("level"), isReplaced ? 1 : 2) << room;
            settings->open(folder);
            EXPECT_EQ(settings->getInt("level"), isReplaced ? 1 : 2) << room;
        }
    }
}

TEST_F(SettingsStore, EveryWholeEntrySurvivesDamageAnywhereElse) {
    // The keys differ by single bits, so that damage turns one into another.
    for (const std::string key : {"a", "c", "e"})
        settings->setString(key, " />" + key);
    settings->flushAndWait();
    const std::string good = files->readText(path);
    const std::string other = folder + "/other.xml";
    const support::LogCapture log;
    const auto check = [&](const std::string& file) {
        std::ofstream(other) << file;
        const auto entries = keyValueFile::read(other).entries;
        for (const std::string key : {"a", "c", "e"}) {
            const size_t start = good.find("<entry key=\"" + key);
            // Looks for the entry's whole line in the damaged text. Only when it is still there
            // must the value come back, and then exactly.
            if (file.find(good.substr(start, good.find('\n', start) - start)) != std::string::npos) {
                EXPECT_TRUE(entries.contains(key) && *entries.at(key) == " />" + key) << key << " of " << file;
            }
        }
    };
    for (size_t at = 0; at < good.size(); ++at) {
        std::string flipped = good;
        // Flipping this bit turns 'a' (0x61) into 'c' (0x63) and back. The damaged entry then
        // claims a key that an intact entry also has, and the intact one must win.
        flipped[at] ^= 2;
        check(flipped);
        if (at % 8 == 0)
            check(good.substr(0, at));
    }
}

TEST_F(SettingsStore, ADamagedFileIsKeptBesideTheNewOne) {
    const std::string cut = storeCutFile();
    const support::LogCapture log;
    settings->reload();
    settings->setInt("coins", 1);
    settings->flushAndWait();

    EXPECT_EQ(onDisk("level"), "40");
    EXPECT_EQ(log.countOf(path + " is damaged"), 1);
    // The copy's name is left open: exactly one file in the folder must hold the damaged bytes.
    const auto isTheCopy = [&](const std::string& file) { return files->readText(file) == cut; };
    EXPECT_EQ(std::ranges::count_if(files->listFolder(folder), isTheCopy), 1);
}

TEST_F(SettingsStore, ADamagedFileIsReplacedOnceTheDiskHasRoomForItsCopy) {
    const std::string cut = storeCutFile();
    const support::LogCapture log;
    settings->reload();
    {
        const support::FullDisk full;
        settings->setInt("coins", 1);
        // As long as the copy cannot be made, the save must fail and leave the damaged file byte
        // for byte as it is.
        EXPECT_FALSE(settings->flushAndWait());
        EXPECT_EQ(files->readText(path), cut);
    }
    EXPECT_TRUE(settings->flushAndWait());
    EXPECT_EQ(onDisk("level"), "40");
    EXPECT_EQ(onDisk("coins"), "1");
}

TEST_F(SettingsStore, AFolderInThePlaceOfAFileIsPutAside) {
    const support::LogCapture log;
    // Each path comes up twice. The second time its ".folder" name is taken by the first round, so
    // the number 2 is added.
    const struct {
        std::string file;
        const char* aside;
    } cases[] = {
        {path + ".changes", ".folder"}, {path, ".folder"}, {path + ".changes", ".folder2"}, {path, ".folder2"}};
    for (const auto& [file, aside] : cases) {
        settings->setInt("level", 40);
        settings->flushAndWait();
        files->removeFile(file);
        // The inner folder shows that the obstacle was moved with its contents, not emptied or
        // deleted.
        files->createFolder(file + "/inner");
        settings->open(folder);
        settings->setInt("coins", 5);
        EXPECT_TRUE(settings->flushAndWait());
        EXPECT_EQ(onDisk("coins"), "5");
        EXPECT_TRUE(files->folderExists(file + aside + "/inner"));
    }
}

TEST_F(SettingsStore, KnowsWhetherItsFileLostValues) {
    const support::LogCapture log;
    EXPECT_FALSE(settings->lostValues()) << "new";
    settings->open(folder);
    EXPECT_FALSE(settings->lostValues()) << "without a value";
    settings->setInt("level", 40);
    settings->flushAndWait();
    const std::string good = files->readText(path);
    EXPECT_TRUE(log.lines().empty());

    // An empty file counts as a loss too, as do one cut in the middle and one that lacks just its
    // last characters.
    for (const size_t length : {size_t{0}, good.size() / 2, good.size() - 3}) {
        files->writeFile(path, good.substr(0, length));
        settings->open(folder);
        EXPECT_TRUE(settings->lostValues()) << length;
    }
    // Unlike the new folder at the start, a missing file is a loss when something beside it shows
    // that there was a store.
    files->removeFile(path);
    settings->open(folder);
    EXPECT_TRUE(settings->lostValues()) << "missing";
    files->removeFile(path);
    files->removeFile(path + ".changes");
    files->writeFile(path + ".journal", "");
    settings->open(folder);
    EXPECT_TRUE(settings->lostValues()) << "missing, beside the journal of an earlier version";
    files->writeFile(path, good);
    settings->reload();
    EXPECT_FALSE(settings->lostValues()) << "restored";
}

TEST_F(SettingsStore, ARunThatCannotReadTheFileChangesNothing) {
    settings->setInt("level", 40);
    settings->flushAndWait();
    files->rename(path, path + ".away");
    ASSERT_EQ(symlink(path.c_str(), path.c_str()), 0); // Not even root can read a link to itself.
    const support::LogCapture log;
    settings->open(folder);
    // The set still works in memory for this run, but must reach neither the file nor the journal:
    // after the real file returns, the level is 40 again.
    settings->setInt("level", 1);
    EXPECT_FALSE(settings->flushAndWait());
    EXPECT_EQ(settings->getInt("level"), 1);
    EXPECT_FALSE(files->fileExists(path));
    EXPECT_EQ(log.countOf("cannot be read"), 1);

    files->rename(path + ".away", path);
    settings->open(folder);
    EXPECT_EQ(settings->getInt("level"), 40);
}

TEST_F(SettingsStore, AStoreWithADamagedFileGoesOnSaving) {
    const support::LogCapture log;
    settings->setInt("level", 40);
    settings->setString("name", "Zoë");
    settings->flushAndWait();
    const auto good = files->readText(path);
    Random random(3);
    for (int run = support::longRun(40, 2000); run > 0; --run) {
        // Odd runs damage the text, even runs put wild numbers into it. The fixed seed makes a
        // failure repeatable.
        files->writeFile(path, run % 2 ? support::damaged(good, random) : support::withWildNumbers(good, random));
        settings->reload();
        // Damage may have changed or removed the level, so its value is not checked. What counts
        // is that the store can save whatever it now holds.
        const int level = settings->getInt("level");
        settings->setInt("copy", level);
        settings->flushAndWait();
        EXPECT_EQ(onDisk("copy"), std::to_string(level));
    }
}
