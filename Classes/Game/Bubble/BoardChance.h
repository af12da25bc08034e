#pragma once

#include <span>

/// The draws that decide a level. They come from the board's own stream, which neither effects nor the launcher touch.
namespace chance {

/// From 0 to `count` - 1.
int below(int count);
bool coinFlip();
/// An index drawn in proportion to its weight; -1 when the weights add up to nothing.
int weightedIndex(std::span<const int> weights);

/// `choices` must not be empty.
template <class Choices>
auto oneOf(const Choices& choices) {
    return choices[below(static_cast<int>(choices.size()))];
}

} // namespace chance
