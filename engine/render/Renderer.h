#pragma once

#include "engine/base/Mat4.h"
#include "engine/render/BlendFunc.h"
#include "engine/render/RenderBackend.h"
#include "engine/render/Vertex.h"

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine {

class CommandQueue;
class Mesh;
class ProgramState;
class Texture;
struct RenderPass;

/// How something is drawn. Neighbours with equal states become one draw call.
struct DrawState {
    /// Without a texture nothing is drawn; plain shapes take Texture::white().
    Texture* texture = nullptr;
    /// Null for the standard program.
    ProgramState* programState = nullptr;
    BlendFunc blend;
    /// Drawing goes by ascending global z, ties in the order of adding.
    float globalZ = 0;

    bool operator==(const DrawState&) const = default;
};

/// Collects what nodes draw in a frame and hands it to a backend. Without a backend it only records, which is all that
/// logic needs. Vertices are transformed and copied as they are added, so callers need keep nothing alive.
class Renderer {
public:
    struct Statistics {
        size_t drawCalls = 0;
        size_t vertices = 0;
    };

    Renderer();
    ~Renderer();

    /// Null goes back to recording.
    void setBackend(std::unique_ptr<RenderBackend> backend);
    /// The pixels that show the window; the rest of the drawable stays black. Unset, a point is a pixel.
    void setViewport(const Viewport& viewport) { _viewport = viewport; }
    /// Off, frames are recorded but reach the backend only through readPixels().
    void setDrawingEnabled(bool enabled) { _drawingEnabled = enabled; }
    /// Draws the last frame (again) and returns the viewport's pixels; empty without a backend.
    Image readPixels();

    void beginFrame(Size windowSize, float delta = 0);
    void endFrame();
    /// What was drawn, from endFrame() until the next beginFrame().
    const RenderPass& getLastFrame() const;
    Statistics getStatistics() const;

    float getFrameDelta() const { return _delta; }
    /// Pixels to a point on the current target.
    float getPixelScale() const;
    /// False if a rectangle in a node's space is sure to lie outside the window; never false off-screen.
    bool isVisible(const Mat4& transform, const Rect& rect) const;

    /// A flat quad; left out if it lies outside the window.
    void addQuad(const DrawState& state, const Quad& quad, const Mat4& transform);
    void addQuads(const DrawState& state, std::span<const Quad> quads, const Mat4& transform);
    void addTriangles(const DrawState& state, const Triangles& triangles, const Mat4& transform);
    /// Three vertices a triangle.
    void addTriangles(const DrawState& state, std::span<const Vertex> vertices, const Mat4& transform);
    void addMesh(const DrawState& state, Mesh& mesh, const Mat4& transform);
    /// Runs when the pass ends, in drawing order, with or without a backend. It must not add to the pass.
    void addCustom(float globalZ, std::function<void()> function);

    /// What is added until the matching pop is sorted among itself and drawn as one piece at the group's global z.
    void pushGroup(float globalZ);
    void popGroup();

    /// A group that shows only inside a rectangle of world points, until popClip().
    void pushClipRect(const Rect& worldRect, float globalZ = 0);
    /// What is added until endMask() is not shown but becomes a mask; what follows until popClip() shows only inside
    /// that mask, or only outside if inverted. Masks nest 8 deep.
    void beginMask(bool inverted, float globalZ = 0);
    void endMask();
    void popClip();

    /// Starts a pass of its own into a texture, also in the middle of another; it is executed as it ends. The texture's
    /// row 0 shows y = 0.
    void beginOffscreen(Texture& target, std::optional<Color4F> clearColor);
    void endOffscreen();

private:
    void beginPass(Texture* target, Size size, std::optional<Color4F> clearColor);
    Viewport windowViewport() const;
    bool isOffscreen() const { return _depth > 0; }

    std::unique_ptr<RenderBackend> _backend;
    std::optional<Viewport> _viewport;
    bool _drawingEnabled = true;
    Size _windowSize;
    float _time = 0;
    float _delta = 0;
    /// The window's queue, then one for each level of off-screen passes.
    std::vector<std::unique_ptr<CommandQueue>> _queues;
    size_t _depth = 0;
    CommandQueue* _queue = nullptr;
};

} // namespace engine
