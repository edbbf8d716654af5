#include "server/core/database_copy.h"

#include "server/core/database_check.h"
#include "server/core/database_files.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// Writes a copy of `file` to `fresh`. `copy` is the old copy.
static void WriteCopy(const fs::path& file, const fs::path& fresh, const fs::path& copy) {
    if (fs::space(file.parent_path()).available < 2 * fs::file_size(file)) {
        throw IoError("No room for a copy of " + file.string());
    }
    {
        SqliteFile database(file);
        // Writes SQLite's log into the file, so that later damage to the log does no harm.
        database.Run("PRAGMA wal_checkpoint");
        database.Run("VACUUM INTO ?", {Text(fresh.string())});
    }
    if (!HasAccounts(fresh) && HasAccounts(copy)) {
        throw InvalidOperation("The copy has players, and " + file.string() + " has none: it stays");
    }
}

void CopyDatabase(const fs::path& file, const RestoreRecords& restoreRecords) {
    const fs::path copy = CopyPathOf(file);
    const fs::path fresh = copy.string() + ".new";
    RepairWithoutCopy(file);
    const UnfinishedFile unfinished(fresh);
    WriteCopy(file, fresh, copy);
    bool hasRestored = false;
    try {
        hasRestored = restoreRecords && HasAccounts(copy) && restoreRecords(fresh, copy);
    } catch (const IoError&) {
        // If the old copy is damaged itself, nothing can be restored from it.
        if (!IsDamaged(copy)) throw;
    }
    if (hasRestored) {
        unfinished.Remove();
        WriteCopy(file, fresh, copy);
    }
    ReplaceFile(copy, fresh);
}

}
