// Runs other programs, and asks git for earlier versions of files. Only the build does this, never the game.
#pragma once
#include "base/text.h"

namespace Base {

// Runs a program that reads `input`, and waits for it. Returns what it has written, or nullopt if it is missing or
// has failed. Its messages about errors aren't shown.
std::optional<Bytes> OutputOf(const std::vector<std::string>& command, ByteView input = {});

// Returns the file as it was in the last commit. Returns nullopt if there is no git, or if git doesn't know the
// file. If it is the same as the file, nobody has edited the file since the last update.
std::optional<Bytes> CommittedVersion(const std::filesystem::path& file);

}
