#pragma once

#include "engine/files/KeyValueFile.h"

#include <span>

namespace engine {

/// The changes that a store's file does not hold yet. Appending one waits for no disk, and outlives a kill.
///
/// A start replays all of them, also those that the file holds by then. So none may be missing between others, and the
/// file may never be newer than the journal.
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
    /// A null text removes the key. False when the disk has no room; the changes then come with the next ones.
    bool append(const std::string& key, const std::string* text);
    /// A kill keeps all of them or none.
    bool append(std::span<const Change> changes);
    /// Applies the changes in their order. Damage costs only those that it touches.
    void replayOnto(keyValueFile::Contents& contents);
    bool isEmpty() const { return _length == 0 && !_hasEarlier; }
    /// Comes before the store's file is written, which must wait while the disk has no room for the latest changes.
    bool catchUp() { return _file < 0 || appendWaiting(); }
    /// For when the store's file holds them all.
    void clear();

private:
    bool appendWaiting();
    void cutTo(size_t length);

    std::string _path;
    /// What an earlier version left, in its own form.
    std::string _earlierPath;
    bool _hasEarlier = false;
    int _file = -1;
    size_t _length = 0;
    keyValueFile::Entries _waiting; ///< The changes that are not on the disk.
};

} // namespace engine
