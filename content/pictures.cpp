// pictures ARCHIVE: lays the atlas of an archive beside it, as the painter draws from it: nothing is unpacked when the game
// starts. Empty stretches take no room on the disk.
#include <iostream>

#include "engine/asset.h"
#include "engine/device.h"
#include "engine/texture.h"

using namespace Engine;

int main(int, char** arguments) try {
    const auto archive = Archive::Open(arguments[1], Device::ContentFolder() / "archives" / Concat(arguments[1], ".ab"));
    const auto page = archive->Read("pictures.png");
    if (!page) throw FormatError(Concat(arguments[1], " has no atlas"));
    auto ready = archive->path.replace_extension("pictures");
    std::filesystem::remove(ready);
    Texture::Decode(*page)->Save(ready);
} catch (const std::exception& e) {
    std::cerr << "pictures: " << e.what() << "\n";
    return 1;
}
