// Looks after the database while the server runs.
//
// When
//
//   At the start    All tables are checked. If this takes more than a second, the server opens its port
//                   before the check is over. Until then it answers requests that only read, and requests
//                   that change something wait.
//   Every hour      Damaged indexes are rebuilt, and the database is copied. The first time is right after
//                   the start. If the last session has left a current copy, it is five minutes later, when
//                   the client no longer loads from the same disk. Then only damaged records are restored
//                   right after the start.
//   Every second    The caretaker finds out whether a request has met damage. If so, it does the hourly
//                   work at once.
//   At the end      When the last client has gone, SQLite's log is emptied, the database is copied once more,
//                   and the server ends.
//
// If a table is damaged, only a repair helps (server/core/database_repair.h). The caretaker waits until no
// player has been active for half a minute, but for ten minutes at most. Then it renames the file and ends
// the server. The next server repairs the file when it starts.
//
// Locks
//
// A thread that needs several of these locks takes them in this order. So two threads
// never wait for each other.
//
//   1. DIR/server       The server holds it from its start to its end. So each folder has only one server.
//   2. DIR/clients      All clients share it while they run. The server gets it when the last one has gone.
//   3. _copying         Held while the database is copied, and when the server ends. So the server doesn't
//                       end in the middle of a copy.
//   4. Router::Pause()  Held while a request is answered. Other code needs it to use `_database`, which is
//                       the router's own connection. Copies and checks open connections of their own, and
//                       don't need this lock.
//   5. SQLite's own     A connection holds it while it writes. Others wait for it, five seconds at most.
#pragma once
#include <future>

#include "server/core/router.h"

namespace Lexaro::Server {

class Caretaker {
public:
    Caretaker(std::filesystem::path file, Database& database, Router& router)
        : _file(std::move(file)), _database(database), _router(router) {}

    // Starts a thread that ends the server when the last client has gone. `clientsLock` is the
    // opened file DIR/clients.
    void EndWithLastClient(int clientsLock, bool withCopy);
    // Starts the regular work. `isDamaged` is the result of the check at the start,
    // which may still be running. The first copy is made after `copyDelay`, or at once if there was damage.
    void StartRegularWork(std::shared_future<bool> isDamaged, std::chrono::minutes copyDelay);
    void RunMaintenance();  // does the hourly work: copies the database and deletes old answers

private:
    using Lock = std::unique_lock<std::mutex>;
    // Called before the server ends. Waits for the copy and the request that are in progress. While
    // the locks are held, no others can begin.
    std::pair<Lock, Lock> StopCopiesAndRequests() {
        Lock copies(_copying);
        return {std::move(copies), _router.Pause()};
    }
    bool TryToCopy(const std::function<Lock()>& pauseRouter);
    bool TryToRestoreRecords();
    void EmptyLog();
    void WaitUntilPlayersRest();
    void EndServerForRepair();
    void RepeatMaintenance(std::chrono::minutes copyDelay);

    const std::filesystem::path _file;
    Database& _database;  // used only while the router is paused
    Router& _router;
    std::mutex _copying;
};

}
