// Repairs the server's database after the disk has damaged it.
//
// Files
//
//   server.db                 the database
//   server.db.copy            its copy, made each hour and at the end of each session. All its tables were
//                             intact when it was made
//   server.db.before-update   the last copy from before the latest upgrade steps (server/core/database.h). No
//                             program reads it. To go back to it, end the game, delete server.db, and rename
//                             this file to server.db.copy
//   server.db.damaged         a damaged database that waits for its repair. While it exists, there is no
//                             server.db, and no new copy is made
//   server.db.before-repair   the same file after its repair. No program reads it, and it may be deleted
//   server.db.new             the repaired database while it is being made
//   server.db.copy.new        the next copy while it is being made
//   server.db.copy.damaged    a copy that was damaged itself. No program reads it
//
// States
//
// When the server starts, it finds the database in one of three states.
//
//   Sound            All tables can be read, and there is at least one account. The server uses the file as
//                    it is. If an index is damaged, it is rebuilt from its table, and nothing is lost.
//   Damaged          A table can't be read, or server.db.damaged exists. The server makes a new file from the
//                    copy. Tables that are intact in the damaged file replace those of the copy. From damaged
//                    tables, the server takes all rows that can be read. The other rows stay as they are in
//                    the copy: up to an hour old, or as old as the last session. The copy is used without
//                    changes if two tables of the damaged file are mixed up, or if the two files have seen
//                    different upgrade steps (server/core/database.h). If the copy is damaged itself, the
//                    server uses what can be read of it.
//   WithoutPlayers   There is no file, or it has no accounts. If the copy has accounts, it replaces the file.
//                    If there is no copy, or it has no accounts either, nobody has played yet, and the server
//                    starts with an empty file. If the copy is damaged, the server uses what can be read of
//                    it. If that is nothing, all accounts are lost, and players are told so.
//
// Steps of a repair
//
//   1. server.db.new is made.
//   2. server.db becomes server.db.damaged. If it had no players, nothing in it is needed, and it becomes
//      server.db.before-repair at once.
//   3. server.db.new becomes server.db.
//   4. server.db.damaged becomes server.db.before-repair.
//
// The program may end after any step. After step 1 or 2, the next start finds the same state again, and
// repairs from the beginning. After step 3, it only does step 4.
//
// A running server doesn't repair its database. It does step 2 and ends. Then clients start another server,
// which repairs the file. server/caretaker.h says when this happens, and who holds which lock.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Whether a new copy would be the same as the one that exists. Must be called before anything opens the file,
// because SQLite may change its date then.
bool IsCopyCurrent(const std::filesystem::path& file);

enum class Repair {
    NotNeeded,
    Complete,  // nothing was lost
    FromCopy,  // some rows are as old as the copy
    Emptied,  // all accounts were lost
};

// Must be called before the file is opened. `isDamaged` is the result of IsDamaged (database_check.h).
// `prepare` may change server.db.new before it becomes server.db.
Repair RepairDatabase(const std::filesystem::path& file, bool isDamaged,
    const std::function<void(const std::filesystem::path& fresh)>& prepare = {});

}
