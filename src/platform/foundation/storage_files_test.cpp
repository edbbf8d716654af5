/*
 * Checks that encoded names stay single path components, and that deleting a folder spares what
 * links point to.
 */
#include "platform/foundation/storage_files.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "base/guid.h"
#include "platform/foundation/testing.h"

using namespace Kindrel;

TEST(StorageNames, NeverLeadOutOfTheirFolder) {
    EXPECT_EQ(EncodeFileName("a%b/c"), "a%25b%2Fc");
    // The explicit length keeps the null character, at which a plain literal would end.
    EXPECT_EQ(EncodeFileName(std::string_view("a\0", 2)), "a%00");
    EXPECT_EQ(EncodeFileName("Jäger.dat"), "Jäger.dat");
    EXPECT_EQ(EncodeFileName(".."), "%2E%2E");
}

TEST(StorageNames, DeletingAFolderDoesNotFollowLinks) {
    Testing::HeardLog log;
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    for (auto* file : {"a/b/one", "a/two", "three"}) ASSERT_TRUE(WriteFile(folder / file, Bytes{1}));

    std::filesystem::create_directory_symlink(folder / "a", folder / "link");
    DeleteDirectory(folder / "link");
    // Only the link is gone; the folder behind it still has its files.
    EXPECT_TRUE(std::filesystem::exists(folder / "a/two"));

    DeleteDirectory(folder);
    EXPECT_FALSE(std::filesystem::exists(folder));
    // Deleting what no longer exists counts as success, so the log must stay without warnings.
    DeleteDirectory(folder);
    EXPECT_TRUE(log.Messages(LogLevel::Warn).empty());
}
