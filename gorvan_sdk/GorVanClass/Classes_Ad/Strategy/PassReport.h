#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <map>
#include <span>

namespace ad {

/// The analytics event that ends a pass of the strategies that the rules steer.
class PassReport {
public:
    using Properties = std::map<std::string, std::string>;

    static std::string joined(std::span<const std::string> items);
    static std::string result(bool filled) { return filled ? "success" : "failed"; }

    void startTiming();
    /// Adds what all these events say: the pool, the user's country and shows, and the times.
    void send(const std::string& event, AdShowType format, const std::string& poolName, Properties properties) const;

private:
    std::int64_t _startTime = 0;
};

} // namespace ad
