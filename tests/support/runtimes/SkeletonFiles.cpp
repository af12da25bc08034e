/*
 * Writes a small skeleton with its atlas and a page of one colour, so tests can reckon poses and
 * sizes from a few round numbers.
 */
#include "tests/support/runtimes/SkeletonFiles.h"

#include <algorithm>

using namespace engine;

namespace support {

void writeRobot(const AssetFolder& folder) {
    Image page(64, 64);
    std::ranges::fill(page.pixels(), Color4B{255, 160, 0, 255});
    folder.write("robot.png", page);
    // The arm lies turned on the page, so its 20 x 40 there shows as 40 x 20.
    folder.write("robot.atlas", R"({"pages": {"robot.png": {
        "arm": {"x": 10, "y": 4, "width": 20, "height": 40, "rotated": true},
        "fist": {"x": 40, "y": 4, "width": 20, "height": 20}}}})");
    // At 0.5 s "punch" changes the slot to "closed", which only the default skin has.
    folder.write("robot.skel", R"({
        "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "x": 10}, {"name": "hand", "parent": "arm", "x": 40}],
        "slots": [{"name": "arm", "bone": "arm", "picture": "open"}],
        "skins": {"default": {"arm": {"open": {"region": "arm", "x": 20}, "closed": {"region": "fist"}}},
                  "gold": {"arm": {"open": {"region": "fist"}}}},
        "animations": {
            "wave": {"length": 1, "bones": {"arm": {"move": [[0, 0, 0], [1, 0, 100]], "turn": [[0, 0], [1, 90]]}},
                     "slots": {"arm": {"opacity": [[0, 255], [1, 55]]}}},
            "punch": {"length": 1, "bones": {"arm": {"size": [[0, 2, 2]]}},
                      "slots": {"arm": {"picture": [[0.5, "closed"]]}}}}})");
}

} // namespace support
