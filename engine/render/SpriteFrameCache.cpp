/*
 * Loads sheets into named frames and finds them again by name. A sheet is parsed and its picture
 * found before either map changes, so a failed load leaves both as they were. _sheets tells which
 * full paths are loaded, and each entry of _frames carries the path it came from, by which
 * removeSheet takes it out. Entries under one name stand in the order of adding, so look-ups
 * prefer the back, and removing a sheet uncovers an older frame of the same name.
 */
#include "engine/render/SpriteFrameCache.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"
#include "engine/files/Plist.h"
#include "engine/render/TextureCache.h"

namespace engine {
namespace {

SpriteFrame* readFrame(const Value& description, Texture* texture) {
    const auto number = [&](const char* key, int index) { return description[key][index].asFloat(); };
    const Rect rect(number("rect", 0), number("rect", 1), number("rect", 2), number("rect", 3));
    // Without a size the picture counts as untrimmed, so a rect of 60 by 40 also gives an original
    // size of 60 by 40.
    const Size size = description.contains("size") ? Size(number("size", 0), number("size", 1)) : rect.size;
    return create<SpriteFrame>(texture, rect, description["rotated"].asBool(),
                               Vec2(number("offset", 0), number("offset", 1)), size);
}

std::string pictureOf(const std::string& sheetFile, const Value& sheet) {
    const std::string named = sheet["picture"].asString();
    // For ui/hero.plist, a named hero1.png gives ui/hero1.png, and no name gives ui/hero.png.
    return named.empty() ? withExtension(sheetFile, ".png") : folderOf(sheetFile) + named;
}

/// The picture is sought through the search paths, so that a patch may replace it alone. But places in one sheet mean
/// nothing in the picture of another: when a patch holds both and one is damaged, both give way.
Texture* loadPictureOf(const std::string& sheetFile, const std::string& path, const Value& sheet) {
    const FileUtils* files = FileUtils::getInstance();
    // When the source is the one the search paths give, the sheet's own name is kept, so that the
    // picture is resolved afresh; another source has its picture sought by its own path.
    const std::string name = pictureOf(files->fullPath(path) == files->fullPath(sheetFile) ? sheetFile : path, sheet);
    Texture* texture = TextureCache::getInstance()->addImage(name);
    const std::string picture = files->fullPath(name);
    // The texture's path tells which file it was made from, so a difference shows that it did not
    // come from the resolved picture.
    const bool gaveWay = texture && files->fullPath(texture->getPath()) != picture;
    return gaveWay && folderOf(picture) == folderOf(path) ? nullptr : texture;
}

/// Whether a path is that name, or that name in some folder.
bool endsInName(std::string_view path, std::string_view name) {
    // For ui.plist, res/ui.plist matches but res/gui.plist does not, as a g stands before the
    // name.
    return path.ends_with(name) && (path.size() == name.size() || path[path.size() - name.size() - 1] == '/');
}

} // namespace

SpriteFrameCache* SpriteFrameCache::getInstance() {
    static auto* instance = new SpriteFrameCache;
    return instance;
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& sheetFile, Texture* texture) {
    const std::string path = FileUtils::getInstance()->fullPath(sheetFile);
    if (_sheets.contains(path))
        return;
    if (path.empty())
        return log::warn("The sheet %s is not on the search paths", sheetFile.c_str());

    Value sheet;
    Texture* picture = nullptr;
    FileUtils::getInstance()->load(sheetFile, [&](const std::string& source, const Bytes& contents) {
        sheet = parsePlist(asText(contents));
        if (!sheet.contains("frames"))
            throw std::invalid_argument("the sheet has no frames");
        picture = texture ? texture : loadPictureOf(sheetFile, source, sheet);
        if (!picture)
            throw std::invalid_argument("the sheet's picture is damaged");
    });
    if (!picture)
        return;

    _sheets[path] = sheetFile;
    for (const auto& [name, description] : sheet["frames"].asValueMap()) {
        SpriteFrame* frame = readFrame(description, picture);
        frame->setName(name);
        frame->setSheetFile(sheetFile);
        _frames[name].push_back({frame, path});
    }
}

bool SpriteFrameCache::isSpriteFramesWithFileLoaded(const std::string& sheetFile) const {
    return _sheets.contains(FileUtils::getInstance()->fullPath(sheetFile));
}

void SpriteFrameCache::removeSpriteFramesFromFile(const std::string& sheetFile) {
    if (const std::string path = FileUtils::getInstance()->fullPath(sheetFile); _sheets.contains(path))
        return removeSheet(path);
    // The search paths may have changed since the sheet was added.
    const auto added = std::ranges::find_if(_sheets, [&](const auto& sheet) { return sheet.second == sheetFile; });
    if (added != _sheets.end())
        removeSheet(added->first);
}

// Takes the path by value, since a caller passes the key inside _sheets, which the erase destroys
// while the path is still needed for _frames.
void SpriteFrameCache::removeSheet(std::string sheetPath) {
    _sheets.erase(sheetPath);
    for (auto& [name, entries] : _frames)
        std::erase_if(entries, [&](const Entry& entry) { return entry.sheetPath == sheetPath; });
    // Dropping emptied names lets the look-up call back() on whatever it finds.
    std::erase_if(_frames, [](const auto& named) { return named.second.empty(); });
}

void SpriteFrameCache::addSpriteFrame(SpriteFrame* frame, const std::string& name) {
    if (!frame)
        return;
    // The entry takes its reference first, as the erase below may drop the last other one when the
    // same frame is added again.
    Entry added{frame};
    frame->setName(name);
    std::vector<Entry>& entries = _frames[name];
    std::erase_if(entries, [](const Entry& entry) { return entry.sheetPath.empty(); });
    entries.push_back(std::move(added));
}

SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name) const {
    return getSpriteFrameByName(name, {});
}

SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name, const SheetSet& sheets,
                                                    Fallback fallback) const {
    const auto found = _frames.find(name);
    if (found == _frames.end())
        return nullptr;
    const std::vector<Entry>& entries = found->second;
    // The search runs from the newest entry. An empty set matches nothing, which is how the form
    // with only a name gets the last one added.
    const auto wanted = std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) {
        return std::ranges::any_of(sheets, [&](const std::string& sheet) {
            return sheet == entry.frame->getSheetFile() || endsInName(entry.sheetPath, sheet);
        });
    });
    if (wanted != entries.rend())
        return wanted->frame;
    return fallback == Fallback::AnySheet ? entries.back().frame.get() : nullptr;
}

} // namespace engine
