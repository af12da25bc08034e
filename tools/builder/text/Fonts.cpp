/*
 * Emits the font styles as they are and cuts each face to the characters in use plus the ranges it
 * keeps. Fontconfig finds the installed file, HarfBuzz makes the subset, and the bytes go through
 * the build's cache. What the finished faces really hold is then compared with the characters in
 * use, and each one that is in no face becomes an error. The characters must therefore be noted
 * before buildFonts runs.
 */
#include "tools/builder/text/Fonts.h"

#include "tools/builder/Owned.h"

#include <fontconfig/fontconfig.h>
#include <hb-subset.h>

namespace tools {

namespace {

using Face = Owned<hb_face_t, hb_face_destroy>;
using Blob = Owned<hb_blob_t, hb_blob_destroy>;

struct InstalledFont {
    std::string file;
    int index = 0; ///< Within a collection.
};

InstalledFont findFont(const Element& face) {
    // Fontconfig's own pattern syntax, such as "Family:style=Bold".
    const std::string name = face.required("family") + ":style=" + face.required("style");
    const Owned<FcPattern, FcPatternDestroy> pattern(FcNameParse(reinterpret_cast<const FcChar8*>(name.c_str())));
    const Owned<FcObjectSet, FcObjectSetDestroy> wanted(FcObjectSetBuild(FC_FILE, FC_INDEX, nullptr));
    const Owned<FcFontSet, FcFontSetDestroy> fonts(FcFontList(nullptr, pattern.get(), wanted.get()));
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        // The file name belongs to the font set, so it is copied into the result before the set is
        // destroyed on return.
        FcChar8* file = nullptr;
        int index = 0;
        FcPatternGetString(fonts->fonts[i], FC_FILE, 0, &file);
        FcPatternGetInteger(fonts->fonts[i], FC_INDEX, 0, &index);
        // The upper half of an index picks an instance of a variable font, which a subset would not keep.
        if (file && index >> 16 == 0)
            return {reinterpret_cast<const char*>(file), index};
    }
    throw SourceError(face.where,
                      "the font " + inQuotes(name) + " is not installed; its package is " + face.value("package"));
}

/// The characters in use, and those of the ranges that the face keeps for texts which come from elsewhere.
std::u32string charactersFor(const Element& face, const Characters& characters) {
    // Characters may occur twice here, from a text and from a range, which does no harm in the set
    // that they end up in.
    std::u32string kept;
    for (const auto& [character, where] : characters.firstUses)
        kept += character;
    for (const std::string& range : words(face.value("keep"))) {
        const std::u32string ends = decodeUtf8(range);
        // A range is exactly three characters with a hyphen in the middle. Both ends are included,
        // and a range whose ends are swapped adds nothing.
        if (ends.size() != 3 || ends[1] != U'-')
            throw SourceError(face.where, inQuotes(range) + " should look like \"a-z\"");
        for (char32_t character = ends[0]; character <= ends[2]; ++character)
            kept += character;
    }
    return kept;
}

std::string subset(const InstalledFont& font, const std::u32string& kept) {
    const Blob blob(hb_blob_create_from_file(font.file.c_str()));
    const Face whole(hb_face_create(blob.get(), font.index));
    const Owned<hb_subset_input_t, hb_subset_input_destroy> input(hb_subset_input_create_or_fail());
    for (const char32_t character : kept)
        hb_set_add(hb_subset_input_unicode_set(input.get()), character);
    // All names stay, for the licence notices among them.
    hb_set_add_range(hb_subset_input_set(input.get(), HB_SUBSET_SETS_NAME_ID), 0, HB_OT_NAME_ID_LICENSE_URL);

    // HarfBuzz gives null when it cannot make the subset. The error has no place of its own;
    // buildFace makes this call within located, which has the face's.
    const Face cutDown(hb_subset_or_fail(whole.get(), input.get()));
    if (!cutDown)
        throw BadValue(font.file + " cannot be cut");
    // The data pointer leads into this blob, which must live until the returned string has copied
    // the bytes.
    const Blob bytes(hb_face_reference_blob(cutDown.get()));
    unsigned length = 0;
    const char* data = hb_blob_get_data(bytes.get(), &length);
    return {data, length};
}

// Reads the characters back from the finished font, since a subset silently lacks those that the
// installed font does not have. The blob only refers to fontBytes without copying them, so it must
// not outlive them.
std::vector<char32_t> charactersOf(const std::string& fontBytes) {
    const Blob blob(hb_blob_create(fontBytes.data(), fontBytes.size(), HB_MEMORY_MODE_READONLY, nullptr, nullptr));
    const Face face(hb_face_create(blob.get(), 0));
    const Owned<hb_set_t, hb_set_destroy> set(hb_set_create());
    hb_face_collect_unicodes(face.get(), set.get());
    std::vector<char32_t> characters;
    // Starting from the invalid value makes hb_set_next give the first member of the set.
    for (hb_codepoint_t character = HB_SET_VALUE_INVALID; hb_set_next(set.get(), &character);)
        characters.push_back(character);
    return characters;
}

/// Gives the characters that the face holds.
std::vector<char32_t> buildFace(Build& build, const Element& face, const Characters& characters) {
    face.requireTag("face");
    face.allowOnly("name family style package keep");
    const std::u32string kept = charactersFor(face, characters);
    // Both the face's attributes and the characters to keep shape the font, so both go into the
    // key and a change to either one asks for a new subset.
    const std::string recipe = toXml(face) + std::to_string(std::hash<std::u32string>()(kept));
    const std::string bytes = build.cache.get(
        build.cache.keyOf(recipe), [&] { return located(face.where, [&] { return subset(findFont(face), kept); }); });
    build.emit("fonts/" + face.required("name"), bytes, face.where);
    return charactersOf(bytes);
}

} // namespace

void buildFonts(Build& build, const Characters& characters) {
    build.forEach(build.sources.under("fonts", ".font"),
                  [&](const Source* style) { build.emit(style->path, style->text, Location::startOf(style->name)); });

    const auto faces = build.gather(build.sources.under("fonts", ".xml"),
                                    [&](const Source* source) { return build.sources.expanded(*source).children; });
    const auto held = build.gather(faces, [&](const Element& face) { return buildFace(build, face, characters); });
    // After an error some face may have given no characters, and each of its characters would be
    // reported as missing too.
    if (faces.empty() || !build.errors().empty())
        return;

    // One face that holds a character is enough, even if the others lack it. What remains still
    // knows the first place that uses it.
    std::map<char32_t, Location> missing = characters.firstUses;
    for (const char32_t character : held)
        missing.erase(character);
    for (const auto& [character, where] : missing) {
        char code[16];
        std::snprintf(code, sizeof code, "U+%04X", static_cast<unsigned>(character));
        // Each character gets an attempt of its own, so that one error does not end the loop.
        build.attempt([&] { throw SourceError(where, std::string("no face has the character ") + code); });
    }
}

} // namespace tools
