// Names, moves and removes the files of the database; database_repair.h explains them all.
// SQLite keeps the latest changes to FILE in two logs, FILE-wal and FILE-shm. These functions treat the logs
// together with their file.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

std::filesystem::path CopyPathOf(const std::filesystem::path& file);  // FILE.copy
std::filesystem::path DamagedPathOf(const std::filesystem::path& file);  // FILE.damaged

// Renames FILE to FILE.damaged. The next start of the server repairs it.
void RenameToDamaged(const std::filesystem::path& file);
// Renames `old` to FILE.before-repair, which no program reads.
void RenameToBeforeRepair(const std::filesystem::path& old, const std::filesystem::path& file);

// Renames `fresh` to `file`. After a power cut, `file` is either the old one or the new one, and complete.
void ReplaceFile(const std::filesystem::path& file, const std::filesystem::path& fresh);

// A file that is being made. When this object is destroyed, it removes the file, unless the finished file has
// been renamed by then. It also removes what an earlier attempt has left.
class UnfinishedFile {
public:
    explicit UnfinishedFile(std::filesystem::path path) : _path(std::move(path)) { Remove(); }
    UnfinishedFile(const UnfinishedFile&) = delete;
    ~UnfinishedFile() { Remove(); }
    void Remove() const;

private:
    const std::filesystem::path _path;
};

}
