#pragma once

#include "engine/base/Mat4.h"
#include "engine/render/BlendFunc.h"
#include "engine/render/Mesh.h"
#include "engine/render/ProgramState.h"
#include "engine/render/Texture.h"

#include <optional>
#include <span>
#include <vector>

namespace engine {

/// What limits a draw. Each level of nested masks has one bit of the stencil buffer.
struct Clip {
    /// In the points of the pass.
    std::optional<Rect> box;
    /// The stencil bits that must be set where the draw is to show.
    uint8_t requiredBits = 0;
    /// Not 0: the draw is a mask. It shows nothing and sets this bit, or clears it if inverted.
    uint8_t maskBit = 0;
    bool inverted = false;
};

/// One piece of work for a backend.
struct DrawCall {
    enum class Kind : uint8_t {
        Quads,
        Triangles,
        Mesh,
        /// Resets the mask bit everywhere, before a mask is drawn.
        ClearMask
    };

    Kind kind = Kind::Quads;
    RefPtr<Texture> texture;
    /// Null for the standard program.
    RefPtr<ProgramState> programState;
    BlendFunc blend;
    Clip clip;
    /// Quads and triangles: their place among the vertices of the pass.
    uint32_t firstVertex = 0;
    uint32_t vertexCount = 0;
    RefPtr<Mesh> mesh;
    Mat4 meshTransform;
};

/// Everything drawn to one target, in drawing order and with transformed vertices.
struct RenderPass {
    /// Null for the window.
    RefPtr<Texture> target;
    /// The points that the target shows, from (0, 0).
    Size size;
    /// None keeps what the target holds.
    std::optional<Color4F> clearColor;
    float time = 0;
    float delta = 0;
    std::span<const Vertex> vertices;
    std::vector<DrawCall> calls;
};

} // namespace engine
