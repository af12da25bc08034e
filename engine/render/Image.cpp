#include "engine/render/Image.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/render/PictureFile.h"

#include <SDL_image.h>

#include <climits>

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface own(SDL_Surface* surface) {
    return {surface, SDL_FreeSurface};
}

/// Pictures that build up while they load have about ten.
constexpr int kMostScans = 50;

std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> open(std::span<const uint8_t> file) {
    return {SDL_RWFromConstMem(file.data(), int(std::min<size_t>(file.size(), INT_MAX))), SDL_RWclose};
}

/// Only the three formats in use are tried: every other decoder would be one more reader of foreign bytes.
Surface decode(std::span<const uint8_t> bytes) {
    // The decoders' own start on first use is not safe from two threads.
    [[maybe_unused]] static const int started = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);

    const auto source = open(bytes);
    if (IMG_isPNG(source.get())) {
        const Bytes essentials = pictureFile::essentialsOfPng(bytes);
        if (pictureFile::isReadable(pictureFile::sidesOfPng(essentials)))
            return own(IMG_LoadPNG_RW(open(essentials).get()));
    } else if (IMG_isJPG(source.get())) {
        const auto [sides, scanCount] = pictureFile::outlineOfJpeg(bytes);
        if (pictureFile::isReadable(sides) && scanCount <= kMostScans)
            return own(IMG_LoadJPG_RW(source.get()));
    } else if (IMG_isWEBP(source.get())) {
        if (pictureFile::isReadable(pictureFile::sidesOfWebp(bytes)))
            return own(IMG_LoadWEBP_RW(source.get()));
    }
    return own(nullptr);
}

} // namespace

Image::Image(int width, int height)
    : _bytes(size_t(width) * height * sizeof(Color4B)), _width(width), _height(height) {}

bool Image::initWithData(std::span<const uint8_t> bytes) {
    Surface surface = decode(bytes);
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface = own(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface)
        return false;

    *this = Image(surface->w, surface->h);
    // The one format that SDL premultiplies differs from ours only in the order of red and blue, which does not matter.
    static_assert(SDL_BYTEORDER == SDL_LIL_ENDIAN);
    return SDL_PremultiplyAlpha(_width, _height, SDL_PIXELFORMAT_ARGB8888, surface->pixels, surface->pitch,
                                SDL_PIXELFORMAT_ARGB8888, _bytes.data(), rowBytes()) == 0;
}

bool Image::initWithFile(const std::string& file) {
    return FileUtils::getInstance()->load(file, [this](const std::string& path, const Bytes& contents) {
        if (!initWithData(contents))
            throw std::runtime_error("it is no whole PNG, JPEG or WebP file, or too large");
        _file = path;
    });
}

bool Image::savePng(const std::string& path) const {
    const Surface surface = own(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(_bytes.data()), _width, _height,
                                                                   32, rowBytes(), SDL_PIXELFORMAT_RGBA32));
    if (surface && !empty() && IMG_SavePNG(surface.get(), path.c_str()) == 0)
        return true;
    log::error("Cannot write the picture %s: %s", path.c_str(), empty() ? "it has no pixels" : SDL_GetError());
    return false;
}

void Image::flipVertically() {
    for (int y = 0; y < _height / 2; ++y)
        std::swap_ranges(&at(0, y), &at(0, y) + _width, &at(0, _height - 1 - y));
}

} // namespace engine
