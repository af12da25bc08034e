#pragma once

#include "engine/render/Texture.h"

#include <string>

namespace engine {

/// A picture within a texture, possibly trimmed of its transparent border and turned to pack better.
class SpriteFrame : public Ref {
public:
    /// The whole texture. Like the other forms, it fails without a texture.
    bool init(Texture* texture);
    bool init(Texture* texture, const Rect& rect);
    bool init(Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size originalSize);
    bool init(const std::string& pictureFile, const Rect& rect, bool rotated, Vec2 offset, Size originalSize);

    Texture* getTexture() const { return _texture; }
    /// From the top left of the texture, with the width and height of the upright picture.
    const Rect& getRect() const { return _rect; }
    const Rect& getRectInPixels() const { return _rect; }
    bool isRotated() const { return _rotated; }
    /// From the centre of the untrimmed picture to the centre of what is left of it, y up.
    Vec2 getOffset() const { return _offset; }
    /// The size before trimming.
    Size getOriginalSize() const { return _originalSize; }

    /// Where the trimmed picture lies in the untrimmed one, from its bottom left.
    Rect getTrimmedBox() const;
    TexCorners getTexCorners() const { return _texture->cornersOf(_rect, _rotated); }

    /// Its name in the cache; empty if it never entered.
    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }
    /// The sheet it came from, named as when that was added to the cache.
    const std::string& getSheetFile() const { return _sheetFile; }
    void setSheetFile(const std::string& file) { _sheetFile = file; }

private:
    RefPtr<Texture> _texture;
    Rect _rect;
    bool _rotated = false;
    Vec2 _offset;
    Size _originalSize;
    std::string _name;
    std::string _sheetFile;
};

} // namespace engine
