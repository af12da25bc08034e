/*
 * Keeps a picture's size and pixels and empties the GPU slot when they change, so that a backend
 * must make its object anew. A painter runs at the first getImage and is then released.
 */
#include "engine/render/Texture.h"

namespace engine {

bool Texture::init(Image image, std::string path) {
    if (!init(image.getWidth(), image.getHeight()))
        return false;
    // Stored after the other init, which empties _image and would wipe it.
    _image = std::move(image);
    _path = std::move(path);
    return true;
}

bool Texture::init(int width, int height, Painter painter) {
    if (std::min(width, height) < 1 || std::max(width, height) > Image::kMaxSide)
        return false;
    _width = width;
    _height = height;
    _image = {};
    _painter = std::move(painter);
    refine({});
    return true;
}

void Texture::refine(Image finer) {
    _finerImage = std::move(finer);
    _gpu.reset();
}

Texture* Texture::white() {
    static Texture* const texture = [] {
        Image pixel(1, 1);
        pixel.at(0, 0) = {255, 255, 255, 255};
        auto* made = new Texture;
        made->init(std::move(pixel));
        return made;
    }();
    return texture;
}

// A picture of 40 by 20 lying turned at (10, 0) in a texture of 100 by 100 covers 20 by 40 there;
// its top left corner is read at (0.3, 0) and its bottom left at (0.1, 0).
TexCorners Texture::cornersOf(const Rect& rect, bool rotated) const {
    const Size span = rotated ? Size(rect.size.height, rect.size.width) : rect.size;
    const float left = rect.origin.x / _width;
    const float right = (rect.origin.x + span.width) / _width;
    const float top = rect.origin.y / _height;
    const float bottom = (rect.origin.y + span.height) / _height;
    if (rotated)
        return {{right, top}, {left, top}, {right, bottom}, {left, bottom}};
    return {{left, top}, {left, bottom}, {right, top}, {right, bottom}};
}

const Image& Texture::getImage() {
    if (_image.empty()) {
        _image = _painter ? _painter() : Image(_width, _height);
        _painter = {};
    }
    return _image;
}

} // namespace engine
