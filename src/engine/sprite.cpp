#include "engine/sprite.h"

#include <iomanip>

namespace Engine {

Sprite::Sprite(Ref<Texture> from, float pixelsPerUnit)
    : texture(std::move(from)),
      rect{0, 0, texture->Size().x, texture->Size().y},
      pixelsPerUnit(pixelsPerUnit) {
    name = texture->name;
}

Rect Sprite::OuterUv() const {
    Vec2 size = texture->Size();
    return {rect.x / size.x, rect.y / size.y, rect.width / size.x, rect.height / size.y};
}

// ---- Files ----

static Ref<Texture> DecodeFile(const Archive& archive, std::string_view file, ByteView bytes) {
    try {
        return Texture::Decode(bytes);
    } catch (const FormatError& e) {
        throw FormatError(Concat(archive.PathOf(file), ": ", e.what()));
    }
}

Ref<Asset> Texture::LoadFrom(Archive& archive, std::string_view name) {
    for (auto* ending : {".png", ".jpg"}) {
        std::string file = Concat(name, ending);
        if (auto bytes = archive.Read(file)) return DecodeFile(archive, file, *bytes);
    }
    return {};
}

// Returns the texture of an atlas. Beside archives that came with the program, it lies in a file that can be
// mapped. Other archives contain it as a PNG.
static Ref<Texture> LoadAtlasTexture(const Archive& archive, std::string_view name) {
    try {
        if (auto mappedTexture = Texture::Map(std::filesystem::path(archive.path).replace_extension(name))) {
            return mappedTexture;
        }
    } catch (const IoError&) {
        // Not every file system can map files.
    }
    const auto file = Concat(name, ".png");
    const auto pngBytes = archive.Read(file);
    return pngBytes ? DecodeFile(archive, file, *pngBytes) : nullptr;
}

// The index has a line for each picture: its name, x and y of its upper left corner, width, height, pixels
// per unit, border and pivot.
Ref<Asset> Atlas::LoadFrom(Archive& archive, std::string_view name) {
    auto index = archive.Read(Concat(name, ".atlas"));
    auto texture = index ? LoadAtlasTexture(archive, name) : nullptr;
    if (!texture) return {};
    auto atlas = Make<Atlas>();
    std::istringstream lines{std::string(AsChars(*index))};
    std::string picture;
    while (lines >> std::quoted(picture)) {
        auto sprite = Make<Sprite>();
        auto& [x, y, width, height] = sprite->rect;
        auto& border = sprite->border;
        lines >> x >> y >> width >> height >> sprite->pixelsPerUnit >> border.left >> border.bottom >>
            border.right >> border.top >> sprite->pivot.x >> sprite->pivot.y;
        if (!lines || x + width > texture->Size().x || y + height > texture->Size().y) {
            throw FormatError(Concat(archive.PathOf(name), ".atlas: ", picture, " does not fit"));
        }
        y = texture->Size().y - y - height;
        border = {border.left * sprite->pixelsPerUnit, border.bottom * sprite->pixelsPerUnit,
            border.right * sprite->pixelsPerUnit, border.top * sprite->pixelsPerUnit};
        sprite->texture = texture;
        sprite->isFromAtlas = true;
        sprite->name = picture;
        sprite->archive = archive.name;
        atlas->sprites.Add(picture, sprite);
    }
    return atlas;
}

// Takes the sprite from the archive's atlas, or makes it from a picture file.
Ref<Asset> Sprite::LoadFrom(Archive& archive, std::string_view name) {
    if (auto atlas = archive.Load<Atlas>("pictures")) {
        // The sprite keeps the whole atlas alive, so that its texture is read only once.
        if (auto sprite = atlas->Find(name)) return Ref<Asset>(atlas.Held(), sprite.Get());
    }
    auto texture = archive.Load<Texture>(name);
    return texture ? Make<Sprite>(texture, /*pixelsPerUnit=*/2) : nullptr;
}

}
