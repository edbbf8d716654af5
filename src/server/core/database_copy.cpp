#include "server/core/database_copy.h"

#include "server/core/database_check.h"
#include "server/core/database_files.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

void CopyDatabase(const fs::path& file, const Mend& mend) {
    const fs::path copy = CopyOf(file), fresh = copy.string() + ".new";
    auto isMendedBy = [&] {
        try {
            return mend && HasAccounts(copy) && mend(fresh, copy);
        } catch (const IoError&) {
            if (!IsDamaged(copy)) throw;
            return false;  // the old copy is damaged, and has nothing to give back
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
            // writes the log into the file: damage to the log costs nothing then
            whole.Run("PRAGMA wal_checkpoint");
            whole.Run("VACUUM INTO ?", {Text(fresh.string())});
        }
        if (!HasAccounts(fresh) && HasAccounts(copy)) {
            throw InvalidOperation("The copy has players, and " + file.string() + " has none: it stays");
        }
        if (isMended || !isMendedBy()) break;
    }
    ReplaceFile(copy, fresh);
}

}
