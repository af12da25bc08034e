/*
 * Packs the synced data four times while a started hot update is still moving its files, and
 * expects each archive to hold the whole patch, whichever stage the move has reached.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "tests/gorvan_sdk/GorVanClass/HotUpdate/UpdatingApp.h"

using namespace support;

namespace {

constexpr int kFiles = 200;

std::set<std::string> patchedFilesIn(const std::string& archive) {
    const std::string folder = engine::FileUtils::getInstance()->makeTemporaryFolder();
    // A false answer means that the archive could be unpacked.
    EXPECT_FALSE(gorvan::archive::unpackBytes(archive, folder));
    std::set<std::string> names;
    for (const std::filesystem::path path : filesBelow(folder))
        if (path.extension() == ".patched")
            names.insert(path.filename());
    return names;
}

} // namespace

TEST(SnapshotDuringUpdate, HoldsEveryFileThatTheUpdateIsMoving) {
    Phone phone;
    UpdatingApp app(phone);
    app.finishRun();
    for (int version = 1; version <= 3; ++version) {
        standin::Updates::Files files;
        // The contents run from 200 to 399, then 400 to 599, then 600 to 799, so no file of one
        // version equals a file of another.
        for (int number = 0; number < kFiles; ++number)
            files[std::to_string(number) + ".patched"] = std::to_string(version * kFiles + number);
        updates().publishPatch("ui", version, files);
        EXPECT_TRUE(app.run().success);

        app.controller->forceUpdate(); // Which begins by tidying what the last run has brought.
        for (int round = 0; round < 4; ++round)
            EXPECT_THAT(patchedFilesIn(DataSave::getInstance()->getSyncData().second), testing::SizeIs(kFiles));
        app.finishRun();
    }
}
