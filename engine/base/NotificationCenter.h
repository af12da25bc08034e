#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Value.h"

#include <functional>

namespace engine {

/// What a post carries besides its name; either may be absent.
struct Notification {
    Ref* object = nullptr;
    Value value;
};

/// Named broadcasts, heard at once, on stage or off. Observers are not held and stop hearing when they die.
class NotificationCenter {
public:
    using Handler = std::function<void(const Notification&)>;

    static NotificationCenter* getInstance();

    /// An observer hears a name once: observing it again replaces the handler.
    void addObserver(Ref* observer, std::string name, Handler handler);
    void removeObserver(const Ref* observer, std::string_view name);
    void removeAllObservers(const Ref* observer);

    void post(std::string_view name, const Notification& notification = {});

private:
    struct Subscription {
        WeakPtr<Ref> observer;
        std::string name;
        Handler handler;
    };

    void removeIf(const std::function<bool(const Subscription&)>& unwanted);

    std::vector<std::shared_ptr<Subscription>> _subscriptions;
};

} // namespace engine
