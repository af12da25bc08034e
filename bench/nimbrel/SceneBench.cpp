#include "engine/action/ActionManager.h"
#include "nimbrel/reader/NimbrelProtobufCache.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace nimbrel;

namespace {

// 300 nodes, 60 tracks.
constexpr const char* kScreen = R"(<scene> <timeline name="open" length="1" autoplay="true"/> <Layer size="100% 100%">
    <Node for="i in 0..29" name="row{i}" at="50% {i * 30}" size="600 30" anchor="0.5 0"
          scale.open="0: 0 backOut; 0.3: 1.1; 0.5: 1" opacity.open="0: 0; 0.3: 255">
        <NineSliceSprite frame="a" size="100% 100%" insets="3"/>
        <Sprite for="j in 0..5" frame="a" at="{j * 40} 15" scale="0.8" rotation="{j}" color="#fc0"/>
        <LabelTTF text="Level {i}" fontSize="20" at="400 15"/>
        <ControlButton if="i > 0" frame="a" size="80 28" at="550 15" onClick="onRow"/>
    </Node>
</Layer> </scene>)";

constexpr const char* kEffect = R"(<scene> <timeline name="idle" length="0.5" autoplay="true" loop="true"/> <Node>
    <Sprite for="i in 0..3" frame="a" at.idle="0: 0 0 sineOut; 0.25: {i * 9} 20 sineIn; 0.5: 0 0"
            scale.idle="0: 1 backOut; 0.5: 2" opacity.idle="0: 255; 0.5: 0"/>
</Node> </scene>)";

/// The time includes a new loader library, as each screen makes one, and taking the tree down again.
void buildScreen(benchmark::State& state, bool parse) {
    support::SceneFiles files;
    files.addFrame("a.png");
    files.addScene("Screen", kScreen);
    // The first label opens the fonts, which the game does once and not for each screen.
    KIVReader(files.library).readNodeGraphFromFile("Screen");
    for (auto _ : state) {
        if (parse)
            NimbrelProtobufCache::getInstance()->removeAllNimbrelInfo();
        if (!KIVReader(NodeLoaderLibrary::newDefaultNodeLoaderLibrary()).readNodeGraphFromFile("Screen"))
            state.SkipWithError("the screen was not read");
        // The manager lets go of the dead nodes' actions in its next pass.
        drainAutoreleasePool();
        ActionManager::getInstance()->update(0);
    }
}
BENCHMARK_CAPTURE(buildScreen, parsedAndBuilt, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(buildScreen, builtAgain, false)->Unit(benchmark::kMicrosecond);

/// Whole frames, with the recording of 400 sprites.
void playHundredTimelines(benchmark::State& state) {
    support::SceneFiles files;
    files.addFrame("a.png");
    files.addScene("Effect", kEffect);
    for (int i = 0; i < 100; ++i)
        files.stage->addChild(KIVReader(files.library).readNodeGraphFromFile("Effect"));
    for (auto _ : state)
        support::tick();
}
BENCHMARK(playHundredTimelines)->Unit(benchmark::kMicrosecond);

} // namespace
