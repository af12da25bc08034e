/*
 * Opens outline-font files, shapes text with HarfBuzz and draws glyphs through FreeType into a
 * coverage picture. Both libraries read the same bytes, which the face keeps. Shaping and ink
 * boxes come in font units and are divided by the units per em, while drawing scales the same
 * units to pixels. The shaper is made only after FreeType has accepted the file, so its presence
 * marks a usable face.
 */
#include "engine/text/FontFace.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/text/Coverage.h"

#include <freetype/freetype.h>
#include <freetype/ftglyph.h>
#include <freetype/ftoutln.h>
#include <freetype/ftstroke.h>
#include <hb.h>

#include <unordered_map>

namespace engine {
namespace {

/// FreeType counts pixels in 64ths and factors in 65536ths.
constexpr float kPixelUnits = 64;
constexpr float kFactorUnits = 65536;

FT_Library library() {
    static const FT_Library instance = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return instance;
}

// Replaces the glyph by the outer border of its stroke; the last argument frees the old one, which
// is why the pointer comes by reference. The radius is in 64ths, so 2 pixels become 128. Without a
// stroker the glyph stays as it is.
void fatten(FT_Glyph& glyph, float pixels) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(library(), &stroker) != 0)
        return;
    FT_Stroker_Set(stroker, std::lround(pixels * kPixelUnits), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

void fill(FT_Outline& outline, Coverage& coverage) {
    FT_Raster_Params params{};
    // Direct mode hands over spans instead of filling a bitmap. The clip box, in whole pixels,
    // keeps them inside the picture, as addSpan demands.
    params.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
    params.clip_box = {0, 0, coverage.getWidth(), coverage.getHeight()};
    params.user = &coverage;
    params.gray_spans = [](int y, int count, const FT_Span* spans, void* target) {
        for (const FT_Span& span : std::span(spans, count))
            static_cast<Coverage*>(target)->addSpan(span.x, y, span.len, span.coverage);
    };
    FT_Outline_Render(library(), &outline, &params);
}

} // namespace

const FontFace* FontFace::load(const std::string& file) {
    static auto* faces = new std::unordered_map<std::string, FontFace>;

    // Entries of this map do not move when it grows, so the pointers handed out stay valid. A file
    // that failed keeps an entry without a shaper and gives null from then on without another
    // attempt.
    const auto [entry, isNew] = faces->try_emplace(file);
    FontFace& face = entry->second;
    if (!isNew)
        return face._shaper ? &face : nullptr;
    const FileUtils* files = FileUtils::getInstance();
    if (files->fullPaths(file).empty())
        log::error("The typeface %s is missing", file.c_str());
    files->load(file, [&](const std::string&, const Bytes& contents) {
        if (!face.open(contents))
            throw std::runtime_error("it is no outline font");
    });
    return face._shaper ? &face : nullptr;
}

bool FontFace::open(Bytes file) {
    // Neither library copies the bytes, so they must be in their final place before being handed
    // over and must not change afterwards.
    _file = std::move(file);
    if (_file.empty() || FT_New_Memory_Face(library(), _file.data(), FT_Long(_file.size()), 0, &_outlines) != 0 ||
        !FT_IS_SCALABLE(_outlines))
        return false;
    _unitsPerEm = _outlines->units_per_EM;

    hb_blob_t* blob = hb_blob_create(asText(_file).data(), _file.size(), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    // A new HarfBuzz font is scaled to the units per em, so its positions are in font units. It
    // holds the face and the face holds the blob, hence both references can be given up here.
    _shaper = hb_font_create(face);
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    return true;
}

bool FontFace::has(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(_shaper, character, &glyph);
}

void FontFace::shape(std::u32string_view paragraph, size_t begin, size_t end, bool rightToLeft,
                     std::vector<Glyph>& glyphs) const {
    hb_buffer_t* buffer = hb_buffer_create();
    // The whole paragraph is passed along with the stretch, so that letters at its edges can join
    // with their neighbours and clusters count from the start of the paragraph.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(paragraph.data()), int(paragraph.size()), begin,
                        int(end - begin));
    hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // Fills in script and language; the direction set above is kept.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(_shaper, buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    for (unsigned i = 0; i < count; ++i) {
        // After shaping, the codepoint holds a glyph index. The face number stays 0, since a face
        // does not know its place in a style.
        glyphs.push_back({.id = infos[i].codepoint,
                          .cluster = infos[i].cluster,
                          .advance = places[i].x_advance / _unitsPerEm,
                          .position = {places[i].x_offset / _unitsPerEm, places[i].y_offset / _unitsPerEm}});
    }
    hb_buffer_destroy(buffer);
}

Rect FontFace::inkBox(uint32_t glyph) const {
    hb_glyph_extents_t ink{};
    hb_font_get_glyph_extents(_shaper, glyph, &ink);
    // HarfBuzz measures from the top down with a negative height: a top of 700 and a height of
    // -900 at 1000 units give a bottom of -0.2 and a height of 0.9. An unknown glyph leaves an
    // empty box.
    return {ink.x_bearing / _unitsPerEm, (ink.y_bearing + ink.height) / _unitsPerEm, ink.width / _unitsPerEm,
            -ink.height / _unitsPerEm};
}

void FontFace::draw(uint32_t glyph, float em, Vec2 origin, float grow, Coverage& coverage) const {
    FT_Glyph shape = nullptr;
    // Loaded unscaled, so that the matrix below does all the scaling. The glyph is copied out of
    // the face's slot, which the next load overwrites.
    if (FT_Load_Glyph(_outlines, glyph, FT_LOAD_NO_SCALE) != 0 || _outlines->glyph->format != FT_GLYPH_FORMAT_OUTLINE ||
        FT_Get_Glyph(_outlines->glyph, &shape) != 0)
        return;

    // From font units to 64ths of a pixel: 32 pixels to an em of 2048 units give 65536, a factor
    // of exactly 1, so 2048 units become 32 pixels.
    const FT_Fixed factor = std::lround(em / _unitsPerEm * kPixelUnits * kFactorUnits);
    FT_Matrix scale{factor, 0, 0, factor};
    FT_Vector shift{std::lround(origin.x * kPixelUnits), std::lround(origin.y * kPixelUnits)};
    FT_Glyph_Transform(shape, &scale, &shift);
    // Comes after the scaling because the growth is in pixels.
    if (grow > 0)
        fatten(shape, grow);
    fill(reinterpret_cast<FT_OutlineGlyph>(shape)->outline, coverage);
    FT_Done_Glyph(shape);
}

} // namespace engine
