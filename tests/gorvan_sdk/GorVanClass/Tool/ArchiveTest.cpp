#include "engine/base/Codecs.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "tests/support/engine/AssetFolder.h"

#include <gmock/gmock.h>
#include <minizip/zip.h>

#include <filesystem>

using namespace engine;
using namespace testing;

namespace {

/// Stored without compression; each file holds the text "contents".
std::string archiveOf(const std::vector<std::string>& names) {
    const std::string path = FileUtils::getInstance()->makeTemporaryFolder() + "/made.zip";
    zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    for (const std::string& name : names) {
        zipOpenNewFileInZip(zip, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, 0, 0);
        zipWriteInFileInZip(zip, "contents", name.ends_with('/') ? 0 : 8);
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);
    return FileUtils::getInstance()->readText(path);
}

struct Archive : Test {
    FileUtils& files = *FileUtils::getInstance();
    const std::string folder = files.getWritablePath();
    support::AssetFolder assets;
};

} // namespace

TEST_F(Archive, IsUnpackedIntoItsFolderAndDeleted) {
    const auto workingFolder = std::filesystem::current_path();
    assets.write("ad.zip", archiveOf({"icons/", "icons/a.png", "unlisted/b.png", "top.txt"}));
    ASSERT_TRUE(GorvanTool::loadZIP("ad.zip", ""));
    EXPECT_EQ(files.readText(folder + "icons/a.png") + files.readText(folder + "unlisted/b.png"), "contentscontents");
    EXPECT_THAT(GorvanTool::getFilePathVector(folder), ElementsAre("top.txt"));
    EXPECT_THAT(GorvanTool::getFilePathVector(folder + "missing"), IsEmpty());
    EXPECT_EQ(std::filesystem::current_path(), workingFolder);
}

TEST_F(Archive, OneThatIsDamagedOrReachesOutIsRefused) {
    std::string flipped = archiveOf({"a"});
    flipped[flipped.find("contents")] = 'C';
    const std::string outside = folder + "outside";
    files.createFolder(folder + "ads");
    for (const std::string& archive : {archiveOf({"../outside"}), archiveOf({"a/../../outside"}), archiveOf({outside}),
                                       archiveOf({std::string(2000, 'n')}), flipped, flipped.substr(0, 40)}) {
        files.writeFile(folder + "ads/ad.zip", archive);
        EXPECT_FALSE(GorvanTool::unCompress(folder + "ads/ad.zip", ""));
        EXPECT_FALSE(files.fileExists(outside));
    }
    EXPECT_FALSE(GorvanTool::loadZIP("missing.zip", ""));
}

TEST_F(Archive, ALockedOneOpensOnlyWithItsPassword) {
    // Made by `zip -X -P sesame`: "stored" holds "contents", "deflated" forty times "ab".
    const Bytes locked = base64Decode(
        "UEsDBAoACQAAADxmml13Efq0FAAAAAgAAAAGAAAAc3RvcmVkkoUkXUgzVWjCVbc//nOWczfRCpBQSwcIdxH6tBQAAAAIAAAAUEsDBBQACQAI"
        "ADxmml1gDAFQEwAAAFAAAAAIAAAAZGVmbGF0ZWTLagCXr24dQV0FBIRqJ9usrEeyUEsHCGAMAVATAAAAUAAAAFBLAQIeAwoACQAAADxmml13"
        "Efq0FAAAAAgAAAAGAAAAAAAAAAEAAACkgQAAAABzdG9yZWRQSwECHgMUAAkACAA8ZppdYAwBUBMAAABQAAAACAAAAAAAAAABAAAApIFIAAAA"
        "ZGVmbGF0ZWRQSwUGAAAAAAIAAgBqAAAAkQAAAAAA");
    assets.write("ad.zip", asText(locked));
    EXPECT_FALSE(GorvanTool::loadZIP("ad.zip", ""));
    EXPECT_FALSE(GorvanTool::loadZIP("ad.zip", "barley"));
    EXPECT_FALSE(files.fileExists(folder + "stored"));
    EXPECT_TRUE(GorvanTool::loadZIP("ad.zip", "sesame"));
    EXPECT_EQ(files.readText(folder + "stored"), "contents");
    EXPECT_THAT(files.readText(folder + "deflated"), MatchesRegex("(ab){40}"));
}
