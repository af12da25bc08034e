#include "desktop/SceneSounds.h"

#include "Classes/Tool/Sound.h"

namespace desktop {
namespace {

/// Dozens of bubbles may ask for the same sound in one frame.
constexpr int kLeastIntervalMs = 70;

} // namespace

void SceneSounds::playAudio(const std::string& name) {
    Sound::Shared()->playSoundEffect(name + ".ogg", kLeastIntervalMs);
}

void SceneSounds::playAudio(const std::string&, const std::string& event) {
    playAudio(event);
}

void SceneSounds::playAudio(const std::string&, const std::string& event, bool,
                            const std::vector<kivprotocol::AudioParam>&) {
    playAudio(event);
}

} // namespace desktop
