/*
 * Checks the packed bytes against known values in both directions, then feeds the serializer
 * malformed text and data.
 */
#include "spare/tile_bag_file.h"

#include <gtest/gtest.h>

using namespace Lexaro;

TEST(TileBagFile, PacksLetterSetsAndRejectsInvalidText) {
    TilebagSerializer english(GameLocale::English_US);
    // Fields fill each byte from its lowest bit: 0x21 holds the entry count 1 in its low 5 bits
    // and the start of letter id 1 above them. The 26 bits take 4 bytes.
    EXPECT_EQ(english.ToBinary("a\t1\t9"), (Bytes{0x01, 0x21, 0x44, 0x02}));
    EXPECT_EQ(english.ToBinary(" \t0\t2\r\na\t1\t9"), (Bytes{0x01, 0x02, 0x80, 0x84, 0x48}));
    EXPECT_EQ(english.FromBinary(Bytes{0x01, 0x02, 0x80, 0x84, 0x48}), (LetterSet{{0, 2}, {1, 9}}));
    // The final line break in the second text makes an empty second line, which has no letter.
    for (auto text : {"", "a\t1\t9\n", "a\t1\t16", "a\t1", "a\t1\tx", "ñ\t1\t1"}) {
        EXPECT_THROW(english.ToBinary(text), FormatError) << text;
    }
}

TEST(TileBagFile, DamagedOrForeignDataIsRefused) {
    TilebagSerializer italian(GameLocale::Italian);
    EXPECT_THROW(italian.FromBinary(Bytes{0x01, 0x02, 0x80}), OutOfRange);  // cut off
    EXPECT_THROW(italian.FromBinary(Bytes{0x02, 0x21, 0x44, 0x02}), FormatError);  // another kind of file
    EXPECT_THROW(italian.FromBinary(TilebagSerializer(GameLocale::German).ToBinary("ö\t8\t1")), FormatError);
    EXPECT_THROW(italian.FromBinary(italian.ToBinary("a\t1\t1\na\t1\t1")), FormatError);
}
