// Finds the archives of screens and pictures that clients can download. archives.cpp
// tells where they come from.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

class Push;

// Returns the file for an address that the server has given to clients, or nothing if there is none.
std::optional<std::filesystem::path> FindArchive(std::string_view address);

// Tells running clients when archives have been added, changed or removed since the last call.
class ArchiveWatch {
public:
    explicit ArchiveWatch(Push& push);
    void NotifyOfChanges();

private:
    Push& _push;
    DateTime _lastChange;
};

}
