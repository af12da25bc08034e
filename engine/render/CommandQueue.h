#pragma once

#include "engine/render/RenderPass.h"
#include "engine/render/Renderer.h"

#include <functional>
#include <vector>

namespace engine {

/// Records one pass and puts it in drawing order. Its storage is kept from pass to pass, so a warm frame allocates
/// nothing.
class CommandQueue {
public:
    CommandQueue() { restart(); }

    /// Forgets what was recorded.
    void restart();
    /// Runs the custom commands and fills the pass.
    void finish();
    RenderPass& pass() { return _pass; }

    /// Room for vertices at the end of the stream. They join the previous draw if nothing tells them apart.
    Vertex* append(DrawCall::Kind kind, const DrawState& state, uint32_t count) {
        if (!_openDraw || _openDraw->kind != kind || state != _openState)
            openDraw(kind, state);
        if (_vertexCount + count > _vertices.size())
            _vertices.resize(2 * (_vertexCount + count));
        _openDraw->vertexCount += count;
        _vertexCount += count;
        return &_vertices[_vertexCount - count];
    }
    /// A draw that nothing joins; valid until the next one is added.
    DrawCall& addDraw(DrawCall::Kind kind, const DrawState& state);
    void addCustom(float globalZ, std::function<void()> function);

    void pushGroup(float globalZ, const Clip& clip);
    void popGroup();
    /// Those of the innermost open group.
    const Clip& clip() const { return _scopes.back().clip; }
    float groupZ() const { return _scopes.back().globalZ; }

private:
    struct Command {
        enum class Type { Draw, Custom, Group };

        uint32_t group;
        float globalZ;
        uint32_t arrival;
        Type type;
        /// Among the draws, the functions or the groups.
        uint32_t index;
    };
    struct Scope {
        uint32_t group = 0;
        float globalZ = 0;
        Clip clip;
    };

    void openDraw(DrawCall::Kind kind, const DrawState& state);
    void addCommand(Command::Type type, float globalZ, size_t index);
    void flatten(uint32_t group);

    DrawCall* _openDraw = nullptr;
    DrawState _openState;
    std::vector<Vertex> _vertices;
    size_t _vertexCount = 0;

    std::vector<Command> _commands;
    std::vector<DrawCall> _draws;
    std::vector<std::function<void()>> _functions;
    std::vector<Scope> _scopes;
    uint32_t _lastGroup = 0;
    RenderPass _pass;
};

} // namespace engine
