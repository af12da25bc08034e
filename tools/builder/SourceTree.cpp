/*
 * Reads the whole source folder into memory and gives out sources by folder and ending.
 * loadLibraries then builds one scope for each folder, linked to that of its parent, so a source
 * sees the libraries of its own folder and of those above it. It must run before expanded and
 * sharedElements, which look folders up with at and throw for one that was never entered.
 */
#include "tools/builder/SourceTree.h"

#include "tools/source/Expander.h"

#include <algorithm>

namespace tools {

namespace {

bool isLibrary(const Source& source) {
    return source.name.ends_with(".lib.xml");
}

bool isEditorFile(const std::string& name) {
    return name.starts_with('.') || name.ends_with('~');
}

} // namespace

SourceTree::SourceTree(const Path& root) {
    for (const Path& path : std::filesystem::recursive_directory_iterator(root)) {
        // Only the file's own name is tested, so a file inside a folder with a leading dot is
        // still read.
        if (!is_regular_file(path) || isEditorFile(path.filename()))
            continue;
        auto text = readFile(path);
        if (!text)
            throw std::runtime_error(path.string() + " cannot be read");
        _sources.push_back({{path, std::move(*text)}, path.lexically_relative(root)});
    }
    // The directory order is unspecified; sorting makes the digest and the order of under
    // repeatable. Later calls hand out pointers into _sources, so it must not change after this.
    std::ranges::sort(_sources, {}, &Source::name);
}

std::string SourceTree::digest() const {
    std::string digest;
    for (const Source& source : _sources)
        digest += source.name + " " + std::to_string(std::hash<std::string>()(source.text)) + "\n";
    return digest;
}

void SourceTree::loadLibraries() {
    for (const Source& source : _sources)
        enter(source.path.parent_path());
}

// Gives the folder's entry, and on the first visit fills it after those of its parents. For
// pictures/ui it enters pictures and then the empty path, whose scope has no outer one. The
// reference survives the recursion because a map does not move its entries.
SourceTree::Folder& SourceTree::enter(const Path& path) {
    const auto [entry, isNew] = _folders.try_emplace(path);
    Folder& folder = entry->second;
    if (!isNew)
        return folder;
    folder.scope.outer = path.empty() ? nullptr : &enter(path.parent_path()).scope;
    for (const Source& source : _sources) {
        if (isLibrary(source) && source.path.parent_path() == path) {
            // A deque that grows at its end leaves the earlier libraries at their addresses.
            const Element& library = _libraries.emplace_back(parseXml(source));
            std::ranges::move(loadLibrary(library, folder.scope), std::back_inserter(folder.elements));
        }
    }
    return folder;
}

std::vector<const Source*> SourceTree::under(const std::string& folder, std::string_view endings) const {
    const Words wanted = words(endings);
    std::vector<const Source*> found;
    for (const Source& source : _sources) {
        const bool fits = wanted.empty() || std::ranges::count(wanted, source.path.extension().string());
        // The slash keeps "pictures" from matching pictures2/a.svg.
        if (fits && !isLibrary(source) && source.path.string().starts_with(folder + "/"))
            found.push_back(&source);
    }
    return found;
}

Element SourceTree::expanded(const Source& source) const {
    return expand(parseXml(source), _folders.at(source.path.parent_path()).scope);
}

std::vector<const Element*> SourceTree::sharedElements(const Source& source) const {
    std::vector<const Element*> elements;
    // For pictures/ui/a.svg this visits pictures/ui, then pictures, then the empty path of the
    // root, and stops after that.
    for (Path folder = source.path; !folder.empty();) {
        folder = folder.parent_path();
        for (const Element& element : _folders.at(folder).elements)
            elements.push_back(&element);
    }
    return elements;
}

} // namespace tools
