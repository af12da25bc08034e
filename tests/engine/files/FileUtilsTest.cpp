#include "engine/files/FileUtils.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

using namespace engine;
using testing::ElementsAre;

namespace {

struct Files : testing::Test {
    FileUtils* files = FileUtils::getInstance();
    std::string package = files->makeTemporaryFolder();
    std::string patch = files->makeTemporaryFolder();

    Files() {
        files->setPackageFolder(package);
        files->setSearchPaths({""});
        files->createFolder(package + "/ui");
        files->createFolder(patch + "/ui");
        files->writeFile(package + "/ui/a.txt", "packaged");
    }
};

/// Acts between the look for a file and its reading, as the worker of an update may.
struct Interruption : PackedAssets {
    void rename(std::string&, std::string&) override {}
    std::optional<Bytes> cached(const std::string&) override {
        // The action is taken out before it runs, so it happens once; the repeated lookup that it
        // provokes finds nothing left to run.
        if (act)
            std::exchange(act, {})();
        return std::nullopt;
    }
    void decode(const std::string&, Bytes&) override {}

    std::function<void()> act;
};

/// Ships "ui/secret.txt" as "ui/a.txt", with its bytes in reverse.
struct Packer : PackedAssets {
    void rename(std::string& folder, std::string& file) override {
        if (folder + file == "assets/ui/secret.txt")
            file = "a.txt";
    }
    std::optional<Bytes> cached(const std::string&) override { return cache; }
    // Works in place on the bytes as read from disk.
    void decode(const std::string&, Bytes& contents) override { std::ranges::reverse(contents); }

    std::optional<Bytes> cache;
};

} // namespace

TEST_F(Files, TheFirstSearchPathThatHoldsTheFileWinsAtEveryMoment) {
    files->addSearchPath(patch, true);
    // The patch has the folder but not yet the file, so the search goes on to the package.
    EXPECT_EQ(files->fullPath("ui/a.txt"), "assets/ui/a.txt");
    // The explicit length keeps the zero byte and what follows it, which a plain C string would
    // cut off.
    files->writeFile(patch + "/ui/a.txt", std::string("pat\0ched", 8));
    EXPECT_EQ(files->readText("ui//a.txt"), std::string("pat\0ched", 8));
    EXPECT_EQ(files->readText("assets/ui/a.txt"), "packaged");
    // The very next read must find the packaged file again, so an earlier lookup may not be
    // trusted after a change.
    files->removeFile(patch + "/ui/a.txt");
    EXPECT_EQ(files->readText("ui/a.txt"), "packaged");

    // A folder, a path with a leading slash and a name outside the searched folders all count as
    // missing, and each call has its own answer for that.
    for (const char* missing : {"", "ui", "/ui/a.txt", "a.txt"}) {
        EXPECT_EQ(files->fullPath(missing), "") << missing;
        EXPECT_EQ(files->tryRead(missing), std::nullopt);
        EXPECT_EQ(files->fileSize(missing), -1);
    }
}

TEST_F(Files, AddingAndRemovingSearchPathsPairUp) {
    for (const char* path : {"ui", "ui/", "", "/", "//"})
        files->addSearchPath(path);
    EXPECT_THAT(files->getSearchPaths(), ElementsAre("assets/", "assets/ui/", "assets/ui/", "assets/"));
    // Both spellings of "ui" were stored as the same entry, twice; one removal takes away one of
    // them.
    files->removeSearchPath("ui");
    // Stored paths already carry the "assets/" prefix, and setting them again must not add a
    // second one.
    files->setSearchPaths(files->getSearchPaths());
    EXPECT_EQ(files->fullPath("a.txt"), "assets/ui/a.txt");
    files->removeSearchPath("assets/ui/");
    EXPECT_FALSE(files->fileExists("a.txt"));
}

TEST_F(Files, ThePackedLayerRenamesDeciphersAndAnswersFromItsCache) {
    Packer packer;
    files->setPackedAssets(&packer);
    EXPECT_EQ(files->fullPath("ui/secret.txt"), "assets/ui/a.txt");
    EXPECT_EQ(files->readText("ui/secret.txt"), "degakcap");
    EXPECT_EQ(files->readText("assets/ui/secret.txt"), "degakcap") << "as its neighbours call it";
    // The callback gets the name that was asked for, not the one the package uses.
    files->load("ui/secret.txt",
                [](const std::string& path, const Bytes&) { EXPECT_EQ(path, "assets/ui/secret.txt"); });
    // Cached bytes are returned as they are: decoding them too would give "tpek".
    packer.cache = toBytes("kept");
    EXPECT_EQ(files->readText("ui/secret.txt"), "kept");
    // The packer is a local object, so the shared instance must let go of it before the test
    // returns.
    files->setPackedAssets(nullptr);
}

TEST_F(Files, OneThatMovesWhileItIsReadIsLookedForAgain) {
    const std::string merged = files->makeTemporaryFolder();
    files->createFolder(merged + "/ui");
    files->addSearchPath(merged, true);
    // Added last, the patch is searched first, then the merged folder, then the package.
    files->addSearchPath(patch, true);
    Interruption update;
    files->setPackedAssets(&update);
    const std::string from = patch + "/ui/a.txt";
    std::string read;
    const auto keep = [&](const std::string&, const Bytes& contents) { read = asText(contents); };
    const std::function<void()> readings[] = {
        [&] { read = files->readText("ui/a.txt"); },
        [&] { files->load("ui/a.txt", keep); },
        [&] { files->load(from, keep); },
    };
    for (const auto& reading : readings) {
        files->removeFile(merged + "/ui/a.txt");
        files->writeFile(from, "patched");
        // The move comes after the file was found in the patch, so its path is stale. Giving up
        // would yield nothing, and falling through to the package would yield "packaged".
        update.act = [&] { files->rename(from, merged + "/ui/a.txt"); };
        reading();
        // Clearing the result keeps one way of reading from passing on the text of the one before.
        EXPECT_EQ(std::exchange(read, ""), "patched") << &reading - readings;
    }
    files->setPackedAssets(nullptr);
}

TEST_F(Files, FoldersAreMadeListedAndRemoved) {
    EXPECT_FALSE(files->writeFile(patch + "/x/y/z", "no folder yet"));
    EXPECT_TRUE(files->createFolder(patch + "/x/y/"));
    EXPECT_TRUE(files->writeFile(patch + "/x/new", "new") && files->writeFile(patch + "/x/old", ""));
    EXPECT_FALSE(files->createFolder(patch + "/x/old"));
    // Renaming replaces an existing file: of the two, "old" remains, with the 3 bytes of "new".
    EXPECT_TRUE(files->rename(patch + "/x/new", patch + "/x/old"));
    EXPECT_THAT(files->listFolder(patch + "/x"), ElementsAre(patch + "/x/old", patch + "/x/y/"));
    EXPECT_EQ(files->fileSize(patch + "/x/old"), 3);
    // Removing a folder that is already gone counts as success.
    EXPECT_TRUE(files->removeFolder(patch + "/x") && files->removeFolder(patch + "/x"));
    EXPECT_FALSE(files->folderExists(patch + "/x"));
}

TEST_F(Files, TheWritablePathFollowsAHookThatUsesTheFileLayerItself) {
    const auto native = files->getWritablePath();
    // The hook calls back into the same object while its path is being asked for. The missing
    // slash is added to its answer, and the folder is created.
    files->setWritablePathHooks([&] { return files->getNativeWritablePath() + "documents"; }, {});
    EXPECT_EQ(files->getWritablePath(), native + "documents/");
    EXPECT_TRUE(files->folderExists(native + "documents"));
    EXPECT_EQ(files->getInsyncPath(), native);
    // The hook captures the fixture, which ends with this test.
    files->setWritablePathHooks({}, {});
}

TEST(TemporaryFolders, GoWithTheProcessHoweverItExits) {
    std::string place = std::filesystem::temp_directory_path() / "exits-XXXXXX";
    ASSERT_TRUE(mkdtemp(place.data()));
    setenv("TMPDIR", place.c_str(), true);
    // exit runs the handlers of atexit, quick_exit just those of at_quick_exit, so the cleanup has
    // to work by both ways.
    for (void (*leave)(int) : {std::exit, std::quick_exit}) {
        const pid_t process = fork();
        // The child must leave right here; otherwise it would go on running the tests as a second
        // process.
        if (process == 0)
            leave(FileUtils::getInstance()->makeTemporaryFolder().starts_with(place) ? EXIT_SUCCESS : EXIT_FAILURE);
        int status = -1;
        waitpid(process, &status, 0);
        EXPECT_EQ(status, 0);
        EXPECT_TRUE(std::filesystem::is_empty(place)) << (leave == std::exit ? "exit" : "quick exit");
    }
    std::filesystem::remove_all(place);
}
