#pragma once

#include "desktop/Options.h"
#include "desktop/server/Server.h"
#include "java/standin/AdNetwork.h"

#include <cstdlib>

/// A process holds one app, so the environment says which: with BUBBLE_SERVICES set, every service is on.
inline desktop::Options benchOptions() {
    return {.hasServices = std::getenv("BUBBLE_SERVICES") != nullptr};
}

/// For a run without a player: nobody is asked for consent, full-screen ads close by themselves, nothing is printed.
inline void settleForSampleAds() {
    if (!benchOptions().hasServices)
        return;
    java::AdNetwork::getInstance()->setAsksForConsent(false);
    java::AdNetwork::getInstance()->setDefault({.fills = true, .price = 6, .closesAfter = 1});
    standin::Server::getInstance()->setObserver({});
}
