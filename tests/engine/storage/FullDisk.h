#pragma once

#include <sys/resource.h>

#include <csignal>
#include <cstddef>

/// While it lives no file can get larger, as if the disk were full.
class FullDisk {
public:
    explicit FullDisk(size_t bytes) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit now{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    FullDisk(const FullDisk&) = delete;

private:
    rlimit before{};
};
