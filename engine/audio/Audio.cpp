/*
 * Turns each request to play a file into a playback that waits until the file is decoded and then
 * holds a mixer channel. play() records the playback and queues the decoding on the task pool; the
 * follow-up marks the cache entry ready, and startWaitingVoices() hands out channels for that
 * path. Calls with an id whose playback is gone find nothing and do nothing. Ended voices are
 * swept out when play() or voices() runs, not at the moment they end.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/Mixer.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"

namespace engine {

Audio::Audio() = default;

Audio* Audio::getInstance() {
    // Never deleted, so it stays usable while other static objects are destroyed at exit.
    static auto* instance = new Audio;
    return instance;
}

bool Audio::openDevice() {
    if (!_mixer)
        _mixer = Mixer::open();
    return _mixer != nullptr;
}

void Audio::closeDevice() {
    stopAll();
    // Decoding tasks hold a bare pointer to the mixer, so the pool must be idle before the mixer
    // goes.
    TaskPool::getInstance()->waitUntilIdle();
    // A queued completion may still share an entry, so the clip is taken out of it here and cannot
    // outlive the mixer.
    for (const auto& [path, entry] : _cache)
        entry->clip.reset();
    _cache.clear();
    _mixer.reset();
}

int Audio::play(const std::string& file, bool loop, float volume) {
    forgetEnded();
    const Voice voice{++_lastId, file, loop, volume};
    const auto path = resolve(file);
    // Without a device a loop keeps kNoChannel, which forgetEnded() passes over, so it stays
    // listed until something stops it.
    if (path.empty())
        log::warn("No search path holds the sound %s", file.c_str());
    else if (_mixer || loop)
        _playbacks[voice.id] = {voice, path};

    if (_mixer && !path.empty()) {
        // An entry already there is either still decoding, and its follow-up will start this
        // voice, or ready, and the voice starts right below. A failed decoding stays cached too,
        // so the file is not tried again until uncache().
        if (!_cache.contains(path))
            decode(path, {});
        startWaitingVoices(path);
    }
    if (_playListener)
        _playListener(voice);
    return voice.id;
}

void Audio::stop(int id) {
    stopWhere([id](const Playback& playback) { return playback.voice.id == id; });
}

void Audio::stopAll() {
    stopWhere([](const Playback&) { return true; });
}

void Audio::pause(int id) {
    change(id, [](Voice& voice) { voice.paused = true; });
}

void Audio::resume(int id) {
    change(id, [](Voice& voice) { voice.paused = false; });
}

void Audio::setVolume(int id, float volume) {
    change(id, [volume](Voice& voice) { voice.volume = volume; });
}

void Audio::setSuspended(bool suspended) {
    _suspended = suspended;
    // Voices still waiting for a channel are passed over by apply(); they read _suspended when
    // they start.
    for (const auto& [id, playback] : _playbacks)
        apply(playback);
}

void Audio::preload(const std::string& file, std::function<void(bool)> completion) {
    const auto path = resolve(file);
    if (_mixer && !path.empty()) {
        decode(path, std::move(completion));
    } else if (completion) {
        // Without a device, success means only that the file was found. The empty task makes the
        // answer take the same way as a real decoding.
        const bool found = !path.empty();
        TaskPool::getInstance()->enqueue(
            TaskPool::Kind::Sounds, [] {}, [=] { completion(found); });
    }
}

void Audio::uncache(const std::string& file) {
    const auto path = resolve(file);
    // This also drops voices that still wait. A decoding under way keeps its own entry alive, and
    // its follow-up then finds no entry for the path, or a newer one that has its own readiness.
    stopWhere([&](const Playback& playback) { return playback.path == path; });
    _cache.erase(path);
}

std::string Audio::resolve(const std::string& file) const {
    std::vector<std::string> names;
    // With the switch on, jump.mp3 is looked up as jump.ogg first and under its own name second.
    if (EngineConfig::isAndroidMp3ReplaceOgg())
        names.push_back(withExtension(file, ".ogg"));
    names.push_back(file);
    if (withExtension(file, "") == file)
        names.insert(names.end(), {file + ".ogg", file + ".mp3", file + ".wav"});
    for (const auto& name : names) {
        if (auto path = FileUtils::getInstance()->fullPath(name); !path.empty())
            return path;
    }
    return {};
}

std::vector<Audio::Voice> Audio::voices() {
    forgetEnded();
    std::vector<Voice> voices;
    for (const auto& [id, playback] : _playbacks)
        voices.push_back(playback.voice);
    return voices;
}

void Audio::decode(const std::string& path, std::function<void(bool)> completion) {
    auto& entry = _cache[path];
    if (!entry) {
        // The entry enters the cache before its task runs, so a second request meanwhile does not
        // decode the file again.
        entry = std::make_shared<CacheEntry>();
        const auto read = [entry, path, mixer = _mixer.get()] {
            FileUtils::getInstance()->load(path, [&](const std::string&, const Bytes& contents) {
                entry->clip = mixer->decode(contents);
                if (!entry->clip)
                    throw std::runtime_error("it is no Ogg Vorbis, MP3 or WAVE file, or an endless one");
            });
        };
        TaskPool::getInstance()->enqueue(TaskPool::Kind::Sounds, read, [this, entry, path] {
            entry->isReady = true;
            startWaitingVoices(path);
        });
    }
    if (completion) // Queued behind the decoding.
        TaskPool::getInstance()->enqueue(
            TaskPool::Kind::Sounds, [] {}, [=, entry = entry] { completion(entry->clip != nullptr); });
}

void Audio::startWaitingVoices(const std::string& path) {
    const auto found = _cache.find(path);
    if (found == _cache.end() || !found->second->isReady)
        return;
    const auto entry = found->second;
    const auto isWaiting = [&](const Playback& playback) {
        return playback.path == path && playback.channel == kNoChannel;
    };
    for (auto& [id, playback] : _playbacks) {
        if (!isWaiting(playback) || !entry->clip)
            continue;
        const Voice& voice = playback.voice;
        // The pause flag covers both the voice's own pause and the suspended app, so a sound
        // decoded in the background stays silent until the app returns.
        if (const auto channel = _mixer->start(*entry->clip, voice.loop, voice.volume, voice.paused || _suspended))
            takeChannel(playback, *channel);
    }
    // What still waits now has no clip or got no channel, and is dropped instead of being played
    // late. Erasing comes after the loop, which must not lose the element it stands on.
    stopWhere([&](const Playback& playback) { return isWaiting(playback) || playback.channel == kLostChannel; });
}

// The mixer may hand out the channel of a voice that has only just ended: that one must not steer it any more.
void Audio::takeChannel(Playback& taker, int channel) {
    // The search runs before the taker gets its number, or the taker would mark itself as lost.
    for (auto& [id, playback] : _playbacks) {
        if (playback.channel == channel)
            playback.channel = kLostChannel;
    }
    taker.channel = channel;
}

void Audio::change(int id, const std::function<void(Voice&)>& edit) {
    if (const auto found = _playbacks.find(id); found != _playbacks.end()) {
        // The edit is stored even while the voice has no channel, and takes effect when it starts.
        edit(found->second.voice);
        apply(found->second);
    }
}

void Audio::apply(const Playback& playback) {
    if (playback.hasChannel())
        _mixer->set(playback.channel, playback.voice.volume, playback.voice.paused || _suspended);
}

void Audio::stopWhere(const std::function<bool(const Playback&)>& matches) {
    std::erase_if(_playbacks, [&](const auto& entry) {
        const Playback& playback = entry.second;
        if (!matches(playback))
            return false;
        // A lost channel is negative and therefore not halted, as it now plays another voice.
        if (playback.hasChannel())
            _mixer->stop(playback.channel);
        return true;
    });
}

void Audio::forgetEnded() {
    // Having a channel implies having a mixer, because closeDevice() stops all voices before it
    // drops the mixer.
    stopWhere([this](const Playback& playback) { return playback.hasChannel() && !_mixer->isBusy(playback.channel); });
}

} // namespace engine
