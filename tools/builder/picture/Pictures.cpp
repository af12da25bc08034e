/*
 * Draws the SVG sources and emits them as single PNGs or packed into sheets with an index.
 * buildPictures reads all pictures, reports equal names, draws each picture into the cache, then
 * groups them by folder and builds the sheets from the cached pixels. Sizes and positions are in
 * points, and a density multiplies them only when pixels are made, so one index serves both
 * densities. Cache keys are built from the content and the density, so a changed picture also
 * renews its sheet.
 */
#include "tools/builder/picture/Pictures.h"

#include "engine/render/PictureFile.h"
#include "tools/builder/Plist.h"
#include "tools/builder/picture/Packer.h"
#include "tools/builder/picture/Svg.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace tools {

namespace {

constexpr std::string_view kSingleFolder = "single";
// In points: each picture's edge pixels are repeated this far round it, so that blending at its
// edge does not pick up a neighbour.
constexpr int kBleed = 2;
constexpr int kHighestDensity = 2;

/// A density is pixels to a point. The twin for large displays differs in nothing else.
std::string pngName(const std::string& name, int density) {
    return name + (density == 1 ? "" : "@2x") + ".png";
}

Box operator*(const Box& box, int factor) {
    return {box.x * factor, box.y * factor, box.width * factor, box.height * factor};
}

struct Picture {
    std::string name; ///< Without ".png".
    std::string folder;
    Svg svg;
    bool trims;
    // Made from the SVG text alone; keyAt adds the density.
    std::string key;
    Location where;
};

// The folder's name decides the kind: ui.atlas gives the index ui.atlas and the picture ui.png,
// while icons gives icons.plist and icons.png.
struct Sheet {
    std::string folder;
    std::vector<const Picture*> pictures;

    bool isAtlas() const { return folder.ends_with(".atlas"); }
    std::string name() const { return Path(folder).replace_extension(); }
    std::string indexFile() const { return isAtlas() ? folder : folder + ".plist"; }
};

std::vector<Picture> readPictures(Build& build, const Source& source, const std::set<std::string>& untrimmed) {
    const Path below = source.path.lexically_relative("pictures");
    // A picture directly in "pictures" has no folder to name its sheet.
    if (!below.has_parent_path())
        throw SourceError(Location::startOf(source.name),
                          "a picture belongs in the folder of a sheet, or in \"single\"");

    Element root = build.sources.expanded(source);
    Element ownDefs;
    // The definitions that a "pictures" root shares among its drawings are taken out, so that only
    // the drawings remain as items.
    if (root.tag == "pictures") {
        const auto isDefs = [](const Element& child) { return child.tag == "defs"; };
        std::ranges::copy_if(root.children, std::back_inserter(ownDefs.children), isDefs);
        std::erase_if(root.children, isDefs);
    }
    std::vector<const Element*> shared = build.sources.sharedElements(source);
    // The file's own definitions come first, followed by those of the libraries from the nearest
    // folder outward.
    shared.insert(shared.begin(), &ownDefs);

    std::vector<Picture> pictures;
    for (const Element& element : namedItems(std::move(root), "svg", "pictures", source.path.stem())) {
        const std::string name = replaceAll(element.value("name"), ".png", "");
        // The "trim" flag of the element wins over the set, whose names end in ".png".
        const bool trims = element.flag("trim", !untrimmed.contains(name + ".png"));
        const Svg svg = completeSvg(element, shared);
        // Only the first folder counts: ui/icons/a.svg belongs to the sheet ui.
        pictures.push_back({name, *below.begin(), svg, trims, build.cache.keyOf(svg.text), element.where});
    }
    return pictures;
}

std::string keyAt(const Build& build, const std::string& recipe, int density) {
    return build.cache.keyOf(recipe + " at " + std::to_string(density));
}

// Caches the raw pixels and not a PNG, as a sheet needs them again for pasting. The size is not in
// the cached bytes and is worked out anew from the SVG.
Bitmap draw(const Build& build, const Picture& picture, int density) {
    const int width = picture.svg.width * density;
    const int height = picture.svg.height * density;
    const std::string pixels = build.cache.get(keyAt(build, picture.key, density), [&] {
        return located(picture.where, [&] { return Bitmap::fromSvg(picture.svg.text, width, height).bytes(); });
    });
    return Bitmap::fromBytes(pixels, width, height);
}

/// The index entry of a picture whose `part` lies at `place` in the sheet.
Json entryOf(const Sheet& sheet, const Svg& svg, const Box& part, const Box& place) {
    // The offset leads from the centre of the whole picture to the centre of the part, with y
    // pointing up. For a picture of 100 x 50 and a part of 40 x 20 at (10, 5), it is 10 + (40 -
    // 100) / 2 = -20 and (50 - 20) / 2 - 5 = 10.
    Json entry = {{"size", {svg.width, svg.height}},
                  {"offset", {part.x + (part.width - svg.width) / 2.0, (svg.height - part.height) / 2.0 - part.y}}};
    if (sheet.isAtlas())
        entry.update({{"x", place.x}, {"y", place.y}, {"width", place.width}, {"height", place.height}});
    else
        entry["rect"] = {place.x, place.y, place.width, place.height};
    return entry;
}

/// Gives the index, a zero byte and the PNG, as one cache entry.
std::string makeSheet(const Build& build, const Sheet& sheet, int density) {
    std::vector<Box> parts;
    std::vector<Box> cells;
    for (const Picture* picture : sheet.pictures) {
        // The layout is measured at density 1 whatever the sheet's density, so both PNGs have the
        // same arrangement and fit the same index.
        const Bitmap bitmap = draw(build, *picture, 1);
        const Box& part = parts.emplace_back(picture->trims ? bitmap.visibleBounds() : bitmap.bounds());
        // The bleed lies on both sides, so a part of 40 x 20 takes a cell of 44 x 24.
        cells.push_back({0, 0, part.width + 2 * kBleed, part.height + 2 * kBleed});
    }
    // Fills in the positions of the cells and keeps their order, so cells[i], parts[i] and
    // pictures[i] belong together.
    const std::optional<Box> size = pack(cells, kLongestSide);
    if (!size)
        throw SourceError(sheet.pictures.back()->where, "the sheet " + inQuotes(sheet.folder) + " is full");

    Bitmap page(size->width * density, size->height * density);
    Json entries;
    for (size_t i = 0; i < cells.size(); ++i) {
        const Picture& picture = *sheet.pictures[i];
        // The place is the part without its bleed; paste writes the bleed into the margin of the
        // cell.
        const Box place{cells[i].x + kBleed, cells[i].y + kBleed, parts[i].width, parts[i].height};
        page.paste(draw(build, picture, density), parts[i] * density, place.x * density, place.y * density,
                   kBleed * density);
        entries[picture.name + (sheet.isAtlas() ? "" : ".png")] = entryOf(sheet, picture.svg, parts[i], place);
    }
    Json index;
    // The page carries the name of the PNG at density 1, because the index is emitted only at that
    // density.
    if (sheet.isAtlas())
        index["pages"][pngName(sheet.name(), 1)] = entries;
    else
        index["frames"] = entries;
    return (sheet.isAtlas() ? index.dump() : toPlist(index)) + '\0' + page.png();
}

/// Refuses what the game could not read at the highest density, also where that one is not built.
void emitPng(Build& build, const std::string& name, int density, std::string png, const Location& where) {
    const auto [width, height] = engine::pictureFile::sidesOfPng(engine::toBytes(png));
    // At density 1 the sides are doubled for the test, so a PNG of 1000 x 500 must also be
    // readable at 2000 x 1000.
    const uint32_t factor = kHighestDensity / density;
    if (!engine::pictureFile::isReadable({width * factor, height * factor}))
        throw SourceError(where, inQuotes(name) + " gets more pixels than the game reads; split it");
    build.emit(pngName(name, density), std::move(png), where);
}

void buildSheet(Build& build, const Sheet& sheet, int density) {
    // The recipe holds all that shapes the sheet: its folder and, in order, the name, trimming and
    // content key of each picture. Whatever else comes to affect makeSheet must be added, or an
    // old sheet is taken from the cache.
    std::string recipe = sheet.folder;
    for (const Picture* picture : sheet.pictures)
        recipe += "\n" + picture->name + (picture->trims ? " trimmed " : " whole ") + picture->key;
    const std::string both =
        build.cache.get(keyAt(build, recipe, density), [&] { return makeSheet(build, sheet, density); });
    // The first zero byte ends the index. The PNG behind it has zero bytes of its own, so the
    // search must run from the front.
    const size_t end = both.find('\0');
    if (density == 1)
        build.emit(sheet.indexFile(), both.substr(0, end), sheet.pictures.front()->where);
    emitPng(build, sheet.name(), density, both.substr(end + 1), sheet.pictures.front()->where);
}

void buildPicture(Build& build, const Picture& picture, int density) {
    if (picture.folder == kSingleFolder) {
        const auto encode = [&] { return draw(build, picture, density).png(); };
        // The prefix keeps the key of the finished PNG apart from that of the raw pixels, which
        // draw stores for the same picture.
        emitPng(build, picture.name, density, build.cache.get(keyAt(build, "png" + picture.key, density), encode),
                picture.where);
    } else if (!build.cache.holds(keyAt(build, picture.key, density))) {
        // Only fills the cache for buildSheet; the bitmap itself is dropped.
        draw(build, picture, density);
    }
}

/// Frames and single pictures are found by their bare names; only an atlas has names of its own.
void refuseEqualNames(Build& build, const std::vector<Picture>& pictures) {
    std::map<std::string, const Picture*> named;
    for (const Picture& picture : pictures) {
        // Pictures outside an atlas share one space, so icons/star clashes with single/star, but
        // ui.atlas/star does not.
        const std::string space = Sheet{picture.folder}.isAtlas() ? picture.folder + "/" : "";
        // The first picture of a name stays in the map, and each later one is reported against it.
        if (const auto [first, isNew] = named.emplace(space + picture.name, &picture); !isNew) {
            const std::string fault = inQuotes(picture.name) + " is drawn at " + first->second->where.text() + " too";
            build.attempt([&] { throw SourceError(picture.where, fault); });
        }
    }
}

} // namespace

std::set<std::string> buildPictures(Build& build, const std::set<std::string>& untrimmed, bool withDensePictures) {
    const std::vector<int> densities = withDensePictures ? std::vector{1, kHighestDensity} : std::vector{1};
    const auto pictures = build.gather(build.sources.under("pictures", ".svg .xml"),
                                       [&](const Source* source) { return readPictures(build, *source, untrimmed); });
    refuseEqualNames(build, pictures);
    // Drawing first spreads the pictures of one large sheet over all cores.
    build.forEach(pictures, [&](const Picture& picture) {
        for (const int density : densities)
            buildPicture(build, picture, density);
    });

    // Compares only with the last sheet, so the pictures of one folder must be neighbours. The
    // sources are sorted by name, which keeps them together as long as gather preserves that
    // order.
    std::vector<Sheet> sheets;
    std::set<std::string> frames;
    for (const Picture& picture : pictures) {
        if (picture.folder == kSingleFolder)
            continue;
        if (sheets.empty() || sheets.back().folder != picture.folder)
            sheets.push_back({picture.folder});
        // Sheets point into pictures, which must stay unchanged until they are built.
        sheets.back().pictures.push_back(&picture);
        // The result names only what lies in plain sheets; single pictures and atlas entries are
        // left out.
        if (!sheets.back().isAtlas())
            frames.insert(picture.name + ".png");
    }
    build.forEach(sheets, [&](const Sheet& sheet) {
        for (const int density : densities)
            buildSheet(build, sheet, density);
    });
    return frames;
}

} // namespace tools
