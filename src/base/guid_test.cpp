/*
 * Checks that a Guid survives the way through text and through its mixed-endian form.
 */
#include "base/guid.h"

#include <gtest/gtest.h>

using namespace Base;

TEST(Guid, ReadsWhatItWrites) {
    auto guid = Guid::Parse("00112233-4455-6677-8899-aabbccddeeff");
    ASSERT_TRUE(guid);
    EXPECT_EQ(guid->ToString(), "00112233-4455-6677-8899-aabbccddeeff");
    // The first group, 00112233, is reversed to 33 22 11 00.
    EXPECT_EQ(guid->ToMixedEndian()[0], 0x33);
    EXPECT_EQ(Guid::FromMixedEndian(guid->ToMixedEndian()), *guid);
    EXPECT_NE(Guid::New(), Guid::New());
    EXPECT_EQ(Guid::Parse("00112233445566778899aabbccddeefg"), std::nullopt);
}
