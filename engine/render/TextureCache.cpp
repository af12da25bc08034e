#include "engine/render/TextureCache.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "engine/render/DensePictures.h"

namespace engine {
namespace {

/// What scene editors write for "no picture"; it gets no stand-in.
constexpr std::string_view kNoPicture = "(null).tiff";

std::string findPicture(const std::string& file) {
    const FileUtils* files = FileUtils::getInstance();
    std::string path = files->fullPath(file);
    if (path.empty() && file.starts_with('/')) { // It may be named from beside a patched file, and be packaged.
        const auto hidden = files->fullPaths(file);
        path = hidden.empty() ? "" : hidden.front();
    }
    if (path.empty() && EngineConfig::isPictureReplaceWebp())
        path = files->fullPath(withExtension(file, ".webp"));
    return path;
}

std::string findPictureOrStandIn(const std::string& file) {
    if (std::string path = findPicture(file); !path.empty() || file == kNoPicture)
        return path;
    log::warn("The picture %s is not on the search paths", file.c_str());
    const std::string standIn = EngineConfig::getDefaultEmptyPic();
    return standIn.empty() ? standIn : findPicture(standIn);
}

} // namespace

TextureCache* TextureCache::getInstance() {
    static auto* instance = new TextureCache;
    return instance;
}

Texture* TextureCache::find(const std::string& key) const {
    const auto found = _textures.find(key);
    return found == _textures.end() ? nullptr : found->second.get();
}

Texture* TextureCache::addImage(const std::string& file) {
    const std::string path = findPictureOrStandIn(file);
    if (path.empty())
        return nullptr;
    if (Texture* cached = find(path))
        return cached;
    Image image;
    return image.initWithFile(path) ? addImage(std::move(image), path) : nullptr;
}

Texture* TextureCache::addImage(Image image, const std::string& key) {
    if (Texture* cached = find(key))
        return cached;
    const auto texture = makeRef<Texture>();
    const std::string origin = image.getFile().empty() ? key : image.getFile();
    if (!texture->init(std::move(image), origin))
        return nullptr;
    densePictures::consider(texture);
    return (_textures[key] = texture).get();
}

void TextureCache::addImageAsync(const std::string& file, Completion completion) {
    const std::string path = findPictureOrStandIn(file);
    const RefPtr<Texture> cached = find(path);
    const auto image = std::make_shared<Image>();

    TaskPool* pool = TaskPool::getInstance();
    if (EngineConfig::isAddImageAsyncWith2Threads())
        pool->setWorkerCount(TaskPool::Kind::Pictures, 2);
    // A cached picture queues too, which keeps the completions in the order of asking.
    pool->enqueue(
        TaskPool::Kind::Pictures,
        [image, path, wanted = !cached && !path.empty()] {
            if (wanted)
                image->initWithFile(path);
        },
        [this, image, path, cached, completion = std::move(completion)] {
            const RefPtr<Texture> texture =
                cached ? _textures.try_emplace(path, cached).first->second.get() : addImage(std::move(*image), path);
            if (completion)
                completion(texture);
        });
}

bool TextureCache::reloadTexture(const std::string& file) {
    const std::string path = findPicture(file);
    Texture* cached = find(path);
    if (!cached)
        return addImage(file) != nullptr;
    Image image;
    if (!image.initWithFile(path))
        return false;
    const std::string origin = image.getFile();
    if (!cached->init(std::move(image), origin))
        return false;
    densePictures::consider(cached);
    return true;
}

Texture* TextureCache::getTextureForKey(const std::string& fileOrKey) const {
    Texture* texture = find(fileOrKey);
    return texture ? texture : find(findPicture(fileOrKey));
}

void TextureCache::removeTextureForKey(const std::string& fileOrKey) {
    removeTexture(getTextureForKey(fileOrKey));
}

void TextureCache::removeTexture(Texture* texture) {
    std::erase_if(_textures, [texture](const auto& entry) { return entry.second.get() == texture; });
}

} // namespace engine
