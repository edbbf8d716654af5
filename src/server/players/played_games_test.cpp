// Tests what follows from a game for its players: ratings, prizes, quests, and the next matches.
#include <gtest/gtest.h>

#include "metagame/api/records/inventory.h"
#include "metagame/api/records/metagame_objects.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"
#include "server/core/content.h"
#include "server/core/database.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/games/testing.h"
#include "server/players/accounts.h"
#include "social/api/records/friends.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/invites.h"
#include "social/api/records/profile.h"
#include "social/api/records/rating.h"
#include "social/api/records/stat_keys.h"
#include "social/api/records/statistics.h"
#include "social/api/social_player_service.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

struct PlayedGames : PlayingTest {
    static void Block(const Client& client, int userId) {
        BlockListRequest block;
        block.BuddyId = userId;
        ASSERT_FALSE(client.Failure(HttpMethod::Post, "me/blocklist", Server::Pack(block)));
    }
    // Returns null if none is offered.
    static Ref<FriendsModuleUser> MatchOfTheDay(const Client& client) {
        FriendsModuleRequest list;
        list.Filter = FriendFilters::MATCH_OF_THEDAY;
        list.Take = 1;
        const auto offered = client.Post<FriendsModuleResponse>("me/friends", list)->Friends;
        return offered.empty() ? nullptr : offered[0];
    }
    static int Coins(const Client& client) {
        return client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")
            ->OwnedItems.At("Coins")
            ->Count;
    }
};

}

TEST_F(PlayedGames, ThreeWordsAgainstAFriendEarnCoinsAtTheEnd) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    ASSERT_FALSE(ann.Failure(HttpMethod::Post, Concat("me/favorites/", benId)));
    auto game = Begin(ann, {benId});
    const int before = Coins(ann);

    for (int words = 0; words < 3;) {
        const bool isAnn = game->CurrentPlayerId == annId;
        game = Play(isAnn ? ann : ben, game);
        ASSERT_TRUE(game);
        if (isAnn) ++words;
    }
    EXPECT_EQ(Coins(ann), before);

    // Ben resigns, so the action carries the id of Ann, the winner.
    auto over = Make<ResignAction>();
    over->UserId = annId;
    over->Id = Guid::New().ToString();
    ProcessEventsRequest end;
    end.Actions = {over};
    ASSERT_TRUE(Take(ben, *game, end));
    EXPECT_EQ(Coins(ann), before + 20);

    const int online = 12, practice = 8334174;
    for (auto [computer, prize] : {std::pair(online, 20), {practice, 0}}) {
        ASSERT_FALSE(ann.Failure(HttpMethod::Post, Concat("me/favorites/", computer)));
        game = Begin(ann, {computer});
        const int coins = Coins(ann);
        for (int word = 0; word < 3; ++word) game = Play(ann, game);
        ASSERT_TRUE(Post(ann, *game, computer, Make<ResignAction>()));  // its user is the winner
        EXPECT_EQ(Coins(ann), coins + prize) << computer;
    }
}

TEST_F(PlayedGames, TheResultShowsHowRatingsChanged) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    auto game = Begin(ann, {benId});

    while (!game->IsGameOver()) {
        game = Play(game->CurrentPlayerId == annId ? ann : ben, game);
        ASSERT_TRUE(game);
    }

    auto ratings = GetParcelOrFail<EloDataParcel>(game->Data);
    const int won = game->WinningPlayerId;
    const int lost = won == annId ? benId : annId;
    EXPECT_EQ(ratings->PostGamePlayersElo.Get(won), ratings->PreGamePlayersElo.Get(won) + 48)
        << "A victory between new players is worth 48 points";
    EXPECT_LT(ratings->PostGamePlayersElo.Get(lost), ratings->PreGamePlayersElo.Get(lost));

    const LexaroStats::Page page(Lexaro::GameMode::MODERN);
    const auto stats = (won == annId ? ann : ben)
                           .Get<ProfileResponse>(Concat("profile/get/", won))
                           ->Profile->Stats->UserStats;
    EXPECT_TRUE(stats.Contains(page.Named("Game.Average", "ScorePercentile")));
    // A single match isn't enough to rank the winner by the share of matches won.
    EXPECT_FALSE(stats.Contains(page.Named("WinRate", "Percentile")));
}

TEST_F(PlayedGames, AMoveOfFortyPointsEarnsATile) {
    Client ann(server);
    const int annId = ann.Register("Annabel")->Id;
    ann.ReachLevel(6);
    auto isEarned = [&] {
        MetagameInventoryRequest asked;
        asked.Keys = {"Tile.Woods.Walnut"};
        const auto answer =
            ann.Post<UserMetagameObjectsResponse>(Concat("inventory/metagame/", annId), asked);
        return answer->UserMetagameObjects.at(0)->Status == MetagameObjectStatus::PENDING_COMPLETION;
    };

    for (int best = 0; best < 40;) {
        EXPECT_FALSE(isEarned());
        auto game = Begin(ann);
        while (best < 40 && !game->IsGameOver()) {
            const int before = game->Player(annId)->Score;
            game = Play(ann, game);
            ASSERT_TRUE(game);
            best = game->Player(annId)->Score - before;
        }
    }
    EXPECT_TRUE(isEarned());
}

TEST_F(PlayedGames, RecordsAreDatedInTheServersTimeZone) {
    // The server runs in a time zone in which the next day has begun.
    server.Restart([] { setenv("TZ", "EAST-13", 1); });
    setenv("TZ", "UTC", 1);
    server.Set("clock=2027-03-10T12:00:00Z");
    Client ann(server);
    const int annId = ann.Register("Annabel")->Id;

    ASSERT_TRUE(Play(ann, Begin(ann)));

    const auto stats = ann.Get<ProfileResponse>(Concat("profile/get/", annId))->Profile->Stats->UserStats;
    const LexaroStats::Page page(Lexaro::GameMode::MODERN);
    EXPECT_EQ(LexaroStats::LastDatePlayed::GetDate(stats.Get(page.Day("Words.LargestScore"))),
        DateTime(2027, 3, 11));
}

TEST_F(PlayedGames, ARatingDecaysOnlyWhileNoModeIsPlayed) {
    Client ann(server);
    const int annId = ann.Register("Annabel")->Id;
    ASSERT_TRUE(Play(ann, Begin(ann, {11}, Lexaro::GameMode::BLITZ)));
    {
        Server::Database database(server.Folder() / "server.db");
        const auto profile = Server::FindProfile(database, annId);
        profile->Stats->UserStats.Set("TurnBased.TurnsTaken", 100);
        Server::SaveProfile(database, *profile);
    }
    auto isFading = [&](int userId) {
        return ann.Get<LexaroScoreResponse>(Concat("lexaro-score/", userId))->LexaroScore->Core->IsDecaying;
    };
    EXPECT_FALSE(isFading(annId));

    server.Set("clock=2027-03-14T12:00:00Z");
    EXPECT_TRUE(isFading(annId));
    EXPECT_FALSE(isFading(11)) << "The ratings of computer players don't fade";

    ASSERT_TRUE(Play(ann, Begin(ann, {11}, Lexaro::GameMode::BLITZ)));
    EXPECT_FALSE(isFading(annId));

    // A round in an arena counts, too.
    server.Set("clock=2027-03-18T12:00:00Z");
    EXPECT_TRUE(isFading(annId));
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO arena_games (game_id, user, room, entered) VALUES ('a round', ?, 'an arena', ?)",
            {annId, DateTime(2027, 3, 18).Ticks()});
    EXPECT_FALSE(isFading(annId));
}

TEST_F(PlayedGames, DecliningAGroupMatchLeavesTheRatingUnchanged) {
    Client ann(server);
    Client ben(server);
    Client cara(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    const int caraId = cara.Register("Caroline")->Id;
    auto game = Begin(ann, {benId, caraId});
    ASSERT_TRUE(game);

    game = Post(ben, *game, benId, Make<PlayerLeaveByRejectAction>());
    ASSERT_TRUE(game);
    while (!game->IsGameOver()) {
        game = Play(game->CurrentPlayerId == annId ? ann : cara, game);
        ASSERT_TRUE(game);
    }

    auto& rated = GetParcelOrFail<EloDataParcel>(game->Data)->PostGamePlayersElo;
    EXPECT_TRUE(rated.Contains(annId) && rated.Contains(caraId) && !rated.Contains(benId));
}

TEST_F(PlayedGames, AMatchIsOnlyRequestedUntilTheOpponentAnswers) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    for (auto mode : {::Lexaro::GameMode::CLASSIC, ::Lexaro::GameMode::EXPRESS}) {
        for (bool accepts : {true, false}) {
            SCOPED_TRACE(Concat(EnumName(mode), accepts));
            auto game = Play(ann, Begin(ann, {benId}, mode));
            ASSERT_TRUE(game);
            EXPECT_EQ(game->Status, GameStatus::Requested);
            game = accepts ? Post(ben, *game, benId, Make<AcceptGameAction>()) : Play(ben, game);
            ASSERT_TRUE(game);
            EXPECT_EQ(game->Status, GameStatus::Playing);
            EXPECT_EQ(game->CurrentPlayerId, accepts ? benId : annId);
        }
    }
}

TEST_F(PlayedGames, TheFirstChallengerAsksForARematch) {
    Client ann(server);
    ann.Register("Annabel");
    auto running = [&] {
        auto games = ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
        std::erase_if(games, [](auto& game) { return game->IsGameOver(); });
        return games;
    };
    auto playOut = [&](Ref<GameDetailDto> game) {
        while (game && !game->IsGameOver()) game = Play(ann, game);
        return game;
    };

    LexaroGameCreateRequest first;
    first.Locale = GameLocale::English_US;
    first.GameMode = Lexaro::GameMode::MODERN;
    first.StartContext = StartContext::FTUEForcedBotPlayGameV2;
    ASSERT_TRUE(playOut(ann.Post<GameDetailDto>("hxgame", first)));

    ASSERT_EQ(running().size(), 1u);
    const auto challenge = playOut(running()[0]);
    ASSERT_TRUE(challenge);

    ASSERT_EQ(running().size(), 1u);
    EXPECT_EQ(GetParcelOrFail<GameHeaderDataParcel>(running()[0]->Data)->LastGameId, challenge->GameId);
}

TEST_F(PlayedGames, ADeclinedMatchBringsNoPrize) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    Ref<GameDetailDto> game;
    // Ann's first word has to score enough for a prize box.
    for (int seed = 1; !game || game->Players[0]->Score < 50; ++seed) {
        server.Set(Concat("seed=", seed));
        game = Play(ann, Begin(ann, {benId}));
        ASSERT_TRUE(game);
    }

    game = Post(ben, *game, annId, Make<RejectGameAction>());
    ASSERT_TRUE(game);
    EXPECT_EQ(game->Status, GameStatus::Rejected);
    EXPECT_FALSE(ann.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")
            ->OwnedItems.Contains("PrizeBox.Wood"));
}

TEST_F(PlayedGames, TheMatchOfTheDayIsOfferedUntilOneIsPlayed) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    ben.Failure(HttpMethod::Post, "users/setDevice");  // marks Ben as online
    const int64_t day = DateTime(2027, 3, 10).Ticks() / TimeSpan::PerDay;
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO match_days (user, day, other) VALUES (?, ?, ?)", {annId, day, benId});
    ASSERT_TRUE(Begin(ann, {benId, 21}, Lexaro::GameMode::MODERN));
    EXPECT_TRUE(MatchOfTheDay(ann)) << "A group match with Ben doesn't count as the match of the day";
    auto prizes = [&] {
        const auto inbox = ann.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
        return std::ranges::count_if(inbox->UnclaimedRewards,
            [](auto& entry) { return entry->RewardId.View().starts_with("match-of-the-day-"); });
    };

    const struct {
        int words, loserId;
        Ref<ActionBase> end;
        bool counts;
    } matches[] = {
        {1, benId, Make<RejectGameAction>(), false},
        {0, annId, Make<ResignAction>(), false},
        {4, annId, Make<ResignAction>(), true},
    };
    for (auto& [words, loserId, end, counts] : matches) {
        auto game = Begin(ann, {benId}, {}, StartContext::MatchOfTheDay);
        for (int word = 0; word < words; ++word) {
            game = Play(game->CurrentPlayerId == annId ? ann : ben, game);
        }
        ASSERT_TRUE(game);
        auto& loser = loserId == annId ? ann : ben;
        const int winnerId = loserId == annId ? benId : annId;
        ASSERT_TRUE(Post(loser, *game, winnerId, end));
        EXPECT_EQ(MatchOfTheDay(ann) == nullptr, counts);
        EXPECT_EQ(prizes(), counts);
    }
}

// Game rooms have a match of the day, too. It is offered until one has counted.
TEST_F(PlayedGames, ARoomsMatchOfTheDayIsOfferedUntilOneIsPlayed) {
    Client ann(server);
    ann.Register("Annabel");
    ann.Failure(HttpMethod::Put, "game_room/night-owls/join", Server::Pack(GameRoomJoinRequest()));
    LexaroGameCreateRequest request;
    request.GameCreationFunnel = "MatchOfTheDay";
    request.Metadata.Set("GameRoomId", "night-owls");

    for (int words : {0, 4}) {
        auto game = ann.Post<GameDetailDto>("hxgame", request);
        for (int word = 0; word < words; ++word) game = Play(ann, game);
        ASSERT_TRUE(game);
        // Ann resigns, so the action carries the id of the winner.
        ASSERT_TRUE(Post(ann, *game, game->Players[1]->UserId, Make<ResignAction>()));
        const auto next =
            ann.Get<GameRoomResponse>("game_room/night-owls")->GameRoom->MatchOfTheDayExpirationTime;
        EXPECT_EQ(next.has_value(), words > 0);
    }
}

TEST_F(PlayedGames, EachMatchOfTheDayHasANewOpponentOfSimilarSkill) {
    Client ann(server);
    ann.Register("Annabel");
    int last = 0;
    for (int day = 10; day < 15; ++day) {
        server.Set(Concat("clock=2027-03-", day, "T12:00:00Z"));
        const auto match = MatchOfTheDay(ann);
        ASSERT_TRUE(match);
        const int rival = match->User->UserId;
        EXPECT_NE(rival, last);
        last = rival;
        const auto profile = ann.Get<ProfileResponse>(Concat("profile/get/", rival))->Profile;
        EXPECT_LT(profile->Stats->UserStats.Get("Elo"), 200) << match->User->Name;
        // This match is never finished, so its opponent isn't free on the following days.
        ASSERT_TRUE(Begin(ann, {}, Lexaro::GameMode::MODERN));
    }
}

TEST_F(PlayedGames, RandomMatchesLeaveOutTheOpponentOfTheDay) {
    Client ann(server);
    const int annId = ann.Register("Annabel")->Id;
    const int lena = 16;
    const int64_t day = DateTime(2027, 3, 10).Ticks() / TimeSpan::PerDay;
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO match_days (user, day, other) VALUES (?, ?, ?)", {annId, day, lena});
    ASSERT_TRUE(MatchOfTheDay(ann));

    // The server picks the opponents of these matches, and leaves out Lena.
    for (int running = 1; running <= 5; ++running) {
        ASSERT_TRUE(Begin(ann, {}, Lexaro::GameMode::MODERN));
        EXPECT_TRUE(MatchOfTheDay(ann)) << running;
    }
}

TEST_F(PlayedGames, ABlitzMatchResignedAtOnceCountsAsLost) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    for (auto [mode, counts] : {std::pair(::Lexaro::GameMode::CLASSIC, 0), {::Lexaro::GameMode::BLITZ, 1}}) {
        auto game = Begin(ann, {benId}, mode);
        ASSERT_TRUE(game);
        // Ann resigns, so the action carries the id of Ben, the winner.
        ASSERT_TRUE(Post(ann, *game, benId, Make<ResignAction>()));

        auto record = [&](const Client& of, int other) {
            return of.Get<ProfileResponse>(Concat("profile/get/", other))->Profile->HeadToHead;
        };
        EXPECT_EQ(record(ann, benId)->Losses, counts);
        EXPECT_EQ(record(ben, annId)->Wins, counts);
        auto finished = [](const Client& of, int id) {
            const auto profile = of.Get<ProfileResponse>(Concat("profile/get/", id))->Profile;
            return profile->Stats->UserStats.Get("GamesCompleted");
        };
        EXPECT_EQ(finished(ann, annId), 0) << "Whoever gives up has not finished the match.";
        EXPECT_EQ(finished(ben, benId), counts) << "Ben's quests count the match as finished.";
    }
}

TEST_F(PlayedGames, ChanceNeverPicksABlockedOpponent) {
    Client ann(server);
    ann.Register("Annabel");
    const auto& all = Server::Opponents();
    const auto strongest = *std::ranges::max_element(
        all, {}, [](auto& one) { return one->Identity == BotIdentity::ONLINE_NOW ? one->Level : 0; });
    for (auto& opponent : all) {
        if (opponent != strongest) Block(ann, opponent->UserId);
    }
    EXPECT_TRUE(Begin(ann, {-1})->Player(strongest->UserId))
        << "The only opponent left, although far above Ann's level";

    ann.Failure(HttpMethod::Put, "game_room/night-owls/join", Server::Pack(GameRoomJoinRequest()));
    Block(ann, 111);
    LexaroGameCreateRequest inRoom;
    inRoom.Metadata.Set("GameRoomId", "night-owls");
    EXPECT_TRUE(ann.Post<GameDetailDto>("hxgame", inRoom)->Player(112))
        << "The only player in the room whom Ann hasn't blocked";
}

TEST_F(PlayedGames, ABlockedPlayersNudgeIsSilentlyDropped) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    const std::string route = "hxgame/" + Play(ann, Begin(ann, {benId}))->GameId.Str();
    Block(ben, annId);

    server.Set("clock=2027-03-10T13:01:00Z");
    EXPECT_FALSE(ann.Failure(HttpMethod::Get, route + "/nudge"));
    const auto game = ben.Get<GameDetailDto>(route);
    EXPECT_FALSE(game->Player(annId)->LastNudgeDate);
    EXPECT_GT(game->NextNudgeDate, DateTime(2027, 3, 10, 14, 0, 0, 0, DateTimeKind::Utc))
        << "Ann must not notice that Ben gets none of her nudges";
}

TEST_F(PlayedGames, AnAbsentPlayerFindsTheNudgeOnReturning) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    const auto game = Play(ann, Begin(ann, {benId}));
    server.Set("clock=2027-03-10T13:01:00Z");
    ann.Failure(HttpMethod::Get, Concat("hxgame/", game->GameId, "/nudge"));

    LexaroGameListRequest known;
    known.ExistingGames.Set(game->GameId, game->Version);
    const auto news = ben.Post<HarbixGamesListResponse>("hxgame/list", known)->Games;
    ASSERT_EQ(news.size(), 1u);
    EXPECT_TRUE(news[0]->Player(annId)->LastNudgeDate);
}

TEST_F(PlayedGames, AFriendWhoLeftAGroupMatchIsSuggestedAgain) {
    Client ann(server);
    Client ben(server);
    ann.Register("Annabel");
    const int benId = ben.Register("Benedict")->Id;
    ASSERT_FALSE(ann.Failure(HttpMethod::Post, Concat("me/favorites/", benId)));
    auto isOffered = [&] {
        const auto offered =
            ann.Post<FriendsModuleResponse>("me/friends", *RecommendedOpponentsQuery().Request)->Friends;
        return std::ranges::count(offered, benId, [](auto& user) { return user->User->UserId; }) == 1;
    };
    EXPECT_TRUE(isOffered());

    const auto game = Begin(ann, {benId, 11});
    EXPECT_FALSE(isOffered());

    const bool isOnTurn = game->CurrentPlayerId == benId;
    const Ref<ActionBase> leave = isOnTurn ? Ref<ActionBase>(Make<PlayerLeaveByResignAction>())
                                           : Make<PlayerLeaveByResignOutOfTurnAction>();
    ASSERT_TRUE(Post(ben, *game, benId, leave));
    EXPECT_FALSE(ben.Get<GameDetailDto>(Concat("hxgame/", game->GameId, "/showgameresults")));
    EXPECT_TRUE(isOffered());
}

TEST_F(PlayedGames, AskingForResultsKeepsARunningMatchInTheList) {
    Client ann(server);
    Client ben(server);
    ann.Register("Annabel");
    const int benId = ben.Register("Benedict")->Id;
    const Text id = Play(ann, Begin(ann, {benId}))->GameId;
    EXPECT_TRUE(ann.Get<GameDetailDto>(Concat("hxgame/", id, "/showgameresults")));
    EXPECT_EQ(ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.size(), 1u);
}

TEST_F(PlayedGames, TheWeeklyBoardLeavesOutBlockedPlayers) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    Play(ann, Begin(ann, {benId}));
    auto standing = [](const Client& client) {
        return client.Get<SocialLeaderboardResponse>("socialleaderboard/current")->Main->Items.size();
    };
    EXPECT_EQ(standing(ann), 2u);

    Block(ben, annId);
    EXPECT_EQ(standing(ann), 1u);
    EXPECT_EQ(standing(ben), 1u);
}

// Ann has 1100 points. Her friends have 1001 to 1400, so 300 of them are better.
TEST_F(PlayedGames, TheWeeklyBoardNamesTheBestAndTheNearestPlayers) {
    static constexpr int Friends = 400;
    Client ann(server);
    const int annId = ann.Register("Annabel")->Id;
    {
        Server::Database database(server.Folder() / "server.db");
        const int64_t today = DateTime(2027, 3, 10, 0, 0, 0, 0, DateTimeKind::Utc).Ticks() / TimeSpan::PerDay;
        Server::Database::Change change(database);
        const auto profile = Server::FindProfile(database, annId);
        for (int i = 1; i <= Friends; ++i) {
            profile->UserId = annId + i;
            database.Run("INSERT INTO accounts (id) VALUES (?)", {profile->UserId});
            Server::SaveProfile(database, *profile);
            database.Run("INSERT INTO favorites VALUES (?, ?)", {annId, profile->UserId});
            database.Run("INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, ?)",
                {profile->UserId, today, 1000 + i});
        }
        database.Run("INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, 1100)", {annId, today});
        change.Keep();
    }

    const auto board = ann.Get<SocialLeaderboardResponse>("socialleaderboard/current")->Main->Items;
    const auto own =
        std::ranges::find_if(board, [&](auto& item) { return item->User && item->User->UserId == annId; });
    ASSERT_NE(own, board.end());
    EXPECT_EQ(std::ranges::count_if(board, [](auto& item) { return item->Score > 1100; }), Friends - 100)
        << "Clients count the better scores to tell Ann's rank";
    // The 100 best, and the 49 just above Ann.
    EXPECT_EQ(std::ranges::count_if(board.begin(), own, [](auto& item) { return bool(item->User); }), 149);
    EXPECT_TRUE(board.front()->User && board.back()->User);
    EXPECT_TRUE(std::ranges::is_sorted(board, std::greater(), [](auto& item) { return item->Score; }));
}

TEST_F(PlayedGames, AnOpponentsDeletedAccountEndsTheMatch) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    auto game = Play(ann, Play(ben, Play(ann, Begin(ann, {benId}))));
    ASSERT_EQ(game->CurrentPlayerId, benId);

    server.mayFail = true;
    Server::Database database(server.Folder() / "server.db");
    database.Run("UPDATE accounts SET profile = x'FF', brief = x'FF' WHERE id = ?", {benId});
    EXPECT_FALSE(ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str())->IsGameOver())
        << "A copy of the database may still have Ben's account";

    database.Run("DELETE FROM accounts WHERE id = ?", {benId});
    game = ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    ASSERT_TRUE(game);
    EXPECT_TRUE(game->IsGameOver());
    EXPECT_EQ(game->WinningPlayerId, annId);
}

TEST_F(PlayedGames, APlayersOwnMissingAccountEndsNoMatch) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    Play(ann, Begin(ann, {benId}));

    server.mayFail = true;
    Server::Database(server.Folder() / "server.db").Run("DELETE FROM accounts WHERE id = ?", {annId});

    const auto list = ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
    ASSERT_TRUE(list);
    ASSERT_EQ(list->Games.size(), 1u);
    EXPECT_FALSE(list->Games[0]->IsGameOver());
}

TEST_F(PlayedGames, TheListEndsInvitationsFromDeletedAccounts) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    ASSERT_EQ(Play(ben, Begin(ben, {annId}))->CurrentPlayerId, annId);

    Server::Database(server.Folder() / "server.db").Run("DELETE FROM accounts WHERE id = ?", {benId});
    const auto games = ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
    ASSERT_EQ(games.size(), 1u);
    EXPECT_TRUE(games[0]->IsGameOver());
    EXPECT_EQ(games[0]->WinningPlayerId, annId);
}

static Ref<LexaroTreeClimbAdventuresDto> AdventureOf(const Client& client) {
    return client.Get<LexaroTreeClimbAdventureResponse>("adventure")->Trees.at(0);
}

// Starts the next level with all hearts.
static Ref<GameDetailDto> BeginLevel(const Client& client) {
    AdventuresLivesResetRequest lives;
    lives.TreeKey = AdventureOf(client)->Key;
    client.Failure(HttpMethod::Post, "adventure/lives/reset", Server::Pack(lives));
    LexaroGameCreateRequest request;
    request.GameMode = Lexaro::GameMode::ADVENTURE;
    request.TreeClimbKey = lives.TreeKey;
    request.Locale = GameLocale::English_US;
    return client.Post<GameDetailDto>("hxgame", request);
}

static Ref<ActionBase> Victory() {
    auto won = Make<GameOverAction>();
    won->ResultingStatus = GameStatus::Won;
    won->Reason = GameOverReason::WINNING_CONDITIONS_REACHED;
    return won;
}

// Wins all levels of the first stage. Returns the game of the next level.
static Ref<GameDetailDto> WinFirstStage(const Client& client) {
    const int levels = AdventureOf(client)->FixedRewards.at(0)->Score;
    for (int level = 0; level < levels; ++level) {
        const auto game = BeginLevel(client);
        PlayingTest::Post(client, *game, game->CurrentPlayerId, Victory());
    }
    return BeginLevel(client);
}

// Expects the rewards of the stage in the inbox, each only once.
static void ExpectInInbox(const Client& client, const TreeClimbFixedRewardDto& stage) {
    OrderedMap<Text, int> waiting;
    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    for (auto& entry : inbox->UnclaimedRewards) {
        if (entry->Title != "ADVENTURES_INBOX_TITLE") continue;
        for (auto& line : entry->Rewards) waiting[line->CommodityKey] += line->Quantity;
    }
    for (auto& prize : stage.Rewards) {
        EXPECT_EQ(waiting.Get(prize->CommodityKey), prize->Quantity) << prize->CommodityKey.Str();
    }
}

TEST_F(PlayedGames, BootingWithTheClockAheadEndsNoAdventure) {
    server.Set("setting=developer-commands-enabled:true");
    Client ann(server);
    ann.Register("Annabel");
    ann.ReachLevel(12);
    const DateTime end = AdventureOf(ann)->EndDate;
    const auto game = BeginLevel(ann);
    ASSERT_TRUE(game);
    ASSERT_TRUE(Post(ann, *game, game->CurrentPlayerId, Victory()));

    // The machine was just switched on, and its clock is ahead until it gets the time from the network.
    server.Set("told=no&date=" + end.AddDays(2).Format("yyyy-MM-ddTHH:mm:ssZ"));
    AdventureOf(ann);
    server.Set("told=yes&date=2027-03-10T12:00:00Z");
    EXPECT_EQ(AdventureOf(ann)->CurrentLevel, 1);
}

TEST_F(PlayedGames, UnclaimedAdventurePrizesGoToTheInbox) {
    server.Set("setting=developer-commands-enabled:true");
    Client ann(server), ben(server);
    for (auto* player : {&ann, &ben}) {
        player->Register();
        player->ReachLevel(12);
    }
    const auto adventure = AdventureOf(ann);
    const auto level = WinFirstStage(ann);
    ASSERT_TRUE(level);
    ASSERT_TRUE(WinFirstStage(ben));
    auto comeAfterItsEnd = [&](const Client& player, int minutes) {
        server.Set("clock=" + adventure->EndDate.AddMinutes(minutes).Format("yyyy-MM-ddTHH:mm:ssZ"));
        AdventureOf(player);
    };

    comeAfterItsEnd(ann, 1);
    const auto won = Post(ann, *level, level->CurrentPlayerId, Victory());
    ASSERT_TRUE(won) << "A level that was being played at the end can still be won";
    // The prizes are sent once, even if the client asks twice.
    for (int visit = 0; visit < 2; ++visit) comeAfterItsEnd(ann, 2);
    ExpectInInbox(ann, *adventure->FixedRewards.at(0));
    comeAfterItsEnd(ben, 60);  // Ben has left his level unfinished.
    ExpectInInbox(ben, *adventure->FixedRewards.at(0));
}

// In the database of an older version, adventures lasted a week, and their keys had no date.
TEST_F(PlayedGames, AnAdventureFromAnOlderVersionLastsAsLongAsNewOnes) {
    auto setClock = [&](DateTime time) {
        server.Set(
            Concat("setting=developer-commands-enabled:true&clock=", time.Format("yyyy-MM-ddTHH:mm:ssZ")));
    };
    server.Set("setting=developer-commands-enabled:true");
    struct Traveller {
        Client client;
        Ref<GameDetailDto> game{};
        int week = 0;  // the number of the old adventure
    };
    Traveller early{Client(server)};
    Traveller late{Client(server)};
    Traveller absent{Client(server)};  // comes back when the adventure is over
    Traveller further{Client(server)};  // has begun the adventure of the following week, too
    const auto travellers = {&early, &late, &absent, &further};
    for (auto* traveller : travellers) {
        traveller->client.Register();
        traveller->client.ReachLevel(12);
        traveller->game = WinFirstStage(traveller->client);
        ASSERT_TRUE(traveller->game);
    }
    const auto adventure = AdventureOf(early.client);
    const auto& stage = *adventure->FixedRewards.at(0);
    auto weekOf = [](DateTime time) { return int((time - DateTime(2000, 1, 6)).TotalDays() / 7); };
    early.week = absent.week = further.week = weekOf(adventure->StartDate);
    late.week = weekOf(adventure->EndDate.AddHours(-1));

    // While the server is down, the database gets the form that it had in the old version.
    server.Restart([&] {
        Server::Database database(server.Folder() / "server.db");
        for (auto* traveller : travellers) {
            const Text key = Concat("adventure-", traveller->week);
            const auto game = Server::GameStore(database).Find(traveller->game->GameId);
            GetParcelOrFail<AdventureDataParcel>(game->Data)->TreeClimbKey = key;
            Server::GameStore(database).Save(*game);
            database.Run("UPDATE journeys SET key = ? WHERE user = ?", {key, game->CurrentPlayerId});
            if (traveller != &further) continue;
            database.Run("INSERT INTO journeys (user, key, state) VALUES (?, ?, x'')",
                {game->CurrentPlayerId, Concat("adventure-", traveller->week + 1)});
        }
        database.Run("ALTER TABLE journeys DROP COLUMN ends");
        for (auto* version : {"user_version", "application_id"}) {
            database.Run(Concat("PRAGMA ", version, " = 8").c_str());
        }
    });

    // Players who were in the middle of an adventure keep it, and can go on until the current one ends.
    setClock(adventure->EndDate.AddHours(-1));
    const auto events =
        ParseJson(AsChars(*ReadFile(Server::ContentFolder() / "server/adventures.json")), true)["Events"]
            .As<Value::List>();
    for (auto* traveller : {&early, &late}) {
        SCOPED_TRACE(traveller->week);
        const auto& [client, game, week] = *traveller;
        const auto own = AdventureOf(client);
        EXPECT_EQ(own->Name, events[size_t(week) % events.size()]["Name"].ToText());
        EXPECT_EQ(own->EndDate, adventure->EndDate);
        EXPECT_EQ(own->CurrentLevel, stage.Score);
        EXPECT_TRUE(Post(client, *game, game->CurrentPlayerId, Victory()));
        EXPECT_EQ(AdventureOf(client)->CurrentLevel, stage.Score + 1);
        EXPECT_TRUE(BeginLevel(client));
    }

    // Of two adventures, the player keeps the later one, and gets the prizes of the other.
    EXPECT_EQ(AdventureOf(further.client)->CurrentLevel, 0);
    ExpectInInbox(further.client, stage);

    // For half an hour after the end, players can still claim their prizes. Then these come to the inbox.
    setClock(adventure->EndDate.AddMinutes(10));
    EXPECT_EQ(AdventureOf(early.client)->CurrentLevel, 0);
    EXPECT_FALSE(early.client.Failure(
        HttpMethod::Post, Concat("adventure/adventure-", early.week, "/claim/", stage.Key)));
    setClock(adventure->EndDate.AddHours(1));
    for (auto* traveller : {&late, &absent}) {
        EXPECT_EQ(AdventureOf(traveller->client)->CurrentLevel, 0);
        ExpectInInbox(traveller->client, stage);
    }
}

TEST_F(PlayedGames, AnUnfinishedLevelIsPaidWhenItsAdventureEnds) {
    server.Set("setting=match-prizes-at-its-end:true");
    Client ann(server);
    ann.Register("Annabel");
    ann.ReachLevel(12);
    const DateTime end = AdventureOf(ann)->EndDate;
    auto game = BeginLevel(ann);
    ASSERT_TRUE(game);
    game = Play(ann, game);
    ASSERT_TRUE(game && !game->IsGameOver());
    auto stars = [&] {
        return ann.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")
            ->OwnedItems.At("Stars")
            ->Count;
    };
    auto listed = [&] {
        return ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.size();
    };
    const int before = stars();

    server.Set("told=no&date=" + end.AddHours(1).Format("yyyy-MM-ddTHH:mm:ssZ"));
    AdventureOf(ann);
    EXPECT_EQ(listed(), 1u) << "The clock may be ahead";

    server.Set("told=yes");
    AdventureOf(ann);
    EXPECT_GT(stars(), before);
    EXPECT_EQ(listed(), 0u);
    EXPECT_TRUE(Server::Database(server.Folder() / "server.db").Run("SELECT key FROM journeys").empty())
        << "A stage that is added later must not bring a prize for this adventure";
}

TEST_F(PlayedGames, GoodPlayersGetHarderGauntlets) {
    Client client(server);
    client.Register();
    client.ReachLevel(3);
    auto gauntlet = [&] { return client.Get<LexaroTreeClimbGauntletResponse>("gauntlet")->Trees.at(0); };
    auto firstBoard = [&] {
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::GAUNTLET;
        request.TreeClimbKey = gauntlet()->Key;
        request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        request.ExpectedEntryCost->CommodityKey = "Gems";
        return GetParcelOrFail<GauntletDataParcel>(client.Post<GameDetailDto>("hxgame", request)->Data)
            ->Boards.at(0);
    };

    EXPECT_FALSE(gauntlet()->PlayerSegment);
    Ref<GameDetailDto> game;
    for (int words = 0; words < 50; ++words) {
        if (!game || game->IsGameOver()) game = Begin(client);
        game = Play(client, game);
        ASSERT_TRUE(game);
    }
    // Some of these turns may have been passes, so a few more words can be missing.
    for (int i = 0; i < 20 && !gauntlet()->PlayerSegment; ++i) {
        if (game->IsGameOver()) game = Begin(client);
        game = Play(client, game);
    }

    ASSERT_TRUE(gauntlet()->PlayerSegment);
    EXPECT_GT(*gauntlet()->PlayerSegment, GauntletPlayerSegment::Medium);
    EXPECT_GT(firstBoard()->Difficulty, GauntletDifficulty::Easy);
}

TEST_F(PlayedGames, SettingTheClockBackDoesNotChargeTimeTwice) {
    server.Set("setting=blitz-player-seconds:259200");
    Client ann(server);
    Client ben(server);
    ann.Register("Annabel");
    const int benId = ben.Register("Benedict")->Id;
    auto game = Play(ann, Begin(ann, {benId}, ::Lexaro::GameMode::BLITZ));

    // Ben takes 22 of his 72 hours. Then the clock is set back by two hours.
    server.Set("clock=2027-03-11T10:00:00Z");
    game = Play(ben, game);
    server.Set("clock=2027-03-11T08:00:00Z");
    game = Play(ann, game);
    ASSERT_TRUE(game);
    const double hoursLeft = GetParcelOrFail<BlitzTimerDataParcel>(game->Data)->UserTimeLeft.At(benId) / 3600;
    EXPECT_NEAR(hoursLeft, 72 - 22, 0.01);
}

TEST_F(PlayedGames, BootingWithTheClockAheadEndsNoTimedMatch) {
    Client ann(server);
    Client ben(server);
    ann.Register("Annabel");
    const int benId = ben.Register("Benedict")->Id;
    const auto id = Begin(ann, {benId}, ::Lexaro::GameMode::BLITZ)->GameId;
    auto game = [&] { return ann.Get<GameDetailDto>("hxgame/" + id.Str()); };
    auto deadline = [&] {
        return GetParcelOrFail<BlitzTimerDataParcel>(game()->Data)->CurrentTurnExpiration;
    };
    const auto before = deadline();

    // The machine was just switched on, and its clock is an hour ahead. The server trusts it after three
    // minutes.
    server.Set("told=no&date=2027-03-10T13:00:00Z");
    EXPECT_FALSE(game()->IsGameOver());
    server.Set("clock=2027-03-10T12:04:00Z");
    EXPECT_FALSE(game()->IsGameOver());
    EXPECT_GT(deadline(), DateTime(2027, 3, 10, 13, 5)) << "Ann sees how much time she really has";

    // The machine gets the right time from the network. Four minutes have gone by.
    server.Set("told=yes&date=2027-03-10T12:04:00Z");
    EXPECT_FALSE(game()->IsGameOver());
    EXPECT_NEAR((*deadline() - *before).TotalMinutes(), 4, 0.1);

    server.Set("clock=2027-03-10T13:00:00Z");
    EXPECT_TRUE(game()->IsGameOver());
}

TEST_F(PlayedGames, CorrectingAClockThatWasAheadEndsNoTimedMatch) {
    Client ann(server);
    Client ben(server);
    ann.Register("Annabel");
    auto game = Play(ann, Begin(ann, {ben.Register("Benedict")->Id}, ::Lexaro::GameMode::BLITZ));

    server.Set("date=2027-03-10T14:00:00Z");
    game = Play(ben, game);
    server.Set("date=2027-03-10T12:03:00Z");
    game = Play(ann, game);

    EXPECT_FALSE(game->IsGameOver());
    EXPECT_LT(GetParcelOrFail<BlitzTimerDataParcel>(game->Data)->CurrentTurnExpiration,
        DateTime(2027, 3, 10, 12, 12));
}

TEST_F(PlayedGames, CorrectingAClockThatWasBehindEndsNoTimedMatch) {
    Client ann(server);
    Client ben(server);
    ann.Register("Annabel");
    const int benId = ben.Register("Benedict")->Id;
    server.Set("date=2027-03-10T07:00:00Z");
    const auto game = Begin(ann, {benId}, ::Lexaro::GameMode::BLITZ);

    server.Set("date=2027-03-10T12:00:00Z");
    const auto now = ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_FALSE(now->IsGameOver());
    EXPECT_GT(GetParcelOrFail<BlitzTimerDataParcel>(now->Data)->CurrentTurnExpiration,
        DateTime(2027, 3, 10, 12, 1));
}

TEST_F(PlayedGames, BootingWithTheClockBehindBringsNoQuestBack) {
    Client ann(server);
    ann.Register("Annabel");
    auto starter = [&]() -> Ref<ChallengeDto> {
        const auto list = ann.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) {
            if (quest->Label == "QUEST_STARTER") return quest;
        }
        return nullptr;
    };
    ASSERT_TRUE(starter());
    Server::Database(server.Folder() / "server.db").Run("UPDATE tallies SET count = 3");
    ASSERT_TRUE(starter()->IsComplete());
    ASSERT_FALSE(ann.Failure(HttpMethod::Put, Concat("challenges/", starter()->Id)));
    EXPECT_FALSE(starter());

    server.Set("told=no&date=2010-01-01T12:00:00Z");
    ASSERT_TRUE(Play(ann, Begin(ann)));
    server.Set("told=yes&date=2027-03-10T12:01:00Z");
    EXPECT_FALSE(starter());
}

TEST_F(PlayedGames, AWordCanBeChallengedAndAPlayerCanLoseOnTime) {
    Client ann(server);
    Client ben(server);
    const int annId = ann.Register("Annabel")->Id;
    const int benId = ben.Register("Benedict")->Id;
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.GameMode = Lexaro::GameMode::LEXARO_DOT_COM;
    auto other = Make<LexaroGameCreateOpponent>();
    other->OpponentUserId = benId;
    request.SetOpponents({other});

    request.Metadata = {{"TurnChallengeType", "Triple"}};
    EXPECT_FALSE(ann.Post<GameDetailDto>("hxgame", request));
    request.Metadata = {{"TurnChallengeType", "Double"}, {"OverTime", "OVERTIME_3_1"}};
    auto game = ann.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);

    auto take = [&](const Client& client, int userId, const Ref<ActionBase>& action) {
        action->UserId = userId;
        action->Id = Guid::New().ToString();
        ProcessEventsRequest turn;
        turn.Actions = {action};
        return client.Post<GameDetailDto>("hxgame/" + game->GameId.Str(), turn);
    };
    // Ann lays her whole rack as it is, and Ben challenges the word.
    auto& rack = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), annId)->Rack;
    auto bluff = Make<PlayTilesAction>();
    for (uint16_t square : {110, 111, 112, 113, 114, 115, 116}) {
        auto& tile = *bluff->Tiles.emplace_back(Make<TransferTile>());
        auto& letter = rack[size_t(square - 110)];
        tile.BoardIndex = square;
        tile.Flags = Tile::GetFlagForLetter(GameLocale::English_US, letter.View(), /*isBlank=*/false);
        if (letter == Text(" ")) {
            tile.Flags = Tile::GetFlagForLetter(GameLocale::English_US, "z", /*isBlank=*/true);
        }
    }
    game = take(ann, annId, bluff);
    ASSERT_TRUE(game);
    EXPECT_GT(game->Player(annId)->Score, 0);
    game = take(ben, benId, Make<ChallengeWordAction>());
    ASSERT_TRUE(game);
    EXPECT_TRUE(GetParcelOrFail<ClassicLexaroDataParcel>(game->Data)->BoardState->Tiles().empty());

    // Ann doesn't come back, and runs out of time.
    server.Set("clock=2027-03-10T12:02:00Z");
    ASSERT_TRUE(take(ben, benId, Make<PassTurnAction>()));
    server.Set("clock=2027-03-10T13:00:00Z");
    game = ben.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_EQ(game->WinningPlayerId, benId);
    EXPECT_EQ(game->GameOverReason, GameOverReason::RAN_OUT_OF_TIME);
}
