#include "bench/Allocations.h"
#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// Sprites that all move and turn in every frame. They are clipped to one pixel, so that only the processor's work is
/// measured, and stay inside the window, so that none is culled.
class Swarm : public Node {
public:
    bool init(int count) {
        auto* frame = engine::create<SpriteFrame>(engine::create<Texture>(support::pictureOf({"w"}, 16)));
        for (int i = 0; i < count; ++i) {
            Sprite* sprite = Sprite::create(frame);
            sprite->setPosition(Random::shared().range(0, width), Random::shared().range(0, height));
            sprite->setScale(0.05f);
            addChild(sprite);
        }
        scheduleUpdate();
        return true;
    }

    void update(float) override {
        for (Node* sprite : getChildren()) {
            const Vec2 place = sprite->getPosition();
            sprite->setPosition(place.x < width ? place.x + 0.1f : 0, place.y);
            sprite->setRotation(sprite->getRotation() < 360 ? sprite->getRotation() + 0.57f : 0.57f);
        }
    }

    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override {
        renderer.pushClipRect({0, 0, 1, 1});
        Node::visit(renderer, parentTransform, parentFlags);
        renderer.popClip();
    }

private:
    static constexpr float width = 639;
    static constexpr float height = 1136;
};

void runFrames(benchmark::State& state, void (*present)()) {
    const size_t count = state.range(0);
    support::freshStage()->addChild(create<Swarm>(int(count)));
    support::tick(10);

    const size_t allocationsBefore = allocations;
    for (auto _ : state) {
        support::tick();
        present();
    }
    const double allocated = double(allocations - allocationsBefore);
    state.counters["allocations/frame"] = {allocated, benchmark::Counter::kAvgIterations};
    state.SetItemsProcessed(state.iterations() * count);
    if (Director::getInstance()->getRenderer().getStatistics().vertices != 4 * count)
        state.SkipWithError("not every sprite was drawn");
}

/// The engine's own share of a frame: update, transforms, commands, vertices.
void movingSpritesRecorded(benchmark::State& state) {
    runFrames(state, [] {});
}

/// The whole frame, with the work of the GL driver and its threads.
void movingSpritesDrawn(benchmark::State& state) {
    const support::Screen screen;
    Director::getInstance()->getRenderer().setDrawingEnabled(true);
    runFrames(state, [] { SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow()); });
}

void fromHundredToHundredThousand(benchmark::internal::Benchmark* run) {
    run->RangeMultiplier(10)->Range(100, 100'000)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK(movingSpritesRecorded)->Apply(fromHundredToHundredThousand);
BENCHMARK(movingSpritesDrawn)->Apply(fromHundredToHundredThousand);

} // namespace
