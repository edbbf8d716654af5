/*
 * Reads whole files, replaces them in one step and checks relative paths. WriteFile goes through a
 * temporary file beside the target, in a fixed order: write, flush, close, rename, flush the
 * folder.
 */
#include "base/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Base {

namespace fs = std::filesystem;

std::optional<Bytes> ReadFile(const fs::path& file) {
    int fd = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (fd < 0) return std::nullopt;
    struct stat facts{};
    const bool isRegular = fstat(fd, &facts) == 0 && S_ISREG(facts.st_mode);
    // One byte more than the file has, so that the buffer needn't grow before the last read finds the end.
    Bytes bytes(isRegular ? size_t(facts.st_size) + 1 : 4096);
    size_t size = 0;
    ssize_t read;
    while (true) {
        read = ::read(fd, bytes.data() + size, bytes.size() - size);
        if (read <= 0) break;
        size += size_t(read);
        // The buffer is never full when read is called, so a result of 0 can only mean the end.
        // This also copes with regular files that report size 0, which start with a buffer of one
        // byte.
        if (size == bytes.size()) bytes.resize(size * 2);
    }
    close(fd);
    if (read < 0) return std::nullopt;
    bytes.resize(size);
    return bytes;
}

void FlushFolder(const fs::path& folder) {
    const int descriptor = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) return;
    // Some network file systems refuse this. The files themselves are complete all the same.
    (void)fsync(descriptor);
    close(descriptor);
}

bool WriteFile(const fs::path& file, ByteView bytes, Readers readers) {
    static std::atomic<int> count = 0;
    std::error_code error;
    if (file.has_parent_path()) fs::create_directories(file.parent_path(), error);
    // The process id and the counter keep simultaneous writers apart. The temporary file is in the
    // target's folder because rename can't move a file to another file system.
    fs::path temporary = file.string() + Concat(".", getpid(), "-", ++count, ".new");
    const mode_t mode = readers == Readers::Owner ? 0600 : 0666;
    int fd = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
    if (fd < 0) return false;
    size_t written = 0;
    // write may take fewer bytes than asked, so the loop goes on from there.
    while (written < bytes.size()) {
        ssize_t n = write(fd, bytes.data() + written, bytes.size() - written);
        if (n <= 0) break;
        written += size_t(n);
    }
    bool isWritten = written == bytes.size() && fsync(fd) == 0;
    // close comes first in the condition, so that it also runs after a failed write.
    isWritten = close(fd) == 0 && isWritten;
    if (isWritten) fs::rename(temporary, file, error);
    if (isWritten && !error) {
        FlushFolder(file.parent_path());
        return true;
    }
    fs::remove(temporary, error);
    return false;
}

std::optional<fs::path> PathBelow(const fs::path& root, std::string_view relative) {
    fs::path path(relative);
    if (relative.empty() || relative.find('\0') != relative.npos || path.is_absolute()) return std::nullopt;
    // Normalising leaves ".." only at the front: "a/../../r2/x" becomes "../r2/x" and is refused,
    // "a/../b/c" becomes "b/c". This works on the text alone and doesn't look at the disk.
    path = path.lexically_normal();
    if (path == "." || *path.begin() == "..") return std::nullopt;
    return root / path;
}

bool IsHiddenOrBackup(const fs::path& file) {
    const std::string name = file.filename();
    return name.starts_with('.') || name.ends_with('~') || name.ends_with('#');
}

}
