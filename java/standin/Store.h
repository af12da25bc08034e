#pragma once

#include "engine/files/KeyValueJournal.h"
#include "java/JavaValue.h"

#include <mutex>

namespace java::standin {

/// A key-value store of the Java side: one name space for all types, every set written through at once. Thread-safe.
class Store {
public:
    explicit Store(const std::string& path);

    std::string text(const std::string& key) const;
    std::int64_t number(const std::string& key, std::int64_t fallback = 0) const;
    /// A text, a whole number or a flag.
    void set(const std::string& key, const JavaValue& value);

private:
    mutable std::mutex _mutex;
    engine::keyValueFile::Contents _contents;
    /// Takes this run's sets, so that no frame waits for the disk; the next run moves them into the file.
    engine::KeyValueJournal _journal;
};

} // namespace java::standin
