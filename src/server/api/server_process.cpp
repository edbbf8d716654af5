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
    _clientsLock = open((data / "clients").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (_clientsLock < 0) throw IoError("Cannot write to " + data.string());
    // Waits while a server is ending.
    if (TEMP_FAILURE_RETRY(flock(_clientsLock, LOCK_SH)) != 0) {
        close(_clientsLock);
        throw IoError("Cannot lock " + data.string());
    }

    std::vector<std::string> commandLine{
        (fs::read_symlink("/proc/self/exe").parent_path() / "lexaro-server").string(), "--data",
        data.string(), "--for-clients"};
    commandLine.insert(commandLine.end(), options.begin(), options.end());
    std::vector<char*> arguments;
    for (auto& word : commandLine) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) throw IoError("No pipe to the game server");
    posix_spawn_file_actions_t fileActions;
    posix_spawn_file_actions_init(&fileActions);
    // The server may outlive this program, so it mustn't keep this program's terminal open.
    posix_spawn_file_actions_addopen(&fileActions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_adddup2(&fileActions, output[1], STDOUT_FILENO);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // The server gets its own session. Otherwise, closing this program's terminal would end
    // it for other clients, too.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    int spawnError =
        posix_spawn(&_processId, arguments[0], &fileActions, &attributes, arguments.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&fileActions);
    close(output[1]);

    std::string line;
    char c;
    while (!spawnError && read(output[0], &c, 1) == 1 && c != '\n') line += c;
    close(output[0]);
    const size_t end = std::min(line.find(' '), line.size());
    _port = ParseNumber<int>(line.substr(0, end)).value_or(0);
    const std::string loss = line.substr(end);
    if (loss == PrintedIfRestored) {
        _dataLoss = Loss::SinceCopy;
    } else if (loss == PrintedIfEmptied) {
        _dataLoss = Loss::All;
    }
    if (!_port) {
        close(_clientsLock);
        throw IoError(line.empty() ? Concat("The game server does not start: ", commandLine[0]) : line);
    }
}

// If there was a server already, the process that this object has started has ended at once. waitpid
// removes what is left of it.
ServerProcess::~ServerProcess() {
    close(_clientsLock);
    if (_processId > 0) waitpid(_processId, nullptr, WNOHANG);
}

void ServerProcess::Kill() {
    if (_processId <= 0) return;
    kill(_processId, SIGKILL);
    waitpid(_processId, nullptr, 0);
    _processId = 0;
}

}
