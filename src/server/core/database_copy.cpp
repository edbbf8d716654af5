#include "server/core/database_copy.h"

#include "server/core/database_check.h"
#include "server/core/database_files.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

void CopyDatabase(const fs::path& file, const Mend& mend) {
    const fs::path copy = CopyOf(file);
    const fs::path fresh = copy.string() + ".new";
    auto hasMended = [&] {
        try {
            return mend && HasAccounts(copy) && mend(fresh, copy);
        } catch (const IoError&) {
            if (!IsDamaged(copy)) throw;
            // The old copy is damaged itself, so nothing can be restored from it.
            return false;
        }
    };
    MakeWhole(file);
    const UnfinishedFile unfinished(fresh);
    for (bool isMended = false;; isMended = true) {
        unfinished.Remove();
        if (fs::space(file.parent_path()).available < 2 * fs::file_size(file)) {
            throw IoError("No room for a copy of " + file.string());
        }
        {
            SqliteFile whole(file);
            // Writes SQLite's log into the file, so that later damage to the log does no harm.
            whole.Run("PRAGMA wal_checkpoint");
            whole.Run("VACUUM INTO ?", {Text(fresh.string())});
        }
        if (!HasAccounts(fresh) && HasAccounts(copy)) {
            throw InvalidOperation("The copy has players, and " + file.string() + " has none: it stays");
        }
        if (isMended || !hasMended()) break;
    }
    ReplaceFile(copy, fresh);
}

}
