#pragma once

#include <deque>
#include <string>

namespace ad::event {

/// The events that wait for Facebook, which gets one at a time. They outlive the run.
class FacebookQueue {
public:
    /// The one indexed event that has always carried a value.
    static constexpr int kPurchaseIndex = 8;

    /// Takes what is stored in place of what it holds.
    void read();
    void add(int index, float value);
    void add(const std::string& name, float value);
    void sendFirst();

private:
    struct Entry {
        int index;
        float value;
        std::string name;
    };

    void save() const;

    std::deque<Entry> _entries;
};

} // namespace ad::event
