/*
 * Holds pixels in memory and moves them between SVG, raw bytes, PNG and other bitmaps. Cairo draws
 * straight into the pixel vector through a borrowed surface, so no copy is needed after rendering.
 * The raw bytes carry no size, and whoever restores them must give the same width and height.
 * visibleBounds and paste are the two steps for cutting out a picture and setting it into a larger
 * page.
 */
#include "tools/builder/picture/Bitmap.h"

#include "tools/builder/Owned.h"
#include "tools/source/SourceError.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cstring>

namespace tools {

namespace {

using Surface = Owned<cairo_surface_t, cairo_surface_destroy>;

// Cairo neither copies nor frees the pixels, so the vector must outlive the surface and keep its
// size. The cast drops const because Cairo takes a writable pointer, though png only reads through
// it.
Surface surfaceOn(const std::vector<uint32_t>& pixels, int width, int height) {
    auto* data = reinterpret_cast<unsigned char*>(const_cast<uint32_t*>(pixels.data()));
    return Surface(cairo_image_surface_create_for_data(data, CAIRO_FORMAT_ARGB32, width, height, width * 4));
}

// Takes over the error; its message is copied into the exception before the error is freed.
[[noreturn]] void fail(GError* error) {
    const Owned<GError, g_error_free> owned(error);
    throw BadValue(std::string("the picture cannot be drawn: ") + error->message);
}

} // namespace

// The cast comes before the product, which might overflow an int. The pixels start at zero, which
// is fully transparent.
Bitmap::Bitmap(int width, int height) : _width(width), _height(height), _pixels(static_cast<size_t>(width) * height) {}

Bitmap Bitmap::fromSvg(const std::string& svg, int width, int height) {
    GError* error = nullptr;
    const Owned<RsvgHandle, g_object_unref> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!handle)
        fail(error);

    Bitmap bitmap(width, height);
    const Surface surface = surfaceOn(bitmap._pixels, width, height);
    const Owned<cairo_t, cairo_destroy> canvas(cairo_create(surface.get()));
    const RsvgRectangle viewport{0, 0, static_cast<double>(width), static_cast<double>(height)};
    // The viewport is the whole bitmap, so the same SVG drawn at twice the size gains detail.
    if (!rsvg_handle_render_document(handle.get(), canvas.get(), &viewport, &error))
        fail(error);
    // Cairo may hold back drawing; the flush must come before the vector is read directly.
    cairo_surface_flush(surface.get());
    return bitmap;
}

Bitmap Bitmap::fromBytes(const std::string& bytes, int width, int height) {
    Bitmap bitmap(width, height);
    // Too few bytes leave the remaining pixels clear, and surplus bytes are ignored.
    std::memcpy(bitmap._pixels.data(), bytes.data(), std::min(bytes.size(), bitmap._pixels.size() * sizeof(uint32_t)));
    return bitmap;
}

std::string Bitmap::bytes() const {
    return {reinterpret_cast<const char*>(_pixels.data()), _pixels.size() * sizeof(uint32_t)};
}

std::string Bitmap::png() const {
    const auto append = [](void* file, const unsigned char* data, unsigned length) {
        static_cast<std::string*>(file)->append(reinterpret_cast<const char*>(data), length);
        return CAIRO_STATUS_SUCCESS;
    };
    std::string file;
    const cairo_status_t status =
        cairo_surface_write_to_png_stream(surfaceOn(_pixels, _width, _height).get(), append, &file);
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(std::string("a PNG cannot be made: ") + cairo_status_to_string(status));
    return file;
}

Box Bitmap::visibleBounds() const {
    int left = _width, right = -1, top = _height, bottom = -1;
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            // The top byte of a pixel is its alpha.
            if (_pixels[y * _width + x] >> 24 == 0)
                continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = y;
        }
    }
    // A picture with nothing to show still gets one pixel, so its box is never empty.
    if (right < 0)
        return {0, 0, 1, 1};
    // right and bottom are the last visible pixels, so + 2 covers the exclusive end and one clear
    // pixel. Columns 5 to 9 of 20 give left 4 and width 11 - 4 = 7. At the bitmap's edge the clear
    // pixel is left out.
    left = std::max(left - 1, 0);
    top = std::max(top - 1, 0);
    return {left, top, std::min(right + 2, _width) - left, std::min(bottom + 2, _height) - top};
}

// Clamping repeats the edges: for width 3 and bleed 2, the columns -2 to 4 read 0, 0, 0, 1, 2, 2,
// 2. Nothing checks the target, so the caller leaves room for the bleed on all sides.
void Bitmap::paste(const Bitmap& source, const Box& part, int x, int y, int bleed) {
    for (int row = -bleed; row < part.height + bleed; ++row) {
        const int sourceRow = part.y + std::clamp(row, 0, part.height - 1);
        for (int column = -bleed; column < part.width + bleed; ++column) {
            const int sourceColumn = part.x + std::clamp(column, 0, part.width - 1);
            _pixels[(y + row) * _width + x + column] = source._pixels[sourceRow * source._width + sourceColumn];
        }
    }
}

} // namespace tools
