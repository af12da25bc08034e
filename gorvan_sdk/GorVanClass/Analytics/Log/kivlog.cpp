/*
 * Decides once whether the log is open and passes events, pauses and resumes on to KivEventLogger.
 * Each public function goes through mode(), whose first call reads the settings and, if the log is
 * open, starts the parts in order. With a closed log none of them is started, and calls to send,
 * pause or resume return without effect.
 */
#include "gorvan_sdk/GorVanClass/Analytics/Log/kivlog.h"

#include "gorvan_sdk/GorVanClass/Analytics/Log/KivEventLogger.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogRequestHandle.h"
#include "gorvan_sdk/GorVanClass/Analytics/Log/KivLogTokenHandle.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include <algorithm>

using namespace kivAnalytics;

namespace kivlog {
namespace {

constexpr std::array filteredEventTypes{ANA_kRegistUser, ANA_kKivGeneralEvent_5Mins_Ad_Shows};
constexpr std::array forcedFlushEventTypes{ANA_kRegistUser, ANA_kUpdateCountry, ANA_kUpdateUser};

struct Mode {
    bool isOpenLogging;
    /// Of the analytics events only `filteredEventTypes` are logged, each uploaded at once.
    bool isfiltered;
};

bool contains(const auto& values, const auto& value) {
    return std::ranges::find(values, value) != values.end();
}

Mode initReadConfig() {
    const auto* config = GorvanAppConfig::getInstance();
    const std::string type = config->getLoggingType();
    QZASSERT(contains(std::array{"", "logging_all", "firebase_all", "firebase_watch"}, type), "type拼写错误!");
    return {config->isLoggingOpen(type == "logging_all"), config->isLoggingFilterOrNot(false)};
}

// Nothing in here may call a function of "kivlog.h": it would wait for this one to end.
Mode _initializeInSingleThread() {
    const Mode mode = initReadConfig();
    if (mode.isOpenLogging) {
        // Comes first, because any record made later takes its number and shared members from what
        // this sets.
        KivLogEvent::initInSingleThread();
        KivEventLogger::getInstance();
        KivLogTokenHandle::initInSingleThread();
        KivLogRequestHandle::initInSingleThread();
    }
    return mode;
}

const Mode& mode() {
    // A local static is set up once even when several threads arrive together; the others wait
    // until it is done.
    static const Mode started = _initializeInSingleThread();
    return started;
}

} // namespace

bool confirmLoggingState() {
    return mode().isOpenLogging;
}

void sendEvent(const std::string& name, const std::map<std::string, std::string>& properties) {
    if (isLoggingOpen())
        KivEventLogger::getInstance()->trackEvent(name, properties);
}

void sendFirebaseEvent(const std::string& name, ANA_LOG_EVENT_TYPE type, const engine::Json::Object& properties) {
    // The filter holds for analytics events only; sendEvent does not ask it. When filtered,
    // ANA_kUpdateUser is dropped here, though without the filter it would force a flush below.
    if (!isLoggingOpen() || (mode().isfiltered && !contains(filteredEventTypes, type)))
        return;
    KivEventLogger::getInstance()->trackFirebaseEvent(name, properties);
    if (mode().isfiltered || contains(forcedFlushEventTypes, type))
        KivEventLogger::getInstance()->forcedFlush();
}

void onPause() {
    if (isLoggingOpen())
        KivEventLogger::getInstance()->onPause();
}

void onResume() {
    if (isLoggingOpen())
        KivEventLogger::getInstance()->onResume();
}

} // namespace kivlog
