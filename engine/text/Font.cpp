/*
 * Turns a font name into a shared font and keeps the outcome for the rest of the process. The name
 * is resolved to a full path, whose ending decides between a bitmap font, a style file and a bare
 * outline font. Outline styles get the system font's faces appended, so that characters missing
 * from their own faces can still be found.
 */
#include "engine/text/Font.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"
#include "engine/text/BitmapFont.h"
#include "engine/text/OutlineFont.h"

#include <unordered_map>
#include <utility>

namespace engine {
namespace {

const std::string kSystemFontFile = "fonts/default.font";

/// Those of the system font stand behind the faces of every other style.
void addSystemFaces(FontStyle& style) {
    FileUtils::getInstance()->load(kSystemFontFile, [&](const std::string& path, const Bytes& contents) {
        const FontStyle system = FontStyle::parse(asText(contents), folderOf(path));
        if (system.faces.empty())
            throw std::invalid_argument("the system font has no face");
        style.faces.insert(style.faces.end(), system.faces.begin(), system.faces.end());
    });
}

std::unique_ptr<Font> parseFont(const std::string& path, const Bytes& contents) {
    if (path.ends_with(".fnt"))
        return BitmapFont::parse(asText(contents), folderOf(path));
    const bool isStyle = path.ends_with(".font");
    // A bare outline font becomes a style with that one face and default looks.
    FontStyle style = isStyle ? FontStyle::parse(asText(contents), folderOf(path)) : FontStyle{.faces = {{path}}};
    // The system font already has these faces and would otherwise list them twice.
    if (!path.ends_with(kSystemFontFile))
        addSystemFaces(style);
    return OutlineFont::open(std::move(style));
}

std::unique_ptr<Font> readFont(const std::string& name) {
    std::unique_ptr<Font> font;
    FileUtils::getInstance()->load(name, [&](const std::string& path, const Bytes& contents) {
        font = parseFont(path, contents);
        if (!font)
            throw std::runtime_error("the font has no usable face or page");
    });
    return font;
}

/// The font that a name stands for at present.
const Font* find(const std::string& name) {
    static auto* fonts = new std::unordered_map<std::string, std::unique_ptr<Font>>;

    const std::string path = FileUtils::getInstance()->fullPath(name);
    if (path.empty())
        return nullptr;
    // The entry is null until the file has been read, and stays null after a failure, so a broken
    // file is not read again. A name without a path leaves no entry and can still be found later.
    const auto [entry, isNew] = fonts->try_emplace(path);
    if (isNew)
        entry->second = readFont(name);
    return entry->second.get();
}

} // namespace

const Font* Font::load(const std::string& file) {
    if (!FileUtils::getInstance()->fileExists(file))
        log::warn("The font %s is not on the search paths", file.c_str());
    return find(file);
}

const Font* Font::system() {
    // Asked for by every label, so it is looked for only once a call and its absence is reported only once.
    static bool askedBefore = false;
    // The exchange returns the old flag: the first call goes through the loader with its warning,
    // later ones straight to the lookup.
    return std::exchange(askedBefore, true) ? find(kSystemFontFile) : load(kSystemFontFile);
}

} // namespace engine
