// What the server does when the disk has damaged its database.
//
// The files
//
//   server.db                 the database
//   server.db.copy            its copy of the last hour or session. All its tables were whole when it was made
//   server.db.damaged         a damaged database that waits for its repair. While it waits, there is no server.db, and no newer copy
//   server.db.before-repair   the same file after its repair. No program reads it; people may, or delete it
//   server.db.new             the repaired database while it is being made
//   server.db.copy.new        the next copy while it is being made
//   server.db.copy.damaged    a copy that was damaged itself. No program reads it
//
// The states
//
// A start finds the database in one of three states.
//
//   Sound            All tables can be read, and somebody has an account. The server works with the file as it is. If only an index is
//                    damaged, it is made anew from its table: nothing is lost.
//   Damaged          A table can't be read, or server.db.damaged waits. The server makes a new file from the copy. Each table that is
//                    whole in the damaged file replaces the copy's. From a damaged table come all rows that can be read. The other rows
//                    stay as in the copy: they are up to an hour old, or as old as the last session. So do all, if it can't be told whose
//                    the rows of two tables are, or if only one of the files has seen the latest steps (server/core/database.h). If the
//                    copy is damaged itself, what can be read of it takes its place.
//   WithoutPlayers   There is no file, or nobody has an account in it. If the copy has accounts, it takes the file's place. If there is
//                    no copy, or nobody has an account in it either, nobody has played yet: the server begins with an empty file. If the
//                    copy is damaged, what can be read of it counts; if that is nothing, all is lost, and players are told so.
//
// The steps of a repair
//
//   1. server.db.new is made.
//   2. server.db becomes server.db.damaged. If it had no players, nothing in it is wanted: it becomes server.db.before-repair at once.
//   3. server.db.new becomes server.db.
//   4. server.db.damaged becomes server.db.before-repair.
//
// The program may be ended after each step. After step 1 or 2, the next start finds the same state again, and repairs from the beginning.
// After step 3, it only does step 4.
//
// A server that is running repairs nothing. It does step 2 and ends. Clients start another server, and that one repairs the file.
// server/caretaker.h says when this happens, and who holds which lock.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

enum class Repair {
    NotNeeded,
    Complete,  // nothing was lost
    FromCopy,  // some rows are as old as the copy
    Emptied,  // all accounts were lost: everybody begins anew
};

// For a file that is not open yet. `isDamaged` is what IsDamaged (database_check.h) has found. `prepare` may change server.db.new before
// it becomes server.db.
Repair RepairDatabase(const std::filesystem::path& file, bool isDamaged,
    const std::function<void(const std::filesystem::path& fresh)>& prepare = {});

}
