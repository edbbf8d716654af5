// Statistics about the signed-in player, kept on this device: events, and how often the player has seen,
// closed and bought each piece of content that the server has shown.
#pragma once
#include "base/signal.h"
#include "platform/foundation/sqlite_file.h"

namespace Lexaro {

class UserLocalDatabase {
public:
    // The file of the player who is signed in now. It is opened
    // when it is first needed. Dates are stored as ticks.
    SqliteFile& Connection();
    void PruneEventOccurrences();  // deletes old events; does so at most once an hour

private:
    std::optional<SqliteFile> _file;
    int _userId = 0;  // the player to whom _file belongs
    DateTime _lastOccurrencePurge;
};

}
