#include "server/core/database_files.h"

#include <fcntl.h>
#include <unistd.h>

#include "base/exception.h"
#include "base/files.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

// The file itself comes last, so that the next start after a power cut still finds it under its old name.
static constexpr const char* FileAndLogs[] = {"-wal", "-shm", ""};

static void RemoveWithLogs(const fs::path& file) {
    std::error_code missing;
    for (auto* part : FileAndLogs) fs::remove(file.string() + part, missing);
}

// Removes an earlier file of the new name first. SQLite would otherwise take its logs for those of this file.
static void RenameWithLogs(const fs::path& file, const fs::path& to) {
    if (!fs::exists(file)) return;
    RemoveWithLogs(to);
    std::error_code missing;
    for (auto* part : FileAndLogs) fs::rename(file.string() + part, to.string() + part, missing);
}

fs::path CopyPathOf(const fs::path& file) {
    return file.string() + ".copy";
}
fs::path DamagedPathOf(const fs::path& file) {
    return file.string() + ".damaged";
}

void RenameToDamaged(const fs::path& file) {
    RenameWithLogs(file, DamagedPathOf(file));
}
void RenameToBeforeRepair(const fs::path& old, const fs::path& file) {
    RenameWithLogs(old, file.string() + ".before-repair");
}

void UnfinishedFile::Remove() const {
    RemoveWithLogs(_path);
}

void ReplaceFile(const fs::path& file, const fs::path& fresh) {
    const int descriptor = open(fresh.c_str(), O_RDONLY | O_CLOEXEC);
    // SQLite leaves this log behind only if the disk was full.
    const bool isOnDisk = descriptor >= 0 && fsync(descriptor) == 0 && !fs::exists(fresh.string() + "-wal");
    if (descriptor >= 0) close(descriptor);
    if (!isOnDisk) throw IoError("The disk does not take " + fresh.string());
    fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write);
    for (auto* log : {"-wal", "-shm"}) fs::remove(file.string() + log);
    fs::rename(fresh, file);
    FlushFolder(file.parent_path());
}

}
