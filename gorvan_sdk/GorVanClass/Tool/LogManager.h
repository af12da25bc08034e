#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

namespace engine {
class Json;
}

namespace spdlog {
class logger;
namespace sinks {
class sink;
}
} // namespace spdlog

namespace gorvan {

enum LogLevel { kLogTrace, kLogDebug, kLogInfo, kLogWarn, kLogError, kLogFatal, kLogOff };

/// An unknown name means off.
LogLevel _str2Level(const std::string& name);

/// The SDK's named loggers, configured by "log.json". Each writes to the platform's log with its name as the tag.
class LogManager : public Singleton<LogManager> {
public:
    LogManager();

    /// With `kLogOff`, loggers that are made later start off too.
    void setAllLogMode(int level);
    void setLogMode(int level, const std::string& name);

    // For callers outside this repository.
    /// Made on demand; callable from any thread.
    std::shared_ptr<spdlog::logger> getLogger(const std::string& name);
    void setAllLogPattern(const std::string& pattern);
    void setLogPattern(const std::string& name, const std::string& pattern);
    void _createSharedFileSink();

private:
    void configureLogger(const engine::Json& entry);
    spdlog::logger& addLogger(const std::string& name, bool locking);

    std::mutex _mutex;
    bool _allOff = false;
    std::unordered_map<std::string, std::shared_ptr<spdlog::logger>> _loggers;
    std::shared_ptr<spdlog::sinks::sink> _fileSink;
};

} // namespace gorvan
