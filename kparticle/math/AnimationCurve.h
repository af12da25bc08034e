#pragma once

#include "kparticle/math/Cubic.h"
#include "kparticle/math/Vectors.h"

#include <array>
#include <bit>
#include <cstdint>
#include <vector>

namespace KKP {

/// A slope of +infinity on either end of a segment makes it a step.
template <class T>
struct KeyframeTpl {
    static constexpr size_t kComponents = sizeof(T) / sizeof(float);
    static constexpr size_t kStreamedSize = sizeof(float) + 3 * sizeof(T);
    static constexpr T kZero = std::bit_cast<T>(std::array<float, kComponents>{});

    float time = 0;
    T value = kZero;
    T inSlope = kZero;
    T outSlope = kZero;
    /// An editor's note, only carried along.
    int tangentMode = 0;

    void Transfer(auto& transfer) {
        transfer.Transfer(time, "time");
        transfer.Transfer(value, "value");
        transfer.Transfer(inSlope, "inSlope");
        transfer.Transfer(outSlope, "outSlope");
    }
};

// What a step between two keys does to the segment's cubics, to a value within it, and to a tangent. A quaternion steps
// as a whole and a vector by component; tangents always go by component.
template <class T>
void SetupStepped(std::array<Cubic, KeyframeTpl<T>::kComponents>& cubics, const KeyframeTpl<T>& left,
                  const KeyframeTpl<T>& right);
template <class T>
void HandleSteppedCurve(const KeyframeTpl<T>& left, const KeyframeTpl<T>& right, T& value);
template <class T>
void HandleSteppedTangent(const KeyframeTpl<T>& left, const KeyframeTpl<T>& right, T& tangent);

/// What a curve does outside its keys, as it is stored. Scene files use the codes of nimbrel::CurveWrap.
enum class InternalWrapMode : int32_t { PingPong, Loop, Clamp };
InternalWrapMode ToInternalInfinity(int externalCode);
int FromInternalInfinity(InternalWrapMode mode);

/// Cubic Hermite segments between keys of floats, vectors or quaternions. Evaluating remembers the last segment, so a
/// curve belongs to one thread. Keys out of order give odd values, but no harm.
template <class T>
class AnimationCurveTpl {
public:
    using Keyframe = KeyframeTpl<T>;

    /// One segment, valid from `time` up to `timeEnd`.
    struct Cache {
        int index = 0;
        float time = kInfinity;
        float timeEnd = 0;
        std::array<Cubic, Keyframe::kComponents> components{};

        bool covers(float t) const { return time <= t && t < timeEnd; }
        T EvaluateCache(float t) const;
    };

    /// Zero without keys, as are `EvaluateWithoutCache` and `EvaluateClamp`.
    T Evaluate(float time) const;
    T EvaluateWithoutCache(float time) const;
    float WrapTime(float time) const;

    /// The keys on both sides of a time; the curve must have a key.
    std::pair<int, int> FindIndexForSampling(const Cache& hint, float time) const;
    /// The segment strictly inside the keys that holds the time, or -1.
    int FindIndex(float time) const;
    /// The same, tried near the cached segment first, and outside the keys the first or the last segment.
    int FindIndex(const Cache& hint, float time) const;
    Cache CalculateCacheData(int left, int right, float timeOffset = 0) const;
    /// The first and last time, or (+infinity, -infinity).
    Vec2 GetRange() const;

    const std::vector<Keyframe>& GetKeys() const { return _keys; }
    int GetKeyCount() const { return static_cast<int>(_keys.size()); }
    /// For changing keys in place; not to be kept across an evaluation.
    std::vector<Keyframe>& EditKeys();
    void Assign(std::vector<Keyframe> keys) { EditKeys() = std::move(keys); }
    void RemoveKeys(int first, int end);
    void InvalidateCache() { _cache = _clampCache = {}; }

    // These take and give the codes of scene files.
    void SetPreInfinity(int code);
    void SetPostInfinity(int code);
    int GetPreInfinity() const { return FromInternalInfinity(_preInfinity); }
    int GetPostInfinity() const { return FromInternalInfinity(_postInfinity); }

    void Transfer(auto& transfer) {
        transfer.Transfer(EditKeys(), "m_Curve");
        transfer.Transfer(_preInfinity, "m_PreInfinity");
        transfer.Transfer(_postInfinity, "m_PostInfinity");
    }

    // For callers outside this repository.
    /// Holds the first and last value, whatever the wrap modes.
    T EvaluateClamp(float time) const;
    /// The new key's index, or -1 when its time is taken.
    int AddKey(const Keyframe& key);

private:
    T sample(Cache& cache, float time, float timeAmongKeys) const;
    T hold(Cache& cache, const T& value, float from, float until) const;

    mutable Cache _cache;
    mutable Cache _clampCache;
    std::vector<Keyframe> _keys;
    InternalWrapMode _preInfinity = InternalWrapMode::Clamp;
    InternalWrapMode _postInfinity = InternalWrapMode::Clamp;
};

extern template class AnimationCurveTpl<float>;
extern template class AnimationCurveTpl<Vec3>;
extern template class AnimationCurveTpl<Quaternion>;

using AnimationCurve = AnimationCurveTpl<float>;

/// The segment from one key to the next, over the time since the first.
Cubic segmentAfter(const AnimationCurve& curve, int key);

void ScaleCurveValue(AnimationCurve& curve, float factor);
void OffsetCurveValue(AnimationCurve& curve, float offset);
void ScaleCurveTime(AnimationCurve& curve, float factor);
void OffsetCurveTime(AnimationCurve& curve, float offset);

} // namespace KKP
