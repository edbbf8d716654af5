// For developers: selects the server that this client will use from the next start on.
#pragma once
#include "app/startup/environment_config.h"
#include "base/signal.h"

namespace Harbix {

class AdminEnvironmentSelector {
public:
    static std::optional<Environment> GetSelected();
    // The address of a server on another machine. Empty if the client starts a server of its own.
    static Text GetCustomUrl();
    static bool IsUrlValid(const Text& url);

    static void Change(Environment environment);
    static void ChangeToCustomEnvironment(const Text& url);  // "" selects PRODUCTION

    // Called during the start, before anything that belongs to an environment is read.
    static void Apply();
    static Connections AddCommands();
};

}
