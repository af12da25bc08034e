#pragma once

#include "nimbrel/host/AudioParam.h"

#include <memory>
#include <string>
#include <vector>

namespace kivprotocol {

/// The bridge from scenes to the host's audio. This base is the built-in one: it plays nothing.
class KivAudioImpl {
public:
    virtual ~KivAudioImpl() = default;

    virtual void playAudio(const std::string& /*name*/) {}
    virtual void playAudio(const std::string& /*first*/, const std::string& /*second*/) {}
    virtual void playAudio(const std::string& /*bankFile*/, const std::string& /*eventName*/, bool /*flag*/,
                           const std::vector<AudioParam>& /*params*/) {}
};

/// Where timelines, scene buttons and scripts ask for sounds and sound events.
class KivAudio {
public:
    static KivAudio* getInstance();

    void setAudioImpl(std::shared_ptr<KivAudioImpl> impl) { _impl = std::move(impl); }

    void playAudio(const std::string& name);
    void playAudio(const std::string& first, const std::string& second);
    void playAudio(const std::string& bankFile, const std::string& eventName, bool flag,
                   const std::vector<AudioParam>& params);

private:
    std::shared_ptr<KivAudioImpl> _impl = std::make_shared<KivAudioImpl>();
};

} // namespace kivprotocol
