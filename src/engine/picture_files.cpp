// Decodes picture files: PNG, JPEG, GIF and BMP.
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
    // Without this, libpng would make pictures with 16 bits too bright if they name no gamma value.
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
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

// Where libjpeg jumps after a failure, and the reason.
struct JpegFailure : jpeg_error_mgr {
    std::jmp_buf back;
    char text[JMSG_LENGTH_MAX];
    bool isCutOff;
};

// Gives up on a JPEG with too many passes. Real pictures have about ten. A file of 2 MB has room for 180,000
// empty ones, and each takes as long as a full one.
void LimitPasses(j_common_ptr reading) {
    static constexpr int MaxPasses = 100;
    if (reinterpret_cast<j_decompress_ptr>(reading)->input_scan_number <= MaxPasses) return;
    auto& failure = *static_cast<JpegFailure*>(reading->err);
    std::strcpy(failure.text, "too many passes");
    std::longjmp(failure.back, 1);
}

// If libjpeg fails, it leaves the next two functions by longjmp, which calls no destructors. So they must
// not hold objects that have one while they call the library.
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
    if (failure.isCutOff) {
        std::strcpy(failure.text, "its end is missing");
        return false;
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

}

// A phone saves a photo the way the camera was held, and notes in the Exif data how to show it. Returns this
// orientation: 1 is upright, 3, 6 and 8 are rotated, and 2, 4, 5 and 7 are mirrored.
static int OrientationOf(const jpeg_decompress_struct& jpeg) {
    constexpr std::string_view exifMark("Exif\0\0", 6);
    for (auto* note = jpeg.marker_list; note; note = note->next) {
        const std::string_view data(reinterpret_cast<const char*>(note->data), note->data_length);
        if (!data.starts_with(exifMark)) continue;
        const auto fields = data.substr(exifMark.size());
        auto number = [&, isLittleEndian = fields.starts_with("II")](size_t at, size_t length) {
            size_t value = 0;
            for (size_t i = 0; i < length; ++i) {
                const size_t place = at + (isLittleEndian ? length - 1 - i : i);
                value = value << 8 | (place < fields.size() ? uint8_t(fields[place]) : 0);
            }
            return value;
        };
        // At byte 4 is the place of a list of fields. It has their number, and then 12 bytes for each: its
        // tag, type, count and value.
        const size_t fieldList = number(4, 4);
        const size_t count = number(fieldList, 2);
        for (size_t i = 0; i < count; ++i) {
            const size_t field = fieldList + 2 + 12 * i;
            constexpr size_t orientationTag = 0x0112;
            if (number(field, 2) == orientationTag) return int(number(field + 8, 2));
        }
    }
    return 1;
}

// Rotates and mirrors a picture as its orientation demands.
static Bitmap Upright(Bitmap stored, int orientation) {
    if (orientation < 2 || orientation > 8) return stored;
    const bool isOnItsSide = orientation >= 5;
    const int right = stored.width - 1;
    const int bottom = stored.height - 1;
    const int width = isOnItsSide ? stored.height : stored.width;
    const int height = isOnItsSide ? stored.width : stored.height;
    Bitmap upright(width, height);
    for (int y = 0; y < upright.height; ++y) {
        for (int x = 0; x < upright.width; ++x) {
            const int across = isOnItsSide ? y : x;
            const int down = isOnItsSide ? x : y;
            const bool fromRight =
                orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8;
            const bool fromBottom =
                orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7;
            const int column = fromRight ? right - across : across;
            const int row = fromBottom ? bottom - down : down;
            upright.Row(y)[x] = stored.Row(row)[column];
        }
    }
    return upright;
}

static Bitmap DecodeJpeg(ByteView bytes, int minSide) {
    jpeg_decompress_struct jpeg{};
    JpegFailure failure{};
    jpeg.err = jpeg_std_error(&failure);
    failure.error_exit = [](j_common_ptr from) {
        auto& f = *static_cast<JpegFailure*>(from->err);
        f.format_message(from, f.text);
        std::longjmp(f.back, 1);
    };
    failure.output_message = [](j_common_ptr) {};
    // If the end of the file is missing, libjpeg only warns and fills the rest of the picture with grey.
    failure.emit_message = [](j_common_ptr from, int) {
        if (from->err->msg_code == JWRN_JPEG_EOF) static_cast<JpegFailure*>(from->err)->isCutOff = true;
    };
    jpeg_create_decompress(&jpeg);
    std::unique_ptr<jpeg_decompress_struct, decltype(&jpeg_destroy_decompress)> open(
        &jpeg, jpeg_destroy_decompress);
    jpeg_progress_mgr progress{};
    progress.progress_monitor = LimitPasses;
    jpeg.progress = &progress;
    Bitmap bitmap;
    std::vector<uint8_t> row;
    bool isReadable = ReadJpegHeader(bytes, jpeg, failure);
    if (isReadable) {
        // libjpeg can shrink the picture to 1/2, 1/4 or 1/8 while it reads.
        auto& divisor = jpeg.scale_denom;
        divisor = 1;
        while (divisor < 8 && int(std::min(jpeg.image_width, jpeg.image_height) / (divisor * 2)) >= minSide) {
            divisor *= 2;
        }
        Bitmap::CheckSize(jpeg.image_width / divisor, jpeg.image_height / divisor);
    }
    // This comes before ReadJpeg, at the end of which libjpeg frees the Exif data.
    const int orientation = isReadable ? OrientationOf(jpeg) : 1;
    if (!isReadable || !ReadJpeg(jpeg, failure, bitmap, row)) {
        throw FormatError(Concat("Broken JPEG: ", failure.text));
    }
    return Upright(std::move(bitmap), orientation);
}

static Bitmap DecodeBmp(ByteView bytes) {
    if (bytes.size() < 26) throw FormatError("Broken BMP");
    // Width and height, at the bytes 18 and 22, are signed: a negative height says that the top row comes
    // first.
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

// Reads the first picture of a GIF. Animations stand still.
class GifReader {
public:
    explicit GifReader(ByteView bytes) : _bytes(bytes) {}

    Bitmap Read() {
        _at = 6;  // behind "GIF89a"
        const int width = ReadWord();
        const int height = ReadWord();
        const int flags = ReadByte();
        Bitmap::CheckSize(uint64_t(width), uint64_t(height));
        _at += 2;  // background colour and aspect ratio
        auto colors = ReadColors(flags);
        int transparentColor = -1;  // the index of the transparent colour
        for (int block = ReadByte(); block != ','; block = ReadByte()) {
            if (block != '!') throw FormatError("A GIF without a picture");
            const bool isControl = ReadByte() == 0xf9;  // the block that has the transparent colour
            const auto data = ReadBlocks();
            if (isControl && data.size() == 4 && data[0] & 1) transparentColor = data[3];
        }
        const int left = ReadWord();
        const int top = ReadWord();
        const int columns = ReadWord();
        const int rows = ReadWord();
        const int pictureFlags = ReadByte();
        if (left + columns > width || top + rows > height) {
            throw FormatError("A GIF's picture is larger than the GIF");
        }
        if (pictureFlags & HasColors) colors = ReadColors(pictureFlags);
        const int minCodeBits = ReadByte();
        const auto dots = Unpack(ReadBlocks(), minCodeBits, size_t(columns) * rows);
        Bitmap bitmap(width, height);
        size_t next = 0;
        // Draws every `step`-th row, beginning with the row `from`.
        auto draw = [&](int from, int step) {
            for (int y = from; y < rows; y += step) {
                for (int x = 0; x < columns; ++x, ++next) {
                    if (const int dot = dots[next]; dot != transparentColor && dot < int(colors.size())) {
                        bitmap.Row(top + y)[left + x] = colors[dot];
                    }
                }
            }
        };
        const bool isInterlaced = pictureFlags & IsInterlaced;
        if (isInterlaced) {
            draw(0, 8);
            draw(4, 8);
            draw(2, 4);
            draw(1, 2);
        } else {
            draw(0, 1);
        }
        return bitmap;
    }

private:
    // Bits of the flags of the file and of its picture.
    static constexpr int HasColors = 0x80, IsInterlaced = 0x40;

    int ReadByte() {
        if (_at >= _bytes.size()) throw FormatError("A GIF ends too early");
        return _bytes[_at++];
    }
    int ReadWord() {
        const int low = ReadByte();
        return low | ReadByte() << 8;
    }
    std::vector<Color32> ReadColors(int flags) {
        std::vector<Color32> colors(flags & HasColors ? 2u << (flags & 7) : 0);
        for (auto& color : colors) {
            color.r = uint8_t(ReadByte());
            color.g = uint8_t(ReadByte());
            color.b = uint8_t(ReadByte());
            color.a = 255;
        }
        return colors;
    }
    // Joins the blocks of data up to the next empty one.
    std::vector<uint8_t> ReadBlocks() {
        std::vector<uint8_t> data;
        for (int length = ReadByte(); length > 0; length = ReadByte()) {
            for (int i = 0; i < length; ++i) data.push_back(uint8_t(ReadByte()));
        }
        return data;
    }
    // Decompresses the dots of a picture, which are indices of colours. Each code stands for the dots of
    // an earlier code and one more. Dots that are missing at the end get the first colour.
    static std::vector<uint8_t> Unpack(const std::vector<uint8_t>& data, int minCodeBits, size_t count) {
        struct Code {
            int before;
            uint8_t dot;
        };
        if (minCodeBits < 1 || minCodeBits > 8) throw FormatError("A GIF with colors that there aren't");
        const int restart = 1 << minCodeBits;
        const int end = restart + 1;
        std::vector<Code> codes;
        std::vector<uint8_t> dots, run;
        constexpr int maxLength = 12;  // of a code, in bits
        int length = 0;  // of the next code
        int previousCode = -1;
        auto begin = [&] {
            codes.resize(size_t(end) + 1);
            for (int i = 0; i < restart; ++i) codes[i] = {-1, uint8_t(i)};
            length = minCodeBits + 1;
            previousCode = -1;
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
            const int codeCount = int(codes.size());
            // A code can be the one that is only added below. It stands for the last code's dots
            // and, again, the first of them.
            const bool isNew = code == codeCount;
            if (code > codeCount || (isNew && previousCode < 0)) throw FormatError("Broken GIF");
            run.clear();
            for (int i = isNew ? previousCode : code; i >= 0; i = codes[i].before) {
                run.push_back(codes[i].dot);
            }
            if (isNew) run.insert(run.begin(), run.back());
            dots.insert(dots.end(), run.rbegin(), run.rend());
            if (previousCode >= 0 && codeCount < 1 << maxLength) codes.push_back({previousCode, run.back()});
            if (int(codes.size()) == 1 << length && length < maxLength) ++length;
            previousCode = code;
        }
        dots.resize(count);
        return dots;
    }

    ByteView _bytes;
    size_t _at = 0;
};

Bitmap Bitmap::Decode(ByteView bytes, int minSide) {
    if (bytes.size() > 3 && bytes[0] == 0xff && bytes[1] == 0xd8) return DecodeJpeg(bytes, minSide);
    if (bytes.size() > 8 && AsChars(bytes).substr(1, 3) == "PNG") return DecodePng(bytes);
    if (AsChars(bytes).starts_with("GIF8")) return GifReader(bytes).Read();
    if (AsChars(bytes).starts_with("BM")) return DecodeBmp(bytes);
    throw FormatError("No picture of a known kind");
}

}
