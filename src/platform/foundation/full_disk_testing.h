// For tests: while it lives no file takes a byte, neither of this program nor of one that it starts.
#pragma once
#include <sys/resource.h>

#include <csignal>

namespace Kindrel::Testing {

class FullDisk {
public:
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &_before);
        rlimit none{0, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    FullDisk(const FullDisk&) = delete;
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &_before); }

private:
    rlimit _before{};
};

}
