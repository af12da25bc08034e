/*
 * Stores what one timeline is made of: its name, length, ids and four channels of keyframes.
 * Nothing here plays or checks anything; each setter keeps what it is given, so whoever fills a
 * sequence must keep the parts consistent.
 */
#pragma once

#include "nimbrel/timeline/KIVSequenceProperty.h"

#include <string>

namespace nimbrel {

/// One named timeline of a scene file. A channel without keyframes is null.
class KIVSequence : public engine::Ref {
public:
    bool init() { return true; }

    const std::string& getName() const { return _name; }
    void setName(const std::string& name) { _name = name; }
    float getDuration() const { return _duration; }
    // Not worked out from the keyframes: `NimbrelAnim`, for one, adds a keyframe when a track ends
    // at another time than this.
    void setDuration(float seconds) { _duration = seconds; }
    int getSequenceId() const { return _sequenceId; }
    void setSequenceId(int id) { _sequenceId = id; }
    /// The sequence that follows this one, or `kNoSequence`.
    int getChainedSequenceId() const { return _chainedSequenceId; }
    void setChainedSequenceId(int id) { _chainedSequenceId = id; }

    KIVSequenceProperty* getCallbackChannel() const { return _callbackChannel; }
    // Null empties the channel. The getter lends a bare pointer, so a caller that may outlast the
    // sequence must hold its own reference.
    void setCallbackChannel(KIVSequenceProperty* channel) { _callbackChannel = channel; }
    KIVSequenceProperty* getSoundChannel() const { return _soundChannel; }
    void setSoundChannel(KIVSequenceProperty* channel) { _soundChannel = channel; }
    KIVSequenceProperty* getWiseChannel() const { return _wiseChannel; }
    void setWiseChannel(KIVSequenceProperty* channel) { _wiseChannel = channel; }
    KIVSequenceProperty* getShakeChannel() const { return _shakeChannel; }
    void setShakeChannel(KIVSequenceProperty* channel) { _shakeChannel = channel; }

private:
    std::string _name;
    float _duration = 0;
    int _sequenceId = 0;
    int _chainedSequenceId = 0;
    engine::RefPtr<KIVSequenceProperty> _callbackChannel;
    engine::RefPtr<KIVSequenceProperty> _soundChannel;
    engine::RefPtr<KIVSequenceProperty> _wiseChannel;
    engine::RefPtr<KIVSequenceProperty> _shakeChannel;
};

} // namespace nimbrel
