/*
 * Records draws, custom functions and nested groups as commands, and orders them only at the end.
 * Each command points by index into a side list or names a group; finish sorts the commands and
 * walks them from group 0 into the pass. That moves the draws out, so restart has to come before
 * the next recording.
 */
#include "engine/render/CommandQueue.h"

#include "engine/base/Log.h"

#include <tuple>

namespace engine {

void CommandQueue::restart() {
    _openDraw = nullptr;
    _vertexCount = 0;
    _commands.clear();
    _draws.clear();
    _functions.clear();
    _scopes.assign(1, {});
    _lastGroup = 0;
    _pass.target = nullptr;
    _pass.vertices = {};
    _pass.calls.clear();
}

void CommandQueue::addCommand(Command::Type type, float globalZ, size_t index) {
    // Keeps later vertices from joining a draw across another command, and drops a pointer that
    // would dangle once _draws grows.
    _openDraw = nullptr;
    // A NaN has no place in an ordering and would break the sort.
    const float sortableZ = std::isnan(globalZ) ? 0 : globalZ;
    _commands.push_back({_scopes.back().group, sortableZ, uint32_t(_commands.size()), type, uint32_t(index)});
}

DrawCall& CommandQueue::addDraw(DrawCall::Kind kind, const DrawState& state) {
    addCommand(Command::Type::Draw, state.globalZ, _draws.size());
    return _draws.emplace_back(
        DrawCall{kind, state.texture, state.programState, state.blend, clip(), uint32_t(_vertexCount)});
}

void CommandQueue::openDraw(DrawCall::Kind kind, const DrawState& state) {
    _openDraw = &addDraw(kind, state);
    _openState = state;
}

void CommandQueue::addCustom(float globalZ, std::function<void()> function) {
    addCommand(Command::Type::Custom, globalZ, _functions.size());
    _functions.push_back(std::move(function));
}

void CommandQueue::pushGroup(float globalZ, const Clip& clip) {
    // Added before the new scope is pushed, as the command belongs to the outer group.
    addCommand(Command::Type::Group, globalZ, ++_lastGroup);
    _scopes.push_back({_lastGroup, globalZ, clip});
}

void CommandQueue::popGroup() {
    if (_scopes.size() == 1)
        return log::assertion("a render group was popped that had not been pushed");
    _openDraw = nullptr;
    _scopes.pop_back();
}

void CommandQueue::finish() {
    // Arrival makes each key unique, so equal depths keep their recording order although the sort
    // is not stable.
    const auto place = [](const Command& command) {
        return std::tuple(command.group, command.globalZ, command.arrival);
    };
    if (!std::ranges::is_sorted(_commands, {}, place))
        std::ranges::sort(_commands, {}, place);
    _openDraw = nullptr;
    _pass.vertices = {_vertices.data(), _vertexCount};
    flatten(0);
}

// Needs the commands sorted by group. With A at depth 0 and a group at -1 that holds B at 5, B is
// drawn first: its 5 counts only inside the group.
void CommandQueue::flatten(uint32_t group) {
    for (const Command& command : std::ranges::equal_range(_commands, group, {}, &Command::group)) {
        switch (command.type) {
        case Command::Type::Draw: _pass.calls.push_back(std::move(_draws[command.index])); break;
        case Command::Type::Custom: _functions[command.index](); break;
        case Command::Type::Group: flatten(command.index); break;
        }
    }
}

} // namespace engine
