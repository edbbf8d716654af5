// What the program keeps on the disk: names that any file system takes, contents that no editor shows.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

// One name for one text, and never a path: "a%b/c" becomes "a%25b%2Fc".
std::string EncodeFileName(std::string_view name);

// Scrambles in place, and back. The mask stands in files of earlier versions: it never changes.
inline void Obfuscate(std::span<uint8_t> bytes) {
    for (uint8_t& byte : bytes) byte ^= 0xB5;
}

}
