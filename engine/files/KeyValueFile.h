#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

/// The XML form in which small stores keep their values, each as text of any content.
namespace engine::keyValueFile {

/// The texts are shared, so that a snapshot for writing costs little however long they are.
using Entries = std::map<std::string, std::shared_ptr<const std::string>>;

struct Contents {
    Entries entries;
    /// False when something on the disk could not be read: saving would destroy it.
    bool mayBeReplaced = true;
    bool lostValues = false;
    /// The file that they were read from holds more than them.
    bool isDamaged = false;
};

/// Of a damaged file, every entry that can still be read. A missing one has lost its values too:
/// `KeyValueJournal::open` begins a store.
Contents read(const std::string& path);
/// Whether the file is there, and as it was written. Changes nothing.
bool isWhole(const std::string& path);
/// Keeps a damaged file as "<path>.damaged-<checksum>" before it replaces it. Changes nothing when the disk is full.
bool write(const std::string& path, const Contents& contents);

/// Tells a store's file that is missing, and reads as empty, from one that is there but cannot be read.
std::optional<std::string> readIfPresent(const std::string& path);

} // namespace engine::keyValueFile
