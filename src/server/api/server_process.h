// The game server as a program of its own beside this one. The first who asks for it starts it; it ends with the last, also
// when that one crashes.
#pragma once
#include "base/text.h"

namespace Lexaro {
using namespace Base;

// What the server says in place of its port when an older program finds a newer one's database.
inline constexpr const char* PlayedByNewerProgram =
    "These games were last played with a newer version of the program. Please use that one.";

class ServerProcess {
public:
    // One folder has one server. Throws IoError when it does not start.
    explicit ServerProcess(const std::filesystem::path& data, const std::vector<std::string>& options = {});
    ServerProcess(const ServerProcess&) = delete;
    ~ServerProcess();

    std::string Url() const { return Concat("http://127.0.0.1:", _port); }
    int Port() const { return _port; }

    // Whether it found its database damaged when it was started here: it went on with its last copy, or with nothing.
    enum class Loss { None, SinceCopy, All };
    Loss Lost() const { return _loss; }

    void Kill();  // at once, whatever it does; only by who started it

private:
    int _clients = -1;  // the lock that keeps the server alive
    int _process = 0;
    int _port = 0;
    Loss _loss = Loss::None;
};

}
