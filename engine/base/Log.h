#pragma once

#include <functional>
#include <source_location>
#include <string_view>

/// The log of the whole program. Any thread.
namespace engine::log {

enum class Level { Debug, Info, Warn, Error };

void write(Level level, std::string_view tag, std::string_view text);

[[gnu::format(printf, 1, 2)]] void debug(const char* pattern, ...);
[[gnu::format(printf, 1, 2)]] void info(const char* pattern, ...);
[[gnu::format(printf, 1, 2)]] void warn(const char* pattern, ...);
[[gnu::format(printf, 1, 2)]] void error(const char* pattern, ...);

/// Writes the assertion line of the calling place, followed by what was wrong. The program goes on.
void assertion(std::string_view what = {}, std::source_location place = std::source_location::current());

/// Lines below this level are dropped; `info` at first.
void setLevel(Level lowest);

/// Where lines go instead of standard error; an empty sink sends them there again.
using Sink = std::function<void(Level, std::string_view tag, std::string_view text)>;
void setSink(Sink sink);

} // namespace engine::log
