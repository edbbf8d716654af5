// Speaks HTTP for the router.
#pragma once
#include "server/core/test_control.h"

namespace Lexaro::Server {

class Router;

class Web {
public:
    // `test` only when the server is tried
    Web(Router& router, const std::filesystem::path& data, TestControl* test);
    ~Web();

    int Bind(int port);  // on this machine alone; another port when that one is taken or 0. Returns the port
    void Serve();  // until the program ends

private:
    struct Library;
    std::unique_ptr<Library> _library;
};

}
