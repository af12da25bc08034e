/*
 * Stands in for the audio backend and turns each request into one line of text, in the order of
 * the calls. Tests install it and compare the lines.
 */
#pragma once

#include "engine/base/Strings.h"
#include "nimbrel/host/KivAudio.h"

namespace support {

/// Notes what scenes ask of the audio facade: "name", or "bank event flag key=value/maximum ...".
struct RecordingAudio : kivprotocol::KivAudioImpl {
    using KivAudioImpl::playAudio;

    // The facade and the test share the object, so the test can read played while scenes write to
    // it.
    static std::shared_ptr<RecordingAudio> install() {
        auto audio = std::make_shared<RecordingAudio>();
        kivprotocol::KivAudio::getInstance()->setAudioImpl(audio);
        return audio;
    }

    void playAudio(const std::string& name) override { played.push_back(name); }
    void playAudio(const std::string& bank, const std::string& event, bool flag,
                   const std::vector<kivprotocol::AudioParam>& params) override {
        // Bank ui, event click, a set flag and a parameter volume of 0.5 out of 1 give "ui click
        // flag volume=0.5/1".
        std::string line = bank + " " + event + (flag ? " flag" : "");
        for (const kivprotocol::AudioParam& param : params)
            line += engine::format(" %s=%g/%g", param.name.c_str(), param.value, param.maximum);
        played.push_back(line);
    }

    std::vector<std::string> played;
};

} // namespace support
