/*
 * Keeps a pool of draw commands that is filled from the front in every frame. `addCommand` fills
 * the next one and submits it, and the event after drawing sets the index back to 0, so that the
 * next frame uses the same commands again.
 */
#include "bake/node/CommandBuff.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"

#include <utility>

using namespace engine;

namespace {

constexpr size_t kFirstPoolSize = 10'000;

CommandBuff* instance = nullptr;

} // namespace

CommandBuff* CommandBuff::getInstance() {
    if (!instance)
        instance = new CommandBuff;
    return instance;
}

void CommandBuff::destroyInstance() {
    delete std::exchange(instance, nullptr);
}

CommandBuff::CommandBuff()
    : _commandPool(kFirstPoolSize), _afterDraw(EventDispatcher::getInstance()->addCustomListener(
                                        Director::kAfterDrawEvent, [this](const CustomEvent&) { reset(); })) {}

CommandBuff::~CommandBuff() {
    // The listener has captured `this`, so it must not outlive the pool.
    EventDispatcher::getInstance()->removeListener(_afterDraw);
}

TriangleCommand* CommandBuff::nextFreeCommand() {
    // Growing a deque at its end leaves its elements where they are, which commands already
    // submitted rely on. 10,000 become 20,001.
    if (_nextFreeIndex >= _commandPool.size())
        _commandPool.resize(2 * _commandPool.size() + 1);
    return &_commandPool[_nextFreeIndex++];
}

const TriangleCommand* CommandBuff::addCommand(Renderer& renderer, const DrawState& state, const Triangles& triangles,
                                               const Mat4& transform) {
    TriangleCommand* command = nextFreeCommand();
    *command = {state, triangles, transform};
    // The renderer gets the pool's command, so the caller's arguments may be temporaries.
    renderer.addTriangles(command->state, command->triangles, command->transform);
    return command;
}
