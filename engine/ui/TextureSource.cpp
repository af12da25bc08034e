/*
 * Looks the name up among the cached sprite frames first and, only for a file source, wraps the
 * loaded image in a new frame.
 */
#include "engine/ui/TextureSource.h"

#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

namespace engine {

SpriteFrame* findPicture(const std::string& name, TextureSource source) {
    if (name.empty())
        return nullptr;
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
    if (frame || source == TextureSource::SpriteFrame)
        return frame;
    return create<SpriteFrame>(TextureCache::getInstance()->addImage(name));
}

} // namespace engine
