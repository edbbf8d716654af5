// Functions for files on the disk: valid names, deleting, and scrambling the contents.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

// Returns a valid file name for a text: "a%25b%2Fc" for "a%b/c". Different texts get different names.
std::string EncodeFileName(std::string_view name);

// Deletes a file, or a directory with its contents. If something can't be deleted, this is logged, and the
// rest is deleted all the same.
void DeleteDirectory(const std::filesystem::path& path);

// Scrambles the bytes in place; a second call restores them. The mask must never change, because existing
// files were written with it.
inline void Obfuscate(std::span<uint8_t> bytes) {
    static constexpr uint8_t mask = 0xB5;
    for (uint8_t& byte : bytes) byte ^= mask;
}

}
