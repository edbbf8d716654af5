// The copy of the database, from which a repair takes what the disk has damaged.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Copies the file as it stands after the last change, while others may work with it. The old copy lasts until the new one is whole.
// It stays if it has players and the file has none, and if a table of the file is damaged: then this throws a DamageError
// (database_check.h). Damaged indexes are made anew first.
//
// `mend` looks into the new copy before it takes the old one's place. If it finds damaged records there, it puts them back into the
// database from the old copy and returns true: then the copy is made once more.
using Mend = std::function<bool(const std::filesystem::path& fresh, const std::filesystem::path& old)>;
void CopyDatabase(const std::filesystem::path& file, const Mend& mend = {});

}
