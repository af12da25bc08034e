/*
 * Counts ticks nested in each other, in one counter for the program, and turns down new trees from
 * the 64th level on until the count is back at zero.
 */
#include "nimbrel/script/agent/Nesting.h"

#include "engine/base/Log.h"

#include <utility>

namespace kiv {
namespace {

int depth = 0;
bool refusing = false;

} // namespace

Nesting::Nesting() {
    ++depth;
}

Nesting::~Nesting() {
    if (--depth == 0)
        refusing = false;
}

bool Nesting::isAtLimit() {
    return depth >= kDeepest;
}

bool Nesting::admits(const std::string& file) {
    if (isAtLimit() && !std::exchange(refusing, true))
        engine::log::error("The tree %s is not started: %d trees are already starting each other", file.c_str(), depth);
    return !refusing;
}

} // namespace kiv
