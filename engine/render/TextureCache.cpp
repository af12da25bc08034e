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

/// Empty when the file is missing. It may be named from beside a patched file, and be packaged.
std::string pathOf(const std::string& name) {
    const FileUtils* files = FileUtils::getInstance();
    const std::string path = files->fullPath(name);
    if (!path.empty() || !name.starts_with('/'))
        return path;
    // A rooted name that fullPath does not find may still have candidates in fullPaths, of which
    // the first is taken.
    const auto hidden = files->fullPaths(name);
    return hidden.empty() ? path : hidden.front();
}

struct Picture {
    std::string name;
    std::string path; ///< Its key, which tells nothing of its neighbours, for a packed file has another name.
};

Picture findPicture(const std::string& file) {
    Picture picture{file, pathOf(file)};
    if (picture.path.empty() && EngineConfig::isPictureReplaceWebp()) {
        picture.name = withExtension(file, ".webp");
        // If this is not found either, the path stays empty, which callers take as missing.
        picture.path = FileUtils::getInstance()->fullPath(picture.name);
    }
    return picture;
}

Picture findPictureOrStandIn(const std::string& file) {
    if (Picture picture = findPicture(file); !picture.path.empty() || file == kNoPicture)
        return picture;
    log::warn("The picture %s is not on the search paths", file.c_str());
    const std::string standIn = EngineConfig::getDefaultEmptyPic();
    return standIn.empty() ? Picture() : findPicture(standIn);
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
    const auto [name, path] = findPictureOrStandIn(file);
    if (path.empty())
        return nullptr;
    if (Texture* cached = find(path))
        return cached;
    Image image;
    // Decoding goes by the name, while the path serves as the key.
    return image.initWithFile(name) ? addImage(std::move(image), path) : nullptr;
}

Texture* TextureCache::addImage(Image image, const std::string& key) {
    if (Texture* cached = find(key))
        return cached;
    const auto texture = makeRef<Texture>();
    // The image's own file may differ from the key, and SpriteFrameCache compares getPath to learn
    // which one was used.
    const std::string origin = image.getFile().empty() ? key : image.getFile();
    if (!texture->init(std::move(image), origin))
        return nullptr;
    densePictures::consider(texture);
    return (_textures[key] = texture).get();
}

void TextureCache::addImageAsync(const std::string& file, Completion completion) {
    const Picture picture = findPictureOrStandIn(file);
    // The reference keeps a cached texture alive until the completion, even if it is removed from
    // the cache meanwhile.
    const RefPtr<Texture> cached = find(picture.path);
    const auto image = std::make_shared<Image>();

    TaskPool* pool = TaskPool::getInstance();
    if (EngineConfig::isAddImageAsyncWith2Threads())
        pool->setWorkerCount(TaskPool::Kind::Pictures, 2);
    // A cached picture queues too, which keeps the completions in the order of asking.
    pool->enqueue(
        TaskPool::Kind::Pictures,
        [image, name = picture.name, wanted = !cached && !picture.path.empty()] {
            if (wanted)
                image->initWithFile(name);
        },
        [this, image, path = picture.path, cached, completion = std::move(completion)] {
            // A texture removed meanwhile is put back, unless another has taken its key, which
            // then wins. A fresh image goes through the key check of addImage, so two requests for
            // one file share the first texture.
            const RefPtr<Texture> texture =
                cached ? _textures.try_emplace(path, cached).first->second.get() : addImage(std::move(*image), path);
            if (completion)
                completion(texture);
        });
}

bool TextureCache::reloadTexture(const std::string& file) {
    const auto [name, path] = findPicture(file);
    Texture* cached = find(path);
    if (!cached)
        return addImage(file) != nullptr;
    // Decoded aside first, so a failed read leaves the old picture in place.
    Image image;
    if (!image.initWithFile(name))
        return false;
    const std::string origin = image.getFile();
    if (!cached->init(std::move(image), origin))
        return false;
    densePictures::consider(cached);
    return true;
}

Texture* TextureCache::getTextureForKey(const std::string& fileOrKey) const {
    Texture* texture = find(fileOrKey);
    return texture ? texture : find(findPicture(fileOrKey).path);
}

void TextureCache::removeTextureForKey(const std::string& fileOrKey) {
    removeTexture(getTextureForKey(fileOrKey));
}

void TextureCache::removeTexture(Texture* texture) {
    std::erase_if(_textures, [texture](const auto& entry) { return entry.second.get() == texture; });
}

} // namespace engine
