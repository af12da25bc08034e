/*
 * Gives a test asset files of its own. The object makes a temporary folder and keeps it on the
 * search paths until it dies, and both ways of writing create the subfolder a name asks for before
 * they put the file there. Pictures painted from letters can be written the same way, as PNG.
 */
#include "tests/support/engine/AssetFolder.h"

#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"

#include <filesystem>

using namespace engine;

namespace support {
namespace {

Color4B colorOf(char letter) {
    switch (letter) {
    case 'r': return {255, 0, 0, 255};
    case 'g': return {0, 255, 0, 255};
    case 'b': return {0, 0, 255, 255};
    case 'w': return {255, 255, 255, 255};
    default: return {};
    }
}

} // namespace

// Names are appended to the path as they are, so the slash has to be part of it.
AssetFolder::AssetFolder() : _path(FileUtils::getInstance()->makeTemporaryFolder() + "/") {
    FileUtils::getInstance()->addSearchPath(_path, true);
}

AssetFolder::~AssetFolder() {
    FileUtils::getInstance()->removeSearchPath(_path);
}

void AssetFolder::write(const std::string& name, std::string_view contents) const {
    FileUtils::getInstance()->createFolder(folderOf(_path + name));
    FileUtils::getInstance()->writeFile(_path + name, contents);
}

void AssetFolder::write(const std::string& name, const Image& picture) const {
    FileUtils::getInstance()->createFolder(folderOf(_path + name));
    picture.savePng(_path + name);
}

void AssetFolder::addSystemFont() const {
    write("fonts/default.font", R"(
        face file="system/truetype/noto/NotoSans-Bold.ttf"
        face file="system/truetype/noto/NotoSansArabic-Bold.ttf"
        face file="system/truetype/noto/NotoSansThai-Bold.ttf"
        face file="system/truetype/noto/NotoSansDevanagari-Bold.ttf"
        face file="system/opentype/noto/NotoSansCJK-Bold.ttc"
    )");
    // The faces above are found through this link, "fonts/system". It can only be made after the
    // write, which creates "fonts", and only once per folder, since an existing link makes this
    // call throw.
    std::filesystem::create_directory_symlink("/usr/share/fonts", _path + "fonts/system");
}

// The first row sets the width, so there must be one, and no later row may be shorter. Integer
// division finds the letter: with 10 pixels a letter, "rg" becomes 20 by 10 pixels, and x = 13
// reads letter 1, the g.
Image pictureOf(std::initializer_list<std::string_view> rows, int pixelsALetter) {
    Image picture(int(rows.begin()->size()) * pixelsALetter, int(rows.size()) * pixelsALetter);
    for (int y = 0; y < picture.getHeight(); ++y) {
        for (int x = 0; x < picture.getWidth(); ++x)
            picture.at(x, y) = colorOf(rows.begin()[y / pixelsALetter][x / pixelsALetter]);
    }
    return picture;
}

} // namespace support
