#pragma once

#include "Classes/Tool/CoreFunc.h"

#include <initializer_list>

/// An index drawn in proportion to its weight.
inline int drawIndex(std::initializer_list<int> weights) {
    return CoreFunc::GetRandomIndexForRatioArray(weights.begin(), static_cast<int>(weights.size()));
}

/// The choice at that index.
inline int drawOneOf(std::initializer_list<int> choices, std::initializer_list<int> weights) {
    return choices.begin()[drawIndex(weights)];
}
