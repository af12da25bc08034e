/*
 * Checks that stored values outlive a damaged file and one that cannot be read. A new Store is
 * made for each access, so values have to come from disk.
 */
#include "java/standin/Store.h"

#include "engine/files/FileUtils.h"
#include "tests/support/engine/LogCapture.h"

#include <gtest/gtest.h>
#include <unistd.h>

using java::standin::Store;

TEST(JavaStore, KeepsItsValuesThroughADamagedFileAndAnUnreadableOne) {
    const auto* files = engine::FileUtils::getInstance();
    const std::string path = files->makeTemporaryFolder() + "/values.xml";
    const support::LogCapture log;
    Store(path).set("coins", 40);
    ASSERT_EQ(Store(path).number("coins"), 40);

    // Cuts off the last three bytes, which leaves the file incomplete.
    files->writeFile(path, files->readText(path).substr(0, files->fileSize(path) - 3));
    EXPECT_EQ(Store(path).number("coins"), 40);
    Store(path).set("lives", 3);

    files->rename(path, path + ".away");
    // A link to itself cannot be opened. A store that cannot read its file must not write a new
    // one in its place.
    ASSERT_EQ(symlink(path.c_str(), path.c_str()), 0);
    Store(path).set("coins", 0);
    EXPECT_FALSE(files->fileExists(path));

    files->rename(path + ".away", path);
    EXPECT_EQ(Store(path).number("coins"), 40);
    EXPECT_EQ(Store(path).number("lives"), 3);
}
