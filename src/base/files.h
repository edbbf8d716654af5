// Reads and writes whole files, and keeps paths from outside below a folder.
#pragma once
#include "base/text.h"

namespace Base {

std::optional<Bytes> ReadFile(const std::filesystem::path& file);  // nullopt if it is missing or unreadable

// Who may read a new file: only its owner, or everybody whom the user's settings (the umask) allow to.
enum class Readers { Owner, AsUsual };

// Writes a temporary file, flushes it to the disk and renames it to `file`, so that readers find either the
// old content or the new, never a part. This also holds after a power cut: once the function has returned,
// they find the new content. Creates the folder if needed. Returns false if the file can't be written; the
// old file is then unchanged, and `errno` says why.
bool WriteFile(const std::filesystem::path& file, ByteView bytes, Readers readers = Readers::Owner);

// To be called after a file in the folder was renamed. Otherwise a power cut may undo that.
void FlushFolder(const std::filesystem::path& folder);

// Returns root / relative. `relative` may come from outside: an absolute path, or one that leads out of
// `root`, gives nullopt.
std::optional<std::filesystem::path> PathBelow(const std::filesystem::path& root, std::string_view relative);

// Editors and file managers put such files beside those that people edit: .store.json.swp, #store.json#,
// store.json~.
bool IsHiddenOrBackup(const std::filesystem::path& file);

}
