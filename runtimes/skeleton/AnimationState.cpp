/*
 * Keeps one entry per track and rebuilds the pose from them on each `advance`: clocks first, then
 * removal of finished tracks, then the setup pose with the rest laid over it in rising order of
 * track number, which the map provides.
 */
#include "runtimes/skeleton/AnimationState.h"

#include "runtimes/skeleton/Skeleton.h"

#include <cmath>

namespace skeleton {

TrackEntry* AnimationState::setAnimation(int track, const Animation& animation, bool loop) {
    TrackEntry& entry = _tracks[track] = {};
    // Only the address is kept, so the animation must outlive its entry.
    entry._animation = &animation;
    entry._loop = loop;
    return &entry;
}

void AnimationState::setEmptyAnimation(int track, float mixDuration) {
    // An unused track gets an entry without an animation, which lasts until the next `advance` and
    // makes it reset the pose.
    TrackEntry& entry = _tracks[track];
    entry._fading = true;
    entry._fadeDuration = mixDuration;
    entry._fadeTime = 0;
}

void AnimationState::setEmptyAnimations(float mixDuration) {
    // A pose that a cleared track left behind must go too.
    _tracks.try_emplace(0);
    for (const auto& [track, entry] : _tracks)
        setEmptyAnimation(track, mixDuration);
}

TrackEntry* AnimationState::getCurrent(int track) {
    const auto found = _tracks.find(track);
    return found == _tracks.end() ? nullptr : &found->second;
}

void AnimationState::advance(float dt, Skeleton& skeleton) {
    if (_tracks.empty())
        return;
    for (auto& [track, entry] : _tracks) {
        entry._time += dt;
        entry._fadeTime += dt;
    }
    // Has to precede the weights below: it takes out a fade of zero length before anything divides
    // by it.
    std::erase_if(_tracks, [](const auto& track) {
        const TrackEntry& entry = track.second;
        return !entry._animation || (entry._fading && entry._fadeTime >= entry._fadeDuration);
    });

    skeleton.setToSetupPose();
    for (const auto& [track, entry] : _tracks) {
        const float duration = entry._animation->duration;
        const float time = entry._loop && duration > 0 ? std::fmod(entry._time, duration) : entry._time;
        skeleton.apply(*entry._animation, time, entry._fading ? 1 - entry._fadeTime / entry._fadeDuration : 1);
    }
}

} // namespace skeleton
