/*
 * Puts level files made by a test in place of the packaged ones for as long as a LevelFiles object
 * lives. The package is swapped for a folder of links to its entries, so write can take one away
 * without touching the real file. Loaded map data is dropped after each write and at the end, so
 * that the next read sees the files of that moment.
 */
#include "tests/support/Classes/LevelFiles.h"

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"

#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

namespace support {

LevelFiles::LevelFiles()
    : _folder(FileUtils::getInstance()->makeTemporaryFolder() + "/test_levels/"),
      _package(FileUtils::getInstance()->realPath(std::string(FileUtils::kPackagedRoot))) {
    FileUtils::getInstance()->createFolder(_folder);
    FileUtils::getInstance()->addSearchPath(_folder, true);

    _linkedPackage = FileUtils::getInstance()->makeTemporaryFolder();
    for (const fs::directory_entry& entry : fs::directory_iterator(_package))
        fs::create_symlink(entry.path(), _linkedPackage / entry.path().filename());
    FileUtils::getInstance()->setPackageFolder(_linkedPackage);
}

LevelFiles::~LevelFiles() {
    FileUtils::getInstance()->setPackageFolder(_package);
    FileUtils::getInstance()->removeSearchPath(_folder);
    FileUtils::getInstance()->removeFolder(_folder);
    MMapData::getInstance()->unloadFiles();
}

void LevelFiles::write(const std::string& name, const std::string& content) {
    FileUtils::getInstance()->writeFile(_folder + name, content);
    // Removes the link, not the file it points to; a name that isn't in the package is no error.
    fs::remove(_linkedPackage / name); // Or the game's own levels would take the place of damaged ones.
    MMapData::getInstance()->unloadFiles();
}

void LevelFiles::repeat(const std::string& levelText, int count) {
    constexpr int levelsPerFile = 100;
    MapLevelController::getInstance()->setGameLevelType(0);
    write("levelType.txt", std::string(count, '0'));
    // Files are numbered from 1 and hold up to 100 levels: a count of 250 gives level1.txt and
    // level2.txt with 100 and level3.txt with 50.
    for (int first = 0; first < count; first += levelsPerFile) {
        std::string content;
        for (int level = first; level < std::min(count, first + levelsPerFile); ++level)
            content += levelText + "=";
        write(format("level%d.txt", first / levelsPerFile + 1), content);
    }
}

} // namespace support
