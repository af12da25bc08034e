/*
 * Packs outputs into zip files. The entries of an archive are withdrawn from the build and the
 * finished zip is emitted in their place, so that they ship only inside it.
 */
#include "tools/builder/Archives.h"

#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

namespace tools {

namespace {

void buildArchive(Build& build, const Element& archive) {
    archive.allowOnly("name");
    std::map<std::string, std::string> entries;
    for (const Element& file : archive.children) {
        file.requireTag("file");
        file.allowOnly("name as");
        const std::string& name = file.required("name");
        // Withdrawing removes the output, so a file fits into one archive only, and a second
        // request for it throws. Inside the zip it is called what "as" says, or else keeps its
        // name.
        if (!entries.emplace(file.value("as", name), build.withdraw(name, file.where)).second)
            throw SourceError(file.where, "the archive has " + inQuotes(file.value("as", name)) + " already");
    }
    const auto packed = gorvan::archive::pack(entries);
    if (!packed)
        throw SourceError(archive.where, "the archive cannot be packed");
    build.emit(archive.value("name") + ".zip", *packed, archive.where);
}

} // namespace

void buildArchives(Build& build) {
    const auto archives = build.gather(build.sources.under("archives", ".xml"), [&](const Source* source) {
        return namedItems(build.sources.expanded(*source), "archive", "archives", source->path.stem());
    });
    build.forEach(archives, [&](const Element& archive) { buildArchive(build, archive); });
}

} // namespace tools
