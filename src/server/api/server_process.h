// Runs the game server as a process of its own. The first client starts it. It ends after the last client,
// even if that one crashes.
#pragma once
#include "base/text.h"

namespace Lexaro {
using namespace Base;

// The server prints this instead of its port if a newer version of the program has used the database.
inline constexpr const char* PlayedByNewerProgram =
    "These games were last played with a newer version of the program. Please use that one.";
// The server prints this instead of its port if several computers share the folder, and another one runs a
// server for it.
inline constexpr const char* OpenOnAnotherComputer =
    "The game is open on another computer. Close it there, and try again.";
// The server prints one of these behind its port if damage has cost the latest changes, or everything.
inline constexpr const char *PrintedIfRestored = " restored", *PrintedIfEmptied = " emptied";

class ServerProcess {
public:
    // Starts the server for a folder, unless there is one already. Throws IoError if it doesn't start.
    explicit ServerProcess(const std::filesystem::path& data, const std::vector<std::string>& options = {});
    ServerProcess(const ServerProcess&) = delete;
    ~ServerProcess();

    std::string Url() const { return Concat("http://127.0.0.1:", _port); }
    int Port() const { return _port; }

    // What was lost if the server that this object has started had to repair the database: nothing,
    // the changes since the last copy, or everything.
    enum class Loss { None, SinceCopy, All };
    Loss DataLoss() const { return _dataLoss; }

    void Kill();  // ends the server at once, if this object has started it

private:
    int _clientsLock = -1;  // the lock that keeps the server alive
    int _processId = 0;  // 0 if it couldn't be started, or was killed
    int _port = 0;
    Loss _dataLoss = Loss::None;
};

}
