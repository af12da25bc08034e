/*
 * Filters log lines by level and hands them to the sink, or to standard error when none is set.
 * The printf-style functions go through `writeList`, which formats, to `write`; `assertion` builds
 * its own line and joins them there. The level is an atomic read without the lock, while the sink
 * is read, replaced and run under one mutex.
 */
#include "engine/base/Log.h"

#include "engine/base/Strings.h"

#include <atomic>
#include <cstdio>
#include <mutex>

namespace engine::log {
namespace {

struct State {
    std::atomic<Level> lowest = Level::Info;
    // Recursive, because a sink that itself logs enters `write` again with the lock held.
    std::recursive_mutex mutex;
    Sink sink;
};

State& state() {
    // Never deleted, so destructors that run at exit can still log.
    static auto* instance = new State;
    return *instance;
}

void writeList(Level level, const char* pattern, va_list arguments) {
    // Asked before formatting, so a dropped line costs no string.
    if (level >= state().lowest)
        write(level, "bubble", formatList(pattern, arguments));
}

} // namespace

void write(Level level, std::string_view tag, std::string_view text) {
    if (level < state().lowest)
        return;
    const std::lock_guard lock(state().mutex);
    if (state().sink)
        state().sink(level, tag, text);
    else
        std::fprintf(stderr, "%c %.*s: %.*s\n", "DIWE"[static_cast<int>(level)], static_cast<int>(tag.size()),
                     tag.data(), static_cast<int>(text.size()), text.data());
}

void debug(const char* pattern, ...) {
    va_list arguments;
    va_start(arguments, pattern);
    writeList(Level::Debug, pattern, arguments);
    va_end(arguments);
}

void info(const char* pattern, ...) {
    va_list arguments;
    va_start(arguments, pattern);
    writeList(Level::Info, pattern, arguments);
    va_end(arguments);
}

void warn(const char* pattern, ...) {
    va_list arguments;
    va_start(arguments, pattern);
    writeList(Level::Warn, pattern, arguments);
    va_end(arguments);
}

void error(const char* pattern, ...) {
    va_list arguments;
    va_start(arguments, pattern);
    writeList(Level::Error, pattern, arguments);
    va_end(arguments);
}

void assertion(std::string_view what, std::source_location place) {
    const std::string_view path = place.file_name();
    // Without a slash `rfind` gives npos, and adding 1 wraps to 0, which keeps the whole name; for
    // "a/b.cpp" it is 1 + 1 = 2, hence "b.cpp".
    const char* file = place.file_name() + (path.rfind('/') + 1);
    std::string line = format("%s function:%s line:%d", file, place.function_name(), static_cast<int>(place.line()));
    if (!what.empty())
        line.append(": ").append(what);
    write(Level::Error, "vexel assert", line);
}

void setLevel(Level lowest) {
    state().lowest = lowest;
}

void setSink(Sink sink) {
    // Waits until a sink running on another thread has returned.
    const std::lock_guard lock(state().mutex);
    state().sink = std::move(sink);
}

} // namespace engine::log
