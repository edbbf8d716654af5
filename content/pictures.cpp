// pictures ARCHIVE
//
// Decodes the pictures of an archive and saves them beside it, as they are needed for drawing. So the game
// doesn't have to decode them when it starts. Empty areas take no space on the disk.
// It also mentions pictures that players can't see as they were meant.
#include <iostream>

#include "engine/asset.h"
#include "engine/device.h"
#include "engine/register.h"
#include "engine/sprite.h"
#include "engine/texture.h"

using namespace Engine;

// Whether a page is as high and wide as A4 or letter paper, which drawing programs choose for new pictures.
static bool HasPaperShape(int width, int height) {
    const float ratio = float(std::max(width, height)) / float(std::min(width, height));
    return std::abs(ratio - 1.414f) < 0.01f || std::abs(ratio - 1.294f) < 0.01f;
}

// Returns what is unusual about a picture, or nothing. It can be meant.
static std::string FindOddity(const Sprite& picture) {
    constexpr int leastOpacity = 8, darkest = 40;  // of 255
    const Bitmap& page = picture.texture->Pixels();
    const int width = int(picture.rect.width), height = int(picture.rect.height);
    const int left = int(picture.rect.x), top = page.height - int(picture.rect.y) - height;
    int firstX = width, lastX = -1, firstY = height, lastY = -1;  // of the visible part
    bool isBlack = true;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Color32& pixel = page.Row(top + y)[left + x];
            if (pixel.a < leastOpacity) continue;
            firstX = std::min(firstX, x);
            lastX = std::max(lastX, x);
            firstY = std::min(firstY, y);
            lastY = y;
            // The colours are premultiplied.
            isBlack &= std::max({pixel.r, pixel.g, pixel.b}) * 255 <= darkest * pixel.a;
        }
    }
    if (lastX < 0) return "it is empty, so nobody can see it";
    if (isBlack) return "it is black. The game gives white pictures their colour, but black ones stay black";
    const bool isSmall = (lastX - firstX + 1) * 2 < width && (lastY - firstY + 1) * 2 < height;
    return isSmall && HasPaperShape(width, height)
        ? "its page is a sheet of paper, on which the drawing is tiny. Make the page as large as the drawing"
        : "";
}

static void MentionOddPictures(Archive& archive) {
    const auto atlas = archive.Load<Atlas>("pictures");
    for (auto& [name, picture] : atlas->sprites) {
        const auto oddity = FindOddity(*picture);
        if (oddity.empty()) continue;
        std::cerr << "content/archives/" << archive.PathOf(Concat(name, ".svg")) << ": " << oddity
                  << ". If this isn't meant, correct it\n";
    }
}

int main(int, char** arguments) try {
    const auto archive =
        Archive::Open(arguments[1], Device::ContentFolder() / "archives" / Concat(arguments[1], ".ab"));
    const auto page = archive->Read("pictures.png");
    if (!page) throw FormatError(Concat(arguments[1], " has no atlas"));
    auto ready = archive->path.replace_extension("pictures");
    std::filesystem::remove(ready);
    Texture::Decode(*page)->Save(ready);
    RegisterEngine();
    MentionOddPictures(*archive);
} catch (const std::exception& e) {
    std::cerr << "pictures: " << e.what() << "\n";
    return 1;
}
