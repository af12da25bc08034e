#include "engine/audio/Mixer.h"

#include "engine/audio/SoundFile.h"
#include "engine/base/Log.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <atomic>
#include <cmath>

namespace engine {
namespace {

constexpr int kSampleRate = 44100;
constexpr int kStereo = 2;
constexpr int kBufferFrames = 1024;
constexpr int kNoChanges = 0;
constexpr int kChannelCount = 32;
constexpr int kAnyGroup = -1;
constexpr int kForever = -1;
constexpr int kAsItIs = -1;
/// Channels are summed this much softer than they sound, so that the sum reaches the limiter unclipped.
constexpr float kHeadroom = 4;
/// A longer file is music, whose samples would take a tenth of a second to make and ten megabytes to keep.
constexpr std::size_t kLongestEffectFile = 256 * 1024;

std::span<std::int16_t> samplesOf(void* buffer, int bytes) {
    return {static_cast<std::int16_t*>(buffer), bytes / sizeof(std::int16_t)};
}

void limit(int, void* buffer, int bytes, void* limiter) {
    static_cast<Limiter*>(limiter)->apply(samplesOf(buffer, bytes));
}

} // namespace

/// A piece of music on its way through a channel.
class Stream {
public:
    explicit Stream(std::shared_ptr<const Bytes> bytes) : _bytes(std::move(bytes)), _file(*_bytes, kSampleRate) {}

    bool isReadable() const { return _file.isReadable(); }
    bool hasEnded() const { return _hasEnded; }

    /// Writes over what the channel plays, from the first sample on.
    void playOn(int channel, bool loops) {
        _file.rewind();
        _loops = loops;
        _hasEnded = false;
        Mix_RegisterEffect(channel, fill, nullptr, this);
    }

private:
    static void fill(int, void* buffer, int bytes, void* self) {
        auto& stream = *static_cast<Stream*>(self);
        const auto samples = samplesOf(buffer, bytes);
        if (!stream._hasEnded)
            stream._hasEnded = stream._file.read(samples, stream._loops) < samples.size();
    }

    std::shared_ptr<const Bytes> _bytes;
    SoundFile _file;
    bool _loops = false;
    std::atomic<bool> _hasEnded = false;
};

struct Clip {
    std::vector<std::int16_t> samples; ///< Of music a moment of silence, over which its streams write.
    Mix_Chunk* chunk = nullptr;
    std::shared_ptr<const Bytes> music;
    std::vector<std::shared_ptr<Stream>> streams;

    ~Clip() { Mix_FreeChunk(chunk); }

    /// Opening a file takes longer than a frame, so each is kept for the next time.
    const std::shared_ptr<Stream>& idleStream() {
        const auto idle = std::ranges::find(streams, 1, [](const auto& stream) { return stream.use_count(); });
        return idle != streams.end() ? *idle : streams.emplace_back(std::make_shared<Stream>(music));
    }
};

std::unique_ptr<Mixer> Mixer::open() {
    // Where the device wants another form, what is mixed in this one gets converted.
    if (Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, kStereo, kBufferFrames, nullptr, kNoChanges) != 0) {
        log::warn("Playing without sound: %s", Mix_GetError());
        return nullptr;
    }
    Mix_AllocateChannels(kChannelCount);
    return std::unique_ptr<Mixer>(new Mixer);
}

Mixer::Mixer() : _limiter(kHeadroom, kSampleRate) {
    Mix_RegisterEffect(MIX_CHANNEL_POST, limit, nullptr, &_limiter);
}

Mixer::~Mixer() {
    Mix_UnregisterEffect(MIX_CHANNEL_POST, limit);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::shared_ptr<Clip> Mixer::decode(Bytes file) const {
    auto clip = std::make_shared<Clip>();
    if (file.size() <= kLongestEffectFile) {
        clip->samples = SoundFile(file, kSampleRate).readAll();
    } else {
        clip->music = std::make_shared<const Bytes>(std::move(file));
        if (clip->idleStream()->isReadable())
            clip->samples.resize(kBufferFrames * kStereo);
    }
    if (clip->samples.empty())
        return nullptr;
    clip->chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(clip->samples.data()),
                                    static_cast<Uint32>(clip->samples.size() * sizeof(std::int16_t)));
    return clip;
}

std::optional<int> Mixer::start(Clip& clip, bool loop, float volume, bool paused) {
    int channel = Mix_GroupAvailable(kAnyGroup);
    if (channel < 0 && (loop || clip.music)) // One effect among so many is not missed, but music would be, for good.
        channel = Mix_AllocateChannels(Mix_AllocateChannels(kAsItIs) + 1) - 1;
    if (channel < 0)
        return std::nullopt;
    _streams.erase(channel);
    set(channel, paused ? 0 : volume, false); // Before the first sample is mixed.
    if (Mix_PlayChannel(channel, clip.chunk, loop || clip.music ? kForever : 0) < 0)
        return std::nullopt;
    if (clip.music) {
        const auto stream = clip.idleStream();
        stream->playOn(channel, loop);
        _streams[channel] = stream;
    }
    set(channel, volume, paused);
    return channel;
}

void Mixer::set(int channel, float volume, bool paused) {
    paused ? Mix_Pause(channel) : Mix_Resume(channel);
    Mix_Volume(channel, static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME / kHeadroom)));
}

void Mixer::stop(int channel) {
    Mix_HaltChannel(channel);
    _streams.erase(channel);
}

bool Mixer::isBusy(int channel) const {
    const auto stream = _streams.find(channel);
    return Mix_Playing(channel) && (stream == _streams.end() || !stream->second->hasEnded());
}

} // namespace engine
