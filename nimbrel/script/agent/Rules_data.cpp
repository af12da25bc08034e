/*
 * Carries out the rules for variables, numbers and texts, each within its call. Where a rule finds
 * something wrong, it leaves a record in step.error and gives 0 or an empty text, and the step
 * reports the record when it ends.
 */
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "nimbrel/script/agent/Rules.h"
#include "nimbrel/script/host/NotifyDevelopmentDelegate.h"
#include "nimbrel/script/host/ScriptNumbers.h"

#include <cmath>

using behaviac::truncated;

namespace kiv::rules {
namespace {

/// A loop that links a text with itself would fill the memory.
constexpr std::size_t kLongestText = 16 << 10;

float powerOfTen(float exponent) {
    return std::pow(10.0f, exponent);
}

// The scripts' operation number is the index, so the order must stay and new functions go to the
// end.
constexpr float (*kFunctions[])(float) = {fabsf, floorf, ceilf, sqrtf, sinf,   cosf, tanf,
                                          asinf, acosf,  atanf, logf,  log10f, expf, powerOfTen};

} // namespace

void setCoderVariable(Step& step, Text name, Text value) {
    if (Host* file = step.file())
        file->setCoderDataVar(name, value);
}

void askForVariables(Step& step, Text displayName) {
    if (auto* delegate = step.host.getNotifyDevelopmentDelegate())
        delegate->onNotifyUpdateSubTrovikVariables({&step.host, step.file(), displayName});
    else
        step.error = TrovikErrorInfo::ofAgent("没有找到更新子trovik的所有程序变量的代理:displayName" + displayName);
}

// Decimals after the sixth are cut off: a sum of 0.1234567 becomes 123456 millionths and is stored
// as 0.123456. The sum is written even if reading the old value left an error.
void addToCustomVariable(Step& step, Text name, float amount) {
    constexpr float kMillion = 1'000'000;
    const float sum = step.host.getCustomFloat(name, step.error) + amount;
    const auto millionths = static_cast<double>(truncated<int64_t>(sum * kMillion));
    step.host.setCustomDataVar(name, nimbrel::floatToString(static_cast<float>(millionths / kMillion)));
}

// A text of exactly 16384 bytes still passes.
std::string bounded(Step& step, std::string text) {
    if (text.size() <= kLongestText)
        return text;
    step.error = TrovikErrorInfo::ofAgent(engine::format("a text of %zu bytes is too long", text.size()));
    return {};
}

// std::ssize is signed, so the comparison with an int stays signed; negative numbers are caught
// first.
float applyFunction(Step& step, float number, int operation) {
    if (operation >= 0 && operation < std::ssize(kFunctions))
        return kFunctions[operation](number);
    step.error = TrovikErrorInfo::ofAgent(engine::format("数学处理类型[%d]，我不认识", operation));
    return 0;
}

// The result has the sign of the dividend: -7 and 3 give -1.
float remainderOf(Step& step, Pair dividendAndDivisor) {
    const auto [dividend, divisor] = dividendAndDivisor;
    if (divisor != 0)
        return std::fmod(dividend, divisor);
    step.error = TrovikErrorInfo::ofAgent("被除数不能是0，亲");
    return 0;
}

std::string roundedText(float number) {
    return std::to_string(truncated<int>(number + 0.5));
}

// The bounds may come in either order: 5 and 2 with a share of 0.5 give 3.5.
float randomBetween(Pair bounds) {
    const double low = std::min(bounds.first, bounds.second);
    const double high = std::max(bounds.first, bounds.second);
    const double share = static_cast<double>(engine::Random::shared().next()) / engine::Random::kMax;
    return static_cast<float>(share * (high - low) + low);
}

} // namespace kiv::rules
