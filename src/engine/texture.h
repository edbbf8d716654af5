// Pictures in memory. Their colours are premultiplied, and the first row is at the top. A texture makes
// smaller versions of its picture when they are first needed, so that the picture looks smooth at any size.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "engine/pixels.h"

namespace Engine {
using namespace Base;

Color32 Premultiplied(Color32 plain);

// A picture, or a smaller version of it.
struct Bitmap {
    int width = 0, height = 0;
    Pixels pixels;

    Bitmap() = default;
    Bitmap(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}
    Bitmap(int width, int height, Color32 fill) : Bitmap(width, height) { std::ranges::fill(pixels, fill); }
    Color32* Row(int y) { return pixels.data() + size_t(y) * width; }
    const Color32* Row(int y) const { return pixels.data() + size_t(y) * width; }
    // Decodes a PNG, JPEG, GIF or BMP file. Throws FormatError. May be called on any thread. A JPEG can
    // come out smaller than it is, but its shorter side keeps at least `minSide` pixels if it has them.
    static Bitmap Decode(ByteView bytes, int minSide = INT_MAX);
    // Throws FormatError if a picture of this size has no pixels or too many. A file may claim any size,
    // so this is checked before memory is taken for it.
    static void CheckSize(uint64_t width, uint64_t height);
    Bitmap Half() const;
    Bitmap Scaled(int toWidth, int toHeight) const;  // a smaller picture gets averaged pixels
};

class Texture final : public Asset {
public:
    enum class Wrap : uint8_t { Clamp, Repeat };

    explicit Texture(Bitmap pixels = {}) { Upload(std::move(pixels)); }

    static Ref<Texture> Decode(ByteView bytes) { return Make<Texture>(Bitmap::Decode(bytes)); }
    static Ref<Texture> Load(const std::filesystem::path& file);  // names the file when it throws
    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
    static const Ref<Texture>& White();

    // Maps a file that Save has made. It holds all versions of the picture as they are in memory, so
    // nothing has to be decoded. Returns null if the file is missing.
    static Ref<Texture> Map(const std::filesystem::path& file);
    void Save(const std::filesystem::path& file) const;

    int Width() const { return _levels[0].width; }
    int Height() const { return _levels[0].height; }
    Vec2 Size() const { return {float(Width()), float(Height())}; }
    Wrap wrap = Wrap::Clamp;

    void Upload(Bitmap pixels);  // replaces the picture wherever it is shown
    const Bitmap& Pixels() const { return _levels[0]; }
    Color GetPixel(int x, int y) const;  // not premultiplied; y counts from the bottom
    Color Sample(Vec2 uv) const;
    // Writes pixels to a part of the texture that nothing shows yet, so no picture is drawn again. x and
    // y count from the upper left corner.
    void Write(int x, int y, const Bitmap& part);
    // Level 0 is the picture itself. Each further level is half as large, down to one pixel.
    const Bitmap& Level(int i) const;
    Bytes EncodePng() const;
    uint64_t Version() const { return _version; }  // changes with the picture; no two textures share one

private:
    void MarkChanged();
    uint64_t _version = 0;
    mutable std::deque<Bitmap> _levels;  // a deque, because references to levels must stay valid
};

}
