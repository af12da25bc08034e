#pragma once

#include "engine/base/Geometry.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class SpriteFrame;
}

namespace skeleton {

struct AtlasRegion {
    std::string name;
    std::string pageFile;
    engine::Rect place; ///< As it lies in the page: width and height are exchanged when it is rotated.
    bool rotated = false;
    engine::Vec2 offset;
    engine::Size originalSize;

    /// Loads the page; null when that fails.
    engine::SpriteFrame* createFrame() const;
};

/// Where the pictures of a skeleton lie. The file is JSON: "pages" maps a picture beside it to its regions, and those
/// map a name to "x", "y", "width", "height" and, optionally, "rotated", "offset" and "size".
class Atlas {
public:
    /// Null, with a line in the log, for a missing or malformed file.
    static std::shared_ptr<const Atlas> load(const std::string& file);

    const std::vector<AtlasRegion>& getRegions() const { return _regions; }
    const AtlasRegion* findRegion(const std::string& name) const;

private:
    std::vector<AtlasRegion> _regions;
};

} // namespace skeleton
