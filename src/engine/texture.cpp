#include "engine/texture.h"

#include <fcntl.h>
#include <unistd.h>

#include <csetjmp>

#include <jpeglib.h>
#include <jerror.h>
#include <png.h>
#include <SDL.h>

#include "base/files.h"
#include "engine/app.h"

namespace Engine {

static Color32 Premultiplied(Color32 c) {
    auto by = [&](uint8_t v) { return uint8_t((v * c.a + 127) / 255); };
    return {by(c.r), by(c.g), by(c.b), c.a};
}
static Color32 Plain(Color32 c) {
    if (c.a == 0) return {0, 0, 0, 0};
    auto by = [&](uint8_t v) { return uint8_t(std::min(255, (v * 255 + c.a / 2) / c.a)); };
    return {by(c.r), by(c.g), by(c.b), c.a};
}
static Color ToColor(Color32 c) { return {c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f}; }

// ---- Bitmaps ----

static int Halved(int length) { return (length + 1) / 2; }

Bitmap Bitmap::Half() const {
    Bitmap half(Halved(width), Halved(height));
    for (int y = 0; y < half.height; ++y) {
        const Color32 *upper = Row(2 * y), *lower = Row(std::min(2 * y + 1, height - 1));
        Color32* out = half.Row(y);
        for (int x = 0; x < half.width; ++x) {
            int i = 2 * x, j = std::min(i + 1, width - 1);
            auto mean = [&](auto channel) {
                return uint8_t((upper[i].*channel + upper[j].*channel + lower[i].*channel + lower[j].*channel + 2) / 4);
            };
            out[x] = {mean(&Color32::r), mean(&Color32::g), mean(&Color32::b), mean(&Color32::a)};
        }
    }
    return half;
}

Bitmap Bitmap::Scaled(int toWidth, int toHeight) const {
    if (width >= 2 * toWidth && height >= 2 * toHeight && width > 1 && height > 1) return Half().Scaled(toWidth, toHeight);
    Bitmap scaled(toWidth, toHeight);
    for (int y = 0; y < toHeight; ++y) {
        float v = std::clamp((y + 0.5f) * height / toHeight - 0.5f, 0.f, height - 1.f);
        int row = int(v), next = std::min(row + 1, height - 1);
        for (int x = 0; x < toWidth; ++x) {
            float u = std::clamp((x + 0.5f) * width / toWidth - 0.5f, 0.f, width - 1.f);
            int i = int(u), j = std::min(i + 1, width - 1);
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

// A few bytes may claim any size: it is looked at before memory is taken.
static void CheckSize(uint64_t width, uint64_t height) {
    constexpr uint64_t most = 8192 * 4096;
    if (width * height > most) throw FormatError(Concat("A picture of ", width, " × ", height, " pixels is too large"));
}

static Bitmap DecodePng(ByteView bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) throw FormatError(Concat("Broken PNG: ", png.message));
    std::unique_ptr<png_image, decltype(&png_image_free)> open(&png, png_image_free);
    CheckSize(png.width, png.height);
    png.format = PNG_FORMAT_RGBA;
    Bitmap bitmap(int(png.width), int(png.height));
    if (!png_image_finish_read(&png, nullptr, bitmap.pixels.data(), 0, nullptr)) throw FormatError(Concat("Broken PNG: ", png.message));
    for (auto& pixel : bitmap.pixels) {
        if (pixel.a != 255) pixel = Premultiplied(pixel);
    }
    return bitmap;
}

namespace {

struct JpegFailure : jpeg_error_mgr {
    std::jmp_buf back;
    char text[JMSG_LENGTH_MAX];
    bool isCutOff;
};

// No object with a destructor may live in these two: the library leaves them by longjmp.
bool ReadJpegHeader(ByteView bytes, jpeg_decompress_struct& jpeg, JpegFailure& failure) {
    if (setjmp(failure.back)) return false;
    jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
    jpeg_save_markers(&jpeg, JPEG_APP0 + 1, 0xffff);
    jpeg_read_header(&jpeg, TRUE);
    return true;
}
bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegFailure& failure, Bitmap& bitmap, std::vector<uint8_t>& row) {
    if (setjmp(failure.back)) return false;
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    bitmap = Bitmap(int(jpeg.output_width), int(jpeg.output_height));
    row.resize(size_t(jpeg.output_width) * 3);
    while (jpeg.output_scanline < jpeg.output_height) {
        Color32* out = bitmap.Row(int(jpeg.output_scanline));
        uint8_t* line = row.data();
        jpeg_read_scanlines(&jpeg, &line, 1);
        for (int x = 0; x < bitmap.width; ++x) out[x] = {line[3 * x], line[3 * x + 1], line[3 * x + 2], 255};
    }
    if (failure.isCutOff) return std::strcpy(failure.text, "its end is missing"), false;
    jpeg_finish_decompress(&jpeg);
    return true;
}

}

// Phones keep a photo as the camera was held, and note how it is meant: 3, 6 and 8 are turned, 2, 4, 5 and 7 mirrored, too.
static int OrientationOf(const jpeg_decompress_struct& jpeg) {
    constexpr std::string_view mark("Exif\0\0", 6);
    for (auto* note = jpeg.marker_list; note; note = note->next) {
        const std::string_view data(reinterpret_cast<const char*>(note->data), note->data_length);
        if (!data.starts_with(mark)) continue;
        const auto fields = data.substr(mark.size());
        auto number = [&, isLittleEndian = fields.starts_with("II")](size_t at, size_t length) {
            size_t value = 0;
            for (size_t i = 0; i < length; ++i) {
                const size_t place = at + (isLittleEndian ? length - 1 - i : i);
                value = value << 8 | (place < fields.size() ? uint8_t(fields[place]) : 0);
            }
            return value;
        };
        const size_t list = number(4, 4), count = number(list, 2);
        for (size_t i = 0; i < count; ++i) {
            const size_t field = list + 2 + 12 * i;
            if (number(field, 2) == 0x0112) return int(number(field + 8, 2));
        }
    }
    return 1;
}

static Bitmap Upright(Bitmap kept, int orientation) {
    if (orientation < 2 || orientation > 8) return kept;
    const bool isOnItsSide = orientation >= 5;
    const int right = kept.width - 1, bottom = kept.height - 1;
    Bitmap upright(isOnItsSide ? kept.height : kept.width, isOnItsSide ? kept.width : kept.height);
    for (int y = 0; y < upright.height; ++y) {
        for (int x = 0; x < upright.width; ++x) {
            const int across = isOnItsSide ? y : x, down = isOnItsSide ? x : y;
            const bool fromRight = orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8;
            const bool fromBottom = orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7;
            upright.Row(y)[x] = kept.Row(fromBottom ? bottom - down : down)[fromRight ? right - across : across];
        }
    }
    return upright;
}

static Bitmap DecodeJpeg(ByteView bytes, int enough) {
    jpeg_decompress_struct jpeg{};
    JpegFailure failure{};
    jpeg.err = jpeg_std_error(&failure);
    failure.error_exit = [](j_common_ptr from) {
        auto& f = *static_cast<JpegFailure*>(from->err);
        f.format_message(from, f.text);
        std::longjmp(f.back, 1);
    };
    failure.output_message = [](j_common_ptr) {};
    failure.emit_message = [](j_common_ptr from, int) {  // it would fill the rest with grey
        if (from->err->msg_code == JWRN_JPEG_EOF) static_cast<JpegFailure*>(from->err)->isCutOff = true;
    };
    jpeg_create_decompress(&jpeg);
    std::unique_ptr<jpeg_decompress_struct, decltype(&jpeg_destroy_decompress)> open(&jpeg, jpeg_destroy_decompress);
    Bitmap bitmap;
    std::vector<uint8_t> row;
    bool good = ReadJpegHeader(bytes, jpeg, failure);
    if (good) {
        auto& parts = jpeg.scale_denom;
        for (parts = 1; parts < 8 && int(std::min(jpeg.image_width, jpeg.image_height) / (parts * 2)) >= enough;) parts *= 2;
        CheckSize(jpeg.image_width / parts, jpeg.image_height / parts);
    }
    const int orientation = good ? OrientationOf(jpeg) : 1;  // the notes go with the last line
    if (!good || !ReadJpeg(jpeg, failure, bitmap, row)) throw FormatError(Concat("Broken JPEG: ", failure.text));
    return Upright(std::move(bitmap), orientation);
}

static Bitmap DecodeBmp(ByteView bytes) {
    if (bytes.size() < 26) throw FormatError("Broken BMP");
    auto length = [&](size_t at) { return uint64_t(std::abs(int64_t(int32_t(bytes[at] | bytes[at + 1] << 8 | bytes[at + 2] << 16 | uint32_t(bytes[at + 3]) << 24)))); };
    CheckSize(length(18), length(22));
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface read(SDL_LoadBMP_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface);
    const Surface plain(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
    if (!plain) throw FormatError(Concat("Broken BMP: ", SDL_GetError()));
    Bitmap bitmap(plain->w, plain->h);
    for (int y = 0; y < plain->h; ++y) {
        auto* row = reinterpret_cast<const Color32*>(static_cast<const uint8_t*>(plain->pixels) + ptrdiff_t(y) * plain->pitch);
        std::transform(row, row + plain->w, bitmap.Row(y), Premultiplied);
    }
    return bitmap;
}

// The first picture of a GIF, as a still one.
class GifReader {
public:
    explicit GifReader(ByteView bytes) : _bytes(bytes) {}

    Bitmap Read() {
        _at = 6;
        const int width = Word(), height = Word(), flags = Byte();
        CheckSize(uint64_t(width), uint64_t(height));
        _at += 2;
        auto colors = Colors(flags);
        int clear = -1;  // the color that stands for none
        for (int block = Byte(); block != ','; block = Byte()) {
            if (block != '!') throw FormatError("A GIF without a picture");
            const bool isControl = Byte() == 0xf9;
            if (const auto data = Blocks(); isControl && data.size() == 4 && data[0] & 1) clear = data[3];
        }
        const int left = Word(), top = Word(), columns = Word(), rows = Word(), look = Byte();
        if (left + columns > width || top + rows > height) throw FormatError("A GIF's picture is larger than the GIF");
        if (look & 0x80) colors = Colors(look);
        const int shortest = Byte();
        const auto dots = Unpack(Blocks(), shortest, size_t(columns) * rows);
        Bitmap bitmap(width, height);
        size_t next = 0;
        auto draw = [&](int from, int step) {
            for (int y = from; y < rows; y += step) {
                for (int x = 0; x < columns; ++x, ++next) {
                    if (const int dot = dots[next]; dot != clear && dot < int(colors.size())) bitmap.Row(top + y)[left + x] = colors[dot];
                }
            }
        };
        if (look & 0x40) draw(0, 8), draw(4, 8), draw(2, 4), draw(1, 2);
        else draw(0, 1);
        return bitmap;
    }

private:
    int Byte() {
        if (_at >= _bytes.size()) throw FormatError("A GIF ends too early");
        return _bytes[_at++];
    }
    int Word() {
        const int low = Byte();
        return low | Byte() << 8;
    }
    std::vector<Color32> Colors(int flags) {
        std::vector<Color32> colors(flags & 0x80 ? 2u << (flags & 7) : 0);
        for (auto& color : colors) color.r = uint8_t(Byte()), color.g = uint8_t(Byte()), color.b = uint8_t(Byte()), color.a = 255;
        return colors;
    }
    std::vector<uint8_t> Blocks() {
        std::vector<uint8_t> data;
        for (int length = Byte(); length > 0; length = Byte()) {
            while (length-- > 0) data.push_back(uint8_t(Byte()));
        }
        return data;
    }
    // Each code stands for an earlier one and one dot more. What is missing at the end stays the first color.
    static std::vector<uint8_t> Unpack(const std::vector<uint8_t>& data, int shortest, size_t count) {
        struct Code {
            int before;
            uint8_t dot;
        };
        if (shortest < 1 || shortest > 8) throw FormatError("A GIF with colors that there aren't");
        const int restart = 1 << shortest, end = restart + 1;
        std::vector<Code> codes;
        std::vector<uint8_t> dots, run;
        int length = 0, last = -1;
        auto begin = [&] {
            codes.resize(size_t(end) + 1);
            for (int i = 0; i < restart; ++i) codes[i] = {-1, uint8_t(i)};
            length = shortest + 1, last = -1;
        };
        begin();
        for (size_t bit = 0; dots.size() < count && bit + length <= data.size() * 8;) {
            int code = 0;
            for (int i = 0; i < length; ++i, ++bit) code |= (data[bit / 8] >> (bit % 8) & 1) << i;
            if (code == end) break;
            if (code == restart) {
                begin();
                continue;
            }
            const int known = int(codes.size());
            if (code > known || (code == known && last < 0)) throw FormatError("Broken GIF");
            run.clear();
            for (int i = code == known ? last : code; i >= 0; i = codes[i].before) run.push_back(codes[i].dot);
            if (code == known) run.insert(run.begin(), run.back());
            dots.insert(dots.end(), run.rbegin(), run.rend());
            if (last >= 0 && known < 4096) codes.push_back({last, run.back()});
            if (int(codes.size()) == 1 << length && length < 12) ++length;
            last = code;
        }
        dots.resize(count);
        return dots;
    }

    ByteView _bytes;
    size_t _at = 0;
};

Bitmap Bitmap::Decode(ByteView bytes, int enough) {
    if (bytes.size() > 3 && bytes[0] == 0xff && bytes[1] == 0xd8) return DecodeJpeg(bytes, enough);
    if (bytes.size() > 8 && AsChars(bytes).substr(1, 3) == "PNG") return DecodePng(bytes);
    if (AsChars(bytes).starts_with("GIF8")) return GifReader(bytes).Read();
    if (AsChars(bytes).starts_with("BM")) return DecodeBmp(bytes);
    throw FormatError("No picture of a known kind");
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

// ---- Files with all levels: the size, then each level from a page on, the largest first ----

static constexpr size_t Page = 4096;
static size_t Aligned(size_t size) { return (size + Page - 1) / Page * Page; }

Ref<Texture> Texture::Map(const std::filesystem::path& file) {
    const int from = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (from < 0) return {};
    const std::unique_ptr<const int, void (*)(const int*)> closing(&from, [](const int* open) { close(*open); });
    std::array<int32_t, 2> size;
    if (read(from, size.data(), sizeof size) != sizeof size) throw FormatError(Concat(file.string(), " is no picture"));
    CheckSize(uint64_t(size[0]), uint64_t(size[1]));
    auto texture = Make<Texture>();
    texture->_levels.clear();
    const size_t length = std::filesystem::file_size(file);
    size_t offset = Page;
    for (int width = size[0], height = size[1];; width = Halved(width), height = Halved(height)) {
        auto& level = texture->_levels.emplace_back();
        const size_t count = size_t(width) * height;
        if (count == 0 || offset + count * sizeof(Color32) > length) throw FormatError(Concat(file.string(), " is cut off"));
        level.width = width, level.height = height;
        level.pixels = Pixels::Of(from, offset, count);
        offset += Aligned(count * sizeof(Color32));
        if (width == 1 && height == 1) return texture;
    }
}

void Texture::Save(const std::filesystem::path& file) const {
    std::ofstream out(file, std::ios::binary);
    auto write = [&](const void* from, size_t size) {
        static constexpr std::array<char, Page> empty{};
        for (size_t at = 0; at < size; at += Page) {  // empty pages take no room on the disk
            const auto* page = static_cast<const char*>(from) + at;
            const size_t part = std::min(Page, size - at);
            if (part == Page && std::memcmp(page, empty.data(), Page) == 0) out.seekp(Page, std::ios::cur);
            else out.write(page, std::streamsize(part));
        }
        if (size % Page) out.write(empty.data(), std::streamsize(Page - size % Page));
    };
    const std::array<int32_t, 2> size{Width(), Height()};
    write(size.data(), sizeof size);
    for (int i = 0;; ++i) {
        auto& level = Level(i);
        write(level.pixels.data(), level.pixels.size() * sizeof(Color32));
        if (level.width == 1 && level.height == 1) break;
    }
    if (!out.flush()) throw IoError(Concat("Can't write ", file.string()));
}

Bytes Texture::EncodePng() const {
    std::vector<Color32> plain;
    for (auto& pixel : Pixels().pixels) plain.push_back(Plain(pixel));
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(Width());
    png.height = png_uint_32(Height());
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    Bytes bytes(size);
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, plain.data(), 0, nullptr)) throw InvalidOperation(Concat("No PNG: ", png.message));
    bytes.resize(size);
    return bytes;
}

// ---- Textures ----

const Ref<Texture>& Texture::White() {
    static const Ref<Texture>& white = *new Ref<Texture>(Make<Texture>(Bitmap(4, 4, {255, 255, 255, 255})));
    return white;
}

void Texture::Upload(Bitmap pixels) {
    if (pixels.width <= 0 || pixels.height <= 0) pixels = Bitmap(1, 1);
    _levels.clear();
    _levels.push_back(std::move(pixels));
    Changed();
}

void Texture::Changed() {
    static std::atomic<uint64_t> last = 0;
    _version = ++last;
    App::PictureChanged();
}

void Texture::UploadRaw(int width, int height, ByteView rgba) {
    if (width <= 0 || height <= 0 || rgba.size() != size_t(width) * height * 4) {
        throw InvalidArgument(Concat("A picture of ", width, " × ", height, " can't have ", rgba.size(), " bytes"));
    }
    Bitmap bitmap(width, height);
    std::memcpy(bitmap.pixels.data(), rgba.data(), rgba.size());
    for (auto& pixel : bitmap.pixels) pixel = Premultiplied(pixel);
    Upload(std::move(bitmap));
}

Color Texture::GetPixel(int x, int y) const {
    x = std::clamp(x, 0, Width() - 1), y = std::clamp(y, 0, Height() - 1);
    return ToColor(Plain(Pixels().Row(Height() - 1 - y)[x]));
}

void Texture::SetPixels(int x, int y, int width, int height, std::span<const Color32> colors) {
    if (x < 0 || y < 0 || x + width > Width() || y + height > Height() || colors.size() != size_t(width) * height) {
        throw OutOfRange("Pixels beyond the texture");
    }
    for (int row = 0; row < height; ++row) {
        std::ranges::transform(colors.subspan(size_t(row) * width, width), _levels[0].Row(Height() - 1 - y - row) + x, Premultiplied);
    }
    _levels.resize(1);
    Changed();
}

void Texture::Write(int x, int y, const Bitmap& part) {
    for (int row = 0; row < part.height; ++row) std::copy_n(part.Row(row), part.width, _levels[0].Row(y + row) + x);
    _levels.resize(1);
}

Color Texture::Sample(Vec2 uv) const {
    auto place = [&](float at, int size) {
        float x = wrap == Wrap::Repeat ? (at - std::floor(at)) * size - 0.5f : at * size - 0.5f;
        return std::clamp(x, 0.f, size - 1.f);
    };
    float x = place(uv.x, Width()), y = place(uv.y, Height());
    int i = int(x), j = int(y);
    return Lerp(Lerp(GetPixel(i, j), GetPixel(i + 1, j), x - i), Lerp(GetPixel(i, j + 1), GetPixel(i + 1, j + 1), x - i), y - j);
}

const Bitmap& Texture::Level(int i) const {
    while (int(_levels.size()) <= i && (_levels.back().width > 1 || _levels.back().height > 1)) _levels.push_back(_levels.back().Half());
    return _levels[std::min<size_t>(i, _levels.size() - 1)];
}

}
