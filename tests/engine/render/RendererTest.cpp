/*
 * Queues quads in a Renderer and checks how they come out as draw calls: merged, sorted, grouped,
 * clipped or dropped. The fixture begins a frame of 100 by 100, a test adds to it, and drawn()
 * ends it and reads the quads back from the last frame. Only the test of passes sets a backend, a
 * counter that paints nothing.
 */
#include "engine/render/Renderer.h"

#include "engine/render/RenderPass.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

/// Keeps how many draws each executed pass had.
struct CountingBackend : RenderBackend {
    // The vector belongs to the test, which can thus read the counts after the renderer has taken
    // over the backend.
    explicit CountingBackend(std::vector<size_t>& passes) : passes(passes) {}
    void execute(const RenderPass& pass, const Viewport&) override { passes.push_back(pass.calls.size()); }
    Image readPixels(const Viewport& viewport) override { return {viewport.width, viewport.height}; }

    std::vector<size_t>& passes;
};

class RendererTest : public testing::Test {
protected:
    RendererTest() { renderer.beginFrame({100, 100}); }

    /// The x of a quad is its name in `drawn`.
    void add(float x, DrawState state = {Texture::white()}) {
        Quad quad;
        quad.setRect({0, 0, 1, 1});
        renderer.addQuad(state, quad, Mat4::translation({x, 0, 0}));
    }
    void addAtZ(float x, float globalZ) { add(x, {.texture = Texture::white(), .globalZ = globalZ}); }

    /// Ends the frame; the quads of each call.
    std::vector<std::vector<float>> drawn() {
        renderer.endFrame();
        const RenderPass& frame = renderer.getLastFrame();
        std::vector<std::vector<float>> calls;
        for (const DrawCall& call : frame.calls) {
            calls.emplace_back();
            // A quad has four vertices, and the first one lies at its left edge, where x is the
            // number given to add().
            for (uint32_t i = 0; i < call.vertexCount; i += 4)
                calls.back().push_back(frame.vertices[call.firstVertex + i].x);
        }
        return calls;
    }

    Renderer renderer;
};

using Calls = std::vector<std::vector<float>>;

TEST_F(RendererTest, MergesOnlyNeighboursOfEqualState) {
    Texture* other = create<Texture>(1, 1);
    add(1);
    // This quad lies outside the frame and the next one has no texture. Both are dropped without
    // parting 1 from 2.
    add(500);
    add(9, {});
    add(2);
    add(3, {other});
    add(4, {other, nullptr, BlendFunc::kAdditive});
    add(5, {other, ProgramState::shared(Program::kWorldColorTexture), BlendFunc::kAdditive});
    add(6);
    EXPECT_EQ(drawn(), (Calls{{1, 2}, {3}, {4}, {5}, {6}}));
    // Six quads of four vertices are left. Quad 6 has the state of 1 and 2 but is no neighbour of
    // theirs, so it gets its own call.
    EXPECT_EQ(renderer.getStatistics().vertices, 24u);
}

TEST_F(RendererTest, SortsByGlobalZAndKeepsGroupsTogether) {
    std::vector<int> ran;
    addAtZ(1, 5);
    renderer.addCustom(9, [&] { ran.push_back(9); });
    renderer.pushGroup(2);
    // Inside the group 100 and -100 sort only 2 and 3 against each other. The group as a whole
    // stands at 2, before quad 4, which has the same z but came later. Neighbours differ in
    // globalZ, so none merge.
    addAtZ(2, 100);
    addAtZ(3, -100);
    renderer.popGroup();
    addAtZ(4, 2);
    renderer.addCustom(-9, [&] { ran.push_back(-9); });
    addAtZ(5, -1);
    EXPECT_EQ(drawn(), (Calls{{5}, {3}, {2}, {4}, {1}}));
    EXPECT_THAT(ran, ElementsAre(-9, 9));
}

TEST_F(RendererTest, HoldsATextureThatDiesBeforeTheFrameEnds) {
    RefPtr<Texture> texture = makeRef<Texture>();
    const WeakPtr<Texture> watched = texture;
    add(1, {texture});
    // From here on only the renderer holds the texture. It keeps it past endFrame(), since the
    // last frame can still be read, and lets go at the next beginFrame().
    texture = nullptr;
    renderer.endFrame();
    EXPECT_TRUE(watched);
    renderer.beginFrame({100, 100});
    EXPECT_FALSE(watched);
}

TEST_F(RendererTest, AnOffscreenPassRunsAtOnceAndLeavesTheOuterOneAlone) {
    std::vector<size_t> passes;
    renderer.setBackend(std::make_unique<CountingBackend>(passes));
    renderer.setDrawingEnabled(false);
    renderer.pushClipRect({0, 0, 10, 10});
    add(1);
    renderer.beginOffscreen(*create<Texture>(600, 600), std::nullopt);
    // The clip of the outer pass would cut this quad away. The offscreen pass starts without it
    // and is as large as its target.
    add(500);
    addAtZ(501, 1);
    renderer.endOffscreen();
    // Two calls, as the quads differ in globalZ. They run at endOffscreen(), although drawing is
    // switched off.
    EXPECT_THAT(passes, ElementsAre(2));
    add(2);
    renderer.popClip();

    // Quads 1 and 2 still merge, so the outer pass got its state back, clip included.
    EXPECT_EQ(drawn(), (Calls{{1, 2}}));
    EXPECT_THAT(passes, ElementsAre(2));
    EXPECT_EQ(renderer.readPixels().getWidth(), 100);
    // Reading pixels is what finally executes the frame that was recorded but not drawn.
    EXPECT_THAT(passes, ElementsAre(2, 1));
}

TEST_F(RendererTest, SurvivesMisuse) {
    support::LogCapture log;
    const Vertex vertices[3];
    // Index 3 points past the three vertices, so the triangles are refused as a whole. This and
    // the two unmatched calls log one line each.
    const uint16_t indices[] = {0, 1, 3};
    renderer.addTriangles({Texture::white()}, Triangles{vertices, indices}, {});
    renderer.popGroup();
    renderer.endOffscreen();
    EXPECT_EQ(drawn(), Calls{});
    EXPECT_EQ(log.lines().size(), 3u);
}

} // namespace
