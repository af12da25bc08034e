#pragma once

#include <string>

/// Fetching, checking, unpacking and moving the files of a patch. All of it blocks; none of it holds a file in memory.
/// A failure writes a line to standard error, or for an archive to standard output.
namespace QZHotUpdate {

/// Stands between name and version in the names of a patch's folders.
inline constexpr char kVersionMark[] = "___";

/// Whether a name from the server may be joined to a folder: it is relative, and no part of it is empty, "." or "..".
bool isSafeName(const std::string& name);

/// Appends what the address holds to the file: all of it, or a range such as "bytes=100-". True also when the server
/// has nothing beyond the range's start.
bool downloadFileUsingHttpLib(const std::string& url, const std::string& filePath, const std::string& range);
/// In lower-case digits.
bool _checkMD5(const std::string& filePath, const std::string& expectedMd5);
/// Creates no folders within the destination, and fails for an entry that would need one.
bool unzipFile(const std::string& zipPath, const std::string& destFolder);

/// The folder that would hold the file.
bool ensureDirectoryExists(const std::string& filePath);
/// The copy stands whole or not at all.
bool copyFile(const std::string& from, const std::string& to);
/// Merges one folder into another, file by file, and removes the first; true also when that is missing.
bool moveTempFilesToPatch(const std::string& from, const std::string& to);

} // namespace QZHotUpdate
