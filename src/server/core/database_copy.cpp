#include "server/core/database_copy.h"

#include "platform/foundation/log.h"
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

static int VersionOf(const fs::path& file) {
    return SqliteFile(file).Run("PRAGMA user_version")[0][0].To<int>();
}

// If `fresh` has seen more upgrade steps than the old copy, the old copy is kept as `kept`. Engineers need it
// if a step was wrong, and earlier versions of the program can't use a newer copy.
static void KeepCopyFromBeforeUpdate(const fs::path& copy, const fs::path& fresh, const fs::path& kept) try {
    if (!HasAccounts(copy) || VersionOf(copy) >= VersionOf(fresh)) return;
    std::error_code failure;
    fs::remove(kept, failure);
    // A link leaves the old copy in its place until the new one replaces it. Some file systems have no links.
    fs::create_hard_link(copy, kept, failure);
    if (failure) fs::rename(copy, kept, failure);
    if (failure) Log::Error("The copy from before the update is lost", {{"reason", failure.message()}});
} catch (const IoError&) {
    // Nobody needs a copy that can't be read.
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
    KeepCopyFromBeforeUpdate(copy, fresh, file.string() + ".before-update");
    ReplaceFile(copy, fresh);
}

}
