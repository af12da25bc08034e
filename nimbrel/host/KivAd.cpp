/*
 * Forwards each request to the current implementation, which can be replaced or null. Each call
 * first copies the shared pointer, so an implementation that gets replaced during its own call
 * lives until that call returns.
 */
#include "nimbrel/host/KivAd.h"

namespace kivprotocol {

KivAd* KivAd::getInstance() {
    static auto* instance = new KivAd;
    return instance;
}

void KivAd::show(const std::string& placement, const AdCallback& onClosed) {
    if (const auto impl = _impl)
        impl->show(placement, onClosed);
}

bool KivAd::hasVideo(const std::string& placement) {
    const auto impl = _impl;
    return impl && impl->hasVideo(placement);
}

void KivAd::showVideo(const std::string& placement, const AdCallback& onRewarded, const AdCallback& onNotRewarded) {
    // Calling an empty std::function throws, hence the check of `onNotRewarded`.
    if (const auto impl = _impl)
        impl->showVideo(placement, onRewarded, onNotRewarded);
    else if (onNotRewarded)
        onNotRewarded();
}

void KivAd::cancelShowCallback() {
    if (const auto impl = _impl)
        impl->cancelShowCallback();
}

} // namespace kivprotocol
