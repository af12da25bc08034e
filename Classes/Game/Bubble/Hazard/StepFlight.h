#pragma once

#include <functional>

class MBubble;

/// After the delay, flies a gain or loss of shots from the bubble to the counter, which then shows the shots left.
void flyStepsToCounter(MBubble* bubble, float delay, int change, std::function<void()> arrived = {});
