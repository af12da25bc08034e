#pragma once

#include "nimbrel/host/KivAudio.h"

namespace desktop {

/// Plays what scenes ask for as effects of the game, and so under the player's switch. An event is the sound of its
/// name, whatever its bank.
class SceneSounds : public kivprotocol::KivAudioImpl {
public:
    void playAudio(const std::string& name) override;
    void playAudio(const std::string& bank, const std::string& event) override;
    void playAudio(const std::string& bank, const std::string& event, bool flag,
                   const std::vector<kivprotocol::AudioParam>& params) override;
};

} // namespace desktop
