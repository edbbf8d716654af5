/*
 * Checks the exact bytes that the writer makes, then reads them back with the same widths.
 */
#include "spare/bit_stream.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(BitStream, PacksLowestBitsFirst) {
    BitWriter writer;
    writer.Write(1, 8);
    writer.Write(0b10110, 5);
    writer.Write(0b1101, 4);
    // The low three bits of 1101 fill the second byte above 10110, and its top bit starts the
    // third.
    EXPECT_EQ(writer.Data(), (Bytes{1, 0b10110110, 0b1}));

    BitReader reader(writer.Data());
    EXPECT_EQ(reader.Read(8), 1u);
    EXPECT_EQ(reader.Read(5), 0b10110u);
    EXPECT_EQ(reader.Read(4), 0b1101u);
    // 17 of 24 bits are used, so only 7 are left.
    EXPECT_THROW(reader.Read(8), OutOfRange);
}
