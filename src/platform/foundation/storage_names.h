// What the program keeps on the disk: names that any file system takes, contents that no editor shows.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

// One name for one text, and never a path: "a%b/c" becomes "a%25b%2Fc".
std::string EncodeFileName(std::string_view name);

// With all that is in it, or a file. What can't be deleted stays, and the log says so; the rest goes all the same.
void DeleteDirectory(const std::filesystem::path& path);

// Scrambles in place, and back. The mask stands in files of earlier versions: it never changes.
inline void Obfuscate(std::span<uint8_t> bytes) {
    for (uint8_t& byte : bytes) byte ^= 0xB5;
}

}
