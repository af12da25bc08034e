#include "engine/files/KeyValueJournal.h"

#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(KeyValueJournal, ARecordCutAtAnyByteIsDroppedAndTheNextOneCounts) {
    FileUtils* files = FileUtils::getInstance();
    const std::string store = files->makeTemporaryFolder() + "/store";
    const std::string text = "text";
    const auto reopen = [&](const char* appended) {
        KeyValueJournal journal;
        keyValueFile::Contents contents;
        journal.open(store);
        journal.replayOnto(contents);
        journal.append(appended, &text);
        return contents.entries;
    };
    reopen("whole");
    const size_t firstLength = files->readText(store + ".journal").size();
    reopen("cut");
    const std::string both = files->readText(store + ".journal");
    ASSERT_GT(both.size(), firstLength);

    for (size_t length = firstLength; length < both.size(); ++length) {
        files->writeFile(store + ".journal", both.substr(0, length));
        reopen("next");
        const keyValueFile::Entries entries = reopen("unread");
        EXPECT_TRUE(entries.size() == 2 && entries.contains("whole") && entries.contains("next")) << length;
    }
}
