#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsDisabledProxy.h"

namespace ad {
namespace {

AdUtils* installed = nullptr;

} // namespace

AdUtils* AdUtils::shared() {
    static auto* substitute = new AdUtilsDisabledProxy;
    return installed ? installed : substitute;
}

void AdUtils::install(AdUtils* adSystem) {
    installed = adSystem;
}

} // namespace ad
