#pragma once

#include "desktop/server/Socket.h"
#include "desktop/services/SampleAdScreen.h"

#include <optional>

namespace desktop {

/// Everything switched on, with no set-up: each host is the stand-in server, every report is sent, and the Java
/// stand-in's networks fill every ad with a sample. Make it after the Java side, and before the game starts.
class Services {
public:
    enum class Network {
        Loopback,
        /// The server answers behind the seam of `Exchange`, on game time, so that a run repeats.
        InProcess,
    };

    /// Each request is printed in one line.
    explicit Services(Network network);

    /// Before each frame.
    void update(float dt) { _screen.update(dt); }
    /// The first time, the Java side asks for the game's own ad box, as a phone's does now and then.
    void onReturnToGame();

private:
    std::optional<standin::Socket> _socket;
    SampleAdScreen _screen;
    bool _hasReturned = false;
};

} // namespace desktop
