#pragma once

#include <set>
#include <string>
#include <system_error>

/// Fetching, checking, unpacking and moving the files of a patch. All of it blocks; none of it holds a file in memory.
/// A failure writes a line to standard error, or for an archive to standard output.
namespace QZHotUpdate {

/// Stands between name and version in the names of a patch's folders.
inline constexpr char kVersionMark[] = "___";
// Beside those folders.
inline constexpr char kDataStateFile[] = "/qz_hot_update_data.bin";
inline constexpr char kLocalStateFile[] = "/qz_hot_update_local_state.bin";

/// Whether a name from the server may be joined to a folder: it is relative, and no part of it is empty, "." or "..".
bool isSafeName(const std::string& name);
/// The same for a patch, whose folders must not get in the way of the state files and their drafts.
bool isPatchName(const std::string& name);

/// Appends what the address holds to the file: all of it, or a range such as "bytes=100-". True also when the server
/// has nothing beyond the range's start.
bool downloadFileUsingHttpLib(const std::string& url, const std::string& filePath, const std::string& range);
/// In lower-case digits.
bool _checkMD5(const std::string& filePath, const std::string& expectedMd5);
/// Creates no folders within the destination, and fails for an entry that would need one.
bool unzipFile(const std::string& zipPath, const std::string& destFolder);

// These make the folders that the target needs. A copy stands whole or not at all.
std::error_code copyWhole(const std::string& from, const std::string& to);
std::error_code moveFile(const std::string& from, const std::string& to);
/// Merges one folder into another, file by file, and removes the first; true also when that is missing. A file takes
/// the place of a folder of its name, unless that holds a folder to spare, and a folder that of a file.
bool moveTempFilesToPatch(const std::string& from, const std::string& to, const std::set<std::string>& spared);
/// Removes a folder and what lies below it, but for these full paths and what lies below them.
void removeAllBut(const std::set<std::string>& kept, const std::string& folder);

// For callers outside this repository.
inline bool copyFile(const std::string& from, const std::string& to) {
    return !copyWhole(from, to);
}

} // namespace QZHotUpdate
