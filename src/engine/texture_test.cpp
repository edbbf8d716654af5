#include "engine/texture.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Textures, KeepTheirColorsAsPngAndSayWhatIsBroken) {
    Texture texture;
    texture.UploadRaw(2, 2, std::string("\xff\0\0\xff" "\0\xff\0\x80" "\0\0\xff\xff" "\0\0\0\0", 16));  // top row first
    EXPECT_EQ(Color32(texture.GetPixel(1, 1)), (Color32{0, 255, 0, 128}));
    EXPECT_EQ(Color32(texture.GetPixel(0, 0)), (Color32{0, 0, 255, 255}));
    auto png = texture.EncodePng();
    EXPECT_EQ(Texture::Decode(png)->Pixels().pixels, texture.Pixels().pixels);

    EXPECT_THROW(Texture::Decode(AsChars(png).substr(0, png.size() / 2)), FormatError);
    EXPECT_THROW(Texture::Decode(std::string_view("\xff\xd8\xff\xe0 cut short")), FormatError);
    EXPECT_THROW(Texture::Decode(std::string_view("text")), FormatError);
    EXPECT_THROW(texture.UploadRaw(2, 2, std::string_view("short")), InvalidArgument);
}

// 17 GB, if it were believed.
TEST(Textures, AreMeasuredBeforeTheyTakeMemory) {
    constexpr std::string_view jpeg("\xff\xd8\xff\xc0\0\x11\x08\xff\xdc\xff\xdc\x03\x01\x22\0\x02\x11\x01\x03\x11\x01"
                                    "\xff\xda\0\x0c\x03\x01\0\x02\x11\x03\x11\0\x3f\0\0\0", 37);
    try {
        Texture::Decode(jpeg);
        FAIL();
    } catch (const FormatError& refused) {
        EXPECT_EQ(std::string_view(refused.what()), "A picture of 65500 × 65500 pixels is too large");
    }
}

TEST(Textures, ShrinkToTheMeanOfTheirPixels) {
    Bitmap pixels(8, 8, {0, 0, 0, 255});
    for (int y = 0; y < 8; ++y) std::fill_n(pixels.Row(y), 4, Color32{255, 255, 255, 255});
    EXPECT_EQ(pixels.Scaled(1, 1).pixels[0].r, 128);
    EXPECT_EQ(pixels.Scaled(2, 1).pixels[1].r, 0);
    Texture texture(pixels);
    EXPECT_EQ(texture.Level(9).width, 1);
    texture.SetPixels(0, 0, 4, 8, std::vector<Color32>(32, Color32{0, 0, 0, 255}));
    EXPECT_EQ(texture.Level(3).pixels[0].r, 0);
}
