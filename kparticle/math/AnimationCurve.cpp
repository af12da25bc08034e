/*
 * Evaluates keyed curves of floats, vectors and quaternions as cubic Hermite segments, treating
 * each value as an array of floats. Evaluate and EvaluateClamp first try their own cached segment;
 * on a miss they find the keys around the time, turn them into cubics and cache those for the next
 * call. Times outside the keys are looped, mirrored or held according to the wrap modes. Searches
 * need the keys sorted by time, and whatever changes keys or wrap modes must clear the caches.
 */
#include "kparticle/math/AnimationCurve.h"

#include "nimbrel/schema/Codes.h"

namespace KKP {
namespace {

using nimbrel::CurveWrap;

// CalculateCacheData divides by the cube of a segment's length; this floor keeps two keys at the
// same time from causing a division by zero.
constexpr float kShortestSegment = 0.0001f;
/// How far back from an evaluation before the first key its value is cached.
constexpr float kCachedPast = 1000;

template <class T>
using Components = std::array<float, KeyframeTpl<T>::kComponents>;

template <class T>
Components<T> componentsOf(const T& value) {
    return std::bit_cast<Components<T>>(value);
}

template <class T>
bool hasInfiniteSlope(const KeyframeTpl<T>& left, const KeyframeTpl<T>& right, size_t component) {
    return componentsOf(left.outSlope)[component] == kInfinity || componentsOf(right.inSlope)[component] == kInfinity;
}

// One infinite slope steps all four components of a quaternion, since mixing held and blended
// components would give a rotation that belongs to neither key.
template <class T>
bool isStepped(const KeyframeTpl<T>& left, const KeyframeTpl<T>& right, size_t component) {
    if constexpr (std::is_same_v<T, Quaternion>)
        return std::ranges::count(componentsOf(left.outSlope), kInfinity) ||
               std::ranges::count(componentsOf(right.inSlope), kInfinity);
    return hasInfiniteSlope(left, right, component);
}

// Expects tangents already multiplied by the segment's length, with u running from 0 to 1. At u =
// 0.5 the weights are 0.5, 0.125, -0.125 and 0.5 in the order of the parameters.
float HermiteInterpolate(float u, float leftValue, float leftTangent, float rightTangent, float rightValue) {
    const float u2 = u * u;
    const float u3 = u2 * u;
    return (2 * u3 - 3 * u2 + 1) * leftValue + (u3 - 2 * u2 + u) * leftTangent + (u3 - u2) * rightTangent +
           (3 * u2 - 2 * u3) * rightValue;
}

// Rounding down also brings negative times into the range: -0.5 with length 2 gives 1.5. A length
// of 0 gives 0 instead of a division by zero.
float repeated(float time, float length) {
    return length > 0 ? time - std::floor(time / length) * length : 0;
}

} // namespace

template <class T>
void SetupStepped(std::array<Cubic, KeyframeTpl<T>::kComponents>& cubics, const KeyframeTpl<T>& left,
                  const KeyframeTpl<T>& right) {
    for (size_t i = 0; i < cubics.size(); ++i) {
        if (isStepped(left, right, i))
            cubics[i] = {.d = componentsOf(left.value)[i]};
    }
}

template <class T>
void HandleSteppedCurve(const KeyframeTpl<T>& left, const KeyframeTpl<T>& right, T& value) {
    Components<T> components = componentsOf(value);
    for (size_t i = 0; i < components.size(); ++i) {
        if (isStepped(left, right, i))
            components[i] = componentsOf(left.value)[i];
    }
    value = std::bit_cast<T>(components);
}

// Marks the tangent as infinite just where the segment steps, even for a quaternion, whose value
// steps as a whole.
template <class T>
void HandleSteppedTangent(const KeyframeTpl<T>& left, const KeyframeTpl<T>& right, T& tangent) {
    Components<T> components = componentsOf(tangent);
    for (size_t i = 0; i < components.size(); ++i) {
        if (hasInfiniteSlope(left, right, i))
            components[i] = kInfinity;
    }
    tangent = std::bit_cast<T>(components);
}

// Unknown codes become Clamp, so FromInternalInfinity does not give them back unchanged.
InternalWrapMode ToInternalInfinity(int externalCode) {
    switch (CurveWrap{externalCode}) {
    case CurveWrap::Repeat: return InternalWrapMode::Loop;
    case CurveWrap::PingPong: return InternalWrapMode::PingPong;
    default: return InternalWrapMode::Clamp;
    }
}

int FromInternalInfinity(InternalWrapMode mode) {
    switch (mode) {
    case InternalWrapMode::Loop: return static_cast<int>(CurveWrap::Repeat);
    case InternalWrapMode::PingPong: return static_cast<int>(CurveWrap::PingPong);
    default: return static_cast<int>(CurveWrap::Clamp);
    }
}

// Does not check the time; callers make sure that the cache covers it or was just filled for it.
template <class T>
T AnimationCurveTpl<T>::Cache::EvaluateCache(float t) const {
    Components<T> value;
    for (size_t i = 0; i < value.size(); ++i)
        value[i] = components[i](t - time);
    return std::bit_cast<T>(value);
}

template <class T>
T AnimationCurveTpl<T>::Evaluate(float time) const {
    if (_cache.covers(time))
        return _cache.EvaluateCache(time);
    if (_keys.size() < 2)
        return _keys.empty() ? Keyframe::kZero : _keys.front().value;

    const auto [begin, end] = GetRange();
    // The last key's time already counts as after the keys: a curve looping over 0 to 2 gives its
    // value at 0 for time 2.
    const bool after = time >= end;
    if (!after && time >= begin)
        return sample(_cache, time, time);
    switch (after ? _postInfinity : _preInfinity) {
    // The segment is cached where it lies in the current lap. With keys at 0 and 2, time 5 samples
    // at 1, and the cache covers 4 to 6.
    case InternalWrapMode::Loop: return sample(_cache, time, begin + repeated(time - begin, end - begin));
    case InternalWrapMode::Clamp:
        // Before the keys the window needs a finite start, because EvaluateCache subtracts it from
        // the time. The end is only compared, so it may be infinite.
        return after ? hold(_cache, _keys.back().value, end, kInfinity)
                     : hold(_cache, _keys.front().value, time - kCachedPast, begin);
    // A mirrored lap runs backwards, which the shifted cache of sample cannot express, so
    // ping-pong is computed anew each time.
    default: return EvaluateWithoutCache(time);
    }
}

// Has a cache of its own, as outside the keys its values can differ from those of Evaluate.
template <class T>
T AnimationCurveTpl<T>::EvaluateClamp(float time) const {
    if (_clampCache.covers(time))
        return _clampCache.EvaluateCache(time);
    if (_keys.empty())
        return Keyframe::kZero;
    const auto [begin, end] = GetRange();
    if (time > end)
        return hold(_clampCache, _keys.back().value, end, kInfinity);
    if (time < begin)
        return hold(_clampCache, _keys.front().value, time - kCachedPast, begin);
    // At the last key both indices are the same, so the new cache covers no time and yields that
    // key's value just for this call.
    return sample(_clampCache, time, time);
}

template <class T>
T AnimationCurveTpl<T>::sample(Cache& cache, float time, float timeAmongKeys) const {
    const auto [left, right] = FindIndexForSampling(cache, timeAmongKeys);
    cache = CalculateCacheData(left, right, time - timeAmongKeys);
    return cache.EvaluateCache(time);
}

// Leaves the cache's index alone, so the next search still starts near the last segment.
template <class T>
T AnimationCurveTpl<T>::hold(Cache& cache, const T& value, float from, float until) const {
    cache.time = from;
    cache.timeEnd = until;
    std::ranges::transform(componentsOf(value), cache.components.begin(), [](float d) { return Cubic{.d = d}; });
    return value;
}

// Takes the cached index as a hint for the search but never changes the cache.
template <class T>
T AnimationCurveTpl<T>::EvaluateWithoutCache(float time) const {
    if (_keys.empty())
        return Keyframe::kZero;
    time = WrapTime(time);
    const auto [leftIndex, rightIndex] = FindIndexForSampling(_cache, time);
    const Keyframe& left = _keys[leftIndex];
    const Keyframe& right = _keys[rightIndex];
    const float span = right.time - left.time;

    // Both indices are equal on the last key or with a single key, and the division below would
    // fail.
    if (span == 0)
        return left.value;
    Components<T> blended = componentsOf(left.value);
    for (size_t i = 0; i < blended.size(); ++i)
        blended[i] = HermiteInterpolate((time - left.time) / span, blended[i], span * componentsOf(left.outSlope)[i],
                                        span * componentsOf(right.inSlope)[i], componentsOf(right.value)[i]);
    T value = std::bit_cast<T>(blended);
    // Infinite slopes have spoiled the blend by now; this puts the left key's value in those
    // components.
    HandleSteppedCurve(left, right, value);
    return value;
}

template <class T>
float AnimationCurveTpl<T>::WrapTime(float time) const {
    const auto [begin, end] = GetRange();
    if (_keys.empty() || (begin <= time && time <= end))
        return time;
    const float length = end - begin;
    switch (time < begin ? _preInfinity : _postInfinity) {
    case InternalWrapMode::Clamp: return time < begin ? begin : end;
    case InternalWrapMode::Loop: return begin + repeated(time - begin, length);
    // Folds the time over two lengths. With keys from 0 to 2, time 3 gives 2 - |3 - 2| = 1, and
    // time -0.5 gives 0.5.
    default: return begin + length - std::abs(repeated(time - begin, 2 * length) - length);
    }
}

template <class T>
std::pair<int, int> AnimationCurveTpl<T>::FindIndexForSampling(const Cache& hint, float time) const {
    const int last = GetKeyCount() - 1;
    // Tries up to five segments around the hint before the binary search, as successive times tend
    // to lie close together.
    for (int left = std::max(hint.index - 2, 0); left < std::min(hint.index + 3, last); ++left) {
        if (_keys[left].time <= time && time < _keys[left + 1].time)
            return {left, left + 1};
    }
    // Counts the keys at or before the time. Keys at 0, 1 and 2 give the pair 1, 2 for time 1;
    // before the first key both indices are 0, and from the last key on both are the last.
    const int passed = static_cast<int>(std::ranges::upper_bound(_keys, time, {}, &Keyframe::time) - _keys.begin());
    return {std::max(passed - 1, 0), std::min(passed, last)};
}

template <class T>
int AnimationCurveTpl<T>::FindIndex(float time) const {
    const auto [begin, end] = GetRange();
    if (!(begin < time && time < end))
        return -1;
    // A key's own time belongs to the segment that ends there: with keys at 0, 1 and 2, time 1
    // gives 0.
    return static_cast<int>(std::ranges::lower_bound(_keys, time, {}, &Keyframe::time) - _keys.begin()) - 1;
}

template <class T>
int AnimationCurveTpl<T>::FindIndex(const Cache& hint, float time) const {
    // Returns 0 although there is no segment, so the result may be used as one only with two keys
    // or more.
    if (_keys.size() < 2)
        return 0;
    const int left = FindIndexForSampling(hint, time).first;
    // A key's own time belongs to the segment that ends there.
    return std::clamp(_keys[left].time == time ? left - 1 : left, 0, GetKeyCount() - 2);
}

template <class T>
auto AnimationCurveTpl<T>::CalculateCacheData(int leftIndex, int rightIndex, float timeOffset) const -> Cache {
    const Keyframe& left = _keys[leftIndex];
    const Keyframe& right = _keys[rightIndex];
    const float span = atLeast(right.time - left.time, kShortestSegment);
    Cache cache{leftIndex, left.time + timeOffset, right.time + timeOffset};
    for (size_t i = 0; i < cache.components.size(); ++i) {
        const float start = componentsOf(left.value)[i];
        const float rise = componentsOf(right.value)[i] - start;
        const float leaving = componentsOf(left.outSlope)[i];
        const float arriving = componentsOf(right.inSlope)[i];
        // Coefficients from the cube down to the constant, over the time since the left key. Going
        // from 1 to 3 in 2 units with flat slopes gives -0.5, 1.5, 0 and 1, which makes 2 halfway
        // and 3 at the end.
        cache.components[i] = {(span * leaving + span * arriving - 2 * rise) / (span * span * span),
                               (3 * rise - 2 * span * leaving - span * arriving) / (span * span), leaving, start};
    }
    // Must follow the loop, whose results are not finite where a slope is infinite.
    SetupStepped(cache.components, left, right);
    return cache;
}

template <class T>
Vec2 AnimationCurveTpl<T>::GetRange() const {
    return _keys.empty() ? Vec2(kInfinity, -kInfinity) : Vec2(_keys.front().time, _keys.back().time);
}

// Clears the caches before the caller makes changes. An evaluation fills them again, so a later
// change through the same reference would go unnoticed.
template <class T>
auto AnimationCurveTpl<T>::EditKeys() -> std::vector<Keyframe>& {
    InvalidateCache();
    return _keys;
}

// Keeps the keys sorted and their times distinct; the caches are cleared even if the key is
// refused.
template <class T>
int AnimationCurveTpl<T>::AddKey(const Keyframe& key) {
    const auto place = std::ranges::lower_bound(EditKeys(), key.time, {}, &Keyframe::time);
    if (place != _keys.end() && place->time == key.time)
        return -1;
    const int index = static_cast<int>(place - _keys.begin());
    _keys.insert(place, key);
    return index;
}

// Removes from first up to but not including end.
template <class T>
void AnimationCurveTpl<T>::RemoveKeys(int first, int end) {
    EditKeys().erase(_keys.begin() + first, _keys.begin() + end);
}

template <class T>
void AnimationCurveTpl<T>::SetPreInfinity(int code) {
    _preInfinity = ToInternalInfinity(code);
    InvalidateCache();
}

// A held value may be cached up to infinity, so without clearing it the old mode would live on.
template <class T>
void AnimationCurveTpl<T>::SetPostInfinity(int code) {
    _postInfinity = ToInternalInfinity(code);
    InvalidateCache();
}

// The templates are defined here and the header declares the curve's instances extern, so another
// value type needs a line below and one there.
#define INSTANTIATE_FOR(T)                                                                                             \
    template class AnimationCurveTpl<T>;                                                                               \
    template void SetupStepped(std::array<Cubic, KeyframeTpl<T>::kComponents>&, const KeyframeTpl<T>&,                 \
                               const KeyframeTpl<T>&);                                                                 \
    template void HandleSteppedCurve(const KeyframeTpl<T>&, const KeyframeTpl<T>&, T&);                                \
    template void HandleSteppedTangent(const KeyframeTpl<T>&, const KeyframeTpl<T>&, T&)

INSTANTIATE_FOR(float);
INSTANTIATE_FOR(Vec3);
INSTANTIATE_FOR(Quaternion);

#undef INSTANTIATE_FOR

// Needs a key after the given one; the index is not checked.
Cubic segmentAfter(const AnimationCurve& curve, int key) {
    return curve.CalculateCacheData(key, key + 1).components[0];
}

void ScaleCurveValue(AnimationCurve& curve, float factor) {
    for (AnimationCurve::Keyframe& key : curve.EditKeys()) {
        key.value *= factor;
        key.inSlope *= factor;
        key.outSlope *= factor;
    }
}

void OffsetCurveValue(AnimationCurve& curve, float offset) {
    for (AnimationCurve::Keyframe& key : curve.EditKeys())
        key.value += offset;
}

// Slopes are value per time, so they shrink as time stretches: a factor of 2 turns a slope of 3
// into 1.5. The factor must be positive, as 0 would divide by zero and a negative one would
// reverse the order of the keys.
void ScaleCurveTime(AnimationCurve& curve, float factor) {
    for (AnimationCurve::Keyframe& key : curve.EditKeys()) {
        key.time *= factor;
        key.inSlope /= factor;
        key.outSlope /= factor;
    }
}

void OffsetCurveTime(AnimationCurve& curve, float offset) {
    for (AnimationCurve::Keyframe& key : curve.EditKeys())
        key.time += offset;
}

} // namespace KKP
