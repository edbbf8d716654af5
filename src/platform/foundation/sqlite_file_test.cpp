/*
 * Checks the locking of transactions with two connections to one temporary file, and the order of
 * postponed work with a database in memory.
 */
#include "platform/foundation/sqlite_file.h"

#include <gtest/gtest.h>

#include "base/guid.h"

using namespace Kindrel;

TEST(SqliteFile, AChangeBlocksOtherWritersFromTheStart) {
    const auto path = std::filesystem::temp_directory_path() / Guid::New().Digits();
    {
        SqliteFile file(path);
        SqliteFile other(path);
        file.Run("CREATE TABLE purse (coins)");
        // Otherwise `other` would wait until it may write.
        other.Run("PRAGMA busy_timeout = 0");
        auto earn = [](SqliteFile& connection) { connection.Run("INSERT INTO purse VALUES (1)"); };

        SqliteFile::Transaction change(file);
        // Reading first is the critical case: a transaction that had begun as a mere reader would
        // let `other` write here.
        file.Run("SELECT * FROM purse");
        EXPECT_THROW(earn(other), IoError);
        earn(file);
        change.Commit();

        earn(other);
        EXPECT_EQ(file.Run("SELECT * FROM purse").size(), 2u);
    }
    // The connections are closed by now. The two suffixes belong to the files that SQLite keeps
    // beside a database in WAL mode.
    for (auto* suffix : {"", "-wal", "-shm"}) std::filesystem::remove(path.string() + suffix);
}

TEST(SqliteFile, WorkForLaterWaitsForTheOutermostCommit) {
    SqliteFile file(":memory:");
    std::string done;
    auto planWork = [&](char name) { SqliteFile::Transaction::AfterCommit([&done, name] { done += name; }); };
    planWork('a');
    EXPECT_EQ(done, "a");

    SqliteFile::Transaction change(file);
    planWork('b');
    {
        SqliteFile::Transaction undone(file);
        planWork('c');
    }
    {
        SqliteFile::Transaction part(file);
        // 'b' is waiting already, but it was planned before `part` began.
        EXPECT_FALSE(part.HasWorkAfterCommit());
        planWork('d');
        EXPECT_TRUE(part.HasWorkAfterCommit());
        part.Commit();
    }
    EXPECT_EQ(done, "a");
    change.Commit();
    // 'c' is missing because `undone` ended without Commit.
    EXPECT_EQ(done, "abd");
}
