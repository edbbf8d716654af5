// Reads pictures as files hold them: PNG, JPEG, GIF and BMP.
#include <csetjmp>

#include <jpeglib.h>
#include <jerror.h>
#include <png.h>
#include <SDL.h>

#include "engine/texture.h"

namespace Engine {

static Bitmap DecodePng(ByteView bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) {
        throw FormatError(Concat("Broken PNG: ", png.message));
    }
    std::unique_ptr<png_image, decltype(&png_image_free)> open(&png, png_image_free);
    Bitmap::CheckSize(png.width, png.height);
    png.format = PNG_FORMAT_RGBA;
    Bitmap bitmap(int(png.width), int(png.height));
    if (!png_image_finish_read(&png, nullptr, bitmap.pixels.data(), 0, nullptr)) {
        throw FormatError(Concat("Broken PNG: ", png.message));
    }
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

// Real pictures come in about ten passes. A file of 2 MB has room for 180,000 empty ones, and each takes as long as a full one.
void CountPasses(j_common_ptr reading) {
    static constexpr int MostPasses = 100;
    if (reinterpret_cast<j_decompress_ptr>(reading)->input_scan_number <= MostPasses) return;
    auto& failure = *static_cast<JpegFailure*>(reading->err);
    std::strcpy(failure.text, "too many passes");
    std::longjmp(failure.back, 1);
}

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
            const bool fromRight =
                orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8;
            const bool fromBottom =
                orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7;
            upright.Row(y)[x] =
                kept.Row(fromBottom ? bottom - down : down)[fromRight ? right - across : across];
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
    std::unique_ptr<jpeg_decompress_struct, decltype(&jpeg_destroy_decompress)> open(
        &jpeg, jpeg_destroy_decompress);
    jpeg_progress_mgr progress{};
    progress.progress_monitor = CountPasses;
    jpeg.progress = &progress;
    Bitmap bitmap;
    std::vector<uint8_t> row;
    bool good = ReadJpegHeader(bytes, jpeg, failure);
    if (good) {
        auto& parts = jpeg.scale_denom;
        for (parts = 1;
            parts < 8 && int(std::min(jpeg.image_width, jpeg.image_height) / (parts * 2)) >= enough;) {
            parts *= 2;
        }
        Bitmap::CheckSize(jpeg.image_width / parts, jpeg.image_height / parts);
    }
    const int orientation = good ? OrientationOf(jpeg) : 1;  // the notes go with the last line
    if (!good || !ReadJpeg(jpeg, failure, bitmap, row)) {
        throw FormatError(Concat("Broken JPEG: ", failure.text));
    }
    return Upright(std::move(bitmap), orientation);
}

static Bitmap DecodeBmp(ByteView bytes) {
    if (bytes.size() < 26) throw FormatError("Broken BMP");
    auto length = [&](size_t at) {
        return uint64_t(std::abs(int64_t(
            int32_t(bytes[at] | bytes[at + 1] << 8 | bytes[at + 2] << 16 | uint32_t(bytes[at + 3]) << 24))));
    };
    Bitmap::CheckSize(length(18), length(22));
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface read(
        SDL_LoadBMP_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface);
    const Surface plain(
        read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
    if (!plain) throw FormatError(Concat("Broken BMP: ", SDL_GetError()));
    Bitmap bitmap(plain->w, plain->h);
    for (int y = 0; y < plain->h; ++y) {
        auto* row = reinterpret_cast<const Color32*>(
            static_cast<const uint8_t*>(plain->pixels) + ptrdiff_t(y) * plain->pitch);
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
        Bitmap::CheckSize(uint64_t(width), uint64_t(height));
        _at += 2;
        auto colors = Colors(flags);
        int clear = -1;  // the color that stands for none
        for (int block = Byte(); block != ','; block = Byte()) {
            if (block != '!') throw FormatError("A GIF without a picture");
            const bool isControl = Byte() == 0xf9;
            if (const auto data = Blocks(); isControl && data.size() == 4 && data[0] & 1) clear = data[3];
        }
        const int left = Word(), top = Word(), columns = Word(), rows = Word(), look = Byte();
        if (left + columns > width || top + rows > height) {
            throw FormatError("A GIF's picture is larger than the GIF");
        }
        if (look & 0x80) colors = Colors(look);
        const int shortest = Byte();
        const auto dots = Unpack(Blocks(), shortest, size_t(columns) * rows);
        Bitmap bitmap(width, height);
        size_t next = 0;
        auto draw = [&](int from, int step) {
            for (int y = from; y < rows; y += step) {
                for (int x = 0; x < columns; ++x, ++next) {
                    if (const int dot = dots[next]; dot != clear && dot < int(colors.size())) {
                        bitmap.Row(top + y)[left + x] = colors[dot];
                    }
                }
            }
        };
        if (look & 0x40) {
            draw(0, 8), draw(4, 8), draw(2, 4), draw(1, 2);
        } else {
            draw(0, 1);
        }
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
        for (auto& color : colors) {
            color.r = uint8_t(Byte()), color.g = uint8_t(Byte()), color.b = uint8_t(Byte()), color.a = 255;
        }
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
            for (int i = code == known ? last : code; i >= 0; i = codes[i].before) {
                run.push_back(codes[i].dot);
            }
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

}
