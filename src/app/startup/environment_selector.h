// For developers: the server that this client is to talk to from the next start on.
#pragma once
#include "app/startup/environment_config.h"
#include "base/signal.h"

namespace Harbix {

class AdminEnvironmentSelector {
public:
    static std::optional<Environment> GetSelected();
    // of a server on another machine; "" while the one beside this client is to start
    static Text GetCustomUrl();
    static bool IsUrlValid(const Text& url);

    static void Change(Environment environment);
    static void ChangeToCustomEnvironment(const Text& url);  // "" goes back to the usual one

    static void Apply();  // at start-up, before anything is read that belongs to an environment
    static Connections AddCommands();
};

}
