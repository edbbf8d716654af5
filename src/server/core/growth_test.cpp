// Tests that a player's requests don't cost more when the server has many other players. The cost is counted
// in steps of SQLite's virtual machine, so a busy computer doesn't change it. growth_bench.cpp measures whole
// requests.
#include <gtest/gtest.h>
#include <sqlite3.h>

#include "server/games/game_store.h"
#include "server/social/chat.h"

using namespace Lexaro;
using Server::Database, Server::GameStore;

namespace {

constexpr int Idol = 11;
constexpr int Ann = 100'000'000;
constexpr int Ben = Ann + 1;

int64_t stepsTaken = 0;

// Counts the steps of each database that is opened from now on.
int CountSteps(sqlite3* opened, char**, const void*) {
    static constexpr int Unit = 10;
    auto count = [](void*) {
        stepsTaken += Unit;
        return 0;
    };
    sqlite3_progress_handler(opened, Unit, count, nullptr);
    return SQLITE_OK;
}

// While it exists, the steps of databases are counted.
struct StepCounter {
    StepCounter() { sqlite3_auto_extension(reinterpret_cast<void (*)()>(&CountSteps)); }
    ~StepCounter() { sqlite3_cancel_auto_extension(reinterpret_cast<void (*)()>(&CountSteps)); }
};

// Ann plays with Ben and with Idol, a computer player. Idol has many other matches.
struct TownOfFans {
    explicit TownOfFans(int others) {
        database.Run(
            "WITH n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) "
            "INSERT INTO seats (user, game_id) SELECT iif(side, ?, ? + i), 'other ' || i FROM n, (SELECT 0 AS side UNION SELECT 1)",
            {others, Idol, Ben});
        for (int player : {Ann, Ben}) {
            database.Run("INSERT INTO seats (user, game_id) VALUES (?, 'both')", {player});
        }
        for (int player : {Ann, Idol}) {
            database.Run("INSERT INTO seats (user, game_id) VALUES (?, 'with the computer')", {player});
        }
    }
    const StepCounter counter;
    Database database{":memory:"};
};

}

TEST(Growth, OtherPlayersMatchesDoNotSlowAPlayerDown) {
    auto isChatMember = [](Database& database) {
        return Server::IsChatMember(database, Ann, Concat("game-", Idol, "-", Ann));
    };
    struct Question {
        const char* name;
        bool (*ask)(Database& database);
    };
    const Question questions[] = {
        {"a peer", [](Database& database) { return GameStore(database).IsPeer(Ann, Ben); }},
        {"a computer player as a peer",
            [](Database& database) { return GameStore(database).IsPeer(Ann, Idol); }},
        {"a chat with a computer player", isChatMember},
    };
    TownOfFans small(10);
    TownOfFans large(10'000);
    for (auto& [name, ask] : questions) {
        auto countSteps = [&](TownOfFans& town) {
            const int64_t before = stepsTaken;
            EXPECT_TRUE(ask(town.database)) << name;
            return stepsTaken - before;
        };
        const int64_t steps = countSteps(small);
        EXPECT_LE(countSteps(large), 2 * steps + 100) << name;
    }
}
