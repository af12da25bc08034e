#pragma once

#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAd.h"

#include <deque>

/// What the controllers of the map icon and of the strip share: one placement, made at the game's start.
class SinglePlacement {
public:
    /// Asks for the list at once when the device id is known from an earlier run.
    void init(const std::string& placementId);
    /// Keeps the device id and asks for the list with it; nothing for an empty one, or before `init`.
    void firstRequestAd(const std::string& deviceId);

protected:
    /// Null before `init`.
    GorvanAd* placement() { return _placements.empty() ? nullptr : &_placements.back(); }

private:
    /// Those of an earlier `init` stay, since replies may be on their way to them.
    std::deque<GorvanAd> _placements;
};
