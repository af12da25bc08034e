#include "gorvan_sdk/GorVanClass/Tool/LogManager.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

#include <spdlog/sinks/base_sink.h>
#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/spdlog.h>

#include <algorithm>

using namespace engine;

namespace gorvan {
namespace {

spdlog::level::level_enum toSpdlog(int level) {
    return static_cast<spdlog::level::level_enum>(std::clamp<int>(level, kLogTrace, kLogOff));
}

log::Level toPlatform(int level) {
    switch (level) {
    case kLogTrace:
    case kLogDebug: return log::Level::Debug;
    case kLogInfo: return log::Level::Info;
    case kLogWarn: return log::Level::Warn;
    default: return log::Level::Error;
    }
}

template <class Mutex>
class PlatformSink : public spdlog::sinks::base_sink<Mutex> {
    void sink_it_(const spdlog::details::log_msg& message) override {
        spdlog::memory_buf_t buffer;
        this->formatter_->format(message, buffer);
        std::string_view line(buffer.data(), buffer.size());
        if (line.ends_with('\n'))
            line.remove_suffix(1);
        log::write(toPlatform(message.level), {message.logger_name.data(), message.logger_name.size()}, line);
    }
    void flush_() override {}
};

} // namespace

LogLevel _str2Level(const std::string& name) {
    constexpr std::string_view kNames[] = {"trace", "debug", "info", "warn", "error", "fatal"};
    static_assert(std::size(kNames) == kLogOff);
    return static_cast<LogLevel>(std::ranges::find(kNames, name) - kNames);
}

LogManager::LogManager() {
    const Json config = readConfigFile("log.json").value_or(Json());
    for (const Json& entry : config["loggers"].asArray())
        configureLogger(entry);
}

void LogManager::configureLogger(const Json& entry) {
    const std::string& name = entry["name"].asString();
    if (_loggers.contains(name))
        return;
    const std::string& pattern = entry["format"].asString();
    spdlog::logger& logger = addLogger(name, entry["multi-thread"].asBool());
    logger.set_pattern(pattern.empty() ? "%v" : pattern);
    logger.set_level(toSpdlog(_str2Level(entry["level"].asString())));
}

spdlog::logger& LogManager::addLogger(const std::string& name, bool locking) {
    const auto sink = locking ? spdlog::sink_ptr(std::make_shared<PlatformSink<std::mutex>>())
                              : std::make_shared<PlatformSink<spdlog::details::null_mutex>>();
    const auto logger = _loggers[name] = std::make_shared<spdlog::logger>(name, sink);
    spdlog::drop(name); // Registering a name twice throws, and the library's default logger has the empty one.
    spdlog::register_logger(logger);
    return *logger;
}

std::shared_ptr<spdlog::logger> LogManager::getLogger(const std::string& name) {
    const std::lock_guard lock(_mutex);
    if (!_loggers.contains(name))
        addLogger(name, true).set_level(toSpdlog(_allOff ? kLogOff : kLogDebug));
    return _loggers[name];
}

void LogManager::setAllLogMode(int level) {
    const std::lock_guard lock(_mutex);
    _allOff = level == kLogOff;
    for (const auto& [name, logger] : _loggers)
        logger->set_level(toSpdlog(level));
}

void LogManager::setLogMode(int level, const std::string& name) {
    const std::lock_guard lock(_mutex);
    if (_loggers.contains(name))
        _loggers[name]->set_level(toSpdlog(level));
}

void LogManager::setAllLogPattern(const std::string& pattern) {
    const std::lock_guard lock(_mutex);
    for (const auto& [name, logger] : _loggers)
        logger->set_pattern(pattern);
}

void LogManager::setLogPattern(const std::string& name, const std::string& pattern) {
    const std::lock_guard lock(_mutex);
    if (_loggers.contains(name))
        _loggers[name]->set_pattern(pattern);
}

void LogManager::_createSharedFileSink() {
    constexpr std::size_t kFileSize = 2 << 20;
    constexpr std::size_t kFileCount = 2;
    if (_fileSink)
        return;
    try {
        _fileSink = std::make_shared<spdlog::sinks::rotating_file_sink_mt>(
            FileUtils::getInstance()->getWritablePath() + "logs/logfile.txt", kFileSize, kFileCount);
    } catch (const spdlog::spdlog_ex& failure) {
        log::error("No log file is kept: %s", failure.what());
    }
}

} // namespace gorvan
