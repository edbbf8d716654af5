// For tests. While a FullDisk exists, this program and the programs that it starts can't write to files.
#pragma once
#include <sys/resource.h>

#include <csignal>

namespace Kindrel::Testing {

class FullDisk {
public:
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);  // otherwise, the first write would end the program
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
