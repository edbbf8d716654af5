#include "engine/texture.h"

#include <gtest/gtest.h>
#include <cstdio>
#include <jpeglib.h>

using namespace Engine;

TEST(Textures, SurviveAPngRoundTripAndRejectBrokenFiles) {
    Bitmap pixels(2, 2);
    pixels.Row(0)[0] = {255, 0, 0, 255};
    pixels.Row(0)[1] = {0, 128, 0, 128};  // green, half transparent
    pixels.Row(1)[0] = {0, 0, 255, 255};
    const Texture texture(pixels);
    EXPECT_EQ(Color32(texture.GetPixel(1, 1)), (Color32{0, 255, 0, 128}));
    EXPECT_EQ(Color32(texture.GetPixel(0, 0)), (Color32{0, 0, 255, 255}));

    auto png = texture.EncodePng();
    EXPECT_EQ(Texture::Decode(png)->Pixels().pixels, texture.Pixels().pixels);

    EXPECT_THROW(Texture::Decode(AsChars(png).substr(0, png.size() / 2)), FormatError);
    EXPECT_THROW(Texture::Decode(std::string_view("\xff\xd8\xff\xe0 cut short")), FormatError);
    EXPECT_THROW(Texture::Decode(std::string_view("text")), FormatError);
}

// Such a file rarely says how bright its values are. They mean the same as in other files.
TEST(Textures, KeepTheBrightnessOfPngFilesWith16Bits) {
    constexpr std::string_view grey(
        "\x89PNG\x0d\x0a\x1a\x0a\0\0\0\x0dIHDR\0\0\0\x01\0\0\0\x01\x10\0\0\0\0j\xeeG\x16"
        "\0\0\0\x0bIDATx\xda\x63hh\0\0\x01\x83\x01\x01\x8b\x91U\xf2\0\0\0\0IEND\xae\x42`\x82",
        68);
    EXPECT_EQ(Bitmap::Decode(AsBytes(grey)).pixels[0], (Color32{128, 128, 128, 255}));
}

TEST(Textures, CanBeMappedDirectlyFromAFile) {
    Bitmap pixels(70, 33);
    // The first pixels stay transparent.
    for (size_t i = 2000; i < pixels.pixels.size(); ++i) {
        pixels.pixels[i] = {uint8_t(i), uint8_t(i >> 3), 7, 255};
    }
    const Texture texture(pixels);
    const auto file = std::filesystem::temp_directory_path() / "lexaro-textures-test.pictures";
    texture.Save(file);

    auto mapped = Texture::Map(file);
    ASSERT_TRUE(mapped);
    for (int level = 0; level < 8; ++level) {
        EXPECT_EQ(mapped->Level(level).pixels, texture.Level(level).pixels) << level;
    }

    // Changing the texture doesn't change the file.
    mapped->Write(0, 0, Bitmap(1, 1, {1, 2, 3, 255}));
    EXPECT_EQ(Texture::Map(file)->Pixels().pixels, texture.Pixels().pixels);

    // On machines with larger pages of memory, levels begin within a page, as the last row does here.
    const std::unique_ptr<FILE, int (*)(FILE*)> opened(std::fopen(file.c_str(), "r"), std::fclose);
    const Pixels lastRow = Pixels::Map(fileno(opened.get()), 4096 + 32 * 70 * sizeof(Color32), 70);
    EXPECT_TRUE(std::ranges::equal(lastRow, std::span(texture.Pixels().Row(32), 70)));

    std::filesystem::resize_file(file, 8192);
    EXPECT_THROW(Texture::Map(file), FormatError);
    std::filesystem::remove(file);
    EXPECT_FALSE(Texture::Map(file));
}

TEST(Textures, CanBeReadFromGifAndBmpFiles) {
    constexpr std::string_view gif(
        "GIF89a\x0a\0\x0a\0\x91\0\0\xff\xff\xff\xff\0\0\0\0\xff\0\0\0!\xf9\x04\0\0\0\0\0,\0\0\0\0\x0a\0\x0a\0\0\x02\x16\x8c\x2d\x99"
        "\x87\x2a\x1c\xdc\x33\xa0\x02\x75\xec\x95\xfa\xa8\xde\x60\x8c\x04\x91\x4c\x01\0;",
        69);
    const Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, white{255, 255, 255, 255};

    const Bitmap cross = Bitmap::Decode(AsBytes(gif));
    EXPECT_EQ(std::vector(cross.Row(3), cross.Row(4)),
        (std::vector{red, red, red, white, white, white, white, blue, blue, blue}));
    EXPECT_EQ(std::vector(cross.Row(9), cross.Row(9) + 10),
        (std::vector{blue, blue, blue, blue, blue, red, red, red, red, red}));

    EXPECT_THROW(Bitmap::Decode(AsBytes(gif.substr(0, 50))), FormatError);
    std::string flat(gif);
    flat[8] = 0;  // the height
    EXPECT_THROW(Bitmap::Decode(AsBytes(flat)), FormatError);

    constexpr std::string_view bmp(
        "BM\x3e\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\x01\0\0\0\x02\0\0\0\x01\0\x18\0\0\0\0\0\x08\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"
        "\xff\0\0\0\0\0\xff\0",
        62);
    const Bitmap column = Bitmap::Decode(AsBytes(bmp));
    // The file begins with the lowest row.
    EXPECT_EQ(std::vector(column.pixels.begin(), column.pixels.end()), (std::vector{red, blue}));
    EXPECT_THROW(Bitmap::Decode(AsBytes(bmp.substr(0, 40))), FormatError);
}

// The file claims to hold a picture of 17 GB.
TEST(Textures, OversizedPicturesAreRefusedBeforeDecoding) {
    constexpr std::string_view jpeg(
        "\xff\xd8\xff\xc0\0\x11\x08\xff\xdc\xff\xdc\x03\x01\x22\0\x02\x11\x01\x03\x11\x01"
        "\xff\xda\0\x0c\x03\x01\0\x02\x11\x03\x11\0\x3f\0\0\0",
        37);
    try {
        Texture::Decode(jpeg);
        FAIL();
    } catch (const FormatError& refused) {
        EXPECT_EQ(std::string_view(refused.what()), "A picture of 65500 × 65500 pixels is too large");
    }
}

// Returns a JPEG file of 32 × 16 pixels whose left half is white. Its Exif data tell how the camera was
// held.
static std::string MakePhoto(int orientation, bool isProgressive = false) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &file, &size);
    jpeg.image_width = 32;
    jpeg.image_height = 16;
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    if (isProgressive) jpeg_simple_progression(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    const std::string note = std::string("Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0", 24) +
        char(orientation) + std::string(7, '\0');
    jpeg_write_marker(
        &jpeg, JPEG_APP0 + 1, reinterpret_cast<const JOCTET*>(note.data()), unsigned(note.size()));
    std::vector<JSAMPLE> row(32 * 3);
    std::fill_n(row.begin(), 16 * 3, 255);
    for (JSAMPROW line = row.data(); jpeg.next_scanline < 16;) jpeg_write_scanlines(&jpeg, &line, 1);
    jpeg_finish_compress(&jpeg);
    std::string photo(reinterpret_cast<char*>(file), size);
    jpeg_destroy_compress(&jpeg);
    free(file);
    return photo;
}

TEST(Textures, PhotosAreTurnedUprightByTheirExifData) {
    struct {
        int orientation;
        bool isOnItsSide;
        bool whiteComesFirst;  // from the left, or from the top
    } cases[] = {{1, false, true}, {2, false, false}, {3, false, false}, {4, false, true}, {5, true, true},
        {6, true, true}, {7, true, false}, {8, true, false}};
    for (auto& [orientation, isOnItsSide, whiteComesFirst] : cases) {
        const Bitmap upright = Bitmap::Decode(AsBytes(MakePhoto(orientation)));
        EXPECT_EQ(upright.width, isOnItsSide ? 16 : 32) << orientation;
        EXPECT_EQ(upright.Row(2)[2].r > 128, whiteComesFirst) << orientation;
    }

    const std::string photo = MakePhoto(1);
    EXPECT_EQ(Bitmap::Decode(AsBytes(photo), 4).width, 8);  // 4 pixels are enough for its shorter side
    // The end of the file is missing.
    EXPECT_THROW(Bitmap::Decode(AsBytes(std::string_view(photo).substr(0, photo.size() - 20))), FormatError);
}

// Each pass of a progressive JPEG takes as long as the whole picture, but an empty one needs only ten bytes.
// So a small file could keep the game busy for a long time.
TEST(Textures, ProgressiveJpegsWithTooManyPassesAreRefused) {
    std::string photo = MakePhoto(1, /*isProgressive=*/true);
    EXPECT_EQ(Bitmap::Decode(AsBytes(photo)).width, 32);

    const size_t last = photo.rfind("\xff\xda");
    const size_t end = photo.size() - 2;
    const std::string pass = photo.substr(last, end - last);
    for (int more = 0; more < 200; ++more) photo.insert(end, pass);
    EXPECT_THROW(Bitmap::Decode(AsBytes(photo)), FormatError);
}

TEST(Textures, ShrinkToTheMeanOfTheirPixels) {
    Bitmap pixels(8, 8, {0, 0, 0, 255});
    for (int y = 0; y < 8; ++y) std::fill_n(pixels.Row(y), 4, Color32{255, 255, 255, 255});
    EXPECT_EQ(pixels.Scaled(1, 1).pixels[0].r, 128);
    EXPECT_EQ(pixels.Scaled(2, 1).pixels[1].r, 0);

    Texture texture(pixels);
    EXPECT_EQ(texture.Level(9).width, 1);
    texture.Write(0, 0, Bitmap(4, 8, {0, 0, 0, 255}));
    EXPECT_EQ(texture.Level(3).pixels[0].r, 0);
}
