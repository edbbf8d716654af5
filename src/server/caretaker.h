// Looks after the database while the server runs.
//
// When
//
//   At the start    All tables are looked through. If that takes more than a second, the server opens its port before: requests that only
//                   read are answered, and those that change something wait until the end of the check.
//   Each hour       The database is copied. Before that, damaged indexes are made anew.
//   Each second     The caretaker asks whether a request has met damage. If so, it makes a copy at once, for the same reason.
//   At the end      When the last client has gone, the database is copied once more, and the server ends.
//
// If a table is damaged, only a repair helps (server/core/database_repair.h). The caretaker waits until nobody has played for half a minute,
// ten minutes at most. Then it sets the file aside and ends the server.
//
// Locks
//
// Whoever needs several of them takes them in this order, and leaves out those that he doesn't need. Then no two threads can wait for each
// other.
//
//   1. DIR/server       A server holds it from its start to its end. So a folder has only one.
//   2. DIR/clients      Each client shares it while it runs. The server gets it when the last one has gone.
//   3. _copying         Whoever copies the database or ends the server holds it. So no copy is left half made.
//   4. Router::Pause()  Each request holds it, one after the other. Everybody else needs it before he uses `_database`, the router's own
//                       connection. Copies and checks open connections of their own, and do without it.
//   5. SQLite's own     A connection holds it while it writes. Others wait for it, five seconds at most.
#pragma once
#include <future>

#include "server/core/router.h"

namespace Lexaro::Server {

class Caretaker {
public:
    Caretaker(std::filesystem::path file, Database& database, Router& router)
        : _file(std::move(file)), _database(database), _router(router) {}

    // `clients` is the file on which each client holds a lock
    void EndWithLastClient(int clients, bool withCopy);
    void Begin(std::shared_future<bool> isDamaged, bool hasBeenPlayed);
    void Tidy();  // a copy, and away with old answers

private:
    using Lock = std::unique_lock<std::mutex>;
    // For whoever ends the server: no copy is half made then, and no request half done.
    std::pair<Lock, Lock> StopAll() {
        Lock copies(_copying);
        return {std::move(copies), _router.Pause()};
    }
    bool TryToCopy(const std::function<Lock()>& pause);
    void AwaitRest();
    void EndForRepair();
    void KeepTidy(bool isDue);

    const std::filesystem::path _file;
    Database& _database;  // only while the router is paused
    Router& _router;
    std::mutex _copying;
};

}
