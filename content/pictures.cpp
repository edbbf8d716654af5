// pictures ARCHIVE
//
// Decodes the pictures of an archive and saves them beside it, as they are needed for drawing. So the game
// doesn't have to decode them when it starts. Empty areas take no space on the disk.
#include <iostream>

#include "engine/asset.h"
#include "engine/device.h"
#include "engine/texture.h"

using namespace Engine;

int main(int, char** arguments) try {
    const auto archive =
        Archive::Open(arguments[1], Device::ContentFolder() / "archives" / Concat(arguments[1], ".ab"));
    const auto page = archive->Read("pictures.png");
    if (!page) throw FormatError(Concat(arguments[1], " has no atlas"));
    auto ready = archive->path.replace_extension("pictures");
    std::filesystem::remove(ready);
    Texture::Decode(*page)->Save(ready);
} catch (const std::exception& e) {
    std::cerr << "pictures: " << e.what() << "\n";
    return 1;
}
