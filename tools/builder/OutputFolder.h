#pragma once

#include "tools/builder/AssetBuilder.h"
#include "tools/builder/Build.h"

namespace tools {

/// The built assets. A manifest lists what the builder put there, so it never removes anything else.
class OutputFolder {
public:
    OutputFolder(Path folder, Path manifest);

    /// Whether the last update was made for this state of the sources, and all its files are still there.
    bool holds(const std::string& state) const;

    BuildReport update(const Outputs& outputs, const std::string& state);

private:
    void writeManifest(const std::string& state);

    Path _folder;
    Path _manifest;
    std::string _state;
    std::set<std::string> _files;
};

} // namespace tools
