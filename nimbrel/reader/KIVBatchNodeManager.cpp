/*
 * Tells the listeners registered under a scene file's name that its sheets were replaced. The one
 * instance is never deleted.
 */
#include "nimbrel/reader/KIVBatchNodeManager.h"

namespace nimbrel {

KIVBatchNodeManager* KIVBatchNodeManager::getInstance() {
    static auto* instance = new KIVBatchNodeManager;
    return instance;
}

void KIVBatchNodeManager::addListener(const std::string& fileName, KIVBatchNodeListener* listener) {
    _listeners[fileName].insert(listener);
}

void KIVBatchNodeManager::removeListener(const std::string& fileName, KIVBatchNodeListener* listener) {
    if (const auto found = _listeners.find(fileName); found != _listeners.end())
        found->second.erase(listener);
}

void KIVBatchNodeManager::removeListener(KIVBatchNodeListener* listener) {
    for (auto& [fileName, listeners] : _listeners)
        listeners.erase(listener);
}

void KIVBatchNodeManager::dispatchEvent(const std::string& fileName) {
    const auto found = _listeners.find(fileName);
    if (found == _listeners.end())
        return;
    // Walks a copy, because a callback may add or remove listeners. The lookup skips those removed
    // meanwhile, and added ones wait for the next event. `found` stays valid, as no method erases
    // a map entry.
    for (KIVBatchNodeListener* listener : std::set(found->second)) {
        if (found->second.contains(listener))
            listener->onListener();
    }
}

} // namespace nimbrel
