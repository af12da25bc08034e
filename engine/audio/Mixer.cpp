#include "engine/audio/Mixer.h"

#include "engine/audio/SoundFile.h"
#include "engine/base/Log.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <limits>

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
/// A longer file is music, whose samples would take a tenth of a second to make and ten megabytes to keep.
constexpr std::size_t kLongestEffectFile = 256 * 1024;
/// The one channel that decodes while it plays.
constexpr int kStreamChannel = std::numeric_limits<int>::max();

void limit(int, void* stream, int bytes, void* limiter) {
    static_cast<Limiter*>(limiter)->apply({static_cast<std::int16_t*>(stream), bytes / sizeof(std::int16_t)});
}

} // namespace

struct Clip {
    Mix_Chunk* effect = nullptr;
    std::vector<std::int16_t> samples;
    Mix_Music* stream = nullptr;
    Bytes streamedFile;
    bool isUnpacked = false;

    ~Clip() {
        Mix_FreeChunk(effect);
        Mix_FreeMusic(stream);
    }

    void unpack(const Bytes& file) {
        isUnpacked = true;
        samples = soundFile::decode(file, kSampleRate);
        if (!samples.empty())
            effect = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples.data()),
                                       static_cast<Uint32>(samples.size() * sizeof(std::int16_t)));
    }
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

std::shared_ptr<Clip> Mixer::decode(Bytes file) const {
    auto clip = std::make_shared<Clip>();
    if (file.size() <= kLongestEffectFile) {
        clip->unpack(file);
    } else if (soundFile::isReadable(file)) {
        clip->streamedFile = std::move(file);
        SDL_RWops* reader = SDL_RWFromConstMem(clip->streamedFile.data(), static_cast<int>(clip->streamedFile.size()));
        clip->stream = Mix_LoadMUS_RW(reader, SDL_TRUE);
    }
    return clip->effect || clip->stream ? clip : nullptr;
}

bool Mixer::mustUnpack(const Clip& clip) const {
    return !clip.isUnpacked && isBusy(kStreamChannel);
}

void Mixer::unpack(Clip& clip) const {
    clip.unpack(clip.streamedFile);
}

std::optional<int> Mixer::start(Clip& clip, bool loop, float volume, bool paused) {
    const bool streams = clip.stream && !isBusy(kStreamChannel);
    if (!streams && !clip.effect)
        return std::nullopt;

    int channel = streams ? kStreamChannel : Mix_GroupAvailable(kAnyGroup);
    if (channel < 0 && loop) // One effect among so many is not missed, but a loop would be, for good.
        channel = Mix_AllocateChannels(Mix_AllocateChannels(kAsItIs) + 1) - 1;
    if (channel < 0)
        return std::nullopt;
    set(channel, paused ? 0 : volume, false); // Before the first sample is mixed.
    const int repeats = loop ? kForever : 0;
    if ((streams ? Mix_PlayMusic(clip.stream, repeats) : Mix_PlayChannel(channel, clip.effect, repeats)) < 0)
        return std::nullopt;
    set(channel, volume, paused);
    return channel;
}

void Mixer::set(int channel, float volume, bool paused) {
    const auto level = static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME / kHeadroom));
    if (channel == kStreamChannel) {
        paused ? Mix_PauseMusic() : Mix_ResumeMusic();
        Mix_VolumeMusic(level);
    } else {
        paused ? Mix_Pause(channel) : Mix_Resume(channel);
        Mix_Volume(channel, level);
    }
}

void Mixer::stop(int channel) {
    if (channel == kStreamChannel)
        Mix_HaltMusic();
    else
        Mix_HaltChannel(channel);
}

bool Mixer::isBusy(int channel) const {
    return channel == kStreamChannel ? Mix_PlayingMusic() : Mix_Playing(channel);
}

} // namespace engine
