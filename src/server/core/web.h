// The HTTP server: passes the requests of clients to the router, and sends them files.
#pragma once
#include "server/core/test_control.h"

namespace Lexaro::Server {

class Router;

class Web {
public:
    // `test` is null unless the server runs with --test.
    Web(Router& router, const std::filesystem::path& data, TestControl* test);
    ~Web();

    // Opens a port that can be reached only from this machine. If `port` is 0 or taken, another one is
    // chosen. Returns the port.
    int Bind(int port);
    void Serve();  // returns only if the port fails

private:
    struct Implementation;
    std::unique_ptr<Implementation> _implementation;
};

}
