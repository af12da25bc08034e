#include "engine/render/Image.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <SDL_image.h>

#include <climits>

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface own(SDL_Surface* surface) {
    return {surface, SDL_FreeSurface};
}

uint32_t bigEndianAt(std::span<const uint8_t> bytes, size_t offset, size_t length) {
    uint32_t number = 0;
    for (size_t i = offset; i < std::min(offset + length, bytes.size()); ++i)
        number = number << 8 | bytes[i];
    return number;
}

uint32_t longerSideOfPng(std::span<const uint8_t> bytes) {
    constexpr size_t kWidthOffset = 16;
    constexpr size_t kHeightOffset = 20;
    return std::max(bigEndianAt(bytes, kWidthOffset, 4), bigEndianAt(bytes, kHeightOffset, 4));
}

/// Walks the segments to the frame header, passing over stray bytes as the decoder does.
uint32_t longerSideOfJpeg(std::span<const uint8_t> bytes) {
    for (size_t at = 2; at < bytes.size();) {
        const uint32_t marker = bigEndianAt(bytes, at, 2);
        const bool isTable = marker == 0xffc4 || marker == 0xffcc;
        if (marker >> 4 == 0xffc && !isTable)
            return std::max(bigEndianAt(bytes, at + 5, 2), bigEndianAt(bytes, at + 7, 2));
        const bool hasLength = isTable || (marker >= 0xffda && marker < 0xffff);
        at += hasLength ? 2 + bigEndianAt(bytes, at + 2, 2) : 1;
    }
    return 0;
}

/// Only the three formats in use are tried: every other decoder would be one more reader of foreign bytes.
Surface decode(std::span<const uint8_t> bytes) {
    // The decoders' own start on first use is not safe from two threads.
    [[maybe_unused]] static const int started = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);

    SDL_RWops* source = bytes.size() <= INT_MAX ? SDL_RWFromConstMem(bytes.data(), int(bytes.size())) : nullptr;
    if (!source)
        return own(nullptr);
    // A decoder clears memory for whatever size a file claims: gigabytes for a few hostile bytes. WebP cannot claim
    // that much.
    Surface surface = own(nullptr);
    if (IMG_isPNG(source) && longerSideOfPng(bytes) <= Image::kMaxSide)
        surface = own(IMG_LoadPNG_RW(source));
    else if (IMG_isJPG(source) && longerSideOfJpeg(bytes) <= Image::kMaxSide)
        surface = own(IMG_LoadJPG_RW(source));
    else if (IMG_isWEBP(source))
        surface = own(IMG_LoadWEBP_RW(source));
    SDL_RWclose(source);
    return surface;
}

} // namespace

Image::Image(int width, int height)
    : _bytes(size_t(width) * height * sizeof(Color4B)), _width(width), _height(height) {}

bool Image::initWithData(std::span<const uint8_t> bytes) {
    Surface surface = decode(bytes);
    if (!surface || surface->w > kMaxSide || surface->h > kMaxSide)
        return false;
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32)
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
    const std::optional<Bytes> bytes = FileUtils::getInstance()->tryRead(file);
    if (bytes && initWithData(*bytes))
        return true;
    log::error("Cannot load the picture %s: %s", file.c_str(),
               bytes ? "it is no whole PNG, JPEG or WebP file, or too large" : "it cannot be read");
    return false;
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
