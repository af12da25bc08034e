#pragma once

#include <sstream>
#include <string>
#include <vector>

namespace ad {

/// How one pass over a pool went. Only the dynamic strategy fills more than `results`.
struct RequestInfo {
    float startPrice = 0;
    int lastMaxFilled = 0;
    int runType = 0;
    /// One character a request: '1' filled, '0' not.
    std::string results;
    /// The layers that the pass planned, and those that it requested.
    std::vector<int> floors;
    std::vector<int> history;
    std::vector<float> features;

    std::string formatInfo2String() const;
};

/// "[1,2.5]"
template <class T>
std::string vector2String(const std::vector<T>& items) {
    std::ostringstream text;
    text << '[';
    for (std::size_t i = 0; i < items.size(); ++i)
        text << (i > 0 ? "," : "") << items[i];
    text << ']';
    return text.str();
}

} // namespace ad
