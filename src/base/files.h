// Whole files, and paths that stay below their root.
#pragma once
#include "base/text.h"

namespace Base {

std::optional<Bytes> ReadFile(const std::filesystem::path& file);  // none when it is missing or can't be read

// Written aside, flushed, then put in the old file's place: whoever reads finds the old or the new, never a part. Makes
// the folder. False when the disk refuses; the old file is then untouched.
bool WriteFile(const std::filesystem::path& file, ByteView bytes);

// root / relative, where `relative` may come from outside: none for absolute paths and for those that lead out.
std::optional<std::filesystem::path> PathBelow(const std::filesystem::path& root, std::string_view relative);

}
