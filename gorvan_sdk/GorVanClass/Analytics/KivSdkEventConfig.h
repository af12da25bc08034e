#pragma once

#include "engine/base/Json.h"

/// What the packaged "sdk_event.json" says: which events go out, and with which properties. Read once, at first use.
class KivSdkEventConfig {
public:
    static bool isSendEvent(const std::string& name);
    /// Of an event that has a list of properties, removes those that are neither on it nor listed as base properties.
    static void checkBaseEventProperties(const std::string& name, engine::Json::Object& properties);
    /// Adds what every event says about the user and the moment. A property that is there already keeps its value.
    static void addBaseEventProperties(engine::Json::Object& properties, int logIndex);
};
