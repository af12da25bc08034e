#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"

#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

void ad::AdConfig::checkAdConfigPackageName(const std::string& package, const std::string& fileName) {
    const std::string own = GorvanPlatform::getPackageName();
    QZASSERT(package == own, "包名不匹配(" + fileName + ") 期待：" + own + " 得到：" + package, AssertLevel::Dialog);
}
