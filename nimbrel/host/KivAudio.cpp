/*
 * Forwards each request for a sound to the current implementation and drops it when there is none.
 * The local copy of the shared pointer keeps an implementation alive until its call returns, even
 * if it is replaced meanwhile.
 */
#include "nimbrel/host/KivAudio.h"

namespace kivprotocol {

KivAudio* KivAudio::getInstance() {
    static auto* instance = new KivAudio;
    return instance;
}

void KivAudio::playAudio(const std::string& name) {
    if (const auto impl = _impl)
        impl->playAudio(name);
}

void KivAudio::playAudio(const std::string& first, const std::string& second) {
    if (const auto impl = _impl)
        impl->playAudio(first, second);
}

void KivAudio::playAudio(const std::string& bankFile, const std::string& eventName, bool flag,
                         const std::vector<AudioParam>& params) {
    if (const auto impl = _impl)
        impl->playAudio(bankFile, eventName, flag, params);
}

} // namespace kivprotocol
