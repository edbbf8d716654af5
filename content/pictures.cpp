// pictures ARCHIVE
//
// Decodes the pictures of an archive and saves them beside it, as they are needed for drawing. So the game
// doesn't have to decode them when it starts. Empty areas take no space on the disk.
#include <iomanip>
#include <iostream>

#include "engine/asset.h"
#include "engine/device.h"
#include "engine/texture.h"

using namespace Engine;

// Returns the file of the largest picture, and its size in pixels.
static std::string LargestPicture(const Archive& archive) {
    std::istringstream lines{std::string(AsChars(archive.Read("pictures.atlas").value_or(Bytes())))};
    std::string largest;
    double most = 0, x, y, width, height;
    for (std::string name, rest; lines >> std::quoted(name) >> x >> y >> width >> height;) {
        std::getline(lines, rest);
        if (width * height <= most) continue;
        most = width * height;
        largest =
            Concat("content/archives/", archive.PathOf(name), ".svg: ", width, " × ", height, " pixels");
    }
    return largest;
}

int main(int, char** arguments) try {
    const auto archive =
        Archive::Open(arguments[1], Device::ContentFolder() / "archives" / Concat(arguments[1], ".ab"));
    const auto page = archive->Read("pictures.png");
    if (!page) throw FormatError(Concat(arguments[1], " has no atlas"));
    auto ready = archive->path.replace_extension("pictures");
    std::filesystem::remove(ready);
    try {
        Texture::Decode(*page)->Save(ready);
    } catch (const FormatError&) {
        // The pictures of a folder are drawn side by side into one, which has become too large.
        std::cerr << LargestPicture(*archive)
                  << " are too many. Give its <svg> element a smaller width and height\n";
        return 1;
    }
} catch (const std::exception& e) {
    std::cerr << "pictures: " << e.what() << "\n";
    return 1;
}
