#include "tests/support/Classes/LevelFiles.h"

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"

using namespace engine;

namespace support {

LevelFiles::LevelFiles() : _folder(FileUtils::getInstance()->makeTemporaryFolder() + "/test_levels/") {
    FileUtils::getInstance()->createFolder(_folder);
    FileUtils::getInstance()->addSearchPath(_folder, true);
}

LevelFiles::~LevelFiles() {
    FileUtils::getInstance()->removeSearchPath(_folder);
    FileUtils::getInstance()->removeFolder(_folder);
    MMapData::getInstance()->unloadFiles();
}

void LevelFiles::write(const std::string& name, const std::string& content) {
    FileUtils::getInstance()->writeFile(_folder + name, content);
    MMapData::getInstance()->unloadFiles();
}

void LevelFiles::repeat(const std::string& levelText, int count) {
    constexpr int levelsPerFile = 100;
    MapLevelController::getInstance()->setGameLevelType(0);
    write("levelType.txt", std::string(count, '0'));
    for (int first = 0; first < count; first += levelsPerFile) {
        std::string content;
        for (int level = first; level < std::min(count, first + levelsPerFile); ++level)
            content += levelText + "=";
        write(format("level%d.txt", first / levelsPerFile + 1), content);
    }
}

} // namespace support
