/*
 * Collects files and errors from many threads under one mutex. Work runs without the lock, which
 * lets it call emit and withdraw, as the mutex cannot be locked twice by one thread.
 */
#include "tools/builder/Build.h"

#include <algorithm>
#include <atomic>
#include <thread>

namespace tools {

void Build::emit(const std::string& name, std::string bytes, const Location& source) {
    // Compares whole parts of the path: a/../b is refused, while a..b is allowed.
    if (name.empty() || Path(name).is_absolute() || std::ranges::count(Path(name), Path("..")))
        throw SourceError(source, inQuotes(name) + " is no name inside the asset folder");
    const std::lock_guard lock(_mutex);
    if (const auto [first, isNew] = _outputs.try_emplace(name, Output{std::move(bytes), source}); !isNew)
        throw SourceError(source, inQuotes(name) + " is made at " + first->second.source.text() + " too");
}

std::string Build::withdraw(const std::string& name, const Location& source) {
    const std::lock_guard lock(_mutex);
    auto output = _outputs.extract(name);
    if (!output)
        throw SourceError(source, "no source makes the file " + inQuotes(name));
    if (name.ends_with(".png")) // Its dense twin would have nothing to stand in for.
        _outputs.erase(Path(name).replace_extension().string() + "@2x.png");
    return std::move(output.mapped().bytes);
}

void Build::attempt(const std::function<void()>& work) {
    try {
        work();
    } catch (const std::runtime_error& fault) {
        const std::lock_guard lock(_mutex);
        // In a set the same message is kept once, however many pieces of work meet it.
        _errors.insert(fault.what());
    }
}

void Build::inParallel(size_t count, const std::function<void(size_t)>& work) {
    // Stands before the workers on purpose. Their vector is destroyed first and joins them, so the
    // counter outlives them and all items are done on return.
    std::atomic<size_t> next = 0;
    // hardware_concurrency may answer 0, and then one worker does everything.
    std::vector<std::jthread> workers(std::min<size_t>(count, std::max(std::thread::hardware_concurrency(), 1u)));
    for (std::jthread& worker : workers) {
        worker = std::jthread([&] {
            for (size_t i = next++; i < count; i = next++)
                attempt([&] { work(i); });
        });
    }
}

} // namespace tools
