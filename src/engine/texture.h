// Pictures in memory: premultiplied colours, the first row at the top. Smaller versions for smooth shrinking are made at
// the first need.
#pragma once
#include "engine/asset.h"
#include "engine/math.h"
#include "engine/pixels.h"

namespace Engine {
using namespace Base;

Color32 Premultiplied(Color32 plain);

// One level of a picture; colours premultiplied with their alpha.
struct Bitmap {
    int width = 0, height = 0;
    Pixels pixels;

    Bitmap() = default;
    Bitmap(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}
    Bitmap(int width, int height, Color32 fill) : Bitmap(width, height) { std::ranges::fill(pixels, fill); }
    Color32* Row(int y) { return pixels.data() + size_t(y) * width; }
    const Color32* Row(int y) const { return pixels.data() + size_t(y) * width; }
    // PNG, JPEG, GIF or BMP; throws FormatError. On any thread. A photo comes smaller if its shorter side still has `enough` pixels.
    static Bitmap Decode(ByteView bytes, int enough = INT_MAX);
    // Throws for one that is too large: a few bytes may claim any size, so it is looked at before memory is taken.
    static void CheckSize(uint64_t width, uint64_t height);
    Bitmap Half() const;
    Bitmap Scaled(int toWidth, int toHeight) const;  // averaged when smaller
};

class Texture final : public Asset {
public:
    enum class Wrap : uint8_t { Clamp, Repeat };

    explicit Texture(Bitmap pixels = {}) { Upload(std::move(pixels)); }

    static Ref<Texture> Decode(ByteView bytes) { return Make<Texture>(Bitmap::Decode(bytes)); }
    static Ref<Texture> Load(const std::filesystem::path& file);  // the message names the file
    static Ref<Asset> LoadFrom(Archive& archive, std::string_view name);
    static const Ref<Texture>& White();

    // A file with all levels as they are drawn from: nothing has to be unpacked. Null when it is missing.
    static Ref<Texture> Map(const std::filesystem::path& file);
    void Save(const std::filesystem::path& file) const;

    int Width() const { return _levels[0].width; }
    int Height() const { return _levels[0].height; }
    Vec2 Size() const { return {float(Width()), float(Height())}; }
    Wrap wrap = Wrap::Clamp;

    void Upload(Bitmap pixels);  // the picture changes wherever it is shown
    // four bytes a pixel, not premultiplied, top row first
    void UploadRaw(int width, int height, ByteView rgba);
    const Bitmap& Pixels() const { return _levels[0]; }
    Color GetPixel(int x, int y) const;  // not premultiplied; y counts from the bottom
    // likewise, bottom row first
    void SetPixels(int x, int y, int width, int height, std::span<const Color32> colors);
    Color Sample(Vec2 uv) const;
    void Write(int x, int y, const Bitmap& part);  // from the upper left corner; nobody is told
    const Bitmap& Level(int i) const;  // each half as large as the one before; stops at the smallest
    Bytes EncodePng() const;
    uint64_t Version() const { return _version; }  // another one after each change, and no other texture's

private:
    void Changed();
    uint64_t _version = 0;
    mutable std::deque<Bitmap> _levels;  // those that are there stay in their place
};

}
