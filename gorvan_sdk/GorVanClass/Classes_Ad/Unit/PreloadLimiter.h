#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <deque>
#include <functional>

namespace ad {

/// Paces the requests to the ad networks: however many ask at once, one goes out every 0.6 s, in the order asked.
class PreloadLimiter : public gorvan::Singleton<PreloadLimiter> {
public:
    void addTask(std::function<void()> task);

private:
    void processTask(float);

    std::deque<std::function<void()>> _tasks;
};

} // namespace ad
