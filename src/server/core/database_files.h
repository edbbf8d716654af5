// The database's file and those that lie beside it; database_repair.h says what each of them means. SQLite keeps the latest changes
// of a FILE in two logs, FILE-wal and FILE-shm: whatever is done to a file here is done to its logs, too.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

std::filesystem::path CopyOf(const std::filesystem::path& file);  // FILE.copy
std::filesystem::path DamagedOf(const std::filesystem::path& file);  // FILE.damaged

void SetAside(const std::filesystem::path& file);  // FILE becomes FILE.damaged: the next start repairs it
// `old` becomes FILE.before-repair: no start reads it any more
void PutAway(const std::filesystem::path& old, const std::filesystem::path& file);

// wholly or not at all, also in a power cut
void ReplaceFile(const std::filesystem::path& file, const std::filesystem::path& fresh);

// A file that is being made. What is left of it when this goes is removed; what has replaced another file is no longer there.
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
