#pragma once

#include "engine/audio/Limiter.h"
#include "engine/base/Bytes.h"

#include <map>
#include <memory>
#include <optional>

namespace engine {

/// An effect's decoded samples, or a piece of music that is decoded as it plays. Freeing it silences its channels.
struct Clip;
class Stream;

/// The sound device: numbered channels that are mixed into its output, which never clips.
class Mixer {
public:
    /// Null, after a log line, on a machine without sound.
    static std::unique_ptr<Mixer> open();
    ~Mixer();

    /// Any thread. Null for what is no Ogg Vorbis, MP3 or WAVE file, or too long for an effect.
    std::shared_ptr<Clip> decode(Bytes file) const;

    /// The channel; nothing for an effect while all are busy.
    std::optional<int> start(Clip& clip, bool loop, float volume, bool paused);
    void set(int channel, float volume, bool paused);
    void stop(int channel);
    /// Also while it is paused.
    bool isBusy(int channel) const;

private:
    Mixer();

    Limiter _limiter;                                ///< Used by the device's thread.
    std::map<int, std::shared_ptr<Stream>> _streams; ///< Of the channels that play music.
};

} // namespace engine
