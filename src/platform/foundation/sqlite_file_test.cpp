#include "platform/foundation/sqlite_file.h"

#include <gtest/gtest.h>

#include "base/guid.h"

using namespace Kindrel;

TEST(SqliteFile, WhatReadsBeforeItWritesIsNotRefusedBecauseOfSomebodyElse) {
    const auto path = std::filesystem::temp_directory_path() / Guid::New().Digits();
    {
        SqliteFile file(path), other(path);
        file.Run("CREATE TABLE purse (coins)");
        other.Run("PRAGMA busy_timeout = 0");  // or it would wait for its turn
        auto earn = [](SqliteFile& by) { by.Run("INSERT INTO purse VALUES (1)"); };
        SqliteFile::Change change(file);
        file.Run("SELECT * FROM purse");
        EXPECT_THROW(earn(other), IoError);
        earn(file);
        change.Keep();
        earn(other);
        EXPECT_EQ(file.Run("SELECT * FROM purse").size(), 2u);
    }
    for (auto* end : {"", "-wal", "-shm"}) std::filesystem::remove(path.string() + end);
}
