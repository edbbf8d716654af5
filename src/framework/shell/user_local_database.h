// What this device counts of the signed-in player: events, and how often he saw, closed and bought what the server showed.
#pragma once
#include "base/signal.h"
#include "platform/foundation/sqlite_file.h"

namespace Lexaro {

class UserLocalDatabase {
public:
    // of whoever is signed in now; opened at the first need. Dates stand in ticks.
    SqliteFile& Connection();
    void PruneEventOccurrences();  // the old ones go; at most once an hour

private:
    std::optional<SqliteFile> _file;
    int _userId = 0;  // whose it is
    DateTime _lastOccurrencePurge;
};

}
