/*
 * Repackages all the game's files under meaningless names, enciphers them and plays a level from
 * the result. The fixture fills a temporary folder, writes an index that maps each original path
 * to its new name, and only then points the file system at it. The test passes if maps, levels and
 * fonts load without a line in the log.
 */
#include "Classes/Tool/BigFile.h"
#include "engine/text/Font.h"
#include "engine/text/Label.h"
#include "tests/support/Classes/RunningGame.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace engine;
using namespace testing;
namespace fs = std::filesystem;

namespace {

/// The whole game as a packager may ship it: no file has its own name, and all are enciphered.
struct PackedGame : support::RunningGame {
    FileUtils& files = *FileUtils::getInstance();

    PackedGame() {
        const fs::path original = files.realPath(std::string(FileUtils::kPackagedRoot));
        const std::string package = files.makeTemporaryFolder();
        files.createFolder(package + "/p");
        files.createFolder(package + "/bin/Data");
        const BigFile packer(false);
        // The contents come by value because the cipher works in place. RC4 is symmetric, so the
        // reader recovers them by applying the same key again.
        const auto pack = [&](const std::string& name, Bytes contents) {
            packer.rc4_crypt(contents);
            files.writeFile(package + '/' + name, asText(contents));
        };

        Json::Object paths;
        Json::Object enciphered;
        for (const auto& entry : fs::recursive_directory_iterator(original)) {
            if (!entry.is_regular_file())
                continue;
            // The number is the count of entries so far, taken before this one is added: the first
            // file becomes p/0.bin, the second p/1.bin.
            const std::string packedName = "p/" + std::to_string(paths.size()) + ".bin";
            pack(packedName, files.readBytes(entry.path()));
            paths[entry.path().lexically_relative(original)] = Json::Object{{"fileName", packedName}};
            enciphered[packedName] = true;
        }
        // The index goes last, as it needs both finished maps. It keeps a fixed name, by which it
        // can be found, but is enciphered like the rest.
        pack("bin/Data/mainData", toBytes(Json(Json::Object{{"path", paths}, {"decode", enciphered}}).dump()));
        // The switch must follow the loop, which still reads the original files through the same
        // object.
        files.setPackageFolder(package);
    }
};

} // namespace

TEST_F(PackedGame, PlaysAndShowsItsTexts) {
    // Capturing starts before the map opens, so messages from loading count too.
    const support::LogCapture log;
    goToMap();
    EXPECT_THAT(files.getWritablePath(), HasSubstr("_game_data")) << "the save spaces have read their configuration";
    enterLevel(3);
    support::runFor(5);
    EXPECT_THAT(log.lines(), IsEmpty());
    EXPECT_NE(Font::load("fonts/title.font"), nullptr);
    EXPECT_GT(create<Label>("Level 3", "fonts/title.font")->getContentSize().width, 0);
}
