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
#include "rules/modes/word_boosts.h"
#include "rules/play/api/records/boost_parcels.h"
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
#include "server/players/statistics.h"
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

// Helpers for tests that play through clients, and change the clock or the database where playing
// would take too long. They open server.db while the server is running, so the next request
// already works with the changed rows.
struct PlayedGames : PlayingTest {
    static constexpr int ComputerPlayer = 11;

    void SetClock(DateTime time) const { server.Set("clock=" + Format(time)); }
    // The machine is switched on. Its clock shows this date until the network tells the time.
    void BootWithClockAt(DateTime date) const { server.Set("told=no&date=" + Format(date)); }
    static std::string Format(DateTime time) { return time.Format("yyyy-MM-ddTHH:mm:ssZ"); }

    // If the request fails, ASSERT_FALSE leaves just this helper. The test is marked as failed,
    // but goes on.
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
    // Makes the rival the player's opponent of the day.
    void SetOpponentOfTheDay(const Player& player, int rivalId) const {
        // Whole days since the beginning of DateTime. The day is fixed, so the rival is set for 10
        // March 2027 and not for a date to which a test moves the clock later.
        const int64_t day = DateTime(2027, 3, 10).Ticks() / TimeSpan::PerDay;
        SqliteFile(server.Folder() / "server.db")
            .Run("INSERT INTO match_days (user, day, other) VALUES (?, ?, ?)", {player.userId, day, rivalId});
    }
};

}

// Three words against a friend are worth 20 coins. The first half shows that they are paid at the
// end of the match and not with the third word. The second half shows who counts as a friend.
TEST_F(PlayedGames, ThreeWordsAgainstAFriendEarnCoinsAtTheEnd) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    ASSERT_FALSE(ann.Failure(HttpMethod::Post, Concat("me/favorites/", ben.userId)));
    auto game = BeginMatch(ann, {ben.userId});
    const int coins = ann.OwnedCount("Coins");

    // Counts Ann's words alone. Ben's turns in between are needed to go on, but don't bring her
    // closer to the prize.
    for (int words = 0; words < 3;) {
        const bool isAnn = game->CurrentPlayerId == ann.userId;
        game = PlayBestWord(isAnn ? ann : ben, game);
        ASSERT_TRUE(game);
        if (isAnn) ++words;
    }
    EXPECT_EQ(ann.OwnedCount("Coins"), coins);
    // Ben gives up, so the match ends without another word of Ann's. What she gets now is for the
    // three words that she has played before.
    ASSERT_TRUE(Resign(ben, *game, ann.userId));
    EXPECT_EQ(ann.OwnedCount("Coins"), coins + 20);

    // "Play with friends" fills its list with strangers. They count as friends, too.
    const int online = 12, stranger = 13, practice = 8334174;
    // Both of these become favorites, but the stranger doesn't. So the table below can tell a
    // favorite from a player who is merely picked in "Play with friends".
    for (int favorite : {online, practice}) {
        ASSERT_FALSE(ann.Failure(HttpMethod::Post, Concat("me/favorites/", favorite)));
    }
    // A favorite pays even in a random match. The stranger pays just when the match was started as
    // one with a friend. The practice player pays nothing, although it is a favorite and the match
    // was started that way.
    for (auto [computer, context, prize] :
        {std::tuple(online, StartContext::Random, 20), {stranger, StartContext::Random, 0},
            {stranger, StartContext::PlayAFriend, 20}, {practice, StartContext::PlayAFriend, 0}}) {
        game = BeginMatch(ann, {computer}, {}, context);
        // Read after the match has begun, so the comparison covers what the match itself brings.
        const int before = ann.OwnedCount("Coins");
        for (int word = 0; word < 3; ++word) game = PlayBestWord(ann, game);
        // Ann gives up here and still gets her coins where a prize is due: it depends on her
        // words, not on a victory.
        ASSERT_TRUE(Resign(ann, *game, computer));
        EXPECT_EQ(ann.OwnedCount("Coins"), before + prize) << computer;
    }
}

// Whoever leaves a group match gets as many stars as their score at once, while the others have to
// wait for the end. When the match ends, the one who left must not be paid again.
TEST_F(PlayedGames, WhoLeavesAGroupMatchIsPaidAtOnce) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    const Player cara(server, "Caroline");
    auto game = BeginMatch(ann, {ben.userId, cara.userId});
    // One word each, in the order of the turns, so that Ann is on turn again and has points to be
    // paid for.
    for (auto* player : {&ann, &ben, &cara}) game = PlayBestWord(*player, game);
    ASSERT_EQ(game->CurrentPlayerId, ann.userId);
    const int score = game->Player(ann.userId)->Score;
    ASSERT_GT(score, 0);

    game = Post(ann, *game, ann.userId, Make<PlayerLeaveByResignAction>());
    EXPECT_EQ(ann.OwnedCount("Stars"), score);
    EXPECT_EQ(ben.OwnedCount("Stars"), 0) << "Ben plays on";

    // Cara would be alone after this, so the match is over.
    ASSERT_TRUE(Post(ben, *game, ben.userId, Make<PlayerLeaveByResignAction>())->IsGameOver());
    // The end of the match pays those who stayed. Ann's stars remain what they were when she left.
    EXPECT_EQ(ann.OwnedCount("Stars"), score);
    EXPECT_GT(cara.OwnedCount("Stars"), 0);
}

// Plays a whole match and reads both ratings from the parcel that comes with the finished game. It
// holds the ratings before and after, so the changes can be checked without asking for the
// profiles.
TEST_F(PlayedGames, TheResultShowsHowRatingsChanged) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    auto game = BeginMatch(ann, {ben.userId});

    while (!game->IsGameOver()) {
        game = PlayBestWord(game->CurrentPlayerId == ann.userId ? ann : ben, game);
        ASSERT_TRUE(game);
    }

    auto ratings = GetParcelOrFail<EloDataParcel>(game->Data);
    const int winnerId = game->WinningPlayerId;
    const int loserId = winnerId == ann.userId ? ben.userId : ann.userId;
    EXPECT_EQ(ratings->PostGamePlayersElo.Get(winnerId), ratings->PreGamePlayersElo.Get(winnerId) + 48)
        << "A victory between new players is worth 48 points";
    // For the loser, just the direction is checked. The exact number of lost points is left open.
    EXPECT_LT(ratings->PostGamePlayersElo.Get(loserId), ratings->PreGamePlayersElo.Get(loserId));

    const LexaroStats::Page page(Lexaro::GameMode::MODERN);
    // The winner asks for their own profile, so the right client has to be chosen first.
    const auto stats = (winnerId == ann.userId ? ann : ben)
                           .Get<ProfileResponse>(Concat("profile/get/", winnerId))
                           ->Profile->Stats->UserStats;
    EXPECT_TRUE(stats.Contains(page.NamedKey("Game.Average", "ScorePercentile")));
    // A single match isn't enough to rank the winner by the share of matches won.
    EXPECT_FALSE(stats.Contains(page.NamedKey("WinRate", "Percentile")));
}

// The winner gains 72 points and the three others lose 24 each. As 72 - 3 * 24 = 0, the match adds
// no points to the ratings as a whole.
TEST_F(PlayedGames, AmongFourPlayersAWinIsWorthThreeLosses) {
    std::map<int, Player> players;
    for (auto* name : {"Annabel", "Benedict", "Caroline", "Dominic"}) {
        const Player player(server, name);
        players.emplace(player.userId, player);
    }
    std::vector<int> ids;
    for (auto& [id, player] : players) ids.push_back(id);
    auto game = BeginMatch(players.at(ids[0]), {ids[1], ids[2], ids[3]});
    while (game && !game->IsGameOver()) game = PlayBestWord(players.at(game->CurrentPlayerId), game);
    // PlayBestWord gives null if a word is refused. The loop stops at null as well as at the end
    // of the match, and this line tells the two apart.
    ASSERT_TRUE(game);

    const auto ratings = GetParcelOrFail<EloDataParcel>(game->Data);
    for (int id : ids) {
        const int change = ratings->PostGamePlayersElo.Get(id) - ratings->PreGamePlayersElo.Get(id);
        EXPECT_EQ(change, id == game->WinningPlayerId ? 72 : -24);
    }
}

// A computer player whose stored rating has dropped 300 points below its first one is shown with
// the first one again. A rating 20 points above it is shown as it is.
TEST_F(PlayedGames, ComputerPlayersGetTheirFirstRatingBack) {
    const Player ann(server, "Annabel");
    auto rating = [&] {
        return ann.Get<ProfileResponse>(Concat("profile/get/", ComputerPlayer))
            ->Profile->Stats->UserStats.Get(Server::EloKey);
    };
    // Has to be read before anything is stored for this player, because both expected values are
    // derived from it.
    const int first = rating();
    for (auto [stored, shown] : {std::pair(first - 300, first), {first + 20, first + 20}}) {
        ProfileStatsDTO stats;
        stats.UserStats.Set(Server::EloKey, stored);
        // Replaces all stored statistics of this player by a set that has nothing but the rating.
        // The next request for the profile has to work with that.
        Server::Database(server.Folder() / "server.db")
            .Run(
                "INSERT OR REPLACE INTO opponent_stats VALUES (?, ?)", {ComputerPlayer, Server::Pack(stats)});
        EXPECT_EQ(rating(), shown);
    }
}

// The tile is earned by a single word of 40 points, not by 40 points in total. Ann plays as many
// matches as it takes, and the tile is checked before each of them and after the word.
TEST_F(PlayedGames, AMoveOfFortyPointsEarnsATile) {
    const Player ann(server, "Annabel");
    ann.ReachLevel(6);
    auto isEarned = [&] {
        MetagameInventoryRequest request;
        request.Keys = {"Tile.Woods.Walnut"};
        const auto answer =
            ann.Post<UserMetagameObjectsResponse>(Concat("inventory/metagame/", ann.userId), request);
        return answer->UserMetagameObjects.at(0)->Status == MetagameObjectStatus::PENDING_COMPLETION;
    };

    // Ann plays until a word has scored enough.
    for (int wordScore = 0; wordScore < 40;) {
        // Runs before each new match, so words of less than 40 points in the earlier matches must
        // not have earned the tile.
        EXPECT_FALSE(isEarned());
        auto game = BeginMatch(ann);
        while (wordScore < 40 && !game->IsGameOver()) {
            // The game tells the total score. The score of the word is the difference: from 65 to
            // 107 points, it is 42, and the loops end.
            const int before = game->Player(ann.userId)->Score;
            game = PlayBestWord(ann, game);
            ASSERT_TRUE(game);
            wordScore = game->Player(ann.userId)->Score - before;
        }
    }
    EXPECT_TRUE(isEarned());
}

// At noon in UTC on 10 March, it is 1 o'clock on 11 March where the server is. A record that is
// set at this time must have the later date.
TEST_F(PlayedGames, RecordsAreDatedInTheServersTimeZone) {
    // The server runs in a time zone in which the next day has begun.
    server.Restart([] { setenv("TZ", "EAST-13", 1); });
    // The test itself goes back to UTC. This comes after the restart, so that the server keeps the
    // other zone.
    setenv("TZ", "UTC", 1);
    server.Set("clock=2027-03-10T12:00:00Z");
    const Player ann(server, "Annabel");

    ASSERT_TRUE(PlayBestWord(ann, BeginMatch(ann)));

    const auto stats =
        ann.Get<ProfileResponse>(Concat("profile/get/", ann.userId))->Profile->Stats->UserStats;
    const LexaroStats::Page page(Lexaro::GameMode::MODERN);
    EXPECT_EQ(LexaroStats::LastDatePlayed::GetDate(stats.Get(page.DayKey("Words.LargestScore"))),
        DateTime(2027, 3, 11));
}

// After some days without a word, a rating begins to fade. A word in Blitz stops this just as well
// as one in another mode, and so does a round in an arena.
TEST_F(PlayedGames, ARatingDecaysOnlyWhileNoModeIsPlayed) {
    const Player ann(server, "Annabel");
    // Gives Ann a recent word, so that she isn't fading at first.
    ASSERT_TRUE(PlayBestWord(ann, BeginMatch(ann, {ComputerPlayer}, Lexaro::GameMode::BLITZ)));
    {
        Server::Database database(server.Folder() / "server.db");
        const auto profile = Server::FindProfile(database, ann.userId);
        // Writes 100 turns into the profile, instead of playing them. The block ends before the
        // next request, which closes this connection to the database.
        profile->Stats->UserStats.Set("TurnBased.TurnsTaken", 100);
        Server::SaveProfile(database, *profile);
    }
    auto isFading = [&](int userId) {
        return ann.Get<LexaroScoreResponse>(Concat("lexaro-score/", userId))->LexaroScore->Core->IsDecaying;
    };
    EXPECT_FALSE(isFading(ann.userId));

    // Four days after the last word.
    server.Set("clock=2027-03-14T12:00:00Z");
    EXPECT_TRUE(isFading(ann.userId));
    EXPECT_FALSE(isFading(ComputerPlayer)) << "The ratings of computer players don't fade";

    ASSERT_TRUE(PlayBestWord(ann, BeginMatch(ann, {ComputerPlayer}, Lexaro::GameMode::BLITZ)));
    EXPECT_FALSE(isFading(ann.userId));

    // A round in an arena counts, too.
    server.Set("clock=2027-03-18T12:00:00Z");
    EXPECT_TRUE(isFading(ann.userId));
    // A row for a round that was entered on this day is enough. No word is played in it, so the
    // rating stops fading because of the arena alone.
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO arena_games (game_id, user, room, entered) VALUES ('a round', ?, 'an arena', ?)",
            {ann.userId, DateTime(2027, 3, 18).Ticks()});
    EXPECT_FALSE(isFading(ann.userId));
}

// Ann plays on 10 March, and both look at her rating when the next day has begun. She gets the
// time of her word. Ben gets a time that isn't before the new day, so he can't tell from it when
// she played.
TEST_F(PlayedGames, ARatingTellsOnlyItsOwnerWhenTheLastWordWasPlayed) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    ASSERT_TRUE(PlayBestWord(ann, BeginMatch(ann, {ben.userId})));
    const DateTime nextDay(2027, 3, 11);
    // Without this step, the time of the word and the present would be on the same day, and the
    // two answers couldn't be told apart.
    SetClock(nextDay);
    for (auto* viewer : {&ann, &ben}) {
        const auto rating = viewer->Get<LexaroScoreResponse>(Concat("lexaro-score/", ann.userId));
        EXPECT_EQ(rating->LexaroScore->LastUpdate < nextDay, viewer == &ann);
    }
}

// Ben declines a match for three, and the other two play it to its end. Their ratings change as in
// a match for two, and Ben isn't in the ratings at all.
TEST_F(PlayedGames, DecliningAGroupMatchLeavesTheRatingUnchanged) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    const Player cara(server, "Caroline");
    auto game = BeginMatch(ann, {ben.userId, cara.userId});
    ASSERT_TRUE(game);

    // Unlike the rejection of a match for two, this ends nothing. The match goes on without Ben.
    game = Post(ben, *game, ben.userId, Make<PlayerLeaveByRejectAction>());
    ASSERT_TRUE(game);
    while (!game->IsGameOver()) {
        game = PlayBestWord(game->CurrentPlayerId == ann.userId ? ann : cara, game);
        ASSERT_TRUE(game);
    }

    auto& ratings = GetParcelOrFail<EloDataParcel>(game->Data)->PostGamePlayersElo;
    // New players begin at 0, so the rating after the first match is also the change.
    EXPECT_EQ(ratings.Get(game->WinningPlayerId), 48) << "This was a match for two";
    EXPECT_TRUE(ratings.Contains(ann.userId) && ratings.Contains(cara.userId));
    EXPECT_FALSE(ratings.Contains(ben.userId));
}

// After Ann's first word, the match is a mere request. Ben can accept it with an action of its
// own, or by simply playing a word. Both must work in both modes.
TEST_F(PlayedGames, AMatchIsOnlyRequestedUntilTheOpponentAnswers) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    for (auto mode : {::Lexaro::GameMode::CLASSIC, ::Lexaro::GameMode::EXPRESS}) {
        for (bool accepts : {true, false}) {
            SCOPED_TRACE(Concat(EnumName(mode), accepts));
            auto game = PlayBestWord(ann, BeginMatch(ann, {ben.userId}, mode));
            ASSERT_TRUE(game);
            EXPECT_EQ(game->Status, GameStatus::Requested);
            game = accepts ? Post(ben, *game, ben.userId, Make<AcceptGameAction>()) : PlayBestWord(ben, game);
            ASSERT_TRUE(game);
            EXPECT_EQ(game->Status, GameStatus::Playing);
            // Accepting doesn't use up the turn, so Ben still has to play. His word is a turn,
            // after which Ann is next.
            EXPECT_EQ(game->CurrentPlayerId, accepts ? ben.userId : ann.userId);
        }
    }
}

// When Ann has finished her first match, somebody challenges her without her doing. When that
// match is over as well, the challenger asks for another one. The test follows this chain by the
// list of running matches.
TEST_F(PlayedGames, TheFirstChallengerAsksForARematch) {
    const Player ann(server, "Annabel");
    auto runningGames = [&] {
        auto games = ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
        // The list has finished matches, too. They must not be taken for a new challenge.
        std::erase_if(games, [](auto& game) { return game->IsGameOver(); });
        return games;
    };
    auto playOut = [&](Ref<GameDetailDto> game) {
        while (game && !game->IsGameOver()) game = PlayBestWord(ann, game);
        return game;
    };

    LexaroGameCreateRequest first;
    first.Locale = GameLocale::English_US;
    first.GameMode = Lexaro::GameMode::MODERN;
    // This context marks the match as the very first one. Ann starts no other match in this test:
    // the later ones come from the server.
    first.StartContext = StartContext::FTUEForcedBotPlayGameV2;
    ASSERT_TRUE(playOut(ann.Post<GameDetailDto>("hxgame", first)));

    ASSERT_EQ(runningGames().size(), 1u);
    const auto challenge = playOut(runningGames()[0]);
    ASSERT_TRUE(challenge);

    ASSERT_EQ(runningGames().size(), 1u);
    // The new match names the finished one as its predecessor, which makes it a rematch and not
    // just another challenge.
    EXPECT_EQ(GetParcelOrFail<GameHeaderDataParcel>(runningGames()[0]->Data)->LastGameId, challenge->GameId);
}

// Ann's word would be good enough for a prize box, but Ben declines the match, so she must not get
// one.
TEST_F(PlayedGames, ADeclinedMatchBringsNoPrize) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    Ref<GameDetailDto> game;
    // Ann's first word has to score enough for a prize box.
    for (int seed = 1; !game || game->Players[0]->Score < 50; ++seed) {
        // Another seed brings other letters. The loop begins a new match with each seed until the
        // first word has at least 50 points. A lower score would prove nothing, as no box would be
        // due anyway.
        server.Set(Concat("seed=", seed));
        game = PlayBestWord(ann, BeginMatch(ann, {ben.userId}));
        ASSERT_TRUE(game);
    }

    game = Post(ben, *game, ann.userId, Make<RejectGameAction>());
    ASSERT_TRUE(game);
    EXPECT_EQ(game->Status, GameStatus::Rejected);
    EXPECT_EQ(ann.OwnedCount("PrizeBox.Wood"), 0);
}

// The offer remains until a match with this opponent has counted. Then it disappears, and there is
// exactly one prize in the inbox.
TEST_F(PlayedGames, TheMatchOfTheDayIsOfferedUntilOneIsPlayed) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    ben.Send(HttpMethod::Post, "users/setDevice");  // marks Ben as online
    SetOpponentOfTheDay(ann, ben.userId);
    ASSERT_TRUE(BeginMatch(ann, {ben.userId, 21}, Lexaro::GameMode::MODERN));
    EXPECT_TRUE(MatchOfTheDay(ann)) << "A group match with Ben doesn't count as the match of the day";
    auto countPrizes = [&] {
        // Prizes are recognized by the beginning of their id, because the inbox may have other
        // rewards as well.
        const auto inbox = ann.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
        return std::ranges::count_if(inbox->UnclaimedRewards,
            [](auto& entry) { return entry->RewardId.View().starts_with("match-of-the-day-"); });
    };

    // A match that is declined after one word doesn't count, and neither does one that is given up
    // before the first word. Four words, so two of each player, are enough. This case has to come
    // last, as the offer is gone after it.
    const struct {
        int words;
        const Player &loser, &winner;
        Ref<ActionBase> end;
        bool counts;
    } matches[] = {
        {1, ben, ann, Make<RejectGameAction>(), false},
        {0, ann, ben, Make<ResignAction>(), false},
        {4, ann, ben, Make<ResignAction>(), true},
    };
    for (auto& [words, loser, winner, end, counts] : matches) {
        // The context tells the server that the match was begun from the offer.
        auto game = BeginMatch(ann, {ben.userId}, {}, StartContext::MatchOfTheDay);
        for (int word = 0; word < words; ++word) {
            game = PlayBestWord(game->CurrentPlayerId == ann.userId ? ann : ben, game);
        }
        ASSERT_TRUE(game);
        // Ann is the loser of the match that counts, so the prize doesn't depend on a victory.
        ASSERT_TRUE(Post(loser, *game, winner.userId, end));
        EXPECT_EQ(MatchOfTheDay(ann) == nullptr, counts);
        // Compares a number with a bool: no prize before a match has counted, and exactly one
        // afterwards.
        EXPECT_EQ(countPrizes(), counts);
    }
}

// Game rooms have a match of the day, too. It is offered until one has counted.
TEST_F(PlayedGames, ARoomsMatchOfTheDayIsOfferedUntilOneIsPlayed) {
    const Player ann(server, "Annabel");
    ann.Send(HttpMethod::Put, "game_room/night-owls/join", Server::Pack(GameRoomJoinRequest()));
    LexaroGameCreateRequest request;
    // In a room, the match of the day is marked by this text and by the id of the room. The
    // request names no opponent, so the server picks one.
    request.GameCreationFunnel = "MatchOfTheDay";
    request.Metadata.Set("GameRoomId", "night-owls");

    for (int words : {0, 4}) {
        auto game = ann.Post<GameDetailDto>("hxgame", request);
        for (int word = 0; word < words; ++word) game = PlayBestWord(ann, game);
        ASSERT_TRUE(game);
        // The second player is the opponent whom the server picked. Ann gives up both matches, the
        // first one without a word.
        ASSERT_TRUE(Resign(ann, *game, game->Players[1]->UserId));
        const auto next =
            ann.Get<GameRoomResponse>("game_room/night-owls")->GameRoom->MatchOfTheDayExpirationTime;
        // The room tells a time for the next match of the day just when the present one is used
        // up. So a missing time means that it is still on offer.
        EXPECT_EQ(next.has_value(), words > 0);
    }
}

// Looks at the offers of five days in a row. The opponent has to be another one than on the day
// before, and must suit Ann, who is new.
TEST_F(PlayedGames, EachMatchOfTheDayHasANewOpponentOfSimilarSkill) {
    const Player ann(server, "Annabel");
    int lastRival = 0;
    for (int day = 10; day < 15; ++day) {
        // The days from 10 to 14 have two digits, so the date needs no leading zero.
        server.Set(Concat("clock=2027-03-", day, "T12:00:00Z"));
        const auto match = MatchOfTheDay(ann);
        ASSERT_TRUE(match);
        const int rival = match->User->UserId;
        EXPECT_NE(rival, lastRival);
        lastRival = rival;
        const auto profile = ann.Get<ProfileResponse>(Concat("profile/get/", rival))->Profile;
        // Ann has hardly any rating yet, so an opponent of similar skill has to be below 200
        // points.
        EXPECT_LT(profile->Stats->UserStats.Get("Elo"), 200) << match->User->Name;
        // This match is never finished, so its opponent isn't free on the following days.
        ASSERT_TRUE(BeginMatch(ann, {}, Lexaro::GameMode::MODERN));
    }
}

// If chance picked the opponent of the day for an ordinary match, the offer would be spoiled. So
// the offer itself serves as the probe: it has to be there after each new match.
TEST_F(PlayedGames, RandomMatchesLeaveOutTheOpponentOfTheDay) {
    const Player ann(server, "Annabel");
    const int lena = 16;
    SetOpponentOfTheDay(ann, lena);
    ASSERT_TRUE(MatchOfTheDay(ann));

    // The server picks the opponents of these matches, and leaves out Lena.
    for (int running = 1; running <= 5; ++running) {
        ASSERT_TRUE(BeginMatch(ann, {}, Lexaro::GameMode::MODERN));
        EXPECT_TRUE(MatchOfTheDay(ann)) << running;
    }
}

// Giving up before the first word has no consequences in a classic match. In Blitz, it is a defeat
// for the one and a victory for the other.
TEST_F(PlayedGames, ABlitzMatchResignedAtOnceCountsAsLost) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    // The results add up over both rounds, since the players are the same. The classic match comes
    // first and has to leave 0, so the 1 after the second round belongs to Blitz.
    for (auto [mode, counts] : {std::pair(::Lexaro::GameMode::CLASSIC, 0), {::Lexaro::GameMode::BLITZ, 1}}) {
        auto game = BeginMatch(ann, {ben.userId}, mode);
        ASSERT_TRUE(game);
        ASSERT_TRUE(Resign(ann, *game, ben.userId));

        // The profile of the rival has the results between the two, seen by the player who asks
        // for it.
        auto results = [](const Player& player, const Player& rival) {
            return player.Get<ProfileResponse>(Concat("profile/get/", rival.userId))->Profile->HeadToHead;
        };
        EXPECT_EQ(results(ann, ben)->Losses, counts);
        EXPECT_EQ(results(ben, ann)->Wins, counts);
        EXPECT_EQ(results(ben, ann)->GamesCompleted, counts);
        auto countFinished = [](const Player& player) {
            const auto profile = player.Get<ProfileResponse>(Concat("profile/get/", player.userId))->Profile;
            return profile->Stats->UserStats.Get("GamesCompleted");
        };
        // Ann's number of finished matches stays at 0 in both rounds, although the Blitz match
        // counts as her defeat.
        EXPECT_EQ(countFinished(ann), 0) << "Whoever gives up has not finished the match";
        EXPECT_EQ(countFinished(ben), counts) << "Ben's quests count the match as finished";
    }
}

// Ann blocks so many players that a single one remains, first among all opponents and then in a
// room. So the random choice has one possible result, and the test needs no luck.
TEST_F(PlayedGames, ChanceNeverPicksABlockedOpponent) {
    const Player ann(server, "Annabel");
    const auto& opponents = Server::Opponents();
    // Opponents who aren't meant for online matches are rated 0 here, so the highest level is
    // found among the others.
    const auto strongest = *std::ranges::max_element(opponents, {},
        [](auto& opponent) { return opponent->Identity == BotIdentity::ONLINE_NOW ? opponent->Level : 0; });
    for (auto& opponent : opponents) {
        if (opponent != strongest) Block(ann, opponent->UserId);
    }
    // The id -1 names no player, but leaves the choice to the server.
    EXPECT_TRUE(BeginMatch(ann, {-1})->Player(strongest->UserId))
        << "The only opponent left, although far above Ann's level";

    ann.Send(HttpMethod::Put, "game_room/night-owls/join", Server::Pack(GameRoomJoinRequest()));
    Block(ann, 111);
    LexaroGameCreateRequest inRoom;
    inRoom.Metadata.Set("GameRoomId", "night-owls");
    EXPECT_TRUE(ann.Post<GameDetailDto>("hxgame", inRoom)->Player(112))
        << "The only player in the room whom Ann hasn't blocked";
}

// The nudge of a blocked player has no effect on the other one, but looks to its sender like any
// other. Ann's request succeeds, and the time of her next nudge is moved as usual.
TEST_F(PlayedGames, ABlockedPlayersNudgeIsSilentlyDropped) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    const std::string route = "hxgame/" + PlayBestWord(ann, BeginMatch(ann, {ben.userId}))->GameId.Str();
    Block(ben, ann.userId);

    // A bit more than an hour after Ann's word.
    server.Set("clock=2027-03-10T13:01:00Z");
    EXPECT_FALSE(ann.Failure(HttpMethod::Get, route + "/nudge"));
    const auto game = ben.Get<GameDetailDto>(route);
    // This date would show Ben the nudge, so it has to stay empty.
    EXPECT_FALSE(game->Player(ann.userId)->LastNudgeDate);
    // The nudge was sent at 13:01. Ann has to wait until after 14:00 for the next one, as if this
    // one had arrived.
    EXPECT_GT(game->NextNudgeDate, DateTime(2027, 3, 10, 14, 0, 0, 0, DateTimeKind::Utc))
        << "Ann must not notice that Ben gets none of her nudges";
}

// Ben isn't there when he is nudged. He has to find the nudge when he asks for his matches later,
// although nobody has played a word since.
TEST_F(PlayedGames, AnAbsentPlayerFindsTheNudgeOnReturning) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    const auto game = PlayBestWord(ann, BeginMatch(ann, {ben.userId}));
    server.Set("clock=2027-03-10T13:01:00Z");
    ann.Send(HttpMethod::Get, Concat("hxgame/", game->GameId, "/nudge"));

    LexaroGameListRequest known;
    // Tells the server which version of the match Ben knows. It is the one from before the nudge,
    // so the match is in the answer just because the nudge has made a new version of it.
    known.ExistingGames.Set(game->GameId, game->Version);
    const auto news = ben.Post<HarbixGamesListResponse>("hxgame/list", known)->Games;
    ASSERT_EQ(news.size(), 1u);
    EXPECT_TRUE(news[0]->Player(ann.userId)->LastNudgeDate);
}

// Friends with whom Ann is playing aren't suggested as opponents. When Ben leaves their match, he
// is free again, even though the match goes on between the others.
TEST_F(PlayedGames, AFriendWhoLeftAGroupMatchIsSuggestedAgain) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    ASSERT_FALSE(ann.Failure(HttpMethod::Post, Concat("me/favorites/", ben.userId)));
    auto isOffered = [&] {
        const auto offered =
            ann.Post<FriendsModuleResponse>("me/friends", *RecommendedOpponentsQuery().Request)->Friends;
        // Exactly once, so a friend who is listed twice would be noticed, too.
        return std::ranges::count(offered, ben.userId, [](auto& user) { return user->User->UserId; }) == 1;
    };
    EXPECT_TRUE(isOffered());

    const auto game = BeginMatch(ann, {ben.userId, ComputerPlayer});
    EXPECT_FALSE(isOffered());

    const bool isOnTurn = game->CurrentPlayerId == ben.userId;
    // Leaving has two actions, depending on whose turn it is. The first one is converted to the
    // base type by hand, as the two branches would have no common type otherwise.
    const Ref<ActionBase> leave = isOnTurn ? Ref<ActionBase>(Make<PlayerLeaveByResignAction>())
                                           : Make<PlayerLeaveByResignOutOfTurnAction>();
    ASSERT_TRUE(Post(ben, *game, ben.userId, leave));
    // For Ben, who has left, this request brings no game. A player of a running match does get the
    // game from it, as the next test shows.
    EXPECT_FALSE(ben.Get<GameDetailDto>(Concat("hxgame/", game->GameId, "/showgameresults")));
    EXPECT_TRUE(isOffered());
}

// Clients ask for the results of a match to show them. If the match is still running, this must
// not remove it from the player's list.
TEST_F(PlayedGames, AskingForResultsKeepsARunningMatchInTheList) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    const Text id = PlayBestWord(ann, BeginMatch(ann, {ben.userId}))->GameId;
    EXPECT_TRUE(ann.Get<GameDetailDto>(Concat("hxgame/", id, "/showgameresults")));
    EXPECT_EQ(ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.size(), 1u);
}

// Ben blocks Ann, and each of them disappears from the board of the other. Ann's board changes as
// well, although she has blocked nobody.
TEST_F(PlayedGames, TheWeeklyBoardLeavesOutBlockedPlayers) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    PlayBestWord(ann, BeginMatch(ann, {ben.userId}));
    auto boardSize = [](const Client& client) {
        return client.Get<SocialLeaderboardResponse>("socialleaderboard/current")->Main->Items.size();
    };
    // Ann and Ben are on it because they play against each other. Neither has marked the other as
    // a friend.
    EXPECT_EQ(boardSize(ann), 2u);

    Block(ben, ann.userId);
    EXPECT_EQ(boardSize(ann), 1u);
    EXPECT_EQ(boardSize(ben), 1u);
}

// Ann has 1100 points. Her friends have 1001 to 1400, so 300 of them are better.
TEST_F(PlayedGames, TheWeeklyBoardNamesTheBestAndTheNearestPlayers) {
    static constexpr int Friends = 400;
    const Player ann(server, "Annabel");
    {
        Server::Database database(server.Folder() / "server.db");
        const int64_t today = DateTime(2027, 3, 10, 0, 0, 0, 0, DateTimeKind::Utc).Ticks() / TimeSpan::PerDay;
        // A single transaction for all rows. On its own, each of the more than 1600 statements
        // would be committed separately, which is slow.
        Server::Database::Transaction change(database);
        const auto profile = Server::FindProfile(database, ann.userId);
        for (int i = 1; i <= Friends; ++i) {
            // The same profile is stored again and again under the next id, so the friends differ
            // in nothing but their ids and points.
            profile->UserId = ann.userId + i;
            database.Run("INSERT INTO accounts (id) VALUES (?)", {profile->UserId});
            Server::SaveProfile(database, *profile);
            database.Run("INSERT INTO favorites VALUES (?, ?)", {ann.userId, profile->UserId});
            database.Run("INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, ?)",
                {profile->UserId, today, 1000 + i});
        }
        // Friend number 100 has 1100 points, too. This tie isn't better than Ann, so those from
        // 101 to 400 remain.
        database.Run("INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, 1100)", {ann.userId, today});
        change.Commit();
    }

    const auto board = ann.Get<SocialLeaderboardResponse>("socialleaderboard/current")->Main->Items;
    // Many entries have a score but no user, so the user has to be checked before its id is read.
    const auto anns = std::ranges::find_if(
        board, [&](auto& item) { return item->User && item->User->UserId == ann.userId; });
    ASSERT_NE(anns, board.end());
    EXPECT_EQ(std::ranges::count_if(board, [](auto& item) { return item->Score > 1100; }), Friends - 100)
        << "Clients count the better scores to tell Ann's rank";
    // The 100 best, and the 49 just above Ann.
    EXPECT_EQ(std::ranges::count_if(board.begin(), anns, [](auto& item) { return bool(item->User); }), 149);
    // The first and the last entry have to name their players, whatever is left out in between.
    EXPECT_TRUE(board.front()->User && board.back()->User);
    EXPECT_TRUE(std::ranges::is_sorted(board, std::greater(), [](auto& item) { return item->Score; }));
}

// An account that can't be read is something else than one that is gone. The first may be
// repaired, so the match waits. The second never plays again, so the match ends, and Ann wins.
TEST_F(PlayedGames, AnOpponentsDeletedAccountEndsTheMatch) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    // Three words in turn, so that it is Ben on whom the match is waiting.
    auto game = PlayBestWord(ann, PlayBestWord(ben, PlayBestWord(ann, BeginMatch(ann, {ben.userId}))));
    ASSERT_EQ(game->CurrentPlayerId, ben.userId);

    // From here on, the server comes across an account that it can't read.
    server.allowsErrors = true;
    Server::Database database(server.Folder() / "server.db");
    // The row remains, but its contents are no longer a valid profile.
    database.Run("UPDATE accounts SET profile = x'FF', brief = x'FF' WHERE id = ?", {ben.userId});
    EXPECT_FALSE(ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str())->IsGameOver())
        << "A copy of the database may still have Ben's account";

    // The next request for the match notices that the row is missing, and ends the match.
    database.Run("DELETE FROM accounts WHERE id = ?", {ben.userId});
    game = ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    ASSERT_TRUE(game);
    EXPECT_TRUE(game->IsGameOver());
    EXPECT_EQ(game->WinningPlayerId, ann.userId);
}

// The counterpart of the test before: if the account of the player who asks is missing, their
// matches have to stay as they are. Otherwise a single request could end all of them.
TEST_F(PlayedGames, APlayersOwnMissingAccountEndsNoMatch) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    PlayBestWord(ann, BeginMatch(ann, {ben.userId}));

    server.allowsErrors = true;
    Server::Database(server.Folder() / "server.db").Run("DELETE FROM accounts WHERE id = ?", {ann.userId});

    const auto list = ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
    ASSERT_TRUE(list);
    // The list is still answered, with the match in it.
    ASSERT_EQ(list->Games.size(), 1u);
    EXPECT_FALSE(list->Games[0]->IsGameOver());
}

// Ben has invited Ann and played the first word. Here the list itself has to end the match,
// without a request for this single one. Ann wins, although she hasn't played a word.
TEST_F(PlayedGames, TheListEndsInvitationsFromDeletedAccounts) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    ASSERT_EQ(PlayBestWord(ben, BeginMatch(ben, {ann.userId}))->CurrentPlayerId, ann.userId);

    Server::Database(server.Folder() / "server.db").Run("DELETE FROM accounts WHERE id = ?", {ben.userId});
    const auto games = ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
    ASSERT_EQ(games.size(), 1u);
    EXPECT_TRUE(games[0]->IsGameOver());
    EXPECT_EQ(games[0]->WinningPlayerId, ann.userId);
}

// If an adventure is over, this request settles it.
static Ref<LexaroTreeClimbAdventuresDto> LoadAdventure(const Client& client) {
    return client.Get<LexaroTreeClimbAdventureResponse>("adventure")->Trees.at(0);
}

// Starts the next level with all hearts.
static Ref<GameDetailDto> BeginLevel(const Client& client) {
    AdventuresLivesResetRequest lives;
    lives.TreeKey = LoadAdventure(client)->Key;
    // Lost levels cost hearts. They are filled up before each attempt, so a test can lose as often
    // as it needs to.
    client.Send(HttpMethod::Post, "adventure/lives/reset", Server::Pack(lives));
    LexaroGameCreateRequest request;
    request.GameMode = Lexaro::GameMode::ADVENTURE;
    request.TreeClimbKey = lives.TreeKey;
    request.Locale = GameLocale::English_US;
    return client.Post<GameDetailDto>("hxgame", request);
}

// Ends a level with the given result at once, by an action that tells the server the outcome. The
// tests that use it turn on developer-commands-enabled first.
static Ref<GameDetailDto> EndLevel(
    const Client& client, const GameDetailDto& level, GameStatus status, GameOverReason reason) {
    auto end = Make<GameOverAction>();
    end->ResultingStatus = status;
    end->Reason = reason;
    return PlayingTest::Post(client, level, level.CurrentPlayerId, end);
}
static Ref<GameDetailDto> WinLevel(const Client& client, const GameDetailDto& level) {
    return EndLevel(client, level, GameStatus::Won, GameOverReason::WINNING_CONDITIONS_REACHED);
}

// Wins all levels of the first stage. Returns the game of the next level.
static Ref<GameDetailDto> WinFirstStage(const Client& client) {
    // The score of a stage is the number of levels that have to be won for it. Its prizes are left
    // unclaimed, which is what the tests of the inbox need.
    const int levels = LoadAdventure(client)->FixedRewards.at(0)->Score;
    for (int level = 0; level < levels; ++level) WinLevel(client, *BeginLevel(client));
    return BeginLevel(client);
}

// Expects the rewards of the stage in the inbox, each only once.
static void ExpectInInbox(const Client& client, const TreeClimbFixedRewardDto& stage) {
    // Adds up what all entries of adventures contain. If a stage with 50 coins were sent twice,
    // the sum would be 100, and the comparison would fail.
    OrderedMap<Text, int> quantities;
    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    for (auto& entry : inbox->UnclaimedRewards) {
        // Other rewards may consist of the same goods, and would spoil the sums.
        if (entry->Title != "ADVENTURES_INBOX_TITLE") continue;
        for (auto& line : entry->Rewards) quantities[line->CommodityKey] += line->Quantity;
    }
    for (auto& prize : stage.Rewards) {
        EXPECT_EQ(quantities.Get(prize->CommodityKey), prize->Quantity) << prize->CommodityKey.Str();
    }
}

// The goal in the lobby is only a promise. The game that begins afterwards has to use the same
// number, or players would play for another goal than they were shown.
TEST_F(PlayedGames, AfterThreeLossesTheLobbyAndTheNextAttemptHaveTheSameLowerGoal) {
    server.Set("setting=developer-commands-enabled:true");
    const Player ann(server);
    ann.ReachLevel(12);
    const auto goalInLobby = [&] { return LoadAdventure(ann)->Levels.at(0)->WinningConditions->ScoreGoal; };
    const int usualGoal = goalInLobby();

    for (int attempt = 0; attempt < 3; ++attempt) {
        // Checked before each of the three attempts, so after 0, 1 and 2 losses. The goal must not
        // fall any earlier than after the third.
        EXPECT_EQ(goalInLobby(), usualGoal) << "after " << attempt << " losses";
        const auto level = BeginLevel(ann);
        ASSERT_TRUE(EndLevel(ann, *level, GameStatus::Lost, GameOverReason::RAN_OUT_OF_TURNS));
    }

    const int lowerGoal = goalInLobby();
    EXPECT_LT(lowerGoal, usualGoal);
    const auto fourthAttempt = BeginLevel(ann);
    EXPECT_EQ(GetParcelOrFail<TargetScoreDataParcel>(fourthAttempt->Data)->TargetScore, lowerGoal);
}

// If a level needs 17 points a turn, the finder takes 16 out of 10, 16 and 40, even for a player who usually
// has 13.
TEST_F(PlayedGames, TheFinderLaysTheBestWordUpToTheScoreThatTheLevelNeeds) {
    server.Set("setting=developer-commands-enabled:true");
    const Player ann(server);
    ann.ReachLevel(12);

    int neededScore = 0;
    // Wins one level after another, until one needs more than 30 points a turn. All levels on the
    // way are checked as well.
    while (neededScore <= 30) {  // the finder's highest score on other levels
        const auto level = BeginLevel(ann);
        ASSERT_TRUE(level) << "No level needs more than 30 points a turn";
        const int turns = GetParcelOrFail<TurnLimitDataParcel>(level->Data)->TurnLimit;
        const int targetScore = GetParcelOrFail<TargetScoreDataParcel>(level->Data)->TargetScore;
        // Rounds up. For 100 points in 6 turns, this is (100 + 5) / 6 = 17, because 16 points a
        // turn would make just 96.
        neededScore = (targetScore + turns - 1) / turns;
        // Tries a word just below the needed score and one that reaches it exactly. Both have to
        // be preferred to the word with 40 points.
        for (int goodScore : {neededScore - 1, neededScore}) {
            std::vector<Move> moves(3);
            moves[0].score = 10;
            moves[1].score = float(goodScore);
            moves[2].score = 40;
            // Uses the limits that the server has sent with this level, so the test covers the
            // server's numbers together with the client's choice.
            const auto limits = GetParcelOrFail<BoostsDataParcel>(level->Data);
            const auto choice = FilterBasedOnScore(moves, *limits, /*averageScore=*/13);
            // On easy levels, the good word may have less than 10 points. Then the word with 10 is
            // expected.
            EXPECT_EQ(choice.front().score, std::max(10, goodScore)) << "of " << neededScore;
        }
        WinLevel(ann, *level);
    }
}

// After a start with a clock that is two days past the end, the adventure seems to be over. The
// server must not settle it until the time is confirmed, as that couldn't be undone.
TEST_F(PlayedGames, BootingWithTheClockAheadEndsNoAdventure) {
    server.Set("setting=developer-commands-enabled:true");
    const Player ann(server, "Annabel");
    ann.ReachLevel(12);
    const DateTime end = LoadAdventure(ann)->EndDate;
    const auto game = BeginLevel(ann);
    ASSERT_TRUE(game);
    // A won level is the progress that would be lost: after an adventure is settled, the player is
    // at level 0 again.
    ASSERT_TRUE(WinLevel(ann, *game));

    BootWithClockAt(end.AddDays(2));
    // Would settle the adventure if the server believed the clock.
    LoadAdventure(ann);
    server.Set("told=yes&date=2027-03-10T12:00:00Z");
    EXPECT_EQ(LoadAdventure(ann)->CurrentLevel, 1);
}

// Two players have reached the first stage without claiming its prizes, and have begun another
// level. Ann wins hers just after the end, Ben never finishes his. Both find the prizes in the
// inbox.
TEST_F(PlayedGames, UnclaimedAdventurePrizesGoToTheInbox) {
    server.Set("setting=developer-commands-enabled:true");
    const Player ann(server);
    const Player ben(server);
    for (auto* player : {&ann, &ben}) player->ReachLevel(12);
    const auto adventure = LoadAdventure(ann);
    // The game of the next level is kept, to be won after the end of the adventure.
    const auto level = WinFirstStage(ann);
    ASSERT_TRUE(level);
    ASSERT_TRUE(WinFirstStage(ben));
    auto comeAfterItsEnd = [&](const Client& player, int minutes) {
        // The time is given in minutes after the end. Loading the adventure afterwards makes the
        // server look whether it is over.
        SetClock(adventure->EndDate.AddMinutes(minutes));
        LoadAdventure(player);
    };

    comeAfterItsEnd(ann, 1);
    const auto won = WinLevel(ann, *level);
    ASSERT_TRUE(won) << "A level that was being played at the end can still be won";
    // The prizes are sent once, even if the client asks twice.
    for (int visit = 0; visit < 2; ++visit) comeAfterItsEnd(ann, 2);
    ExpectInInbox(ann, *adventure->FixedRewards.at(0));
    comeAfterItsEnd(ben, 60);  // Ben has left his level unfinished.
    ExpectInInbox(ben, *adventure->FixedRewards.at(0));
}

// In the database of an older version, adventures lasted a week, and their keys had no date.
TEST_F(PlayedGames, AnAdventureFromAnOlderVersionLastsAsLongAsNewOnes) {
    server.Set("setting=developer-commands-enabled:true");
    // A player with a running level, and the old adventure to which it will be moved.
    struct Traveller {
        Player client;
        Ref<GameDetailDto> game{};
        int week = 0;  // the number of the old adventure
    };
    Traveller early{Player(server)};
    Traveller late{Player(server)};
    Traveller absent{Player(server)};  // comes back when the adventure is over
    Traveller further{Player(server)};  // has begun the adventure of the following week, too
    const auto travellers = {&early, &late, &absent, &further};
    for (auto* traveller : travellers) {
        traveller->client.ReachLevel(12);
        traveller->game = WinFirstStage(traveller->client);
        ASSERT_TRUE(traveller->game);
    }
    const auto adventure = LoadAdventure(early.client);
    const auto& stage = *adventure->FixedRewards.at(0);
    // Old adventures were numbered by the weeks since 6 January 2000. 10 March 2027 is 9925 days
    // later, so it is in week 1417.
    auto weekOf = [](DateTime time) { return int((time - DateTime(2000, 1, 6)).TotalDays() / 7); };
    early.week = absent.week = further.week = weekOf(adventure->StartDate);
    // The late player has begun in the week in which the current adventure ends, the others in the
    // week in which it starts.
    late.week = weekOf(adventure->EndDate.AddHours(-1));

    // While the server is down, the database gets the form that it had in the old version.
    server.Restart([&] {
        Server::Database database(server.Folder() / "server.db");
        for (auto* traveller : travellers) {
            const Text key = Concat("adventure-", traveller->week);
            const auto game = Server::GameStore(database).Find(traveller->game->GameId);
            // The key is in the running game as well as in the table of journeys. Both have to be
            // changed, or the level would no longer belong to its adventure.
            GetParcelOrFail<AdventureDataParcel>(game->Data)->TreeClimbKey = key;
            Server::GameStore(database).Save(*game);
            database.Run("UPDATE journeys SET key = ? WHERE user = ?", {key, game->CurrentPlayerId});
            if (traveller != &further) continue;
            // The second journey has an empty state: the player has begun it, but hasn't won a
            // level.
            database.Run("INSERT INTO journeys (user, key, state) VALUES (?, ?, x'')",
                {game->CurrentPlayerId, Concat("adventure-", traveller->week + 1)});
        }
        // This column is newer than the old version, so the server has to find out by itself when
        // these adventures end.
        database.Run("ALTER TABLE journeys DROP COLUMN ends");
        // Both version numbers are set back, so that the server takes the file for an old one and
        // converts it when it starts.
        for (auto* version : {"user_version", "application_id"}) {
            database.Run(Concat("PRAGMA ", version, " = 8").c_str());
        }
    });
    // Set again for the restarted server, since levels are won by command below, too.
    server.Set("setting=developer-commands-enabled:true");

    // Players who were in the middle of an adventure keep it, and can go on until the current one ends.
    SetClock(adventure->EndDate.AddHours(-1));
    const auto events =
        ParseJson(AsChars(*ReadFile(Server::ContentFolder() / "server/adventures.json")), true)["Events"]
            .As<Value::List>();
    for (auto* traveller : {&early, &late}) {
        SCOPED_TRACE(traveller->week);
        const auto& [client, game, week] = *traveller;
        const auto own = LoadAdventure(client);
        // The old key has only the number of the week, from which the event follows. With 4
        // events, week 1417 would have the one at index 1417 % 4 = 1.
        EXPECT_EQ(own->Name, events[size_t(week) % events.size()]["Name"].ToText());
        EXPECT_EQ(own->EndDate, adventure->EndDate);
        EXPECT_EQ(own->CurrentLevel, stage.Score);
        // The level was begun before the conversion, and still counts for the converted adventure.
        EXPECT_TRUE(WinLevel(client, *game));
        EXPECT_EQ(LoadAdventure(client)->CurrentLevel, stage.Score + 1);
        EXPECT_TRUE(BeginLevel(client));
    }

    // Of two adventures, the player keeps the later one, and gets the prizes of the other.
    EXPECT_EQ(LoadAdventure(further.client)->CurrentLevel, 0);
    ExpectInInbox(further.client, stage);

    // For half an hour after the end, players can still claim their prizes. Then these come to the inbox.
    SetClock(adventure->EndDate.AddMinutes(10));
    EXPECT_EQ(LoadAdventure(early.client)->CurrentLevel, 0);
    // The new adventure is shown already, but the prize can be claimed with the old key.
    EXPECT_FALSE(early.client.Failure(
        HttpMethod::Post, Concat("adventure/adventure-", early.week, "/claim/", stage.Key)));
    SetClock(adventure->EndDate.AddHours(1));
    // The late player hasn't claimed anything in time. The absent one asks for the first time
    // since the restart, so the conversion and the end are handled in one visit.
    for (auto* traveller : {&late, &absent}) {
        EXPECT_EQ(LoadAdventure(traveller->client)->CurrentLevel, 0);
        ExpectInInbox(traveller->client, stage);
    }
}

// Ann is in the middle of a level when the adventure ends. She gets the stars for what she has
// played, and the level disappears from her list. This waits until the time is confirmed.
TEST_F(PlayedGames, AnUnfinishedLevelIsPaidWhenItsAdventureEnds) {
    server.Set("setting=match-prizes-at-its-end:true");
    const Player ann(server, "Annabel");
    ann.ReachLevel(12);
    const DateTime end = LoadAdventure(ann)->EndDate;
    auto game = BeginLevel(ann);
    ASSERT_TRUE(game);
    // One word gives the level a score for which stars are due.
    game = PlayBestWord(ann, game);
    ASSERT_TRUE(game && !game->IsGameOver());
    auto countListedGames = [&] {
        return ann.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.size();
    };
    const int stars = ann.OwnedCount("Stars");

    BootWithClockAt(end.AddHours(1));
    LoadAdventure(ann);
    EXPECT_EQ(countListedGames(), 1u) << "The clock may be ahead";

    // Confirms the time without changing it. So the adventure is really over, and can be settled.
    server.Set("told=yes");
    LoadAdventure(ann);
    EXPECT_GT(ann.OwnedCount("Stars"), stars);
    EXPECT_EQ(countListedGames(), 0u);
    EXPECT_TRUE(Server::Database(server.Folder() / "server.db").Run("SELECT key FROM journeys").empty())
        << "A stage that is added later must not bring a prize for this adventure";
}

// The server judges a player by the words of earlier matches. A new player has no segment. After
// about 50 best words, Ann is rated above medium, and her gauntlet begins with a harder board.
TEST_F(PlayedGames, GoodPlayersGetHarderGauntlets) {
    const Player ann(server, "Annabel");
    ann.ReachLevel(3);
    auto gauntlet = [&] { return ann.Get<LexaroTreeClimbGauntletResponse>("gauntlet")->Trees.at(0); };
    auto firstBoard = [&] {
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::GAUNTLET;
        request.TreeClimbKey = gauntlet()->Key;
        // The request has to say which price the client expects to pay.
        request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
        request.ExpectedEntryCost->CommodityKey = "Gems";
        return GetParcelOrFail<GauntletDataParcel>(ann.Post<GameDetailDto>("hxgame", request)->Data)
            ->Boards.at(0);
    };

    EXPECT_FALSE(gauntlet()->PlayerSegment);
    Ref<GameDetailDto> game;
    for (int words = 0; words < 50; ++words) {
        // A match may be over before 50 words are played, so the next one is begun as needed.
        if (!game || game->IsGameOver()) game = BeginMatch(ann);
        game = PlayBestWord(ann, game);
        ASSERT_TRUE(game);
    }
    // Some of these turns may have been passes, so a few more words can be missing.
    for (int i = 0; i < 20 && !gauntlet()->PlayerSegment; ++i) {
        if (game->IsGameOver()) game = BeginMatch(ann);
        game = PlayBestWord(ann, game);
    }

    ASSERT_TRUE(gauntlet()->PlayerSegment);
    // The best word in each turn makes Ann a good player.
    EXPECT_GT(*gauntlet()->PlayerSegment, GauntletPlayerSegment::Medium);
    EXPECT_GT(firstBoard()->Difficulty, GauntletDifficulty::Easy);
}

// Ben's time is charged when he plays. If the clock goes back afterwards, and Ann's turn seems to
// begin before his has ended, his hours must not be charged again.
TEST_F(PlayedGames, SettingTheClockBackDoesNotChargeTimeTwice) {
    // 259200 seconds are 72 hours, long enough for turns that take a day.
    server.Set("setting=blitz-player-seconds:259200");
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    auto game = PlayBestWord(ann, BeginMatch(ann, {ben.userId}, ::Lexaro::GameMode::BLITZ));

    // Ben takes 22 of his 72 hours. Then the clock is set back by two hours.
    server.Set("clock=2027-03-11T10:00:00Z");
    game = PlayBestWord(ben, game);
    server.Set("clock=2027-03-11T08:00:00Z");
    game = PlayBestWord(ann, game);
    ASSERT_TRUE(game);
    // The time left is in seconds. The tolerance of 0.01 hours is 36 seconds.
    const double hoursLeft =
        GetParcelOrFail<BlitzTimerDataParcel>(game->Data)->UserTimeLeft.At(ben.userId) / 3600;
    EXPECT_NEAR(hoursLeft, 72 - 22, 0.01);
}

// Ben's word comes too late. It ends the match, but is refused, so the end is undone. The next request ends
// the match again.
TEST_F(PlayedGames, ALateWordAnnouncesTheWinnersPrizeOnlyOnce) {
    static constexpr int PointsForPrize = 50;
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    auto game = PlayBestWord(ann, BeginMatch(ann, {ben.userId}, ::Lexaro::GameMode::BLITZ));
    // Both go on until Ann has enough points for a prize. Ann plays last in each round, so it is
    // Ben's turn afterwards.
    while (game->Player(ann.userId)->Score < PointsForPrize) {
        game = PlayBestWord(ann, PlayBestWord(ben, game));
    }
    // Listens from here on, so that it hears both the end that is undone and the final one.
    const Listener listener(ann, ann.userId);

    server.Set("clock=2027-03-10T13:00:00Z");
    // An hour later, Ben's time is up, and his word is refused. Whatever was prepared for the end
    // of the match at this moment must not reach Ann.
    EXPECT_FALSE(PlayBestWord(ben, game));
    EXPECT_TRUE(ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str())->IsGameOver());

    int prizes = 0;
    for (auto& event : listener.AwaitEvents()) {
        // Adds 1 for each event of this type. Two would mean that the undone end was announced,
        // too.
        prizes += ParseJson(event["data"].As<Text>())["Type"] == Value("RewardsGrantedDomainEvent");
    }
    EXPECT_EQ(prizes, 1);
}

// Follows a Blitz match through a start with a clock that is an hour ahead. The match must not end
// by the wrong time, but has to end later by the right one.
TEST_F(PlayedGames, BootingWithTheClockAheadEndsNoTimedMatch) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    const auto id = BeginMatch(ann, {ben.userId}, ::Lexaro::GameMode::BLITZ)->GameId;
    // Asks the server anew each time, since such a request is what ends an overdue match.
    auto game = [&] { return ann.Get<GameDetailDto>("hxgame/" + id.Str()); };
    auto deadline = [&] {
        return GetParcelOrFail<BlitzTimerDataParcel>(game()->Data)->CurrentTurnExpiration;
    };
    const auto before = deadline();

    // The machine was just switched on, and its clock is an hour ahead. The server trusts it after three
    // minutes.
    server.Set("told=no&date=2027-03-10T13:00:00Z");
    EXPECT_FALSE(game()->IsGameOver());
    // The test's clock goes on by four minutes after the start, so the machine's own shows about
    // 13:04. By that clock, the deadline is after 13:05.
    server.Set("clock=2027-03-10T12:04:00Z");
    EXPECT_FALSE(game()->IsGameOver());
    EXPECT_GT(deadline(), DateTime(2027, 3, 10, 13, 5)) << "Ann sees how much time she really has";

    // The machine gets the right time from the network. Four minutes have gone by.
    server.Set("told=yes&date=2027-03-10T12:04:00Z");
    EXPECT_FALSE(game()->IsGameOver());
    // The deadline is four minutes later than at first. The time with the wrong clock isn't taken
    // from Ann.
    EXPECT_NEAR((*deadline() - *before).TotalMinutes(), 4, 0.1);

    // Without this step, a server that no longer ends any match would pass the test.
    server.Set("clock=2027-03-10T13:00:00Z");
    EXPECT_TRUE(game()->IsGameOver());
}

// Two matches are overdue, and the server can't end one of them as its timer is missing. This must
// not stop it from ending the other.
TEST_F(PlayedGames, ABrokenMatchThatIsOverdueKeepsNoOtherFromEnding) {
    const Player ann(server, "Annabel");
    const auto broken = BeginMatch(ann, {}, ::Lexaro::GameMode::BLITZ);
    const auto intact = BeginMatch(ann, {}, ::Lexaro::GameMode::BLITZ);
    server.allowsErrors = true;
    // Takes the timer out of the client's copy of the game, which then replaces the stored one.
    std::erase_if(broken->Data, [](auto& parcel) { return parcel.template Is<BlitzTimerDataParcel>(); });
    Server::Database(server.Folder() / "server.db")
        .Run("UPDATE games SET game = ? WHERE id = ?", {Server::Pack(*broken), broken->GameId});

    server.Set("clock=2027-03-10T14:00:00Z");
    // Asks for the intact match alone. Its end must not depend on the broken one, which was begun
    // earlier.
    const auto ended = ann.Get<GameDetailDto>("hxgame/" + intact->GameId.Str());
    ASSERT_TRUE(ended);
    EXPECT_TRUE(ended->IsGameOver());
}

// The clock jumps ahead by two hours during Ben's turn, and is put right during Ann's. Neither
// jump is time that a player has used.
TEST_F(PlayedGames, CorrectingAClockThatWasAheadEndsNoTimedMatch) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    auto game = PlayBestWord(ann, BeginMatch(ann, {ben.userId}, ::Lexaro::GameMode::BLITZ));

    // Changes the date alone, as if somebody set the machine's clock. Tests in which time really
    // goes by set clock instead.
    server.Set("date=2027-03-10T14:00:00Z");
    game = PlayBestWord(ben, game);
    server.Set("date=2027-03-10T12:03:00Z");
    game = PlayBestWord(ann, game);

    EXPECT_FALSE(game->IsGameOver());
    // After the correction, it is 12:03. The deadline has to follow the right clock, and not lie
    // two hours ahead.
    EXPECT_LT(GetParcelOrFail<BlitzTimerDataParcel>(game->Data)->CurrentTurnExpiration,
        DateTime(2027, 3, 10, 12, 12));
}

// The opposite case: the match begins while the clock is five hours behind. When it is put right,
// these five hours must not be charged.
TEST_F(PlayedGames, CorrectingAClockThatWasBehindEndsNoTimedMatch) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    server.Set("date=2027-03-10T07:00:00Z");
    const auto game = BeginMatch(ann, {ben.userId}, ::Lexaro::GameMode::BLITZ);

    server.Set("date=2027-03-10T12:00:00Z");
    const auto now = ann.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_FALSE(now->IsGameOver());
    // The deadline has moved along with the clock. Otherwise it would still be in the morning,
    // long past.
    EXPECT_GT(GetParcelOrFail<BlitzTimerDataParcel>(now->Data)->CurrentTurnExpiration,
        DateTime(2027, 3, 10, 12, 1));
}

// A quest that was claimed in 2027 must not come back because the machine starts in 2010, a time
// before the claim. A match that is played with this date must not change that either.
TEST_F(PlayedGames, BootingWithTheClockBehindBringsNoQuestBack) {
    const Player ann(server, "Annabel");
    auto starter = [&]() -> Ref<ChallengeDto> {
        const auto list = ann.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) {
            if (quest->Label == "QUEST_STARTER") return quest;
        }
        return nullptr;
    };
    ASSERT_TRUE(starter());
    // Sets all of Ann's tallies to 3, which completes the quest without playing for it.
    Server::Database(server.Folder() / "server.db").Run("UPDATE tallies SET count = 3");
    ASSERT_TRUE(starter()->IsComplete());
    // Claims the quest, after which it is no longer in the list.
    ASSERT_FALSE(ann.Failure(HttpMethod::Put, Concat("challenges/", starter()->Id)));
    EXPECT_FALSE(starter());

    server.Set("told=no&date=2010-01-01T12:00:00Z");
    ASSERT_TRUE(PlayBestWord(ann, BeginMatch(ann)));
    server.Set("told=yes&date=2027-03-10T12:01:00Z");
    EXPECT_FALSE(starter());
}

// Goes through a match with the rules for challenges and overtime: a made-up word is laid,
// challenged and taken back, and then Ann runs out of time.
TEST_F(PlayedGames, AWordCanBeChallengedAndAPlayerCanLoseOnTime) {
    const Player ann(server, "Annabel");
    const Player ben(server, "Benedict");
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.GameMode = Lexaro::GameMode::LEXARO_DOT_COM;
    auto other = Make<LexaroGameCreateOpponent>();
    other->OpponentUserId = ben.userId;
    request.SetOpponents({other});

    request.Metadata = {{"TurnChallengeType", "Triple"}};
    // A kind of challenge that the server doesn't know is refused, and no match begins.
    EXPECT_FALSE(ann.Post<GameDetailDto>("hxgame", request));
    request.Metadata = {{"TurnChallengeType", "Double"}, {"OverTime", "OVERTIME_3_1"}};
    auto game = ann.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);

    // Ann lays her whole rack as it is, across the square in the middle. Ben challenges the word.
    auto& rack = PlayerOf(*GetParcelOrFail<ClassicLexaroDataParcel>(game->Data), ann.userId)->Rack;
    auto bluff = Make<PlayTilesAction>();
    // Each letter gets the next square, so the tiles lie side by side in the order of the rack. No
    // dictionary is asked, so this is hardly ever a word.
    for (uint16_t square = 110; auto& letter : rack) {
        const bool isBlank = letter == Text(" ");
        auto& tile = *bluff->Tiles.emplace_back(Make<TransferTile>());
        tile.BoardIndex = square++;
        // A blank has to stand for a letter. It is laid as a z, and marked as a blank.
        tile.Flags = Tile::GetFlagForLetter(GameLocale::English_US, isBlank ? "z" : letter.View(), isBlank);
    }
    game = Post(ann, *game, ann.userId, bluff);
    ASSERT_TRUE(game);
    // The word is accepted at first and even scores. Just the challenge brings it to light.
    EXPECT_GT(game->Player(ann.userId)->Score, 0);
    game = Post(ben, *game, ben.userId, Make<ChallengeWordAction>());
    ASSERT_TRUE(game);
    // Ann's tiles were the only ones, so the board is empty again after the challenge.
    EXPECT_TRUE(GetParcelOrFail<ClassicLexaroDataParcel>(game->Data)->BoardState->Tiles().empty());

    // Ann doesn't come back, and runs out of time.
    server.Set("clock=2027-03-10T12:02:00Z");
    // Ben passes, so that Ann is on turn and her time is running.
    ASSERT_TRUE(Post(ben, *game, ben.userId, Make<PassTurnAction>()));
    server.Set("clock=2027-03-10T13:00:00Z");
    // Ben's request ends the match. The reason is checked as well, because he could also have won
    // by points.
    game = ben.Get<GameDetailDto>("hxgame/" + game->GameId.Str());
    EXPECT_EQ(game->WinningPlayerId, ben.userId);
    EXPECT_EQ(game->GameOverReason, GameOverReason::RAN_OUT_OF_TIME);
}
