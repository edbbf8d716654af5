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
    auto bytes = *ReadFile(file);
    // Damages the second account's id in the index from which the names are read.
    const auto begin = bytes.begin() + (page - 1) * 4096;
    const auto end = begin + 4096;
    const Bytes secondId{0x05, 0xf5, 0xe1, 0x01};
    int changes = 0;
    for (auto at = std::search(begin, end, secondId.begin(), secondId.end()); at != end;
        at = std::search(at, end, secondId.begin(), secondId.end())) {
        at[3] = 0;
        ++changes;
    }
    ASSERT_GT(changes, 0);
    ASSERT_TRUE(WriteFile(file, AsChars(bytes)));

    EXPECT_EQ(Server::Database(file).Run("SELECT rowid FROM names WHERE names MATCH '\"ann\"'").size(), 2u);
    std::filesystem::remove_all(folder);
}
