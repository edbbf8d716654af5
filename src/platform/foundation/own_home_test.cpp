// Tests and benchmarks empty the device's folders as they like, so these are never a player's: however the program is
// started, it makes its own. The programs that it starts share them, and the tests' word lists.
#include <unistd.h>

namespace {

class OwnHome {
public:
    OwnHome() {
        if (getenv("LEXARO_TEST_HOME")) return;
        _folder = std::filesystem::temp_directory_path() / "lexaro-XXXXXX";
        if (!mkdtemp(_folder.data())) std::abort();
        setenv("LEXARO_TEST_HOME", _folder.c_str(), 1);
        setenv("XDG_DATA_HOME", _folder.c_str(), 1);
        setenv("XDG_CACHE_HOME", (_folder + "/cache").c_str(), 1);
        const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        if (exists(build / "content/test_words")) {
            setenv("LEXARO_WORDS", (build / "content/test_words").c_str(), 0);
        }
        // they find files from the project's root
        if (!std::filesystem::exists("content/rules")) std::filesystem::current_path(build / "../..");
    }
    ~OwnHome() {
        std::error_code stillInUse;
        if (!_folder.empty() && getpid() == _owner) std::filesystem::remove_all(_folder, stillInUse);
    }

private:
    std::string _folder;
    const pid_t _owner = getpid();
};

[[gnu::init_priority(101)]] const OwnHome home;

}
