/*
 * Records what is drawn into passes and hands finished ones to the backend. A pass has its own
 * CommandQueue, and _depth picks the current one: the window's at 0, nested off-screen passes
 * above it. Quads and triangles are transformed on the CPU straight into that queue, while a mesh
 * travels with its matrix. Clips and masks are groups of the queue, which start from the clip of
 * the group around them. Work is added between beginFrame() and endFrame(), with every push closed
 * by its pop.
 */
#include "engine/render/Renderer.h"

#include "engine/base/Log.h"
#include "engine/render/CommandQueue.h"
#include "engine/render/DensePictures.h"

#include <cstring>
#include <limits>

namespace engine {
namespace {

using Kind = DrawCall::Kind;

/// Four floats that the compiler keeps in one register.
using Float4 = float __attribute__((vector_size(16)));

/// A matrix made ready for many vertices.
class Transformer {
public:
    explicit Transformer(const Mat4& transform) { std::memcpy(_columns, transform.m, sizeof _columns); }

    // Leaves out the z of the vertex, which copy() adds through the third column. The last column
    // is the offset.
    Float4 flat(const Vertex& vertex) const { return _columns[0] * vertex.x + _columns[1] * vertex.y + _columns[3]; }
    void copy(const Vertex& source, Vertex& target) const {
        store(flat(source) + _columns[2] * source.z, source, target);
    }

    // The target must not be the source, whose colour would be overwritten before it is read.
    static void store(Float4 position, const Vertex& source, Vertex& target) {
        // The fourth float lands on the colour, which is written after it.
        std::memcpy(static_cast<void*>(&target), &position, sizeof position);
        target.color = source.color;
        target.u = source.u;
        target.v = source.v;
    }

private:
    Float4 _columns[4];
};

// Compares float by float: (1, 5) and (3, 2) give (1, 2).
Float4 lower(Float4 a, Float4 b) {
    return a < b ? a : b;
}

Float4 higher(Float4 a, Float4 b) {
    return a > b ? a : b;
}

Rect overlap(const Rect& a, const Rect& b) {
    const Vec2 low(std::max(a.minX(), b.minX()), std::max(a.minY(), b.minY()));
    const Vec2 high(std::min(a.maxX(), b.maxX()), std::min(a.maxY(), b.maxY()));
    // Rectangles that do not meet get a size of 0: spans of 0 to 10 and 20 to 30 would otherwise
    // give a width of -10.
    return {low, Size(std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y))};
}

} // namespace

Renderer::Renderer() {
    _queue = _queues.emplace_back(std::make_unique<CommandQueue>()).get();
}

// Defined here because the header only declares CommandQueue, which unique_ptr needs complete to
// delete.
Renderer::~Renderer() = default;

void Renderer::setBackend(std::unique_ptr<RenderBackend> backend) {
    _backend = std::move(backend);
    // It has none of the dense pictures; the next frame asks for them again.
    densePictures::setPixelsPerPoint(0);
}

Viewport Renderer::windowViewport() const {
    return _viewport.value_or(
        Viewport{0, 0, int(std::lround(_windowSize.width)), int(std::lround(_windowSize.height))});
}

float Renderer::getPixelScale() const {
    // A viewport 1280 pixels wide for a window of 640 points gives 2.
    return _viewport && !isOffscreen() && _windowSize.width > 0 ? _viewport->width / _windowSize.width : 1;
}

void Renderer::beginFrame(Size windowSize, float delta) {
    _windowSize = windowSize;
    _delta = delta;
    _time += delta;
    // Window size and depth must be set before getPixelScale() and beginPass(), which depend on
    // them.
    _depth = 0;
    if (_viewport)
        densePictures::setPixelsPerPoint(getPixelScale());
    beginPass(nullptr, windowSize, Color4F{0, 0, 0, 1});
}

void Renderer::beginPass(Texture* target, Size size, std::optional<Color4F> clearColor) {
    // The depth grows by one at a time, so one more queue is enough. The list holds pointers, so
    // the queues stay in place when it grows.
    if (_depth == _queues.size())
        _queues.push_back(std::make_unique<CommandQueue>());
    _queue = _queues[_depth].get();
    _queue->restart();
    RenderPass& pass = _queue->pass();
    pass.target = target;
    pass.size = size;
    pass.clearColor = clearColor;
    pass.time = _time;
    pass.delta = _delta;
}

void Renderer::endFrame() {
    _queue->finish();
    if (_backend && _drawingEnabled)
        _backend->execute(getLastFrame(), windowViewport());
}

const RenderPass& Renderer::getLastFrame() const {
    return _queues.front()->pass();
}

Renderer::Statistics Renderer::getStatistics() const {
    Statistics statistics;
    for (const DrawCall& call : getLastFrame().calls) {
        statistics.drawCalls += call.kind != Kind::ClearMask;
        statistics.vertices += call.vertexCount;
    }
    return statistics;
}

Image Renderer::readPixels() {
    if (!_backend)
        return {};
    _backend->execute(getLastFrame(), windowViewport());
    return _backend->readPixels(windowViewport());
}

void Renderer::beginOffscreen(Texture& target, std::optional<Color4F> clearColor) {
    ++_depth;
    beginPass(&target, target.getContentSize(), clearColor);
}

void Renderer::endOffscreen() {
    if (!isOffscreen())
        return log::assertion("an off-screen pass was ended that had not begun");
    _queue->finish();
    // Also while drawing is off: a later frame may show the texture without rendering it again.
    if (_backend)
        _backend->execute(_queue->pass(), {});
    // Restarted only after the backend has been given the pass. The outer queue was left untouched
    // and goes on where it stopped.
    _queue->restart();
    _queue = _queues[--_depth].get();
}

bool Renderer::isVisible(const Mat4& transform, const Rect& rect) const {
    return isOffscreen() || transform.transformRect(rect).intersects({{}, _windowSize});
}

void Renderer::addQuad(const DrawState& state, const Quad& quad, const Mat4& transform) {
    if (!state.texture)
        return;
    const Transformer transformer(transform);
    const Float4 topLeft = transformer.flat(quad.topLeft);
    const Float4 bottomLeft = transformer.flat(quad.bottomLeft);
    const Float4 topRight = transformer.flat(quad.topRight);
    const Float4 bottomRight = transformer.flat(quad.bottomRight);

    const Float4 low = lower(lower(topLeft, bottomLeft), lower(topRight, bottomRight));
    const Float4 high = higher(higher(topLeft, bottomLeft), higher(topRight, bottomRight));
    // Tested before append(), so a quad that is left out takes no place in the pass. One that just
    // touches the window's edge is kept.
    if ((high[0] < 0 || high[1] < 0 || low[0] > _windowSize.width || low[1] > _windowSize.height) && !isOffscreen())
        return;

    Vertex* target = _queue->append(Kind::Quads, state, 4);
    Transformer::store(topLeft, quad.topLeft, target[0]);
    Transformer::store(bottomLeft, quad.bottomLeft, target[1]);
    Transformer::store(topRight, quad.topRight, target[2]);
    Transformer::store(bottomRight, quad.bottomRight, target[3]);
}

void Renderer::addQuads(const DrawState& state, std::span<const Quad> quads, const Mat4& transform) {
    if (!state.texture || quads.empty())
        return;
    const Transformer transformer(transform);
    Vertex* target = _queue->append(Kind::Quads, state, 4 * quads.size());
    for (const Quad& quad : quads) {
        transformer.copy(quad.topLeft, *target++);
        transformer.copy(quad.bottomLeft, *target++);
        transformer.copy(quad.topRight, *target++);
        transformer.copy(quad.bottomRight, *target++);
    }
}

void Renderer::addTriangles(const DrawState& state, const Triangles& triangles, const Mat4& transform) {
    // Indices beyond the last full triangle are dropped: 8 become 6. The check for none must come
    // before max(), which is undefined for an empty range.
    const auto indices = triangles.indices.first(triangles.indices.size() / 3 * 3);
    if (!state.texture || indices.empty())
        return;
    if (std::ranges::max(indices) >= triangles.vertices.size())
        return log::assertion("a triangle names a vertex that does not exist");
    const Transformer transformer(transform);
    // Every index gets a vertex of its own, so a corner shared by two triangles is written twice.
    Vertex* target = _queue->append(Kind::Triangles, state, indices.size());
    for (const uint16_t index : indices)
        transformer.copy(triangles.vertices[index], *target++);
}

void Renderer::addTriangles(const DrawState& state, std::span<const Vertex> vertices, const Mat4& transform) {
    vertices = vertices.first(vertices.size() / 3 * 3);
    if (!state.texture || vertices.empty())
        return;
    const Transformer transformer(transform);
    Vertex* target = _queue->append(Kind::Triangles, state, vertices.size());
    for (const Vertex& vertex : vertices)
        transformer.copy(vertex, *target++);
}

void Renderer::addMesh(const DrawState& state, Mesh& mesh, const Mat4& transform) {
    if (!state.texture || mesh.getVertices().empty())
        return;
    // The call refers to the mesh instead of copying its vertices, so changes made before the pass
    // is executed show too.
    DrawCall& call = _queue->addDraw(Kind::Mesh, state);
    call.vertexCount = mesh.getVertices().size();
    call.mesh = &mesh;
    call.meshTransform = transform;
}

void Renderer::addCustom(float globalZ, std::function<void()> function) {
    _queue->addCustom(globalZ, std::move(function));
}

void Renderer::pushGroup(float globalZ) {
    _queue->pushGroup(globalZ, _queue->clip());
}

void Renderer::popGroup() {
    _queue->popGroup();
}

void Renderer::pushClipRect(const Rect& worldRect, float globalZ) {
    Clip clip = _queue->clip();
    // Nesting can only shrink the box: 50 to 150 within 0 to 100 leaves 50 to 100.
    clip.box = overlap(worldRect, clip.box.value_or(Rect({}, _queue->pass().size)));
    _queue->pushGroup(globalZ, clip);
}

void Renderer::beginMask(bool inverted, float globalZ) {
    constexpr uint8_t kLastBit = 0x80;
    Clip clip = _queue->clip();
    // Bits are taken from the lowest up; masks nested deeper than there are bits share the last.
    const unsigned taken = clip.requiredBits | clip.maskBit;
    // The taken bits form a run from the lowest, so adding 1 gives the next one: with 1 and 2
    // taken, 3 + 1 is 4.
    clip.maskBit = taken & kLastBit ? kLastBit : taken + 1;
    clip.inverted = inverted;
    _queue->pushGroup(globalZ, clip);
    // The lowest z sorts the clearing before what the mask draws. It is added after pushGroup() so
    // that it falls into the mask's group.
    _queue->addDraw(Kind::ClearMask, {.globalZ = std::numeric_limits<float>::lowest()});
}

// Swaps the mask's group for one that takes the content, at the same z, where the order of adding
// draws the mask first. Bit and z are read before the pop, which brings back the outer clip. If
// that requires bit 1 and the mask has bit 2, the content requires 3.
void Renderer::endMask() {
    const uint8_t bit = _queue->clip().maskBit;
    const float globalZ = _queue->groupZ();
    _queue->popGroup();
    Clip clip = _queue->clip();
    clip.requiredBits |= bit;
    _queue->pushGroup(globalZ, clip);
}

// Closes a single group, be it from pushClipRect() or the content group that endMask() opened.
void Renderer::popClip() {
    _queue->popGroup();
}

} // namespace engine
