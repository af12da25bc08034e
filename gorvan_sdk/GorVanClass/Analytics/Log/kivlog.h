#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Analytics/AnalyticsEventTypes.h"

/// The SDK's own event log: it numbers events, keeps them and uploads them in batches. Whichever call comes first
/// starts it, on any thread; while "app.txt" leaves it closed, every call does nothing.
namespace kivlog {

/// Whether the log is open.
bool confirmLoggingState();
inline bool isLoggingOpen() {
    return confirmLoggingState();
}

/// Logs a named event, which waits for the next batch.
void sendEvent(const std::string& name, const std::map<std::string, std::string>& properties = {});
/// Logs an event of the analytics front; some types are uploaded at once.
void sendFirebaseEvent(const std::string& name, kivAnalytics::ANA_LOG_EVENT_TYPE type,
                       const engine::Json::Object& properties);

void onPause();
void onResume();

} // namespace kivlog
