// Copies the database. If the disk damages the original, a repair takes the lost rows from the copy.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Copies the file as it is after the latest change. Others may work with the file at the same time. Damaged
// indexes are rebuilt first. The new copy replaces the old one only when it is complete.
//
// The old copy stays, and this throws a DamageError (database_check.h), if a table of the file is damaged. It
// also stays, and this throws InvalidOperation, if the file has no players but the old copy has.
//
// `restoreRecords` examines the new copy before it replaces the old one. If it finds damaged records, it
// restores them in the database from the old copy and returns true. Then the database is copied once more.
using RestoreRecords =
    std::function<bool(const std::filesystem::path& fresh, const std::filesystem::path& old)>;
void CopyDatabase(const std::filesystem::path& file, const RestoreRecords& restoreRecords = {});

}
