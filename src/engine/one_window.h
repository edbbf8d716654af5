// Lets each profile have one window only, because two programs would overwrite each other's files. A second
// program gives the first one the link that it was started with, and ends.
#pragma once
#include "base/function.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

class OneWindow {
public:
    // Throws InvalidOperation if another program uses the folder but doesn't answer.
    OneWindow(const std::filesystem::path& folder, std::string_view link = "");
    OneWindow(const OneWindow&) = delete;
    ~OneWindow();

    // False if the first program has taken the link. This one should then end.
    bool IsFirst() const { return _lock >= 0; }
    // To be called when the window closes. A program that is started after that waits until this one has
    // saved everything, and is then the first.
    void Close();

    // Has `call` run on the main thread each time that the program is started again. `link` is empty if
    // that start had none.
    void OnStartedAgain(Function<void(const Text& link)> call);

private:
    void Listen(const std::filesystem::path& folder);
    void Serve();

    struct StartListener;
    int _lock = -1, _socket = -1;
    std::filesystem::path _socketFile;
    std::shared_ptr<StartListener> _startListener;
    std::thread _serverThread;
};

}
