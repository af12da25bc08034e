/*
 * Compares the frame cost of a hundred robots animated live from a skeleton with that of the same
 * crowd played from baked files. Layout and animations are the same in both variants.
 */
#include "runtimes/skeleton/Spine.h"
#include "tests/support/bake/BakeFiles.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/Gallery.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace support;

namespace {

/// Whole frames on the recording backend, with the gallery's robot (six slots) all over the window.
void playHundredRobots(benchmark::State& state, bool baked) {
    BakeFiles files;
    addGallery(files);
    Texture* page = create<Texture>(1, 1);
    for (int i = 0; i < 100; ++i) {
        const char* animation = i % 2 ? "wave" : "doze";
        if (baked) {
            KivBakeNode* robot = files.addNode("robot");
            robot->setTexture(page);
            robot->playAnimation(animation, true, 1);
        } else {
            auto* robot = create<spine::SkeletonAnimation>("robot.skel", "robot.atlas");
            files.stage->addChild(robot);
            robot->play({animation});
        }
        // The last child is the robot just added. Ten stand in a row: robot 37 goes to (470, 400).
        files.stage->getChildren().back()->setPosition(50 + i % 10 * 60, 100 + i / 10 * 100);
    }
    for (auto _ : state)
        tick();
    // At least 2400 vertices, four for each slot, or the time would be that of an incomplete
    // picture.
    if (drawnVertices().size() < 100 * 6 * 4)
        state.SkipWithError("not all slots were drawn");
}
BENCHMARK_CAPTURE(playHundredRobots, live, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(playHundredRobots, baked, true)->Unit(benchmark::kMicrosecond);

} // namespace
