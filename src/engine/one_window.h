// One profile has one window: two programs on the same files would undo each other's work. Who comes second hands
// the first what he was asked to open, and goes.
#pragma once
#include "base/function.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

class OneWindow {
public:
    // Throws InvalidOperation when another program has the folder and doesn't answer.
    OneWindow(const std::filesystem::path& folder, std::string_view link = "");
    OneWindow(const OneWindow&) = delete;
    ~OneWindow();

    bool IsFirst() const { return _lock >= 0; }
    void Close();  // the window goes: who comes from now on waits until all is saved, and is the first then

    // Called on the main thread when the program was started again; the link is empty when it was given none.
    void OnStartedAgain(Function<void(const Text& link)> call);

private:
    void Listen(const std::filesystem::path& folder);
    void Serve();

    struct Callee;
    int _lock = -1, _socket = -1;
    std::shared_ptr<Callee> _callee;
    std::thread _serving;
};

}
