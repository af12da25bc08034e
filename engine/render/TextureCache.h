#pragma once

#include "engine/render/Texture.h"

#include <functional>
#include <string>
#include <unordered_map>

namespace engine {

/// One texture for each picture file. Removing a texture drops only the cache's reference.
class TextureCache {
public:
    using Completion = std::function<void(Texture*)>;

    static TextureCache* getInstance();

    /// The texture of a file found through the search paths, of EngineConfig's stand-in for a missing one, or null.
    Texture* addImage(const std::string& file);
    /// The texture under the key, made from the image if there is none yet.
    Texture* addImage(Image image, const std::string& key);
    /// Decodes on a loader thread. The completion runs on main in a later frame, with null for a failed load.
    void addImageAsync(const std::string& file, Completion completion);
    /// Reads the file anew into its texture, or loads it if it is not cached.
    bool reloadTexture(const std::string& file);

    /// Never loads.
    Texture* getTextureForKey(const std::string& fileOrKey) const;
    void removeTextureForKey(const std::string& fileOrKey);
    void removeTexture(Texture* texture);

private:
    Texture* find(const std::string& key) const;

    std::unordered_map<std::string, RefPtr<Texture>> _textures;
};

} // namespace engine
