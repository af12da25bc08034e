/*
 * Keeps a list of shared subscriptions and calls the handlers whose name matches a post, in the
 * order they were added. Removal first clears the observer in the shared entry and then drops the
 * entry, so a post already under way, which walks its own copy of the list, skips it too.
 */
#include "engine/base/NotificationCenter.h"

namespace engine {

NotificationCenter* NotificationCenter::getInstance() {
    static auto* instance = new NotificationCenter;
    return instance;
}

void NotificationCenter::addObserver(Ref* observer, std::string name, Handler handler) {
    removeObserver(observer, name);
    _subscriptions.push_back(std::make_shared<Subscription>(observer, std::move(name), std::move(handler)));
}

void NotificationCenter::removeObserver(const Ref* observer, std::string_view name) {
    removeIf([=](const Subscription& entry) { return entry.observer == observer && entry.name == name; });
}

void NotificationCenter::removeAllObservers(const Ref* observer) {
    removeIf([=](const Subscription& entry) { return entry.observer == observer; });
}

void NotificationCenter::post(std::string_view name, const Notification& notification) {
    // The copy lets handlers add and remove observers during the loop; those added hear only later
    // posts. Each observer is held while its handler runs.
    for (const auto& entry : std::vector(_subscriptions))
        if (entry->name == name)
            if (const RefPtr<Ref> observer = entry->observer)
                entry->handler(notification);
}

void NotificationCenter::removeIf(const std::function<bool(const Subscription&)>& unwanted) {
    // The copy keeps the handlers until the list is whole again: what they captured may remove observers as it dies.
    const auto before = _subscriptions;
    for (const auto& entry : before)
        if (unwanted(*entry))
            entry->observer = nullptr;
    // Entries whose observers have died go as well, whatever was asked for.
    std::erase_if(_subscriptions, [](const auto& entry) { return !entry->observer; });
}

} // namespace engine
