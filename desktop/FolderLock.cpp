#include "desktop/FolderLock.h"

#include "engine/files/FileUtils.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <stdexcept>

namespace desktop {

void lockDataFolder(const std::string& folder) {
    engine::FileUtils::getInstance()->createFolder(folder);
    // Never closed, since the last save is made as the process exits.
    const int file = open((folder + "/lock").c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    // A folder that cannot be locked at all is no reason not to play.
    if (file >= 0 && lockf(file, F_TLOCK, 0) != 0 && (errno == EAGAIN || errno == EACCES)) {
        close(file);
        throw std::runtime_error("another game is running on the saves in " + folder);
    }
}

} // namespace desktop
