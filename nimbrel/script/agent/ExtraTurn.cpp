/*
 * Grants or refuses turns by two shared counts, one for the current frame and one for nesting.
 */
#include "nimbrel/script/agent/ExtraTurn.h"

#include "engine/scene/Director.h"

#include <utility>

namespace kiv {
namespace {

int depth = 0;
int takenInFrame = 0;
unsigned frameOfLast = 0;

} // namespace

ExtraTurn::ExtraTurn() {
    const unsigned frame = engine::Director::getInstance()->getTotalFrames();
    if (std::exchange(frameOfLast, frame) != frame)
        takenInFrame = 0;
    _granted = depth < kDeepest && takenInFrame < kMostInFrame;
    takenInFrame += _granted;
    // Refused turns count as well, since the destructor steps back for both.
    ++depth;
}

ExtraTurn::~ExtraTurn() {
    --depth;
}

} // namespace kiv
