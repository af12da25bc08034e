/*
 * Reads the regions of a skeleton's pictures from JSON into one flat list and makes sprite frames
 * from them on request. `load` settles page paths and default sizes, so that `createFrame` needs
 * only the region.
 */
#include "runtimes/skeleton/Atlas.h"

#include "engine/base/Log.h"
#include "engine/files/JsonFile.h"
#include "engine/render/SpriteFrame.h"

#include <algorithm>

using namespace engine;

namespace skeleton {
namespace {

// A region stored rotated as 30 by 80 is 80 by 30 upright.
Size uprightSize(const AtlasRegion& region) {
    const Size size = region.place.size;
    return region.rotated ? Size{size.height, size.width} : size;
}

AtlasRegion readRegion(const std::string& name, const std::string& pageFile, const Json& json) {
    AtlasRegion region{name, pageFile};
    region.place = {json["x"].asFloat(), json["y"].asFloat(), json["width"].asFloat(), json["height"].asFloat()};
    region.rotated = json["rotated"].asBool();
    region.offset = {json["offset"][0].asFloat(), json["offset"][1].asFloat()};
    const Json& size = json["size"];
    region.originalSize = size.isArray() ? Size{size[0].asFloat(), size[1].asFloat()} : uprightSize(region);
    return region;
}

} // namespace

SpriteFrame* AtlasRegion::createFrame() const {
    return create<SpriteFrame>(pageFile, Rect{place.origin, uprightSize(*this)}, rotated, offset, originalSize);
}

std::shared_ptr<const Atlas> Atlas::load(const std::string& file) {
    // A file that cannot be read becomes an empty value, so it takes the same error path as one
    // without "pages".
    const Json pages = readJson(file).value_or(Json())["pages"];
    if (!pages.isObject()) {
        log::error("Skeleton atlas %s is missing or has no \"pages\"", file.c_str());
        return nullptr;
    }
    // Without a slash `rfind` gives `npos`, and adding 1 wraps to 0, which leaves the folder
    // empty.
    const std::string folder = file.substr(0, file.rfind('/') + 1);
    auto atlas = std::make_shared<Atlas>();
    for (const auto& [page, regions] : pages.asObject()) {
        for (const auto& [name, region] : regions.asObject())
            atlas->_regions.push_back(readRegion(name, folder + page, region));
    }
    return atlas;
}

const AtlasRegion* Atlas::findRegion(const std::string& name) const {
    // Of regions with the same name on several pages, the first in the list is found.
    const auto found = std::ranges::find(_regions, name, &AtlasRegion::name);
    return found == _regions.end() ? nullptr : &*found;
}

} // namespace skeleton
