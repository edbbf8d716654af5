// By what players are searched for, noted anew at each start.
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/guid.h"
#include "server/core/database.h"

using namespace Lexaro;

TEST(PartsOfNames, AreNotedThoughTheDiskHasDamagedTheirIndex) {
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
    const auto begin = bytes.begin() + (page - 1) * 4096, end = begin + 4096;
    const Bytes second{0x05, 0xf5, 0xe1, 0x01};
    int changes = 0;
    for (auto at = std::search(begin, end, second.begin(), second.end()); at != end;
        at = std::search(at, end, second.begin(), second.end())) {
        at[3] = 0, ++changes;
    }
    ASSERT_GT(changes, 0);
    ASSERT_TRUE(WriteFile(file, AsChars(bytes)));

    EXPECT_EQ(Server::Database(file).Run("SELECT rowid FROM names WHERE names MATCH '\"ann\"'").size(), 2u);
    std::filesystem::remove_all(folder);
}
