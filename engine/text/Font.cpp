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

FontStyle readStyle(const std::string& path) {
    if (!path.ends_with(".font"))
        return FontStyle{.faces = {{path}}};
    return FontStyle::parse(FileUtils::getInstance()->readText(path), folderOf(path));
}

std::unique_ptr<Font> readBitmapFont(const std::string& path) {
    std::unique_ptr<Font> font;
    FileUtils::getInstance()->load(path, [&](const std::string& source, const Bytes& contents) {
        font = BitmapFont::parse(asText(contents), folderOf(source));
        if (!font)
            throw std::runtime_error("the font has no page");
    });
    return font;
}

std::unique_ptr<Font> readFont(const std::string& path) {
    const FileUtils* files = FileUtils::getInstance();
    if (path.ends_with(".fnt"))
        return readBitmapFont(path);

    FontStyle style = readStyle(path);
    if (const std::string system = files->fullPath(kSystemFontFile); !system.empty() && system != path) {
        const FontStyle fallback = readStyle(system);
        style.faces.insert(style.faces.end(), fallback.faces.begin(), fallback.faces.end());
    }
    return OutlineFont::open(std::move(style));
}

const Font* fontAt(const std::string& path) {
    static auto* fonts = new std::unordered_map<std::string, std::unique_ptr<Font>>;

    const auto [entry, isNew] = fonts->try_emplace(path);
    if (isNew) {
        entry->second = readFont(path);
        if (!entry->second)
            log::error("The font %s has no usable face or page", path.c_str());
    }
    return entry->second.get();
}

} // namespace

const Font* Font::load(const std::string& file) {
    const std::string path = FileUtils::getInstance()->fullPath(file);
    if (path.empty()) {
        log::warn("The font %s is not on the search paths", file.c_str());
        return nullptr;
    }
    return fontAt(path);
}

const Font* Font::system() {
    // Asked for by every label, so it is looked for only once a call and its absence is reported only once.
    static bool askedBefore = false;
    if (!std::exchange(askedBefore, true))
        return load(kSystemFontFile);
    const std::string path = FileUtils::getInstance()->fullPath(kSystemFontFile);
    return path.empty() ? nullptr : fontAt(path);
}

} // namespace engine
