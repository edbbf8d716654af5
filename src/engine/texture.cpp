/*
 * Keeps a picture as a chain of bitmaps in _levels, each half as large as the one before, down to
 * a single pixel. Level makes the smaller ones from the first when they are asked for, while Map
 * takes the whole chain from a file that Save wrote. Code that changes the first level therefore
 * has to drop the others, as Upload and Write do. Pixels are kept with the colour multiplied by
 * alpha and the top row first; GetPixel, Sample and EncodePng convert them back.
 */
#include "engine/texture.h"

#include <fcntl.h>
#include <unistd.h>

#include <png.h>

#include "base/files.h"
#include "engine/app.h"

namespace Engine {

// Adding 127 rounds to the nearest value, and no channel ends up above alpha if it is at most 255:
// 200 at alpha 128 gives 25727 / 255 = 100.
Color32 Premultiplied(Color32 c) {
    auto by = [&](uint8_t v) { return uint8_t((v * c.a + 127) / 255); };
    return {by(c.r), by(c.g), by(c.b), c.a};
}
// The way back loses a little: 100 at alpha 128 gives (25500 + 64) / 128 = 199, not 200. The limit
// of 255 catches a channel greater than alpha, which would otherwise wrap around in uint8_t.
static Color32 Unpremultiplied(Color32 c) {
    if (c.a == 0) return {0, 0, 0, 0};
    auto by = [&](uint8_t v) { return uint8_t(std::min(255, (v * 255 + c.a / 2) / c.a)); };
    return {by(c.r), by(c.g), by(c.b), c.a};
}
static Color ToColor(Color32 c) {
    return {c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f};
}

// ---- Bitmaps ----

static int Halved(int length) {
    return (length + 1) / 2;
}

// Calculates two channels at a time. The 8 free bits above each leave room for the sum of four.
static Color32 Mean(Color32 a, Color32 b, Color32 c, Color32 d) {
    static constexpr uint32_t Channels = 0x00FF00FF;
    static constexpr uint32_t Halves = 0x00020002;  // for rounding
    uint32_t even = Halves, odd = Halves;
    for (Color32 one : {a, b, c, d}) {
        // A sum is at most 4 * 255 + 2 = 1022, which can't reach the next channel 16 bits above.
        const auto bits = std::bit_cast<uint32_t>(one);
        even += bits & Channels;
        odd += bits >> 8 & Channels;
    }
    // The shift moves the lowest bits of the upper channel into the free bits of the lower one, so
    // the mask has to come after it.
    return std::bit_cast<Color32>((even >> 2 & Channels) | (odd >> 2 & Channels) << 8);
}

Bitmap Bitmap::Half() const {
    Bitmap half(Halved(width), Halved(height));
    for (int y = 0; y < half.height; ++y) {
        const Color32* upper = Row(2 * y);
        const Color32* lower = Row(std::min(2 * y + 1, height - 1));
        Color32* out = half.Row(y);
        for (int x = 0; x < half.width; ++x) {
            const int i = 2 * x;
            // With an odd width, the last column is paired with itself.
            const int j = std::min(i + 1, width - 1);
            out[x] = Mean(upper[i], upper[j], lower[i], lower[j]);
        }
    }
    return half;
}

Bitmap Bitmap::Scaled(int toWidth, int toHeight) const {
    // The mixing below reads only 2 × 2 pixels and would skip some in a stronger reduction. From
    // 1000 to 300 pixels, one halving to 500 comes first. The tests against 1 end the recursion
    // for a target of 0, as half of 1 is 1 again.
    if (width >= 2 * toWidth && height >= 2 * toHeight && width > 1 && height > 1) {
        return Half().Scaled(toWidth, toHeight);
    }
    Bitmap scaled(toWidth, toHeight);
    for (int y = 0; y < toHeight; ++y) {
        // Matches the centres of the pixels. From 3 rows to 2, row 1 reads at 1.5 * 3 / 2 - 0.5 =
        // 1.75, a quarter of row 1 and three quarters of row 2.
        float v = std::clamp((y + 0.5f) * height / toHeight - 0.5f, 0.f, height - 1.f);
        int row = int(v);
        int next = std::min(row + 1, height - 1);
        for (int x = 0; x < toWidth; ++x) {
            float u = std::clamp((x + 0.5f) * width / toWidth - 0.5f, 0.f, width - 1.f);
            int i = int(u);
            int j = std::min(i + 1, width - 1);
            auto mix = [&](auto channel) {
                float upper = Lerp(Row(row)[i].*channel, Row(row)[j].*channel, u - i);
                float lower = Lerp(Row(next)[i].*channel, Row(next)[j].*channel, u - i);
                return uint8_t(Lerp(upper, lower, v - row) + 0.5f);
            };
            scaled.Row(y)[x] = {mix(&Color32::r), mix(&Color32::g), mix(&Color32::b), mix(&Color32::a)};
        }
    }
    return scaled;
}

// ---- Files ----

void Bitmap::CheckSize(uint64_t width, uint64_t height) {
    constexpr uint64_t maxPixels = 8192 * 4096;
    if (width == 0 || height == 0) throw FormatError("A picture without pixels");
    if (width * height > maxPixels) {
        throw FormatError(Concat("A picture of ", width, " × ", height, " pixels is too large"));
    }
}

Ref<Texture> Texture::Load(const std::filesystem::path& file) {
    auto bytes = ReadFile(file);
    if (!bytes) throw IoError(Concat("Can't read the picture ", file.string()));
    try {
        auto texture = Decode(*bytes);
        texture->name = file.stem().string();
        return texture;
    } catch (const FormatError& e) {
        throw FormatError(Concat(file.string(), ": ", e.what()));
    }
}

// ---- Files with all levels ----

// Such a file begins with the width and the height. Then follow the levels, from the largest to the
// smallest. On most machines, each begins at a new page of memory.
static constexpr size_t PageSize = 4096;
static size_t Aligned(size_t size) {
    return (size + PageSize - 1) / PageSize * PageSize;
}

// Returns null if the file can't be opened, but throws if its content doesn't fit.
Ref<Texture> Texture::Map(const std::filesystem::path& file) {
    const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0) return {};
    const std::unique_ptr<const int, void (*)(const int*)> closing(
        &descriptor, [](const int* open) { close(*open); });
    std::array<int32_t, 2> size;
    if (read(descriptor, size.data(), sizeof size) != sizeof size) {
        throw FormatError(Concat(file.string(), " is no picture"));
    }
    Bitmap::CheckSize(uint64_t(size[0]), uint64_t(size[1]));
    auto texture = Make<Texture>();
    texture->_levels.clear();
    const size_t length = std::filesystem::file_size(file);
    // The two numbers at the start fill a whole page, because Save pads them. A first level of 100
    // × 50 takes 20000 bytes, or 5 pages, so the second begins at 4096 + 20480 = 24576.
    size_t offset = PageSize;
    for (int width = size[0], height = size[1];; width = Halved(width), height = Halved(height)) {
        auto& level = texture->_levels.emplace_back();
        const size_t count = size_t(width) * height;
        if (count == 0 || offset + count * sizeof(Color32) > length) {
            throw FormatError(Concat(file.string(), " is cut off"));
        }
        level.width = width;
        level.height = height;
        level.pixels = Pixels::Map(descriptor, offset, count);
        offset += Aligned(count * sizeof(Color32));
        if (width == 1 && height == 1) return texture;
    }
}

void Texture::Save(const std::filesystem::path& file) const {
    std::ofstream out(file, std::ios::binary);
    auto write = [&](const void* from, size_t size) {
        static constexpr std::array<char, PageSize> empty{};
        // Empty pages are skipped, so that they take no room on the disk.
        for (size_t at = 0; at < size; at += PageSize) {
            const auto* page = static_cast<const char*>(from) + at;
            const size_t part = std::min(PageSize, size - at);
            if (part == PageSize && std::memcmp(page, empty.data(), PageSize) == 0) {
                // Such a gap never ends the file: the last level is one pixel, less than a page,
                // and is therefore written out.
                out.seekp(PageSize, std::ios::cur);
            } else {
                out.write(page, std::streamsize(part));
            }
        }
        if (size % PageSize) out.write(empty.data(), std::streamsize(PageSize - size % PageSize));
    };
    const std::array<int32_t, 2> size{Width(), Height()};
    write(size.data(), sizeof size);
    for (int i = 0;; ++i) {
        auto& level = Level(i);
        write(level.pixels.data(), level.pixels.size() * sizeof(Color32));
        if (level.width == 1 && level.height == 1) break;
    }
    // A stream stays failed after an error, so this also notices a failed opening or an earlier
    // failed write.
    if (!out.flush()) throw IoError(Concat("Can't write ", file.string()));
}

Bytes Texture::EncodePng() const {
    std::vector<Color32> plain;
    for (auto& pixel : Pixels().pixels) plain.push_back(Unpremultiplied(pixel));
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(Width());
    png.height = png_uint_32(Height());
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    Bytes bytes(size);
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, plain.data(), 0, nullptr)) {
        throw InvalidOperation(Concat("No PNG: ", png.message));
    }
    // Before the call, `size` was the upper limit for the room needed; now it is the length really
    // used.
    bytes.resize(size);
    return bytes;
}

// ---- Textures ----

const Ref<Texture>& Texture::White() {
    // The reference is never destroyed, so other static objects can still use it while the program
    // ends.
    static const Ref<Texture>& white = *new Ref<Texture>(Make<Texture>(Bitmap(4, 4, {255, 255, 255, 255})));
    return white;
}

void Texture::Upload(Bitmap pixels) {
    // Keeps at least one pixel, which the clamping in GetPixel and the halving in Level rely on.
    if (pixels.width <= 0 || pixels.height <= 0) pixels = Bitmap(1, 1);
    _levels.clear();
    _levels.push_back(std::move(pixels));
    MarkChanged();
}

void Texture::MarkChanged() {
    // All textures share the counter, so no two of them get the same version here.
    static std::atomic<uint64_t> last = 0;
    _version = ++last;
    App::RequestRedraw();
}

// Here y counts from the bottom: with 4 rows, y = 0 reads row 3. Places outside give the nearest
// border pixel.
Color Texture::GetPixel(int x, int y) const {
    x = std::clamp(x, 0, Width() - 1);
    y = std::clamp(y, 0, Height() - 1);
    return ToColor(Unpremultiplied(Pixels().Row(Height() - 1 - y)[x]));
}

// Unlike in GetPixel, y counts from the top. The part must lie wholly within the picture, as
// nothing is clamped. The version stays the same until MarkChanged is called.
void Texture::Write(int x, int y, const Bitmap& part) {
    for (int row = 0; row < part.height; ++row) {
        std::copy_n(part.Row(row), part.width, _levels[0].Row(y + row) + x);
    }
    _levels.resize(1);
}

Color Texture::Sample(Vec2 uv) const {
    auto toPixel = [&](float at, int size) {
        // Repeat keeps only the fraction, so -0.25 reads like 0.75. With 4 pixels, 0.5 becomes
        // 1.5, halfway between pixels 1 and 2.
        float x = wrap == Wrap::Repeat ? (at - std::floor(at)) * size - 0.5f : at * size - 0.5f;
        return std::clamp(x, 0.f, size - 1.f);
    };
    float x = toPixel(uv.x, Width());
    float y = toPixel(uv.y, Height());
    int i = int(x);
    int j = int(y);
    // i + 1 and j + 1 can lie one past the border, where GetPixel repeats the last pixel.
    return Lerp(Lerp(GetPixel(i, j), GetPixel(i + 1, j), x - i),
        Lerp(GetPixel(i, j + 1), GetPixel(i + 1, j + 1), x - i), y - j);
}

// Although const, it adds missing levels to _levels. An index past the end gives the level of one
// pixel.
const Bitmap& Texture::Level(int i) const {
    while (int(_levels.size()) <= i && (_levels.back().width > 1 || _levels.back().height > 1)) {
        _levels.push_back(_levels.back().Half());
    }
    return _levels[std::min<size_t>(i, _levels.size() - 1)];
}

}
