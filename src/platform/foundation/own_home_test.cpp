// Gives tests and benchmarks their own folders for data and caches, because they delete what is there. So a
// player's files are safe, however the program is started. The programs that a test starts use the same
// folders and the same word lists.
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
        // Tests find the project's files by paths from its root.
        if (!std::filesystem::exists("content/rules")) std::filesystem::current_path(build / "../..");
    }
    ~OwnHome() {
        std::error_code stillInUse;
        // A process that was forked from this one comes here, too, but must not delete the folder.
        if (!_folder.empty() && getpid() == _owner) std::filesystem::remove_all(_folder, stillInUse);
    }

private:
    std::string _folder;
    const pid_t _owner = getpid();
};

// Constructed before all other global objects, so that none of them uses the player's folders.
[[gnu::init_priority(101)]] const OwnHome home;

}
