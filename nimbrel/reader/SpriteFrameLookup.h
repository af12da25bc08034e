#pragma once

#include <set>
#include <string>

namespace engine {
class SpriteFrame;
}

namespace nimbrel {

/// How readers and timeline players get from the names in a scene file to a sprite frame.
struct SpriteFrameLookup {
    const std::string& rootPath;
    const std::set<std::string>& preferredSheets;
    std::set<std::string>& loadedSheets;

    /// From the frame cache, else from the named sheet or the picture file of that name, else (with `useDefault`) the
    /// empty picture, else null. An empty name stands for no frame.
    engine::SpriteFrame* find(const std::string& frameName, const std::string& sheetName, bool useDefault) const;
    /// Adds the sheet to the frame cache unless it is among the loaded ones, and answers its path.
    std::string loadSheet(const std::string& sheetName) const;
};

} // namespace nimbrel
