#pragma once

#include "tools/builder/Disk.h"
#include "tools/source/Scope.h"

#include <deque>

namespace tools {

struct Source : SourceFile {
    Path path; ///< Below the source folder.
};

/// All the sources, read at once, and the libraries that each of them sees.
class SourceTree {
public:
    explicit SourceTree(const Path& root);

    /// Changes whenever a source is added, removed, renamed or edited.
    std::string digest() const;

    void loadLibraries();

    /// The sources in and below a folder with one of the blank-separated endings, or with any; never libraries.
    std::vector<const Source*> under(const std::string& folder, std::string_view endings = "") const;

    /// The XML of a source with its templates, loops and variables carried out.
    Element expanded(const Source& source) const;

    /// The elements of libraries that are neither variables nor templates, from the nearest library on.
    std::vector<const Element*> sharedElements(const Source& source) const;

private:
    struct Folder {
        Scope scope;
        std::vector<Element> elements;
    };

    Folder& enter(const Path& path);

    std::vector<Source> _sources;
    std::deque<Element> _libraries;
    std::map<Path, Folder> _folders;
};

} // namespace tools
