/*
 * Stores where a picture lies in a texture; the init forms all end in the one that sets the
 * fields.
 */
#include "engine/render/SpriteFrame.h"

#include "engine/render/TextureCache.h"

namespace engine {

bool SpriteFrame::init(Texture* texture) {
    return texture && init(texture, Rect({}, texture->getContentSize()));
}

bool SpriteFrame::init(Texture* texture, const Rect& rect) {
    return init(texture, rect, false, {}, rect.size);
}

bool SpriteFrame::init(Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size originalSize) {
    _texture = texture;
    _rect = rect;
    _rotated = rotated;
    _offset = offset;
    _originalSize = originalSize;
    return texture != nullptr;
}

bool SpriteFrame::init(const std::string& pictureFile, const Rect& rect, bool rotated, Vec2 offset, Size originalSize) {
    return init(TextureCache::getInstance()->addImage(pictureFile), rect, rotated, offset, originalSize);
}

// With an original size of 100 by 80, an offset of (5, -3) and 60 by 40 left, the origin is (50 +
// 5 - 30, 40 - 3 - 20), or (25, 17).
Rect SpriteFrame::getTrimmedBox() const {
    return {_originalSize.center() + _offset - _rect.size.center(), _rect.size};
}

} // namespace engine
