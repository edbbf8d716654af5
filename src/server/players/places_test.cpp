// Tests how players rank among all others. The server counts all players every few hours.
#include <gtest/gtest.h>

#include "platform/foundation/sqlite_file.h"
#include "server/core/testing.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/rating.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

TEST(Places, AreRecountedAfterSomeHours) {
    static constexpr int PacksForAPoint = 4;
    static constexpr int SecondsToCount = 25;  // more than the server needs for these players
    TestServer server;
    server.Set("clock=2024-01-31T12:00:00Z");
    SqliteFile database(server.Folder() / "server.db");
    std::vector<int> users;
    // Each new player has more packs than those before.
    auto addPlayer = [&] {
        users.push_back(Player(server).userId);
        for (size_t pack = 0; pack < users.size() * PacksForAPoint; ++pack) {
            database.Run("INSERT INTO card_packs (id, user, key, state) VALUES (?, ?, 'CardPack', 2)",
                {Text(Concat(users.size(), '-', pack)), users.back()});
        }
    };
    const Player viewer(server);
    auto placeOf = [&](int user) {
        return viewer.Get<LexaroScoreResponse>(Concat("lexaro-score/", user))
            ->LexaroScore->Collections->ThemedChests->Percentile;
    };

    // At first, nobody has more packs than the first player. Those who come later have more, but the server
    // hasn't counted them yet.
    addPlayer();
    EXPECT_EQ(placeOf(users[0]), 1);
    while (users.size() < 14) addPlayer();
    EXPECT_EQ(placeOf(users[0]), 1);

    // After some hours, the server starts a new count, and goes on with it while time goes by.
    server.Set("clock=2024-01-31T16:00:00Z");
    for (int second = 0; second < SecondsToCount; ++second) {
        placeOf(users[0]);
        server.Set(Concat("clock=2024-01-31T16:00:", second < 10 ? "0" : "", second, "Z"));
    }
    const int worst = placeOf(users[0]);
    const int middle = placeOf(users[6]);
    EXPECT_GT(worst, middle);
    EXPECT_GT(middle, 1);
    EXPECT_EQ(placeOf(users.back()), 1);
    // The best player loses a point, but nobody is ahead.
    database.Run("DELETE FROM card_packs WHERE id GLOB '14-[0-3]'");
    EXPECT_EQ(placeOf(users.back()), 1);
    EXPECT_EQ(database.Run("SELECT count(*) FROM place_counts WHERE next IS NULL")[0][0], Value(int64_t(1)));
}
