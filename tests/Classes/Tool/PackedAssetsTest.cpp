#include "Classes/Tool/BigFile.h"
#include "engine/base/Device.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;

namespace {

struct PackedAssetsLayer : Test {
    PackedAssetsLayer() {
        Device::current().packageName = "org.test";
        files.setPackageFolder(package);
        files.createFolder(package + "/bin/Data");
        files.createFolder(package + "/p");
    }

    void pack(const std::string& name, std::string_view text) const {
        Bytes bytes = toBytes(text);
        BigFile(false).rc4_crypt(bytes);
        files.writeFile(package + "/" + name, asText(bytes));
    }

    FileUtils& files = *FileUtils::getInstance();
    const std::string outside = files.makeTemporaryFolder();
    const std::string package = outside + "/package";
};

} // namespace

TEST_F(PackedAssetsLayer, TheKeystreamIsThePackagingTools) {
    Bytes stream(300);
    BigFile(false).rc4_crypt(stream);
    EXPECT_THAT((std::array{stream[0], stream[1], stream[255], stream[256], stream[299]}),
                ElementsAre(58, 206, 255, 191, 195));

    Device::current().packageName = "";
    Bytes plain = toBytes("no key");
    BigFile(false).rc4_crypt(plain);
    EXPECT_EQ(asText(plain), "no key");
}

TEST_F(PackedAssetsLayer, ReadersGetRenamedFilesDeciphered) {
    pack("bin/Data/mainData", R"({"path": {"levels/one.txt": {"fileName": "p/1.bin"},
                                           "escape": {"fileName": "p/../../secret"}},
                                  "decode": {"p/1.bin": false, "plain.txt": null}})");
    pack("p/1.bin", "level one");
    files.writeFile(package + "/plain.txt", "plain");
    files.writeFile(outside + "/secret", "secret");
    BigFile::getInstance();

    EXPECT_EQ(files.fullPath("levels/one.txt"), "assets/p/1.bin");
    EXPECT_EQ(files.readText("levels/one.txt"), "level one");
    EXPECT_EQ(files.readText("plain.txt"), "plain");
    EXPECT_FALSE(files.fileExists("escape"));
    EXPECT_NE(files.readText(package + "/p/1.bin"), "level one") << "only what comes from the asset root";
}

TEST_F(PackedAssetsLayer, ABrokenConfigurationChangesNothing) {
    pack("bin/Data/mainData", R"({"decode": {"plain.txt": 1})");
    files.writeFile(package + "/plain.txt", "plain");
    BigFile::getInstance();
    EXPECT_EQ(files.readText("plain.txt"), "plain");
}

TEST_F(PackedAssetsLayer, TheCacheAnswersByBaseName) {
    pack("bin/Data/mainData", R"({"decode": {"p/a": 1, "a": 1}})");
    pack("p/a", "first");
    pack("a", "second");
    BigFile cached(true);
    files.setPackedAssets(&cached);
    EXPECT_EQ(files.readText("p/a"), "first");
    EXPECT_EQ(files.readText("a"), "first");
    cached.clearDataCache();
    EXPECT_EQ(files.readText("a"), "second");
    files.setPackedAssets(nullptr);
}
