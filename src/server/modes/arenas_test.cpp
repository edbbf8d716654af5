// Tests the rooms of arenas, and the leagues for which players win trophies there. In many of these tests,
// the server's clock was wrong and is corrected.
#include <gtest/gtest.h>

#include "metagame/api/records/progression.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/api/records/vanity.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/leagues.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/set_up_rules.h"
#include "rules/modes/word_find.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/core/database.h"
#include "server/core/testing.h"
#include "social/api/records/rating.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

struct ServerArenas : testing::Test {
    TestServer server;
    Client client{server};
    Client rival{server};

    ServerArenas() {
        SetUpRules("content/rules");
        ClockAt("12:10");
        server.Set("seed=3");
        for (auto* player : {&client, &rival}) {
            player->Register();
            player->ReachLevel(10);
        }
    }
    void ClockAt(std::string_view time) { server.Set(Concat("clock=2027-03-10T", time, ":00Z")); }

    static Ref<GameDetailDto> Begin(const Client& client) {
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::SIT_N_GO;
        request.SitAndGoTierId = 1;
        request.Locale = GameLocale::English_US;
        return client.Post<GameDetailDto>("hxgame", request);
    }
    // Plays a round in the open room: at least one word, and more until the score reaches `score`. It always
    // stays below `limit`. The clock of the player's device is ahead by `minutesAhead`. Returns the score.
    int Play(int minutesAhead = 0, int score = 1, int limit = INT_MAX) {
        return Play(client, minutesAhead, score, limit);
    }
    static int Play(const Client& client, int minutesAhead, int score, int limit = INT_MAX) {
        auto game = Begin(client);
        while (game->Players.at(0)->Score < score) {
            HxGameProgressManager rules(DeepCopy(game));
            rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
            auto word = Make<WordSubmitAction>();
            auto words = rules.Module<VadiRiveGameModule>().BestWords();
            std::erase_if(words, [&](auto& found) { return found.score >= limit - game->Players[0]->Score; });
            word->SelectedIndices = words.at(0).indices;
            word->Id = Guid::New().ToString();
            word->UserId = game->CurrentPlayerId;
            word->TurnDate = game->StartDate.AddMinutes(minutesAhead);
            ProcessEventsRequest turn;
            turn.Actions = {word};
            game = client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), turn);
        }
        return game->Players[0]->Score;
    }
    // The inbox entries with the prizes of rooms.
    std::vector<Ref<LexaroRewardInboxEntryModel>> Letters() { return Letters(client); }
    static std::vector<Ref<LexaroRewardInboxEntryModel>> Letters(const Client& client) {
        auto all = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards;
        std::erase_if(all, [](auto& letter) { return !letter->RewardId.View().starts_with("arena-"); });
        return all;
    }
    int Owned(const Text& key) {
        const auto line = client.Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.Get(key);
        return line ? line->Count : 0;
    }
};

}

TEST_F(ServerArenas, CorrectingAClockThatWasAheadSettlesItsRooms) {
    Play();
    for (const bool isSettled : {false, true}) {
        SCOPED_TRACE(isSettled ? "the prizes have come" : "the room is open");
        ClockAt(isSettled ? "13:10" : "12:30");  // the player's round is over
        if (isSettled) EXPECT_EQ(Letters().size(), 2u);

        // The clock was hours ahead.
        ClockAt("09:10");
        const auto letters = Letters();
        ASSERT_EQ(letters.size(), isSettled ? 2u : 1u);
        for (auto& letter : letters) {
            const Text room = ParseJson(letter->Metadata.View())["RoomId"].As<Text>();
            EXPECT_EQ(letter->RewardId, "arena-" + room);
            const auto standings = client.Post<TierWithLeaderboardResponse>(
                Concat("sitandgo/tiers/1/rooms/", room, "/tier_leaderboard"), TierWithLeaderboardRequest());
            ASSERT_TRUE(standings && standings->Tier->Entry) << room;
            EXPECT_EQ(standings->Tier->Entry->NumPlayerEntries, 1);
        }

        ClockAt("12:20");
        Play();
    }
    ClockAt("13:10");
    EXPECT_EQ(Letters().size(), 3u);
}

TEST_F(ServerArenas, BootingWithTheClockAheadClosesNoRoom) {
    Play();
    // The machine was just switched on, and its clock is ahead.
    server.Set("told=no&date=2027-03-10T13:10:00Z");
    EXPECT_TRUE(Letters().empty());
    server.Set("told=yes&date=2027-03-10T12:20:00Z");
    EXPECT_LT(client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries.at(0)->Status,
        SitAndGoStatus::Completed);
}

TEST_F(ServerArenas, ARoomIsListedUntilItsInboxEntryExpires) {
    Play();
    for (auto [time, count] : {std::pair("2027-03-10T13:10:00Z", 1), {"2027-04-20T13:10:00Z", 0}}) {
        server.Set(Concat("clock=", time));
        EXPECT_EQ(std::ranges::count_if(client.Get<SitAndGoTiersResponse>("sitandgo/tiers")->Tiers,
                      [](auto& tier) { return bool(tier->Entry); }),
            count)
            << time;
    }
}

// A player's word counts even if the clock of the player's device is wrong.
TEST_F(ServerArenas, AWordCountsEvenIfThePlayersClockIsWrong) {
    for (int minutesAhead : {10, -10}) Play(minutesAhead);
}

TEST_F(ServerArenas, AStarsBonusDoesNotEarnAnotherStar) {
    server.Set(R"(setting=score-config:{"ArenaConfig":{"StarsEarned":{"MaxScore":9,"UnitsPerStar":1}}})");
    const auto game = Begin(client);
    const int third = GetParcelOrFail<ThresholdRewardsDataParcel>(game->Data)->ScoreThresholds.at(2)->Score;
    // With two stars, the round gets a bonus that takes its score beyond the third star's threshold.
    Play(0, third * 4 / 5 + 1, third);
    ClockAt("13:10");
    EXPECT_GT(client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries.at(0)->Score, third);
    auto starsEarned = [&] {
        return client.Get<LexaroScoreResponse>(Concat("lexaro-score/", game->CurrentPlayerId))
            ->LexaroScore->Arena->StarsEarned->Score;
    };
    EXPECT_EQ(starsEarned(), 2);

    Server::Database(server.Folder() / "server.db").Run("UPDATE arena_games SET stars = NULL");
    EXPECT_EQ(starsEarned(), 3)
        << "Rounds from older programs have no number of stars, so their score decides, with its bonus";
}

TEST_F(ServerArenas, AnAbandonedRoundKeepsItsStarBonus) {
    const int score = Play(0, 200);
    ClockAt("13:10");
    const auto game =
        client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.at(0);
    EXPECT_TRUE(game->IsGameOver());
    EXPECT_GE(game->Players.at(0)->Score, int(score * 1.25));
    EXPECT_EQ(client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries.at(0)->Score,
        game->Players[0]->Score);
}

TEST_F(ServerArenas, ARoomsPrizesChangeOnceAllStarsAreEarned) {
    auto stars = [](const Client& player) {
        return GetParcelOrFail<ThresholdRewardsDataParcel>(Begin(player)->Data);
    };
    auto firstPrize = [&](const Client& player) {
        return stars(player)->RewardThresholds.at(0)->Rewards.at(0)->Amount;
    };

    const int third = stars(client)->ScoreThresholds.at(2)->Score;
    ASSERT_LT(Play(0, third * 4 / 5 + 1), third);
    ClockAt("12:20");
    // The round's time is over, and this request ends it.
    client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
    EXPECT_GT(client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries.at(0)->Score, third);
    EXPECT_EQ(firstPrize(client), 75) << "The bonus for two stars doesn't bring the third one";

    Play(0, third);
    EXPECT_EQ(firstPrize(client), 5);
    EXPECT_EQ(firstPrize(rival), 75);
    ClockAt("13:10");
    EXPECT_EQ(firstPrize(client), 75) << "This is another room";
}

TEST_F(ServerArenas, RoundsAreNotInTheMatchHistory) {
    Play();
    ClockAt("13:10");
    EXPECT_EQ(Letters().size(), 1u);
    EXPECT_TRUE(client.Post<HarbixGameHistory>("hxgame/history", LexaroGameListRequest())->Games.empty());
}

// Computer players take the free seats one after the other. The scores of those who are there don't change.
TEST_F(ServerArenas, ComputerPlayersFillARoomWhileItIsOpen) {
    Play();
    const Text room = client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries.at(0)->RoomId;
    std::map<int, int64_t> seen;
    for (auto [time, fewest, most] :
        {std::tuple("12:11", 1u, 5u), {"12:25", 6u, 14u}, {"12:58", 18u, 20u}, {"13:10", 20u, 20u}}) {
        SCOPED_TRACE(time);
        ClockAt(time);
        const auto entries = client
                                 .Post<TierWithLeaderboardResponse>(
                                     Concat("sitandgo/tiers/1/rooms/", room, "/tier_leaderboard"),
                                     TierWithLeaderboardRequest())
                                 ->Entries;
        EXPECT_GE(entries.size(), fewest);
        EXPECT_LE(entries.size(), most);
        EXPECT_TRUE(
            std::ranges::is_sorted(entries, std::greater(), [](auto& entry) { return entry->Score; }));
        std::map<int, int64_t> scores;
        for (auto& entry : entries) scores[entry->UserId] = entry->Score;
        for (auto& [player, score] : seen) EXPECT_EQ(scores[player], score) << player;
        seen = scores;
    }
}

TEST_F(ServerArenas, GoodPlayersMeetStrongerRivals) {
    // In the next room, each player meets rivals who suit the scores so far.
    const std::array rounds{Play(client, 0, 400), Play(rival, 0, 1)};
    std::array<int64_t, 2> median{};
    for (size_t i : {0, 1}) {
        ClockAt(i ? "14:10" : "13:10");
        const auto& player = i ? rival : client;
        Play(player, 0, 1);
        const Text room = player.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries.back()->RoomId;
        ClockAt(i ? "15:10" : "14:10");
        median[i] = player
                        .Post<TierWithLeaderboardResponse>(
                            Concat("sitandgo/tiers/1/rooms/", room, "/tier_leaderboard"),
                            TierWithLeaderboardRequest())
                        ->Entries.at(10)
                        ->Score;
    }
    EXPECT_GT(median[0], 3 * median[1]) << "after rounds of " << rounds[0] << " and " << rounds[1];
}

TEST_F(ServerArenas, ARemovedArenaRefundsItsEntryFee) {
    const int coins = Owned("Coins");
    const int tickets = Owned("Tickets");
    Play();
    EXPECT_NE(std::pair(Owned("Coins"), Owned("Tickets")), std::pair(coins, tickets));
    auto refund = [&] { return client.Post<RefundResponse>("hxgame/refund", Response())->Data; };
    EXPECT_FALSE(refund());
    // Arena 99 doesn't exist.
    Server::Database(server.Folder() / "server.db").Run("UPDATE arena_games SET room = '99-5'");
    EXPECT_TRUE(refund());
    EXPECT_FALSE(refund());
    EXPECT_EQ(std::pair(Owned("Coins"), Owned("Tickets")), std::pair(coins, tickets));
}

TEST_F(ServerArenas, ARoundWithoutWordsIsNotRefundedAfterAScoredOne) {
    Play();
    const int coins = Owned("Coins");
    const int tickets = Owned("Tickets");

    ASSERT_TRUE(Begin(client));
    ASSERT_NE(std::pair(Owned("Coins"), Owned("Tickets")), std::pair(coins, tickets));

    ClockAt("13:10");
    EXPECT_FALSE(client.Post<RefundResponse>("hxgame/refund", Response())->Data);
    const auto entries = client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries;
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_FALSE(entries[0]->RewardInboxId.Empty());
}

// The rival leaves a round that is a little behind. At the end, the bonus for its stars takes the rival into
// the lead.
TEST_F(ServerArenas, OnlyOnePlayerWinsTheFirstPrize) {
    static constexpr int AboveAllComputerPlayers = 450;
    const int score = Play(0, AboveAllComputerPlayers);
    ClockAt("12:30");
    // The time of the client's round is over, and this request ends it.
    client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
    Play(rival, 0, score + 1);

    ClockAt("13:10");
    int firsts = 0;
    for (auto* player : {&client, &rival}) {
        const auto letters = Letters(*player);
        ASSERT_EQ(letters.size(), 1u);
        firsts += int(std::ranges::count(
            letters[0]->Rewards, "PrizeBox.Silver", [](auto& line) { return line->CommodityKey; }));
    }
    EXPECT_EQ(firsts, 1);
}

TEST_F(ServerArenas, TheLastRoomsOfAWeekCountForItsLeague) {
    server.Set("clock=2027-03-14T23:10:00Z");
    ASSERT_TRUE(client.Get<LeagueProgressionDto>("leagues/status"));
    Play();
    auto rollOver = [&](std::string_view time) {
        server.Set(Concat("clock=2027-03-15T", time, "Z"));
        return client.Post<LeagueRolloverResponse>("leagues/rollover", Response());
    };
    EXPECT_FALSE(rollOver("00:05:59")) << "The last rooms of the week don't have their prizes yet";
    const auto ended = rollOver("00:06:00");
    ASSERT_TRUE(ended);
    EXPECT_GT(ended->Leaderboard->Status->Points, 0);
}

TEST_F(ServerArenas, LeagueWinnersMeetStrongerRivalsTheNextWeek) {
    static constexpr int MostInTheSecondLeague = 220;
    for (auto [player, won, areStrong] : {std::tuple(&client, 1500, true), {&rival, 50, false}}) {
        server.Set("clock=2027-03-14T22:30:00Z");
        ASSERT_TRUE(player->Get<LeagueProgressionDto>("leagues/status"));
        CommodityCreditRequest trophies;
        trophies.CommodityKey = "LexaroTrophies";
        trophies.Quantity = won;
        ASSERT_FALSE(player->Failure(HttpMethod::Post, "inventory/adjust", Server::Pack(trophies)));
        server.Set("clock=2027-03-15T00:30:00Z");
        ASSERT_TRUE(player->Post<LeagueRolloverResponse>("leagues/rollover", Response()));

        server.Set("clock=2027-03-21T23:00:00Z");
        const auto rivals =
            player->Get<LeagueLeaderboardResponse>("leagues/leaderboard")->Leaderboard->Entries;
        EXPECT_EQ(rivals.at(0)->Score > MostInTheSecondLeague, areStrong) << rivals[0]->Score;
        for (auto& entry : rivals) EXPECT_EQ(entry->Score % 5, 0) << "All prizes are multiples of five";
    }
}

TEST_F(ServerArenas, BootingWithTheClockAheadEndsNoLeague) {
    auto isRolledOver = [&] {
        return bool(client.Post<LeagueRolloverResponse>("leagues/rollover", Response()));
    };
    server.Set("clock=2027-03-14T22:30:00Z");
    ASSERT_TRUE(client.Get<LeagueProgressionDto>("leagues/status"));
    CommodityCreditRequest won;
    won.CommodityKey = "LexaroTrophies";
    won.Quantity = 60;
    ASSERT_FALSE(client.Failure(HttpMethod::Post, "inventory/adjust", Server::Pack(won)));

    server.Set("told=no&date=2027-03-15T00:30:00Z");
    EXPECT_FALSE(isRolledOver());
    server.Set("told=yes&date=2027-03-14T22:32:00Z");
    EXPECT_EQ(client.Get<LeagueProgressionDto>("leagues/status")->Points, 60);

    server.Set("clock=2027-03-15T00:30:00Z");
    EXPECT_TRUE(isRolledOver());
}
