#pragma once

#include "engine/files/KeyValueFile.h"

#include <span>

namespace engine {

/// The changes that a store's file does not hold yet. Appending one waits for no disk, and outlives a kill.
class KeyValueJournal {
public:
    struct Change {
        std::string_view key;
        const std::string* text;
    };

    KeyValueJournal() = default;
    KeyValueJournal(const KeyValueJournal&) = delete;
    ~KeyValueJournal();

    /// The journal lies beside the store's file, and begins a new store with an empty one. Replay it before the first
    /// append.
    void open(const std::string& storePath);
    /// A null text removes the key. What does not fit on the disk is left out whole.
    bool append(const std::string& key, const std::string* text);
    /// A kill keeps all of them or none.
    bool append(std::span<const Change> changes);
    /// Applies the changes in their order. Damage costs only those that it touches.
    void replayOnto(keyValueFile::Contents& contents);
    bool isEmpty() const { return _length == 0 && !_hasEarlier; }
    /// For when the store's file holds them all.
    void clear();

private:
    void cutTo(size_t length);

    std::string _path;
    /// What an earlier version left, in its own form.
    std::string _earlierPath;
    bool _hasEarlier = false;
    int _file = -1;
    size_t _length = 0;
};

} // namespace engine
