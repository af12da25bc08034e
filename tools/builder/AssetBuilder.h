#pragma once

#include <string>
#include <vector>

namespace tools {

struct BuildReport {
    std::vector<std::string> errors;
    int written = 0;
    int removed = 0;
};

/// Brings the output folder up to date with the sources (see assets/README.md). With errors it stays as it was.
/// What is costly to make is kept in a folder beside it, named like it with ".cache".
BuildReport buildAssets(const std::string& sourceFolder, const std::string& outputFolder, const std::string& package,
                        bool withDensePictures = true);

} // namespace tools
