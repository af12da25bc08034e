#include "engine/base/Random.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>

using namespace engine;

namespace {

int drawMember(const std::set<int>& values) {
    std::mt19937 twister(Random::freshSeed());
    return *std::next(values.begin(),
                      std::uniform_int_distribution<std::ptrdiff_t>(0, std::ssize(values) - 1)(twister));
}

template <class Draw>
int drawnInFirstRun(const std::string& key, Draw draw) {
    if (!GorvanFile::getInstance()->isFirstLaunchGame())
        return GorvanFile::getPlatformIntForKey(key);
    const int value = draw();
    GorvanFile::setPlatformIntForKey(key, value);
    return value;
}

} // namespace

float GorvanTool::randomFloat(float min, float max) {
    return static_cast<float>(min + Random::shared().next() / double{Random::kMax} * (max - min));
}

std::string GorvanTool::randomString(int length) {
    constexpr std::string_view kAlphabet = "abcdefghijklmnopqrstuvwxyz0123456789";
    std::string text;
    while (std::ssize(text) < length)
        text += kAlphabet[randomIntEx(0, kAlphabet.size() - 1)];
    return text;
}

std::vector<int> GorvanTool::randomIntVector(int min, int max, int count) {
    QZASSERT(std::int64_t{max} - min + 1 >= count, "----------ERROR:随机值范围不对");
    std::vector<int> values;
    for (std::int64_t value = min; value <= max; ++value)
        values.push_back(static_cast<int>(value));
    std::ranges::shuffle(values, std::mt19937(Random::freshSeed()));
    values.resize(std::max(count, 0));
    return values;
}

int GorvanTool::getABTestForFirstLaunchRandom(const std::string& key, int min, int max) {
    return drawnInFirstRun(key, [&] { return randomInt(min, max); });
}

int GorvanTool::getABTestForFirstLaunchRandom(const std::string& key, const std::set<int>& values) {
    return values.empty() ? 0 : drawnInFirstRun(key, [&] { return drawMember(values); });
}

int GorvanTool::getABCTestForFirstLaunchRandom(const std::string& key, const int* values, int count) {
    return count <= 0 ? 0 : drawnInFirstRun(key, [&] { return values[randomInt(0, count - 1)]; });
}

int GorvanTool::getABTestRandomValue(const std::string& key, const std::set<int>& values) {
    if (values.empty())
        return 0;
    QZASSERT(!values.contains(0), "集合中不可以包含0!");
    auto* settings = Settings::getInstance();
    if (!values.contains(settings->getInt(key))) {
        settings->setInt(key, drawMember(values));
        settings->flush();
    }
    return settings->getInt(key);
}

int GorvanTool::getABTestRandomInt(const std::string& key, int min, int max) {
    QZASSERT(min <= max && (min > 0 || max < 0), "集合中不可以包含0且start必须小于等于end");
    int value = GorvanFile::getPlatformIntForKey(key);
    if (value < min || value > max) {
        value = randomInt(min, max);
        GorvanFile::setPlatformIntForKey(key, value);
    }
    return value;
}
