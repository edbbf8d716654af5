#include "server/api/server_process.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/numbers.h"

namespace Lexaro {

namespace fs = std::filesystem;

ServerProcess::ServerProcess(const fs::path& data, const std::vector<std::string>& options) {
    fs::create_directories(data);
    _clients = open((data / "clients").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (_clients < 0) throw IoError("Cannot write to " + data.string());
    flock(_clients, LOCK_SH);  // waits while a server is ending

    std::vector<std::string> words{
        (fs::read_symlink("/proc/self/exe").parent_path() / "lexaro-server").string(), "--data",
        data.string(), "--for-clients"};
    words.insert(words.end(), options.begin(), options.end());
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) throw IoError("No pipe to the game server");
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, output[1], STDOUT_FILENO);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // The server gets its own session. Otherwise, closing this program's terminal would end
    // it for other clients, too.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    int failed = posix_spawn(&_process, arguments[0], &files, &attributes, arguments.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    close(output[1]);

    std::string line;
    char c;
    while (!failed && read(output[0], &c, 1) == 1 && c != '\n') line += c;
    close(output[0]);
    const size_t end = std::min(line.find(' '), line.size());
    _port = ParseNumber<int>(line.substr(0, end)).value_or(0);
    const std::string loss = line.substr(end);
    if (loss == PrintedIfRestored) {
        _loss = Loss::SinceCopy;
    } else if (loss == PrintedIfEmptied) {
        _loss = Loss::All;
    }
    if (!_port) {
        close(_clients);
        throw IoError(line.empty() ? Concat("The game server does not start: ", words[0]) : line);
    }
}

// If there was a server already, the process that this object has started has ended at once. waitpid
// removes what is left of it.
ServerProcess::~ServerProcess() {
    close(_clients);
    if (_process > 0) waitpid(_process, nullptr, WNOHANG);
}

void ServerProcess::Kill() {
    if (_process <= 0) return;
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
    _process = 0;
}

}
