/*
 * Keeps a gradient's colour and alpha keys in shared slots and evaluates them at a time. Setting
 * keys fills the slots, sorts them by time and then stretches a lone key over the whole axis.
 * Evaluation blends once along the colour times and once along the alpha times, and relies on both
 * being in order. The optimized form samples that evaluation at the times of both kinds of key.
 */
#include "kparticle/math/GradientNEW.h"

namespace KKP {
namespace {

constexpr uint16_t kEnd = 65535;

/// Stable, and by exchanges, since a key is spread over a slot and a time.
void sortByTime(const GradientNEW::Times& times, int count, auto exchange) {
    for (int key = 1; key < count; ++key) {
        for (int place = key; place > 0 && times[place] < times[place - 1]; --place)
            exchange(place - 1, place);
    }
}

Color4B blendAt(const GradientNEW& gradient, const GradientNEW::Times& times, int count, uint32_t wanted) {
    // Needs at least two keys. Clamping to the last key's time is also what ends the search below.
    const int time = std::min<int>(std::max<int>(wanted, times[0]), times[count - 1]);
    int next = 1;
    while (times[next] < time)
        ++next;
    // Two keys at one time make a step, and the 1 keeps their span from dividing by zero. Halfway
    // along the full axis the weight is 32768 * 256 / 65535 = 128.
    const int span = std::max(times[next] - times[next - 1], 1);
    return Blend(gradient.keys[next - 1], gradient.keys[next], std::max(time - times[next - 1], 0) * 256 / span);
}

} // namespace

void GradientNEW::SetColorKeys(std::span<const ColorKey> given) {
    numColorKeys = std::min<size_t>(given.size(), kMostKeys);
    for (int i = 0; i < numColorKeys; ++i) {
        // Only the colour is replaced, since the slot's alpha belongs to an alpha key with a time
        // of its own.
        keys[i] = withAlpha(toBytes(given[i].color).rgb(), keys[i].a);
        colorTimes[i] = toGradientTime(given[i].time);
    }
    sortByTime(colorTimes, numColorKeys, [this](int i, int j) { SwapColorKeys(i, j); });
    ValidateColorKeys();
}

void GradientNEW::SetAlphaKeys(std::span<const AlphaKey> given) {
    numAlphaKeys = std::min<size_t>(given.size(), kMostKeys);
    for (int i = 0; i < numAlphaKeys; ++i) {
        keys[i].a = engine::toByte(given[i].alpha * 255);
        alphaTimes[i] = toGradientTime(given[i].time);
    }
    sortByTime(alphaTimes, numAlphaKeys, [this](int i, int j) { SwapAlphaKeys(i, j); });
    ValidateAlphaKeys();
}

void GradientNEW::SetKeys(std::span<const ColorKey> colors, std::span<const AlphaKey> alphas) {
    SetColorKeys(colors);
    SetAlphaKeys(alphas);
}

void GradientNEW::ValidateColorKeys() {
    if (numColorKeys >= 2)
        return;
    // With no keys given, slot 0 still holds its earlier colour, and that one is spread.
    numColorKeys = 2;
    keys[1] = withAlpha(keys[0].rgb(), keys[1].a);
    colorTimes[0] = 0;
    colorTimes[1] = kEnd;
}

void GradientNEW::ValidateAlphaKeys() {
    if (numAlphaKeys >= 2)
        return;
    numAlphaKeys = 2;
    keys[1].a = keys[0].a;
    alphaTimes[0] = 0;
    alphaTimes[1] = kEnd;
}

void GradientNEW::SwapColorKeys(int i, int j) {
    std::swap(keys[i], keys[j]);
    // Swaps the alphas back, so that they stay with their alpha times.
    std::swap(keys[i].a, keys[j].a);
    std::swap(colorTimes[i], colorTimes[j]);
}

void GradientNEW::SwapAlphaKeys(int i, int j) {
    std::swap(keys[i].a, keys[j].a);
    std::swap(alphaTimes[i], alphaTimes[j]);
}

void GradientNEW::SetConstantColor(Color4B color) {
    keys[0] = color;
    // A count of 1 makes both validations copy slot 0 to slot 1 and reset the times.
    numColorKeys = numAlphaKeys = 1;
    ValidateColorKeys();
    ValidateAlphaKeys();
}

Color4B GradientNEW::Evaluate(float t) const {
    const uint32_t time = toGradientTime(t);
    Color4B color = numColorKeys >= 2 ? blendAt(*this, colorTimes, numColorKeys, time) : kWhite;
    // The alpha blended above followed the colour times, so it is replaced.
    if (numAlphaKeys >= 2)
        color.a = blendAt(*this, alphaTimes, numAlphaKeys, time).a;
    return color;
}

void GradientNEW::InitializeOptimized(OptimizedGradient& optimized) const {
    auto& times = optimized.times;
    auto end = std::copy_n(colorTimes.begin(), numColorKeys, times.begin());
    end = std::copy_n(alphaTimes.begin(), numAlphaKeys, end);
    std::sort(times.begin(), end);
    // Between neighbouring merged times colour and alpha both run straight, so one list of keys
    // can serve both. Dropping duplicates also keeps the spans below from being 0.
    optimized.keyCount = static_cast<int>(std::unique(times.begin(), end) - times.begin());

    for (int i = 0; i < optimized.keyCount; ++i) {
        optimized.colors[i] = Evaluate(static_cast<float>(times[i]) / kEnd);
        // 2^24 over the span, plus 1 against truncation: for the full axis 257, and 65535 * 257 >>
        // 16 is 256, where 256 would give 255.
        optimized.reciprocalSpans[i] = i > 0 ? (1 << 24) / (times[i] - times[i - 1]) + 1 : 0;
    }
}

} // namespace KKP
