// Tests the index of all parts of names, by which players are searched for. The server makes it at each
// start.
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/guid.h"
#include "server/core/database.h"

using namespace Lexaro;

TEST(PartsOfNames, AreIndexedAlthoughTheAccountsIndexIsDamaged) {
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();
    std::filesystem::create_directories(folder);
    const auto file = folder / "server.db";
    int64_t page = 0;
    {
        Server::Database database(file);
        database.Run("INSERT INTO accounts (id, name) VALUES (100000000, 'annabel'), (100000001, 'hannah')");
        page = database.Run("SELECT rootpage FROM sqlite_schema WHERE name = 'accounts_in_outline'")[0][0]
                   .To<int64_t>();
    }
    // Damages the second account's id in the index from which the names are read.
    static constexpr int64_t PageSize = 4096;
    auto bytes = *ReadFile(file);
    const auto begin = bytes.begin() + (page - 1) * PageSize;
    const auto end = begin + PageSize;
    const Bytes secondId{0x05, 0xf5, 0xe1, 0x01};  // 100000001
    auto findId = [&] { return std::search(begin, end, secondId.begin(), secondId.end()); };
    ASSERT_NE(findId(), end);
    for (auto at = findId(); at != end; at = findId()) at[3] = 0;
    ASSERT_TRUE(WriteFile(file, AsChars(bytes)));

    EXPECT_EQ(Server::Database(file).Run("SELECT rowid FROM names WHERE names MATCH '\"ann\"'").size(), 2u);
    std::filesystem::remove_all(folder);
}
