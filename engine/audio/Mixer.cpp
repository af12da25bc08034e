#include "engine/audio/Mixer.h"

#include "engine/base/Log.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr int kSampleRate = 44100;
constexpr int kStereo = 2;
constexpr int kBufferFrames = 1024;
constexpr int kChannelCount = 32;
constexpr int kAnyGroup = -1;
constexpr int kForever = -1;
constexpr int kAsItIs = -1;
/// Channels are summed this much softer than they sound, so that the sum reaches the limiter unclipped.
constexpr float kHeadroom = 4;

void limit(int, void* stream, int bytes, void* limiter) {
    static_cast<Limiter*>(limiter)->apply({static_cast<std::int16_t*>(stream), bytes / sizeof(std::int16_t)});
}

} // namespace

struct Clip {
    Mix_Chunk* chunk;

    ~Clip() { Mix_FreeChunk(chunk); }
};

std::unique_ptr<Mixer> Mixer::open() {
    if (Mix_OpenAudio(kSampleRate, AUDIO_S16SYS, kStereo, kBufferFrames) != 0) {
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

std::shared_ptr<Clip> Mixer::decode(const Bytes& file) const {
    auto* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), SDL_TRUE);
    return chunk ? std::make_shared<Clip>(chunk) : nullptr;
}

std::optional<int> Mixer::start(Clip& clip, bool loop, float volume, bool paused) {
    int channel = Mix_GroupAvailable(kAnyGroup);
    if (channel < 0 && loop) // One effect among so many is not missed, but the music would be, for good.
        channel = Mix_AllocateChannels(Mix_AllocateChannels(kAsItIs) + 1) - 1;
    if (channel < 0)
        return std::nullopt;
    set(channel, paused ? 0 : volume, false); // Before the first sample is mixed.
    if (Mix_PlayChannel(channel, clip.chunk, loop ? kForever : 0) < 0)
        return std::nullopt;
    set(channel, volume, paused);
    return channel;
}

void Mixer::set(int channel, float volume, bool paused) {
    if (paused)
        Mix_Pause(channel);
    else
        Mix_Resume(channel);
    Mix_Volume(channel, static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME / kHeadroom)));
}

void Mixer::stop(int channel) {
    Mix_HaltChannel(channel);
}

bool Mixer::isBusy(int channel) const {
    return Mix_Playing(channel);
}

} // namespace engine
