#pragma once

#include <set>
#include <string>

/// The folders of the save spaces, which lie below the app's native writable folder. Asking creates none of them.
namespace Utils {

std::string getRootDir();
/// What travels with a cloud snapshot, and what stays on this device.
std::string getSyncDir();
std::string getLocalDir();
/// A downloaded sync folder that waits for its commit, and the one that a commit has replaced.
std::string getSyncTempDir();
std::string getDropedDir();

/// A zip archive of all folders, and of the files with one of these names, or all without any. Empty when there is
/// nothing to pack, or, with a line in the log, when packing fails.
std::string compress_folder_to_string(const std::string& folder, const std::set<std::string>& fileNames = {});
/// False, with a line in the log, unless every entry was written below the destination.
bool extract_zip_from_string(const std::string& bytes, const std::string& destination);
/// Leaves the folder with exactly the archive's content, or leaves no folder.
bool stageArchive(const std::string& bytes, const std::string& folder);

} // namespace Utils

/// The id of a space's store, the folder of that store, and the folder of its documents.
std::string generateFinalSpaceName(const std::string& name, bool sync);
std::string generateMMKVFilePath(bool sync, const std::string& name);
std::string generateDocumentFilePath(bool sync, const std::string& name);

/// Moves a file, also to another device, over whatever file or empty folder is there. Throws the file system's errors.
void safeRename(const std::string& source, const std::string& target);
