// What must last: accounts, games, answers given.
#pragma once
#include "platform/foundation/sqlite_file.h"

namespace Lexaro::Server {

class Database : public SqliteFile {
public:
    explicit Database(const std::filesystem::path& file);  // with all its tables, as they are today
};

// Brings a file to today's form: all at once or not at all. New tables and columns come by themselves; for all else there are
// steps. It tells itself how many of them it has seen; a new one has no need of any. Throws IoError for the file of a newer program.
void Upgrade(SqliteFile& file, std::span<const char* const> tables, std::span<const char* const> steps);

// ---- Copies ----

bool IsDamaged(const std::filesystem::path& file);  // looks through all its tables: seconds for gigabytes, minutes on a slow disk
void SetAside(const std::filesystem::path& file);   // as FILE.damaged; the next start knows that it was

// Makes the file's indexes anew. If nothing else was damaged, it has lost nothing, and is worked with as before.
bool OnlyIndexesWereDamaged(const std::filesystem::path& file);

enum class Repair { NotNeeded, Complete, FromCopy, Emptied };  // Complete: nothing was lost

// For a file that is not open yet. One that is damaged, or has lost everybody whom the last copy knows, is set aside, and another
// takes its place, with all that can still be read in it, and for the rest with what the copy has. `prepare` changes the new one
// before it is there, so that no start that is broken off leaves it without.
Repair RepairDatabase(const std::filesystem::path& file, bool isDamaged, const std::function<void(const std::filesystem::path& fresh)>& prepare = {});

BASE_EXCEPTION(DamageError, IoError, "Only a repair helps the database")

// Copies the file as it stands after the last change, while others may work with it. The old copy lasts until the new one is whole.
// It is never replaced by one without players if it has some, nor by one whose tables are damaged: then this throws a DamageError.
// Damaged indexes are made anew. `mend` looks into the new one first: once it has put back from the old one what is damaged in the
// database itself, and says so, another is made.
using Mend = std::function<bool(const std::filesystem::path& fresh, const std::filesystem::path& old)>;
void CopyDatabase(const std::filesystem::path& file, const Mend& mend = {});

}
