#pragma once

#include "engine/base/Ref.h"
#include "engine/render/GpuResource.h"
#include "engine/render/Vertex.h"

#include <vector>

namespace engine {

/// Triangles that seldom change: uploaded once, and transformed by their program (`u_MVPMatrix`) instead of the
/// renderer.
class Mesh : public Ref {
public:
    /// Three vertices a triangle.
    bool init(std::vector<Vertex> vertices) {
        _vertices = std::move(vertices);
        _gpu.reset();
        return true;
    }

    const std::vector<Vertex>& getVertices() const { return _vertices; }
    GpuSlot& gpuSlot() { return _gpu; }

private:
    std::vector<Vertex> _vertices;
    GpuSlot _gpu;
};

} // namespace engine
