/*
 * Lists combinations of layers, in order or at random. Spread layers are chosen from a range
 * shortened by `k - 1`, then raised by 0, 1, 2 and so on: for two of 0 to 4 it chooses from 0 to
 * 3, and {2, 3} becomes {2, 4}. Call `hasNext` before each `getNextVector`.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/ADSAIterator.h"

#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <numeric>

namespace ad {
namespace {

/// The ways to choose `k` of `n`, or `limit` where that is less.
int waysToChoose(int n, int k, int limit) {
    std::int64_t ways = 1;
    // Multiplying first keeps each division exact: for 2 of 5, 1 * 4 / 1 = 4, then 4 * 5 / 2 = 10.
    for (int i = 1; i <= k && ways < limit; ++i)
        ways = ways * (n - k + i) / i;
    return static_cast<int>(std::min<std::int64_t>(ways, limit));
}

} // namespace

ADSAIterator::ADSAIterator(int low, int high, int k, int max, bool spreads)
    : _low(low), _top(spreads ? high - k + 1 : high), _k(std::max(0, std::min(k, high - low + 1))), _spreads(spreads),
      _remaining(waysToChoose(_top - low + 1, _k, max)) {
    _isRandom = _remaining >= max && _k == k;
}

std::vector<int> ADSAIterator::getNextVector() {
    // Without spreading the highest layer is never drawn.
    std::vector<int> layers =
        _isRandom ? GorvanTool::randomIntVector(_low, _spreads ? _top : _top - 1, _k) : _getCombinationsByPace();
    std::ranges::sort(layers);
    if (_spreads)
        for (int offset = 0; int& layer : layers)
            layer += offset++;
    return layers;
}

std::vector<int> ADSAIterator::_getCombinationsByPace() {
    if (_combination.empty()) {
        _combination.resize(static_cast<std::size_t>(_k));
        std::iota(_combination.begin(), _combination.end(), _low);
        return _combination;
    }
    auto raised = _combination.end() - 1;
    // Finds the last value that can still rise; those after it restart right behind it. With a top
    // of 3, {0, 3} becomes {1, 2}.
    for (int highest = _top; raised != _combination.begin() && *raised == highest; --highest)
        --raised;
    std::iota(raised, _combination.end(), *raised + 1);
    return _combination;
}

} // namespace ad
