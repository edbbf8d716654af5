/*
 * Checks the escapes for '%', '/', the null character and "..", and that other characters pass
 * unchanged.
 */
#include "platform/foundation/storage_names.h"

#include <gtest/gtest.h>

using namespace Kindrel;

TEST(StorageNames, NeverLeadElsewhere) {
    EXPECT_EQ(EncodeFileName("a%b/c"), "a%25b%2Fc");
    EXPECT_EQ(EncodeFileName(std::string_view("a\0", 2)), "a%00");
    EXPECT_EQ(EncodeFileName("Jäger.dat"), "Jäger.dat");
    EXPECT_EQ(EncodeFileName(".."), "%2E%2E");
}
