#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Mixer;
struct Clip;

/// Plays music and effects, from the main thread. Files are decoded in the background and then kept. An id stays
/// harmless after its sound has ended.
class Audio {
public:
    /// One playing of a file.
    struct Voice {
        int id = 0;
        std::string file; ///< As it was asked for.
        bool loop = false;
        float volume = 1;
        bool paused = false;
    };

    static Audio* getInstance();

    /// Called by the host. Without a device all goes on unheard: effects end at once, loops when they are stopped.
    bool openDevice();
    void closeDevice();

    /// An id above 0, also when the file is missing.
    int play(const std::string& file, bool loop = false, float volume = 1);
    void stop(int id);
    void pause(int id);
    void resume(int id);
    void setVolume(int id, float volume);
    void stopAll();
    /// Holds everything while the app is in the background, apart from each voice's own pause.
    void setSuspended(bool suspended);

    /// The completion comes in a later frame, for success and failure alike.
    void preload(const std::string& file, std::function<void(bool loaded)> completion = {});
    /// Stops the file's voices and frees its samples.
    void uncache(const std::string& file);

    /// The full path that a name stands for, with ".ogg" preferred or a missing extension added; "" when there is none.
    std::string resolve(const std::string& file) const;
    /// What has not ended yet, oldest first.
    std::vector<Voice> voices();
    /// Hears every play, also of missing files.
    void setPlayListener(std::function<void(const Voice&)> listener) { _playListener = std::move(listener); }

private:
    static constexpr int kNoChannel = -1;
    static constexpr int kLostChannel = -2;

    struct Playback {
        Voice voice;
        std::string path;
        int channel = kNoChannel;

        bool hasChannel() const { return channel >= 0; }
    };
    struct CacheEntry {
        std::shared_ptr<Clip> clip;
        bool isReady = false;
    };

    Audio();

    void decode(const std::string& path, std::function<void(bool)> completion);
    void startWaitingVoices(const std::string& path);
    void takeChannel(Playback& taker, int channel);
    void change(int id, const std::function<void(Voice&)>& edit);
    void apply(const Playback& playback);
    void stopWhere(const std::function<bool(const Playback&)>& matches);
    void forgetEnded();

    std::unique_ptr<Mixer> _mixer;
    std::map<int, Playback> _playbacks;
    std::map<std::string, std::shared_ptr<CacheEntry>> _cache;
    std::function<void(const Voice&)> _playListener;
    int _lastId = 0;
    bool _suspended = false;
};

} // namespace engine
