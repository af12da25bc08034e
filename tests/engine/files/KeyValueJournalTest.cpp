/*
 * Checks that a journal of changes survives cuts, flipped bits and an older form of its file. Each
 * test writes groups of changes through restart, which opens a new journal, replays it and only
 * then appends, so its result shows the state before the new groups. Tests damage the file between
 * restarts and compare what the next one finds. The replayed contents stay in the fixture, where
 * the flag for lost values can be read afterwards.
 */
#include "engine/files/KeyValueJournal.h"

#include "engine/files/FileUtils.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;

namespace {

struct Journal : Test {
    using Texts = std::map<std::string, std::string>;

    const FileUtils* files = FileUtils::getInstance();
    const std::string store = files->makeTemporaryFolder() + "/store";
    const std::string path = store + ".changes";

    /// What a start finds; then these changes are appended, each group as one.
    Texts restart(const std::vector<Texts>& groups = {}) {
        KeyValueJournal journal;
        contents = {};
        journal.open(store);
        journal.replayOnto(contents);
        for (const Texts& group : groups) {
            std::vector<KeyValueJournal::Change> changes;
            // A null text stands for a removal. The others point into the group, which outlives
            // the append.
            for (const auto& [key, text] : group)
                changes.push_back({key, text == "removed" ? nullptr : &text});
            EXPECT_TRUE(journal.append(changes));
        }
        Texts found;
        for (const auto& [key, text] : contents.entries)
            found[key] = *text;
        return found;
    }

    keyValueFile::Contents contents;
};

} // namespace

TEST_F(Journal, CutAtAnyByteItKeepsEachGroupWholeOrNotAtAllAndTakesTheNext) {
    restart({{{"a", "1"}, {"gone", "1"}}});
    const size_t firstLength = files->readText(path).size();
    restart({{{"b", "2"}, {"c", "3"}, {"gone", "removed"}}});
    const std::string both = files->readText(path);
    EXPECT_EQ(restart(), (Texts{{"a", "1"}, {"b", "2"}, {"c", "3"}}));
    // Each length cuts into the second group, so all of it must vanish, its removal of "gone"
    // included. The group appended next has to be readable in spite of the torn rest before it.
    for (size_t length = firstLength; length < both.size(); ++length) {
        files->writeFile(path, both.substr(0, length));
        restart({{{"d", "4"}}});
        ASSERT_EQ(restart(), (Texts{{"a", "1"}, {"gone", "1"}, {"d", "4"}})) << length;
        EXPECT_FALSE(contents.lostValues) << "a kill is no damage";
    }
}

TEST_F(Journal, AFlippedBitCostsOnlyTheGroupThatItIsIn) {
    const std::vector<Texts> groups{{{"a", "1"}, {"b", "2"}}, {{"c", ""}, {"d", "4"}}, {{"e", "5"}}, {{"f", "6"}}};
    std::vector<size_t> ends;
    for (const Texts& group : groups) {
        restart({group});
        ends.push_back(files->readText(path).size());
    }
    const std::string whole = files->readText(path);
    // Flips stop at the end of the third group, so an intact group always follows the damage.
    for (size_t bit = 0; bit < 8 * ends.at(2); ++bit) {
        std::string damaged = whole;
        damaged[bit / 8] = static_cast<char>(damaged[bit / 8] ^ 1 << bit % 8);
        files->writeFile(path, damaged);
        Texts expected;
        for (size_t group = 0; group < groups.size(); ++group) {
            // Byte positions from ends[group - 1] up to but not including ends[group] belong to a
            // group. It is expected only if the flipped byte lies outside them; the keys differ
            // between groups, so no group hides the loss of another.
            if (bit / 8 >= ends[group] || (group > 0 && bit / 8 < ends[group - 1]))
                expected.insert(groups[group].begin(), groups[group].end());
        }
        const support::LogCapture log;
        ASSERT_EQ(restart(), expected) << bit;
        EXPECT_TRUE(contents.lostValues);
        EXPECT_EQ(log.countOf("is damaged"), 1);
    }
}

TEST_F(Journal, ReadsTheFormWithoutChecksumsUntilTheStoreIsSaved) {
    using namespace std::string_literals;
    const auto earlier = [](const std::string& key, const std::string& textSize, const std::string& text) {
        // The suffix keeps the zero bytes, which fill the key's size up to four bytes, lowest
        // first.
        return "1KVJ"s + static_cast<char>(key.size()) + "\0\0\0"s + textSize + key + text;
    };
    // The size of all ones marks a removal, so "a" disappears. The record for "c" promises two
    // bytes but has one, so it is dropped as cut, and "b" alone remains.
    files->writeFile(store + ".journal", earlier("a", "\1\0\0\0"s, "1") + earlier("b", "\2\0\0\0"s, "22") +
                                             earlier("a", "\xff\xff\xff\xff", "") + earlier("c", "\2\0\0\0"s, "3"));
    EXPECT_EQ(restart({{{"b", "new"}}}), (Texts{{"b", "22"}}));
    // The new change is replayed after the older file and wins over its "22".
    EXPECT_EQ(restart(), (Texts{{"b", "new"}}));
    KeyValueJournal journal;
    journal.open(store);
    EXPECT_FALSE(journal.isEmpty());
    // Clearing must cover the older file as well, or "22" would come back at the next start.
    journal.clear();
    EXPECT_EQ(restart(), Texts());
}
