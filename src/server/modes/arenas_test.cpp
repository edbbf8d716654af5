// Tests the rooms of arenas, and the leagues for which players win trophies there. In many of these tests,
// the server's clock was wrong and is corrected.
#include <gmock/gmock.h>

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
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/play/rack_rules.h"
#include "rules/words/bots/bot_move_helper.h"
#include "server/core/database.h"
#include "server/core/testing.h"
#include "social/api/records/players.h"
#include "social/api/records/rating.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

namespace {

// With the defaults, one word that scores is enough: Play goes on only while the score is below 1.
// The last word of a round may overshoot `score`, so a test that needs an upper bound has to set
// `limit` too.
struct RoundPlan {
    int score = 1;  // the round ends when the player has reached this, with at least one word
    int limit = INT_MAX;  // the score stays below
    int minutesAhead = 0;  // how far the clock of the player's device is ahead
};

// Each test gets its own server and two players of level 10, who reach it through the same
// requests. `server` must stay the first member, because both clients are constructed with it.
// Nothing ends a round here except its time, so tests move the clock on and then send a request
// that notices it.
struct ServerArenas : testing::Test {
    TestServer server;
    Client client{server};
    Client rival{server};

    // Play runs the game's rules within the test, so they need setting up here too. The fixed seed
    // makes the server's random choices repeatable. At 12:10, the room of the hour from 12:00 is
    // open. It closes at 13:00, and with MinutesToFinishRounds its prizes are due from 13:06. This
    // is why so many tests go on to 13:10.
    ServerArenas() {
        SetUpRules("content/rules");
        SetClock("12:10");
        server.Set("seed=3");
        for (auto* player : {&client, &rival}) {
            player->Register();
            player->ReachLevel(10);
        }
    }
    // The day is always March 10, so tests that need another date set the clock themselves. The
    // time goes into an ISO date, so hours need two digits, as in "09:10".
    void SetClock(std::string_view time) const { server.Set(Concat("clock=2027-03-10T", time, ":00Z")); }

    static constexpr int WordTrail = 1, Rush = 3;  // ids of arenas
    // Each call begins another round, and the player pays for it, even if the test only wants to
    // look at the data of the new game.
    static Ref<GameDetailDto> Begin(const Client& client, int arena = WordTrail) {
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::SIT_N_GO;
        request.SitAndGoTierId = arena;
        request.Locale = GameLocale::English_US;
        return client.Post<GameDetailDto>("hxgame", request);
    }
    // Plays a round in the open room, and returns its score.
    int Play(const RoundPlan& plan = {}) const { return Play(client, plan); }
    // Submits one word per request, and goes on with the game that the server returns, until the
    // score is reached. The round isn't ended then. It stays open until its time is over and a
    // request such as ListGames finds that out, so a bonus for stars isn't in the returned score
    // yet.
    static int Play(const Client& client, const RoundPlan& plan = {}) {
        auto game = Begin(client);
        while (game->Players.at(0)->Score < plan.score) {
            // The rules get a copy, so whatever they do to it, `game` remains what the server has
            // sent.
            HxGameProgressManager rules(DeepCopy(game));
            rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
            auto words = rules.Module<VadiRiveGameModule>().BestWords();
            // With a limit of 100 and a score of 90, this is 10. Words of 10 points or more are
            // dropped, so the score can reach 99 at most. If no word is left, at(0) below throws
            // and the test fails.
            const int mostPoints = plan.limit - game->Players[0]->Score;
            std::erase_if(words, [&](auto& word) { return word.score >= mostPoints; });
            auto submit = Make<WordSubmitAction>();
            submit->SelectedIndices = words.at(0).indices;
            submit->Id = Guid::New().ToString();
            submit->UserId = game->CurrentPlayerId;
            // The date counts from the start of the round rather than from the server's clock, so
            // `minutesAhead` alone decides how wrong the device seems to be.
            submit->TurnDate = game->StartDate.AddMinutes(plan.minutesAhead);
            ProcessEventsRequest turn;
            turn.Actions = {submit};
            game = client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), turn);
        }
        return game->Players[0]->Score;
    }
    // If the time of a round is over, this request ends it.
    std::vector<Ref<GameDetailDto>> ListGames() const {
        return client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
    }
    // The rooms that the player has entered.
    static std::vector<Ref<SitAndGoPlayerEntryDto>> EntriesOf(const Client& client) {
        // The latest room comes last. Tests with several rooms rely on this when they take back().
        return client.Get<SitAndGoEntriesResponse>("sitandgo/me/entries")->Entries;
    }
    // The route names arena 1, so this works only for rooms of WordTrail. The caller matters: two
    // players of the same room can get different computer players in their tables.
    static Ref<TierWithLeaderboardResponse> StandingsIn(const Text& room, const Client& client) {
        return client.Post<TierWithLeaderboardResponse>(
            Concat("sitandgo/tiers/1/rooms/", room, "/tier_leaderboard"), TierWithLeaderboardRequest());
    }
    // The inbox entries with the prizes of rooms.
    std::vector<Ref<LexaroRewardInboxEntryModel>> RoomPrizes() const { return RoomPrizes(client); }
    // Other rewards may be in the inbox, so this keeps those whose id begins with "arena-". Tests
    // call it right after moving the clock, without any other request in between, so asking for
    // the inbox must be enough to make the server post prizes that are due.
    static std::vector<Ref<LexaroRewardInboxEntryModel>> RoomPrizes(const Client& client) {
        auto entries = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards;
        std::erase_if(entries, [](auto& entry) { return !entry->RewardId.View().starts_with("arena-"); });
        return entries;
    }
    // The coins and tickets, with which players pay for arenas.
    std::pair<int, int> EntryMoney() const {
        // Coins come first, tickets second. Tests compare the whole pair, so they also notice a
        // payment in the wrong currency.
        return {client.OwnedCount("Coins"), client.OwnedCount("Tickets")};
    }
};

}

// In the first pass, the room is still open when the clock goes back to 09:10, and it is settled
// at once, which makes one prize. Then a second room is played. In the second pass, it ends
// normally at 13:10, so there are two prizes before the correction and still two after it. The
// third room brings the third prize at the end.
TEST_F(ServerArenas, CorrectingAClockThatWasAheadSettlesItsRooms) {
    Play();
    for (const bool isSettled : {false, true}) {
        SCOPED_TRACE(isSettled ? "the prizes have come" : "the room is open");
        SetClock(isSettled ? "13:10" : "12:30");  // the player's round is over
        if (isSettled) EXPECT_EQ(RoomPrizes().size(), 2u);

        // The clock was hours ahead.
        SetClock("09:10");
        // The clock now shows a time before the room has opened. Its prize must be there
        // nevertheless, and a prize that had already come must neither vanish nor come twice.
        const auto prizes = RoomPrizes();
        ASSERT_EQ(prizes.size(), isSettled ? 2u : 1u);
        if (!isSettled) {
            EXPECT_THAT(ParseJson(prizes[0]->Metadata.View())["RoomCreateDate"].As<Text>().Str(),
                testing::StartsWith("2027-03-10T09:1"))
                << "No prize may come from the future";
        }
        // A settled room must still be found by the id in its prize. It has one round of the
        // player, so the rounds played after the correction must not have landed in an old room,
        // although they take place in the same hour.
        for (auto& prize : prizes) {
            const Text room = ParseJson(prize->Metadata.View())["RoomId"].As<Text>();
            EXPECT_EQ(prize->RewardId, "arena-" + room);
            const auto standings = StandingsIn(room, client);
            ASSERT_TRUE(standings && standings->Tier->Entry) << room;
            EXPECT_EQ(standings->Tier->Entry->NumPlayerEntries, 1);
        }

        SetClock("12:20");
        Play();
    }
    SetClock("13:10");
    EXPECT_EQ(RoomPrizes().size(), 3u);
}

// With "told=no", the server has a date that nobody has confirmed yet. It says 13:10, when the
// room's prizes would be due, but the server mustn't act on it. After "told=yes" with the right
// time, the room must be as open as before.
TEST_F(ServerArenas, BootingWithTheClockAheadClosesNoRoom) {
    Play();
    // The machine was just switched on, and its clock is ahead.
    server.Set("told=no&date=2027-03-10T13:10:00Z");
    EXPECT_TRUE(RoomPrizes().empty());
    server.Set("told=yes&date=2027-03-10T12:20:00Z");
    // The states are in the order of a room's life, so anything below Completed means that it
    // isn't over.
    EXPECT_LT(EntriesOf(client).at(0)->Status, SitAndGoStatus::Completed);
}

// With shorter rounds, their numbers are higher. So an old number now belongs to a much earlier date.
TEST_F(ServerArenas, PrizesNameTheDayOfTheRoomEvenAfterAnEditOfTheCalendar) {
    Play();
    // A room's id is the arena's id and the room's number. The clock still shows 12:10, so the
    // prizes come only because the new number belongs to the past. The date in them can't be
    // worked out from that number, or it would be far off.
    Server::Database(server.Folder() / "server.db").Run("UPDATE arena_games SET room = '1-200000'");
    const auto prizes = RoomPrizes();
    ASSERT_EQ(prizes.size(), 1u);
    EXPECT_THAT(ParseJson(prizes[0]->Metadata.View())["RoomCreateDate"].As<Text>().Str(),
        testing::StartsWith("2027-03-10"));
}

// The player has entered one arena, so at most one can have an entry. It is there shortly after
// the room's end, and gone 41 days later.
TEST_F(ServerArenas, ARoomIsListedUntilItsInboxEntryExpires) {
    Play();
    for (auto [time, count] : {std::pair("2027-03-10T13:10:00Z", 1), {"2027-04-20T13:10:00Z", 0}}) {
        server.Set(Concat("clock=", time));
        const auto arenas = client.Get<SitAndGoTiersResponse>("sitandgo/tiers")->Tiers;
        EXPECT_EQ(std::ranges::count_if(arenas, [](auto& arena) { return bool(arena->Entry); }), count)
            << time;
    }
}

// Many people always play at the same hour, each in their own time zone.
TEST_F(ServerArenas, NoArenaIsClosedAtTheSameHourOnThreeDaysInARow) {
    std::map<int, std::set<int>> openHours;  // by arena
    // The 72 samples are taken at half past each hour. The first is in the hour from midnight, so
    // `i % 24` is the hour of the day. An arena passes if each of the 24 hours was open on at
    // least one of the three days.
    DateTime time(2027, 3, 11, 0, 30, 0, 0, DateTimeKind::Utc);
    for (int i = 0; i < 3 * 24; ++i, time = time.AddHours(1)) {
        server.Set(Concat("clock=", time.ToString()));
        const auto arenas = client.Get<SitAndGoTiersResponse>("sitandgo/tiers")->Tiers;
        for (auto& arena : arenas) {
            // An arena that is closed at the moment is listed with the start of its next room,
            // which lies in the future.
            if (arena->StartDate <= time) openHours[arena->TierId].insert(i % 24);
        }
    }
    for (auto& [arena, hours] : openHours) EXPECT_EQ(hours.size(), 24u) << arena;
}

TEST_F(ServerArenas, AWordCountsEvenIfThePlayersClockIsWrong) {
    // With -10, the word even seems to come from before the start of the round. Each call to Play
    // begins a new round, so the two cases don't influence each other.
    for (int minutesAhead : {10, -10}) EXPECT_GT(Play({.minutesAhead = minutesAhead}), 0) << minutesAhead;
}

// Overtime also gives back the time since the last turn.
TEST_F(ServerArenas, ABackdatedTurnBuysNoMoreOvertime) {
    client.Give("RoundExtension.Rush");
    const auto game = Begin(client, Rush);
    auto pass = Make<PassTurnAction>();
    // If the server believed this date, the last turn would be five hours before the overtime, and
    // the round would get those hours back.
    pass->TurnDate = game->StartDate.AddHours(-5);
    auto overtime = Make<ExtendGameAction>();
    overtime->TurnDate = game->StartDate;
    overtime->CommodityKey = "RoundExtension.Rush";
    overtime->PurchasedStorefrontContext = "OvertimeUpsell_LEXARO_SIT_N_GO";
    overtime->PurchasedListing = "RushOvertime";
    ProcessEventsRequest turn;
    turn.Actions = {pass, overtime};
    // The actions are shared references, so this completes `pass` and `overtime` themselves. Their
    // order in the request matters: the pass has to be the last turn when the overtime is bought.
    for (auto& action : turn.Actions) {
        action->Id = Guid::New().ToString();
        action->UserId = game->CurrentPlayerId;
    }

    const auto extended = client.Post<GameDetailDto>(Concat("hxgame/", game->GameId), turn);
    ASSERT_TRUE(extended);
    const DateTime end = GetParcelOrFail<TimeLimitDataParcel>(extended->Data)->Expiration;
    // The lower bound shows that the overtime was granted at all. The upper bound leaves room for
    // the normal extension, but not for any of the five hours.
    EXPECT_GT(end, game->StartDate.AddMinutes(3));
    EXPECT_LT(end, game->StartDate.AddMinutes(10));
}

TEST_F(ServerArenas, AStarsBonusDoesNotEarnAnotherStar) {
    // With one unit per star and a maximum of 9, the score for StarsEarned is simply the number of
    // stars.
    server.Set(R"(setting=score-config:{"ArenaConfig":{"StarsEarned":{"MaxScore":9,"UnitsPerStar":1}}})");
    const auto game = Begin(client);
    // The bonus adds a quarter. If the third star needs 200 points, the plan asks for 161, and
    // these become just over 201. The limit keeps the round itself below 200, so only the bonus
    // can pass the threshold.
    const int third = GetParcelOrFail<ThresholdRewardsDataParcel>(game->Data)->ScoreThresholds.at(2)->Score;
    // With two stars, the round gets a bonus that takes its score beyond the third star's threshold.
    Play({.score = third * 4 / 5 + 1, .limit = third});
    SetClock("13:10");
    EXPECT_GT(EntriesOf(client).at(0)->Score, third);
    auto starsEarned = [&] {
        return client.Get<LexaroScoreResponse>(Concat("lexaro-score/", game->CurrentPlayerId))
            ->LexaroScore->Arena->StarsEarned->Score;
    };
    EXPECT_EQ(starsEarned(), 2);

    Server::Database(server.Folder() / "server.db").Run("UPDATE arena_games SET stars = NULL");
    EXPECT_EQ(starsEarned(), 3)
        << "Rounds from older programs have no number of stars, so their score decides, with its bonus";
}

// Play leaves the round unfinished at 200 points or a few more. The request after 13:10 ends it,
// and a score of 200 has to become at least 250. The room's entry must show the same number as the
// game, since ranks come from the entry.
TEST_F(ServerArenas, AnAbandonedRoundKeepsItsStarBonus) {
    const int score = Play({.score = 200});
    SetClock("13:10");
    const auto game = ListGames().at(0);
    EXPECT_TRUE(game->IsGameOver());
    EXPECT_GE(game->Players.at(0)->Score, int(score * 1.25));
    EXPECT_EQ(EntriesOf(client).at(0)->Score, game->Players[0]->Score);
}

TEST_F(ServerArenas, ARoomsPrizesChangeOnceAllStarsAreEarned) {
    static constexpr int PrizeForNewStar = 75, PrizeAfterAllStars = 5;
    auto stars = [](const Client& player) {
        // The thresholds and their prizes come with a new game, so each look at them begins and
        // pays for a round without words.
        return GetParcelOrFail<ThresholdRewardsDataParcel>(Begin(player)->Data);
    };
    auto firstPrize = [&](const Client& player) {
        return stars(player)->RewardThresholds.at(0)->Rewards.at(0)->Amount;
    };

    const int third = stars(client)->ScoreThresholds.at(2)->Score;
    // This plan has no limit, so a long last word could reach the third star by itself. The
    // assertion makes sure that the score passes the threshold only through the bonus.
    ASSERT_LT(Play({.score = third * 4 / 5 + 1}), third);
    // Ten minutes are enough for the round's time to be over. ListGames then ends it, which adds
    // the bonus, while the room stays open.
    SetClock("12:20");
    ListGames();
    EXPECT_GT(EntriesOf(client).at(0)->Score, third);
    EXPECT_EQ(firstPrize(client), PrizeForNewStar) << "The bonus for two stars doesn't bring the third one";

    // Now the words alone reach the threshold, so the third star counts. From here on, the same
    // room offers this player the smaller prize, whereas the rival's stars are separate.
    Play({.score = third});
    EXPECT_EQ(firstPrize(client), PrizeAfterAllStars);
    EXPECT_EQ(firstPrize(rival), PrizeForNewStar);
    SetClock("13:10");
    EXPECT_EQ(firstPrize(client), PrizeForNewStar) << "This is another room";
}

TEST_F(ServerArenas, RoundsAreNotInTheMatchHistory) {
    Play();
    SetClock("13:10");
    // The prize proves that the round is over and was counted. Otherwise, the empty history below
    // could just mean that nothing has been finished yet.
    EXPECT_EQ(RoomPrizes().size(), 1u);
    EXPECT_TRUE(client.Post<HarbixGameHistory>("hxgame/history", LexaroGameListRequest())->Games.empty());
}

// Computer players take the free seats one after the other. The scores of those who are there don't change.
TEST_F(ServerArenas, ComputerPlayersFillARoomWhileItIsOpen) {
    // The bounds leave some freedom for when computer players arrive, but after the end all 20
    // seats must be taken.
    Play();
    const Text room = EntriesOf(client).at(0)->RoomId;
    std::map<int, int64_t> earlierScores;
    for (auto [time, minPlayers, maxPlayers] :
        {std::tuple("12:11", 1u, 5u), {"12:25", 6u, 14u}, {"12:58", 18u, 20u}, {"13:10", 20u, 20u}}) {
        SCOPED_TRACE(time);
        SetClock(time);
        const auto entries = StandingsIn(room, client)->Entries;
        EXPECT_GE(entries.size(), minPlayers);
        EXPECT_LE(entries.size(), maxPlayers);
        EXPECT_TRUE(
            std::ranges::is_sorted(entries, std::greater(), [](auto& entry) { return entry->Score; }));
        std::map<int, int64_t> scores;
        for (auto& entry : entries) scores[entry->UserId] = entry->Score;
        // A player who is missing from the new table reads as 0 here, so this also catches
        // computer players who disappear.
        for (auto& [player, score] : earlierScores) EXPECT_EQ(scores[player], score) << player;
        earlierScores = scores;
    }
}

// The first rooms give the players their different strengths. The rooms that are measured start an
// hour apart, so neither player is in the other's table.
TEST_F(ServerArenas, GoodPlayersMeetStrongerRivals) {
    const int goodScore = Play(client, {.score = 400});
    const int weakScore = Play(rival);
    // In the next room, each player meets rivals who suit the scores so far. Returns the score in the middle
    // of the room that the player enters at this hour.
    auto medianOfNextRoom = [&](const Client& player, int hour) {
        // The round in the measured room is a short one for both players, so the difference can
        // come only from the rivals. The clock then moves past the room's end, because at(10), the
        // eleventh place of 20, needs a full table.
        SetClock(Concat(hour, ":10"));
        Play(player);
        const Text room = EntriesOf(player).back()->RoomId;
        SetClock(Concat(hour + 1, ":10"));
        return StandingsIn(room, player)->Entries.at(10)->Score;
    };
    const int64_t medianOfGoodPlayers = medianOfNextRoom(client, 13);
    const int64_t medianOfWeakPlayers = medianOfNextRoom(rival, 14);
    EXPECT_GT(medianOfGoodPlayers, 3 * medianOfWeakPlayers)
        << "after rounds of " << goodScore << " and " << weakScore;
}

// Both play in the same room, and the good player has entered it first.
TEST_F(ServerArenas, ABeginnerMeetsWeakRivalsBesideAGoodPlayer) {
    // This round at 12:10 is there to give the client a high strength before the shared room of
    // the next hour.
    Play(client, {.score = 400});
    SetClock("13:10");
    Play(client);
    SetClock("13:30");
    const Text room = EntriesOf(client).back()->RoomId;
    // Keeps the good player's table from before the rival enters, to check later that the newcomer
    // hasn't changed its computer players.
    const auto earlier = StandingsIn(room, client)->Entries;
    Play(rival, {.score = 200});
    const auto beginner = EntriesOf(rival).back();
    EXPECT_EQ(beginner->Rank, 1);

    // A computer player still leads the good player's table, but the beginner has lost the first place.
    Listener news(rival, beginner->UserId);
    Play(client, {.score = 300});
    EXPECT_EQ(news.AwaitEvent<ArenaLostPlacementDomainEvent>()->TierId, WordTrail);

    SetClock("14:10");
    std::map<int, int64_t> scores;
    const auto standings = StandingsIn(room, client);
    for (auto& entry : standings->Entries) scores[entry->UserId] = entry->Score;
    const int ownId = EntriesOf(client).back()->UserId;
    // The client's own score has changed through the second round, so it is left out. All others
    // must have kept theirs, and one who is gone would read as 0.
    for (auto& entry : earlier) {
        if (entry->UserId != ownId) EXPECT_EQ(scores[entry->UserId], entry->Score) << entry->UserId;
    }
    auto median = [&](const Client& player) { return StandingsIn(room, player)->Entries.at(10)->Score; };
    EXPECT_GT(median(client), 3 * median(rival));
}

// Both play in the same room, and their levels are then set by hand. At each place, the later
// player's table may not show a higher score than the first player's.
TEST_F(ServerArenas, NobodyMeetsStrongerRivalsThanTheFirstPlayer) {
    Play(client);
    Play(rival);
    const Text room = EntriesOf(client).back()->RoomId;
    const int laterId = EntriesOf(rival).back()->UserId;
    SetClock("13:10");
    Server::Database database(server.Folder() / "server.db");
    for (int level : {26, 27, 28}) {
        SCOPED_TRACE(level);
        // The comparison counts as 0 for the later player and as 1 for others. With 26, the later
        // player has level 26 and the first one 27, so the test covers three neighbouring pairs of
        // levels.
        database.Run("UPDATE arena_games SET level = ?1 + (user <> ?2)", {level, laterId});
        const auto first = StandingsIn(room, client)->Entries;
        const auto later = StandingsIn(room, rival)->Entries;
        ASSERT_EQ(first.size(), later.size());
        for (size_t i = 0; i < first.size(); ++i) EXPECT_LE(later[i]->Score, first[i]->Score) << i;
    }
}

TEST_F(ServerArenas, BetterScoresHardlyCostPlaces) {
    static constexpr int Rooms = 10;
    // Enters ten rooms in a row and gets the same score in each, so the rivals can adapt to it.
    // Returns the average rank. The coins cover the fee of 150 for each room.
    auto averagePlace = [&](const Client& player, int day, int score) {
        player.Give("Coins", 150 * Rooms);
        int places = 0;
        for (int hour = 1; hour <= Rooms; ++hour) {
            const DateTime entry = DateTime(2027, 3, day).AddHours(hour);
            server.Set("clock=" + entry.Format("yyyy-MM-ddTHH:mm:ssZ"));
            // The score is written straight into the database, because Play can overshoot and this
            // test needs the same score each time.
            const Text gameId = Begin(player)->GameId;
            Server::Database(server.Folder() / "server.db")
                .Run("UPDATE arena_games SET score = ?, state = ? WHERE game_id = ?",
                    {score, int(SitAndGoStatus::WaitingForPlayers), gameId});
            // The room was entered at the full hour, so 70 minutes later it is over and its prizes
            // are due. The next pass sets the clock back by ten minutes, to the start of the
            // following room.
            server.Set("clock=" + entry.AddMinutes(70).Format("yyyy-MM-ddTHH:mm:ssZ"));
            places += *EntriesOf(player).back()->Rank;
        }
        return double(places) / Rooms;
    };
    // The players use different days, and each has only their own results. If 115 points bring
    // place 7 on average, 300 points must bring a place better than 10, although the rivals are
    // stronger by then.
    const double usualPlace = averagePlace(client, 11, 115);
    EXPECT_LT(averagePlace(rival, 12, 300), usualPlace + 3) << "after " << usualPlace;
}

TEST_F(ServerArenas, AThrownAwayRoundBringsNoWeakerRivals) {
    Server::Database database(server.Folder() / "server.db");
    // Plays a round, and returns the level of the rivals that were chosen for it.
    auto play = [&](int score) {
        // The level is stored when the round begins, before its score is known. So the score
        // written here can influence only the rounds that come later.
        const Text gameId = Begin(client)->GameId;
        database.Run("UPDATE arena_games SET score = ?, state = ? WHERE game_id = ?",
            {score, int(SitAndGoStatus::WaitingForPlayers), gameId});
        return database.Run("SELECT level FROM arena_games WHERE game_id = ?", {gameId})[0][0].To<int>();
    };
    // The level in the fourth room, after a good round in each of the others, and perhaps a second round.
    int hour = 10;
    auto levelAfterThreeRooms = [&](std::optional<int> secondScore) {
        // The coins pay for up to seven rounds: two in each of three rooms, and the one in the
        // fourth. Deleting the old rows makes each series start without a history.
        client.Give("Coins", 150 * 7);
        database.Run("DELETE FROM arena_games");
        for (int room = 0; room < 3; ++room) {
            // `hour` goes on through all series. Three series of four rooms take it from 11 to 22,
            // so it stays within the day that SetClock uses.
            SetClock(Concat(++hour, ":10"));
            play(300);
            if (secondScore) play(*secondScore);
        }
        SetClock(Concat(++hour, ":10"));
        return play(300);
    };

    const int level = levelAfterThreeRooms(std::nullopt);
    // Half of the best score is 150. A round of 5 is below that and is left out, so the level
    // stays the same. A round of 160 counts, and lowers the average in each room from 300 to 230.
    EXPECT_EQ(levelAfterThreeRooms(5), level);
    EXPECT_LT(levelAfterThreeRooms(160), level) << "An honest second round counts";
}

TEST_F(ServerArenas, ARoundCostsOnlyWhatThePlayerHasSeen) {
    client.Give("Coins", 1000);
    const auto money = EntryMoney();
    LexaroGameCreateRequest request;
    request.GameMode = Lexaro::GameMode::SIT_N_GO;
    request.SitAndGoTierId = 1;
    request.Locale = GameLocale::English_US;
    request.ExpectedEntryCost = Make<LineItemAdjustmentDto>();
    // The real price is 150 coins. The wrong cases differ from it in the currency, in the amount,
    // or in both, and they come first, so that the money can be compared with the untouched sum.
    for (auto [commodity, quantity, isAccepted] : {std::tuple("Tickets", 2, false), {"Coins", 100, false},
             {"Gems", 150, false}, {"Coins", 150, true}}) {
        SCOPED_TRACE(Concat(quantity, ' ', commodity));
        request.ExpectedEntryCost->CommodityKey = commodity;
        request.ExpectedEntryCost->Quantity = quantity;
        // Failure returns something only if the server refuses the request, hence the negation.
        // The last request is accepted and really begins a round.
        EXPECT_EQ(!client.Failure(HttpMethod::Post, "hxgame", Server::Pack(request)), isAccepted);
        if (!isAccepted) EXPECT_EQ(EntryMoney(), money);
    }
    EXPECT_EQ(EntryMoney(), std::pair(money.first - 150, money.second));
}

TEST_F(ServerArenas, RushesBeginWithPlayableRacks) {
    // Racks are drawn at random, so a few good ones would prove little.
    constexpr int rounds = 100;
    client.Give("Coins", 150 * rounds);
    for (int round = 0; round < rounds; ++round) {
        const auto game = Begin(client, Rush);
        ASSERT_TRUE(game);
        const auto player = GetParcelOrFail<ClassicLexaroDataParcel>(game->Data)->Players.at(0);
        const auto& rack = player.As<LexaroPlayerStateDataParcel>()->Rack;
        EXPECT_TRUE(
            IsPlayable(GameLocale::English_US, BotMoveHelper::CreateRack(GameLocale::English_US, rack)))
            << Join(rack, "");
    }
}

TEST_F(ServerArenas, ARemovedArenaRefundsItsEntryFee) {
    const auto before = EntryMoney();
    Play();
    EXPECT_NE(EntryMoney(), before);
    // The answer tells whether anything was refunded. It must be no while the arena exists, yes
    // once it is gone, and no again afterwards, since a fee may come back only once.
    auto refund = [&] { return client.Post<RefundResponse>("hxgame/refund", Response())->Data; };
    EXPECT_FALSE(refund());
    // Arena 99 doesn't exist.
    Server::Database(server.Folder() / "server.db").Run("UPDATE arena_games SET room = '99-5'");
    EXPECT_TRUE(refund());
    EXPECT_FALSE(refund());
    EXPECT_EQ(EntryMoney(), before);
}

TEST_F(ServerArenas, ARoundWithoutWordsIsNotRefundedAfterAScoredOne) {
    Play();
    const auto before = EntryMoney();
    // This second round is paid for but gets no word. It belongs to the same room as the scored
    // one, so there is a single entry, which gets its prizes instead of a refund.
    ASSERT_TRUE(Begin(client));
    ASSERT_NE(EntryMoney(), before);

    SetClock("13:10");
    EXPECT_FALSE(client.Post<RefundResponse>("hxgame/refund", Response())->Data);
    const auto entries = EntriesOf(client);
    ASSERT_EQ(entries.size(), 1u);
    EXPECT_FALSE(entries[0]->RewardInboxId.Empty());
}

// The rival leaves a round that is a little behind. At the end, the bonus for its stars takes the rival into
// the lead.
TEST_F(ServerArenas, OnlyOnePlayerWinsTheFirstPrize) {
    static constexpr int AboveAllComputerPlayers = 450;
    const int score = Play({.score = AboveAllComputerPlayers});
    SetClock("12:30");
    // Ends the client's round now, so its bonus is already in the table when the rival plays. The
    // rival's round is left open. With a bonus of a quarter, 450 points become 562 and 451 become
    // 563, so the order changes only when the rival's round ends.
    ListGames();
    Play(rival, {.score = score + 1});

    SetClock("13:10");
    int firstPrizes = 0;
    // The client asks first. At that moment, the rival's round must already count with its bonus,
    // or both would get the first prize.
    for (auto* player : {&client, &rival}) {
        const auto prizes = RoomPrizes(*player);
        ASSERT_EQ(prizes.size(), 1u);
        // The silver box is the mark of the first prize here, so the boxes of both players are
        // counted together.
        firstPrizes += int(std::ranges::count(
            prizes[0]->Rewards, "PrizeBox.Silver", [](auto& line) { return line->CommodityKey; }));
    }
    EXPECT_EQ(firstPrizes, 1);
}

TEST_F(ServerArenas, ABrokenRoundCostsNobodyThePrizes) {
    Play();
    Play(rival);
    const std::string route = "hxgame/" + EntriesOf(rival).at(0)->GameId.Str();
    const auto broken = rival.Get<GameDetailDto>(route);
    server.allowsErrors = true;
    // Without this parcel, the saved game has no time limit, so the server can't end the round in
    // the usual way. The rival must get prizes all the same, and so must the client, whose room
    // includes that round.
    std::erase_if(broken->Data, [](auto& parcel) { return parcel.template Is<TimeLimitDataParcel>(); });
    Server::Database(server.Folder() / "server.db")
        .Run("UPDATE games SET game = ? WHERE id = ?", {Server::Pack(*broken), broken->GameId});

    SetClock("13:10");
    for (auto* player : {&client, &rival}) EXPECT_EQ(RoomPrizes(*player).size(), 1u);
}

TEST_F(ServerArenas, TheLastRoomsOfAWeekCountForItsLeague) {
    // March 14 is a Sunday, and the league's week ends at midnight. The room entered at 23:10
    // closes at that moment too, so its prizes are due six minutes into the new week.
    server.Set("clock=2027-03-14T23:10:00Z");
    // The player has to be in this week's league before the week ends. The other league tests ask
    // for the status first for the same reason.
    ASSERT_TRUE(client.Get<LeagueProgressionDto>("leagues/status"));
    Play();
    auto rollOver = [&](std::string_view time) {
        server.Set(Concat("clock=2027-03-15T", time, "Z"));
        return client.Post<LeagueRolloverResponse>("leagues/rollover", Response());
    };
    EXPECT_FALSE(rollOver("00:05:59")) << "The last rooms of the week don't have their prizes yet";
    const auto lastWeek = rollOver("00:06:00");
    ASSERT_TRUE(lastWeek);
    EXPECT_GT(lastWeek->Leaderboard->Status->Points, 0);
}

TEST_F(ServerArenas, LeagueWinnersMeetStrongerRivalsTheNextWeek) {
    static constexpr int MaxScoreInTheSecondLeague = 220;
    // Each player goes through both weeks, so the clock returns to the first Sunday for the second
    // player. With 1500 trophies, the player goes up, with 50 the player doesn't.
    for (auto [player, trophies, areRivalsStrong] : {std::tuple(&client, 1500, true), {&rival, 50, false}}) {
        server.Set("clock=2027-03-14T22:30:00Z");
        ASSERT_TRUE(player->Get<LeagueProgressionDto>("leagues/status"));
        player->Give("LexaroTrophies", trophies);
        server.Set("clock=2027-03-15T00:30:00Z");
        ASSERT_TRUE(player->Post<LeagueRolloverResponse>("leagues/rollover", Response()));

        // One hour before the week ends, the rivals have collected nearly all of their points, so
        // the best of them shows how strong the league is.
        server.Set("clock=2027-03-21T23:00:00Z");
        const auto rivals =
            player->Get<LeagueLeaderboardResponse>("leagues/leaderboard")->Leaderboard->Entries;
        EXPECT_EQ(rivals.at(0)->Score > MaxScoreInTheSecondLeague, areRivalsStrong) << rivals[0]->Score;
        for (auto& entry : rivals) EXPECT_EQ(entry->Score % 5, 0) << "All prizes are multiples of five";
    }
}

TEST_F(ServerArenas, WhoeverWinsNoTrophiesGoesDownALeagueExceptInClassic) {
    using ::Lexaro::GameMode;
    for (auto [player, mode, tier] :
        {std::tuple(&client, GameMode::MODERN, 0), {&rival, GameMode::CLASSIC, 1}}) {
        auto endWeek = [&](std::string_view date) {
            server.Set(Concat("clock=", date, "T00:30:00Z"));
            return player->Post<LeagueRolloverResponse>("leagues/rollover", Response())->CurrentStatus->Tier;
        };
        server.Set("clock=2027-03-14T22:30:00Z");
        ASSERT_TRUE(player->Get<LeagueProgressionDto>("leagues/status"));
        player->Give("LexaroTrophies", 1500);
        // The first week is the same for both: 1500 trophies lead from the lowest league, 0, to
        // league 1. Only then do the game modes differ.
        EXPECT_EQ(endWeek("2027-03-15"), 1);

        SetDefaultGameModeRequest request;
        request.GameMode = mode;
        player->Send(HttpMethod::Put, "me/defaultgamemode", Pack(request));
        // No trophies were won in the second week. So the player of MODERN falls back to 0, while
        // the one of CLASSIC stays in 1.
        EXPECT_EQ(endWeek("2027-03-22"), tier);
    }
}

TEST_F(ServerArenas, BootingWithTheClockAheadEndsNoLeague) {
    // Returns whether the week was over.
    auto rollOver = [&] { return bool(client.Post<LeagueRolloverResponse>("leagues/rollover", Response())); };
    server.Set("clock=2027-03-14T22:30:00Z");
    ASSERT_TRUE(client.Get<LeagueProgressionDto>("leagues/status"));
    client.Give("LexaroTrophies", 60);

    // This date is half an hour into the next week, but it isn't confirmed. The league must
    // neither end nor lose its 60 points.
    server.Set("told=no&date=2027-03-15T00:30:00Z");
    EXPECT_FALSE(rollOver());
    server.Set("told=yes&date=2027-03-14T22:32:00Z");
    EXPECT_EQ(client.Get<LeagueProgressionDto>("leagues/status")->Points, 60);

    // The same time as before, but now as the real one. That the week ends this time shows that it
    // was refused earlier because of the unconfirmed date.
    server.Set("clock=2027-03-15T00:30:00Z");
    EXPECT_TRUE(rollOver());
}
