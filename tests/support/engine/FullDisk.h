#pragma once

#include <sys/resource.h>

#include <csignal>

namespace support {

/// While it lives, no file of this process can grow beyond that size.
class FullDisk {
public:
    explicit FullDisk(rlim_t largestFile = 0) {
        getrlimit(RLIMIT_FSIZE, &_usual);
        std::signal(SIGXFSZ, SIG_IGN); // Comes with this way of filling the disk only.
        const rlimit tight{largestFile, _usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tight);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &_usual); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit _usual;
};

} // namespace support
