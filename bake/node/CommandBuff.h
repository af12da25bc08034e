#pragma once

#include "engine/base/Ref.h"
#include "engine/render/Renderer.h"

#include <deque>

namespace engine {
class EventListener;
}

/// One slot's drawing in one frame.
struct TriangleCommand {
    engine::DrawState state;
    engine::Triangles triangles;
    engine::Mat4 transform;
};

/// The commands through which baked nodes draw. They are handed out in turn, keep their addresses, and are handed out
/// again once the frame is drawn.
class CommandBuff {
public:
    static CommandBuff* getInstance();
    static void destroyInstance();

    /// Fills the next command and submits it.
    const TriangleCommand* addCommand(engine::Renderer& renderer, const engine::DrawState& state,
                                      const engine::Triangles& triangles, const engine::Mat4& transform);
    TriangleCommand* nextFreeCommand();
    void reset() { _nextFreeIndex = 0; }

private:
    CommandBuff();
    ~CommandBuff();

    std::deque<TriangleCommand> _commandPool;
    size_t _nextFreeIndex = 0;
    engine::RefPtr<engine::EventListener> _afterDraw;
};
