/*
 * Reads and writes whole files, and a written file gets its final name only once it is complete.
 */
#include "tools/builder/Disk.h"

#include <unistd.h>

#include <fstream>

namespace tools {

std::optional<std::string> readFile(const Path& path) {
    std::error_code error;
    const auto size = file_size(path, error);
    if (error)
        return std::nullopt;
    std::string bytes(size, '\0');
    if (!std::ifstream(path, std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(size)))
        return std::nullopt;
    return bytes;
}

void writeFile(const Path& path, std::string_view bytes) {
    create_directories(path.parent_path());
    // The thread's number keeps two writers of one path apart. The partial file lies in the same
    // folder, so that rename can replace the old file in a single step.
    const Path partial = path.string() + ".part" + std::to_string(gettid());
    std::ofstream file(partial, std::ios::binary);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closed before the check, because the last bytes may fail only when they are flushed.
    file.close();
    if (!file) {
        remove(partial);
        throw std::runtime_error(path.string() + " cannot be written. Is the disk full?");
    }
    rename(partial, path);
}

} // namespace tools
