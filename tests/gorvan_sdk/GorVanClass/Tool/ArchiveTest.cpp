/*
 * Checks how ZIP archives are packed and unpacked, through GorvanTool with files and through
 * gorvan::archive with bytes in memory. Valid archives have to arrive complete in the writable
 * folder, while damaged, locked, oversized or escaping ones must be refused without leaving files
 * where they do not belong. unpackBytes() returns an error or nothing, so a true result means
 * failure there, whereas loadZIP() and unCompress() return true for success.
 */
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

#include "engine/base/Codecs.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "tests/support/engine/AssetFolder.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using namespace engine;
using namespace testing;

namespace {

/// Each file holds the text "contents", which is too short to be compressed.
std::string archiveOf(const std::vector<std::string>& names) {
    std::map<std::string, std::string> entries;
    for (const std::string& name : names)
        entries[name] = "contents";
    return *gorvan::archive::pack(entries);
}

struct Archive : Test {
    FileUtils& files = *FileUtils::getInstance();
    const std::string folder = files.getWritablePath();
    support::AssetFolder assets;
};

} // namespace

TEST_F(Archive, IsUnpackedIntoItsFolderAndDeleted) {
    const auto workingFolder = std::filesystem::current_path();
    // "unlisted/" has no entry of its own, so its folder must be created for the file in it.
    assets.write("ad.zip", archiveOf({"icons/", "icons/a.png", "unlisted/b.png", "top.txt"}));
    ASSERT_TRUE(GorvanTool::loadZIP("ad.zip", ""));
    EXPECT_EQ(files.readText(folder + "icons/a.png") + files.readText(folder + "unlisted/b.png"), "contentscontents");
    // The listing covers files directly in the folder, so "top.txt" alone also proves that the
    // copy of the archive is gone.
    EXPECT_THAT(GorvanTool::getFilePathVector(folder), ElementsAre("top.txt"));
    EXPECT_THAT(GorvanTool::getFilePathVector(folder + "missing"), IsEmpty());
    EXPECT_EQ(std::filesystem::current_path(), workingFolder);
}

TEST_F(Archive, OneThatIsDamagedOrReachesOutIsRefused) {
    std::string flipped = archiveOf({"a"});
    // The content is stored uncompressed, so it can be found and altered in the archive; its
    // checksum then no longer fits.
    flipped[flipped.find("contents")] = 'C';
    const std::string outside = folder + "outside";
    files.createFolder(folder + "ads");
    // Unpacking starts in "ads", from where the first three names all lead to `outside`: by a
    // parent step, by a detour through "a", and as an absolute path. The others have a name of
    // 2000 characters, altered content, and an end cut off together with the directory.
    for (const std::string& archive : {archiveOf({"../outside"}), archiveOf({"a/../../outside"}), archiveOf({outside}),
                                       archiveOf({std::string(2000, 'n')}), flipped, flipped.substr(0, 40)}) {
        files.writeFile(folder + "ads/ad.zip", archive);
        EXPECT_FALSE(GorvanTool::unCompress(folder + "ads/ad.zip", ""));
        EXPECT_FALSE(files.fileExists(outside));
    }
    EXPECT_FALSE(GorvanTool::loadZIP("missing.zip", ""));
}

// One entry is stored and one deflated, so decryption is tested with both methods. The failing
// attempts come first, while the folder is still empty, to show that they write nothing.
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

TEST_F(Archive, WritesNothingOfOneThatBreaksTheRules) {
    using gorvan::archive::Rules;
    // The contents have 5 + 100,000 bytes, so a limit of 100,004 is one too low. Limits and names
    // are checked before the output folder is created.
    const std::string bomb = *gorvan::archive::pack({{"a", "first"}, {"b", std::string(100'000, 'b')}});
    for (const Rules& rules : {Rules{.mostBytes = 100'004}, Rules{.mostEntries = 1},
                               Rules{.allows = [](const std::string& name) { return name != "b"; }}}) {
        EXPECT_TRUE(gorvan::archive::unpackBytes(bomb, folder + "out", rules));
        EXPECT_FALSE(files.folderExists(folder + "out"));
    }

    // The same, claiming in its directory that "b" has 160 bytes.
    std::string liar = bomb;
    // In a directory entry the unpacked size starts at byte 24, lowest byte first, and the last
    // entry is that of "b". Clearing bytes 25 and 26 turns 100,000, or 0x186A0, into 0xA0, which
    // is 160.
    liar.replace(liar.rfind("PK\1\2") + 25, 2, 2, '\0');
    // The claimed 5 + 160 bytes pass the first check, so the limit has to hold again during
    // unpacking. By then "a" may have been written, but "b" must not remain.
    EXPECT_TRUE(gorvan::archive::unpackBytes(liar, folder + "out", {.mostBytes = 1000}));
    EXPECT_THAT(GorvanTool::getFilePathVector(folder + "out"), Each("a"));
}

TEST_F(Archive, AFolderComesBackWithItsEmptyFoldersAndTheChosenFiles) {
    files.createFolder(folder + "from/empty");
    files.createFolder(folder + "from/deep");
    files.writeFile(folder + "from/deep/kept", "x");
    files.writeFile(folder + "from/other", "y");
    // The second round packs a folder with nothing in it, which must still give a valid archive.
    // "kept" is matched by its bare name, even inside "deep".
    for (const std::string from : {"from/", "from/empty"})
        EXPECT_FALSE(
            gorvan::archive::unpackBytes(*gorvan::archive::packFolder(folder + from, {"kept"}), folder + "to"));
    EXPECT_THAT(files.listFolder(folder + "to"), ElementsAre(EndsWith("to/deep/"), EndsWith("to/empty/")));
    EXPECT_EQ(files.readText(folder + "to/deep/kept"), "x");
    EXPECT_FALSE(gorvan::archive::packFolder(folder + "missing"));
}

TEST_F(Archive, WhateverIsPackedCanBeUnpacked) {
    files.createFolder(folder + "from");
    const std::string longName(255, 'n');
    // A backslash and a name of 255 characters are kept. The byte E4 alone is not valid UTF-8 and
    // the bell is a control character; packing leaves both files out instead of making an archive
    // that unpacking would refuse.
    for (const std::string& name : {std::string("a\\b"), longName, std::string("Latin \xE4"), std::string("bell \a")})
        ASSERT_TRUE(std::ofstream(folder + "from/" + name) << "x");
    const auto archive = gorvan::archive::packFolder(folder + "from");
    ASSERT_TRUE(archive);
    EXPECT_EQ(gorvan::archive::unpackBytes(*archive, folder + "to"), std::nullopt);
    EXPECT_THAT(GorvanTool::getFilePathVector(folder + "to"), UnorderedElementsAre("a\\b", longName));
}
