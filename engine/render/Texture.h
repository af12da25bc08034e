#pragma once

#include "engine/base/Ref.h"
#include "engine/render/GpuResource.h"
#include "engine/render/Image.h"
#include "engine/render/Vertex.h"

#include <functional>
#include <string>
#include <utility>

namespace engine {

/// Filters and wrap modes, by their GL numbers.
struct TexParams {
    static constexpr uint32_t kNearest = 0x2600;
    static constexpr uint32_t kLinear = 0x2601;
    static constexpr uint32_t kNearestMipmapNearest = 0x2700;
    static constexpr uint32_t kLinearMipmapNearest = 0x2701;
    static constexpr uint32_t kNearestMipmapLinear = 0x2702;
    static constexpr uint32_t kLinearMipmapLinear = 0x2703;
    static constexpr uint32_t kRepeat = 0x2901;
    static constexpr uint32_t kClampToEdge = 0x812F;

    uint32_t minFilter = kLinear;
    uint32_t magFilter = kLinear;
    uint32_t wrapS = kClampToEdge;
    uint32_t wrapT = kClampToEdge;

    bool operator==(const TexParams&) const = default;
};

/// A picture to draw with. One pixel is one point; row 0 is the top.
class Texture : public Ref {
public:
    using Painter = std::function<Image()>;

    bool init(Image image, std::string path = {});
    /// A texture whose pixels are painted only if a backend comes to need them. Without a painter it is transparent,
    /// which is how render targets start.
    bool init(int width, int height, Painter painter = {});

    /// One white pixel, for shapes of plain colour.
    static Texture* white();

    int getPixelsWide() const { return _width; }
    int getPixelsHigh() const { return _height; }
    Size getContentSize() const { return {float(_width), float(_height)}; }
    /// The full path of the file it came from, or its key in the cache.
    const std::string& getPath() const { return _path; }
    /// Every image is premultiplied as it is decoded.
    bool hasPremultipliedAlpha() const { return true; }

    void generateMipmap() { _mipmaps = true; }
    bool hasMipmaps() const { return _mipmaps; }
    void setTexParameters(const TexParams& params) { _params = params; }
    const TexParams& getTexParameters() const { return _params; }

    /// The coordinates of a picture of the given size at the given place; a rotated one lies turned clockwise there.
    TexCorners cornersOf(const Rect& rect, bool rotated = false) const;

    const Image& getImage();
    /// Shows a finer picture of the same thing, or its own again for an empty one. It is kept only until the next
    /// upload takes it.
    void refine(Image finer);
    Image takeFinerImage() { return std::exchange(_finerImage, {}); }
    GpuSlot& gpuSlot() { return _gpu; }

private:
    int _width = 0;
    int _height = 0;
    Image _image;
    Image _finerImage;
    Painter _painter;
    std::string _path;
    TexParams _params;
    bool _mipmaps = false;
    GpuSlot _gpu;
};

} // namespace engine
