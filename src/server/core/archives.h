#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

class Push;

std::optional<std::filesystem::path> ArchiveAt(std::string_view address);  // none: there is no such archive

// Clients that play hear of what has come or gone since the last look.
class ArchiveWatch {
public:
    explicit ArchiveWatch(Push& push);
    void Look();

private:
    Push& _push;
    DateTime _newest;
};

}
