#pragma once

#include <vector>

namespace ad {

/// Yields candidates for a pass's floors: ascending lists of `k` layers from `low` to `high`, no two of them neighbours
/// where the range leaves room for that. It yields all of them in order, or `max` random ones when there are as many or
/// more. A range of fewer than `k` layers is the only candidate.
class ADSAIterator {
public:
    ADSAIterator(int low, int high, int k, int max) : ADSAIterator(low, high, k, max, high - low + 1 >= 2 * k - 1) {}

    /// Counts one candidate off.
    bool hasNext() { return _remaining-- > 0; }
    std::vector<int> getNextVector();

protected:
    ADSAIterator(int low, int high, int k, int max, bool spreads);

private:
    std::vector<int> _getCombinationsByPace();

    int _low;
    /// The highest value to choose from; spreading moves the chosen ones further up.
    int _top;
    int _k;
    bool _spreads;
    bool _isRandom;
    int _remaining;
    std::vector<int> _combination;
};

/// The same with neighbours allowed.
class ADSAIterator_1 : public ADSAIterator {
public:
    ADSAIterator_1(int low, int high, int k, int max) : ADSAIterator(low, high, k, max, false) {}
};

} // namespace ad
