#include "gorvan_sdk/GorVanClass/Tool/SdkRandom.h"

#include "engine/base/Random.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

namespace gorvan {
namespace {

int inRange(std::int64_t draw, int min, int max) {
    QZASSERT(max >= min, "----------ERROR:随机值范围不对");
    return max < min ? min : static_cast<int>(min + draw % (std::int64_t{max} - min + 1));
}

} // namespace

SdkRandom::SdkRandom() : _generator(engine::Random::freshSeed()) {}

int SdkRandom::randomInt(int min, int max) {
    return inRange(engine::Random::shared().next(), min, max);
}

int SdkRandom::randomIntEx(int min, int max) {
    return inRange(static_cast<std::int64_t>(_generator()), min, max);
}

} // namespace gorvan
