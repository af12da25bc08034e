/*
 * Tests the key-value store against its file: what was set must outlast a reopen, damage, a killed
 * process, a full disk or a replaced folder. The fixture keeps one store open in a temporary
 * folder, and reopen makes the next read come from the file. Tests of damage take the raw bytes
 * with fileContents, change them and open them through openCopy as a second store, which leaves
 * the first one undisturbed.
 */
#include "engine/files/FileUtils.h"
#include "runtimes/store/MMKV.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <zlib.h>

#include <csignal>
#include <cstring>
#include <fstream>
#include <thread>

using namespace std::string_literals;
using namespace testing;

namespace {

struct MappedStore : Test {
    engine::FileUtils* files = engine::FileUtils::getInstance();
    const std::string root = files->makeTemporaryFolder();
    const std::string folder = root + "/new/space";
    MMKV* store = MMKV::mmkvWithID("id", folder);

    // Without the close, mmkvWithID would hand back the store that is already open, and the file
    // would not be read again.
    void reopen(const std::string& cryptKey = {}) {
        store->close();
        store = MMKV::mmkvWithID("id", folder, cryptKey);
    }

    /// A second store whose file has these bytes.
    MMKV* openCopy(const std::string& contents) const {
        MMKV::mmkvWithID("copy", root)->close();
        // The stream is a temporary, so it is flushed and closed at the end of this statement,
        // before the store opens the file.
        std::ofstream(root + "/copy", std::ios::binary) << contents;
        return MMKV::mmkvWithID("copy", root);
    }

    std::string fileContents() const {
        std::ifstream file(folder + "/id", std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    static std::string textOf(const MMKV* from, const std::string& key) {
        std::string text = "absent";
        from->getString(key, text);
        return text;
    }
};

} // namespace

TEST_F(MappedStore, EveryTypeComesBackAfterCompactionsWithAndWithoutACryptKey) {
    const std::vector<std::string> list{"泡", "", "a\0b"s, std::string(100'000, 'x')};
    for (const std::string cryptKey : {"", "secret"}) {
        // The round with a crypt key must not start from the file that the round without one left
        // behind.
        files->removeFolder(folder);
        reopen(cryptKey);
        store->set("bool", true);
        store->set("uint", UINT32_MAX);
        store->set("long", INT64_MIN);
        store->set("float", 0.1f);
        store->set("text", "plain words");
        store->set("gone", 1);
        // A hundred lists of over 100,000 bytes make more than 10 MB, so the file stays below 2
        // MiB only if old values are dropped from it.
        for (int round = 0; round < 100; ++round)
            ASSERT_TRUE(store->set("list", list) && store->set("round", -round));
        store->removeValueForKey("gone");
        EXPECT_LT(files->fileSize(folder + "/id"), 2 << 20);
        reopen(cryptKey);

        std::vector<std::string> texts;
        EXPECT_TRUE(store->getVector("list", texts) && texts == list);
        EXPECT_TRUE(store->getBool("bool"));
        EXPECT_EQ(store->getUInt32("uint"), UINT32_MAX);
        EXPECT_EQ(store->getInt64("long"), INT64_MIN);
        EXPECT_EQ(store->getInt32("round"), -99);
        EXPECT_EQ(store->getFloat("float"), 0.1f);
        EXPECT_EQ(textOf(store, "text"), "plain words");
        EXPECT_FALSE(store->containsKey("gone"));
        // Starts as true, so that false can only come from the call: a text read as a number
        // counts as not there.
        bool present = true;
        EXPECT_EQ(store->getInt32("text", 7, &present), 7);
        EXPECT_FALSE(present);
        EXPECT_EQ(fileContents().find("plain words") != std::string::npos, cryptKey.empty());
    }
}

TEST_F(MappedStore, AnIdAndAFolderNameOneStore) {
    MMKV::initializeMMKV(folder + "/");
    EXPECT_EQ(MMKV::mmkvWithID("id"), store);
    MMKV::initializeMMKV(root);
    EXPECT_NE(MMKV::mmkvWithID("id"), store);
    EXPECT_EQ(MMKV::mmkvWithID("../id"), nullptr);
    store->close();
    EXPECT_FALSE(store->set("key", 1));
}

TEST_F(MappedStore, OtherPhonesReadItsFile) {
    store->set("key", "a text that is longer than eight bytes");
    const std::string file = fileContents();
    const auto numberAt = [&](std::size_t place) {
        std::uint32_t number;
        std::memcpy(&number, &file.at(place), sizeof number);
        return number;
    };
    // A record begins with its checksum in bytes 0 to 3, then the key length 3, the value length
    // 38 and one more byte. Key and value follow from byte 13, 3 + 38 = 41 bytes. The checksum
    // covers all that comes after it: 4 + 4 + 1 + 41 = 50.
    EXPECT_EQ(std::tuple(numberAt(4), numberAt(8), file.at(12)), std::tuple(3u, 38u, 3));
    EXPECT_EQ(file.substr(13, 41), "keya text that is longer than eight bytes");
    EXPECT_EQ(numberAt(0), crc32(0, reinterpret_cast<const Bytef*>(&file[4]), 50));
}

TEST_F(MappedStore, AFileCutOrDamagedAtAnyByteKeepsEveryWholeRecord) {
    std::vector<std::size_t> ends;
    for (const std::string key : {"a", "b", "c"}) {
        store->set(key, key + " value");
        // Zeros fill the file behind its records, so the last other byte ends the newest one. This
        // needs values that don't end in a zero.
        ends.push_back(fileContents().find_last_not_of('\0') + 1);
    }
    const std::string whole = fileContents();
    // Record a is 13 + 1 + 7 = 21 bytes long. A flip at byte 20 costs a alone, while a cut there
    // costs all three; at 21 a is whole either way.
    for (std::size_t place = 0; place <= ends.back(); ++place) {
        std::string damaged = whole;
        damaged[place] ^= 0x40;
        for (const auto& contents : {whole.substr(0, place), damaged}) {
            const support::LogCapture log;
            // Sets after the damage and then reopens, since a record added in the wrong place
            // would be lost or hide others.
            ASSERT_TRUE(openCopy(contents)->set("d", "d value"));
            MMKV::mmkvWithID("copy", root)->close();
            const MMKV* copy = MMKV::mmkvWithID("copy", root);
            EXPECT_EQ(textOf(copy, "d"), "d value");
            for (std::size_t record = 0; record < ends.size(); ++record) {
                const std::string key(1, static_cast<char>('a' + record));
                // True for a record that starts after the flipped byte. A cut leaves nothing
                // there, hence the comparison with damaged.
                const bool isBehind = record > 0 && place < ends[record - 1] && contents == damaged;
                ASSERT_EQ(textOf(copy, key), ends[record] <= place || isBehind ? key + " value" : "absent") << place;
            }
        }
    }
}

TEST_F(MappedStore, DamageCostsNoMoreThanItsRecordWhateverLiesRoundIt) {
    store->set("first", "value");
    const std::size_t listStart = fileContents().find_last_not_of('\0') + 1;
    store->set("list", std::vector<std::string>(30'000, "a")); // Much of it looks like the start of a record.
    const std::size_t listEnd = fileContents().find_last_not_of('\0') + 1;
    for (int i = 0; i < 20; ++i)
        store->set(std::to_string(i), "value");
    const std::string whole = fileContents();

    std::string flipped = whole;
    // Byte 5 lies in the key length: 4 becomes 260, and the header no longer tells where the next
    // record starts.
    flipped[listStart + 5] ^= 1;
    std::string blank = whole;
    // Blanked bytes look like the unused end of the file, but a reader that stopped here would
    // miss the 20 records behind.
    std::fill_n(blank.begin() + static_cast<std::ptrdiff_t>(listStart), listEnd - listStart, '\0');
    for (const auto& damaged : {flipped, blank}) {
        const support::LogCapture log;
        const MMKV* copy = openCopy(damaged);
        EXPECT_EQ(log.countOf("copy is damaged"), 1);
        EXPECT_EQ(textOf(copy, "first"), "value");
        EXPECT_FALSE(copy->containsKey("list"));
        for (int i = 0; i < 20; ++i)
            EXPECT_EQ(textOf(copy, std::to_string(i)), "value") << i;
    }
}

TEST_F(MappedStore, ASetSurvivesAKill) {
    store->close();
    // Runs in a child process, which opens the store for itself. SIGKILL can't be caught, so no
    // destructor or flush helps: what set has done by then must be enough.
    const auto setAndDie = [&] {
        reopen();
        for (int count = 1; count <= 5000; ++count)
            store->set("count", count);
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(setAndDie(), KilledBySignal(SIGKILL), "");
    reopen();
    EXPECT_EQ(store->getInt32("count"), 5000);
}

TEST_F(MappedStore, ACopyTakenWhileAnotherThreadWritesHoldsAllThatWasSetBefore) {
    // A copy may catch a half-written record, which must not cost the finished round before it.
    // The thread is stopped and joined when the test ends, before the fixture goes.
    const std::jthread writer([this](std::stop_token stop) {
        for (int count = 0; !stop.stop_requested(); ++count)
            store->set("busy", count);
    });
    for (int round = 1; round <= 30; ++round) {
        store->set("round", round);
        EXPECT_EQ(openCopy(fileContents())->getInt32("round"), round);
    }
}

TEST_F(MappedStore, AFullDiskRefusesTheSetAndKeepsTheRest) {
    store->set("key", "old");
    const support::LogCapture log;
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small{50'000, usual.rlim_max};
    std::signal(SIGXFSZ, SIG_IGN); // Comes with this way of filling the disk only.
    setrlimit(RLIMIT_FSIZE, &small);
    const bool stored = store->set("key", std::string(100'000, 'x'));
    // The limit holds for the whole process, so it is lifted before the checks write any output.
    setrlimit(RLIMIT_FSIZE, &usual);

    EXPECT_FALSE(stored);
    EXPECT_EQ(log.countOf("Cannot write the store"), 1);
    EXPECT_THAT(files->listFolder(folder), ElementsAre(folder + "/id"));
    EXPECT_TRUE(store->set("other", 1));
    reopen();
    EXPECT_EQ(textOf(store, "key"), "old");
}

TEST_F(MappedStore, ARestoreShowsInTheOpenStore) {
    const std::string backup = folder + "/backup";
    store->set("key", "saved");
    EXPECT_FALSE(MMKV::restoreOneFromDirectory("id", backup, folder));
    ASSERT_TRUE(MMKV::backupOneToDirectory("id", backup, folder));
    store->set("key", "later");
    store->set("new", 1);
    // The store isn't reopened: the same pointer must show the restored values and still take new
    // ones.
    ASSERT_TRUE(MMKV::restoreOneFromDirectory("id", backup, folder));
    EXPECT_EQ(textOf(store, "key"), "saved");
    EXPECT_FALSE(store->containsKey("new"));
    EXPECT_TRUE(store->set("new", 2) && store->sync());
}

TEST_F(MappedStore, AStoreWhoseFolderWasReplacedLeavesTheNewOneAlone) {
    store->set("key", "from the cloud");
    const std::string incoming = fileContents();
    files->rename(folder, root + "/old");
    files->createFolder(folder);
    files->writeFile(folder + "/id", incoming);
    // The open store's file has moved to the old folder. Texts this long need a larger file, and a
    // store that grew by path would write over the new one.
    store->set("key", std::string(100'000, 'x'));
    files->removeFolder(root + "/old");
    store->set("key", std::string(2'000'000, 'x'));
    reopen();
    EXPECT_EQ(textOf(store, "key"), "from the cloud");
}
