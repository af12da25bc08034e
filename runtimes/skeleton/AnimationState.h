#pragma once

#include <map>

namespace skeleton {

class Skeleton;
struct Animation;

/// What one track plays.
class TrackEntry {
public:
    void setTrackTime(float time) { _time = time; }

private:
    friend class AnimationState;

    const Animation* _animation = nullptr;
    bool _loop = false;
    float _time = 0;
    bool _fading = false;
    float _fadeDuration = 0;
    float _fadeTime = 0;
};

/// The animations that a skeleton plays; a higher track lies over the lower ones.
class AnimationState {
public:
    /// Replaces what the track plays. The entry lives until the track is set again or cleared.
    TrackEntry* setAnimation(int track, const Animation& animation, bool loop);
    /// Fades the track out to the setup pose.
    void setEmptyAnimation(int track, float mixDuration);
    void setEmptyAnimations(float mixDuration);
    /// Stops a track and leaves the pose as it is.
    void clearTrack(int track) { _tracks.erase(track); }
    void clearTracks() { _tracks.clear(); }
    TrackEntry* getCurrent(int track);

    /// Moves all tracks on and poses the skeleton. Without any track the pose stays.
    void advance(float dt, Skeleton& skeleton);

private:
    std::map<int, TrackEntry> _tracks;
};

} // namespace skeleton
