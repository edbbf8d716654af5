/*
 * Plays daily puzzles through the requests of a client and moves the server's clock past midnights
 * and month ends to see what still counts. The fixture begins a puzzle and builds word submissions
 * dated just after its start, so a test can post them days later as words that were found in time.
 * The tests then read the game, the inbox, the calendar or the profile to see where the results
 * went. The clock has to be set before a puzzle begins, because that moment decides its day, month
 * and end.
 */
#include <gmock/gmock.h>

#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/modes/daily_puzzle.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "server/core/testing.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server;
using namespace Lexaro::Server::Testing;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Each test gets a fixture of its own, and with it a server of its own.
struct ServerPuzzle : testing::Test {
    TestServer server;

    void SetClock(const char* time) const { server.Set(Concat("clock=", time)); }

    // Begins the puzzle of the day.
    static Ref<GameDetailDto> Begin(const Client& player) {
        LexaroGameCreateRequest request;
        request.GameMode = ::Lexaro::GameMode::DAILY_PUZZLE;
        request.Locale = GameLocale::English_US;
        // If today's puzzle has been begun already, this returns the same game, which the midnight
        // test uses to compare ids.
        return player.Post<GameDetailDto>("hxgame", request);
    }
    // An action that spells the word with the letters of the puzzle's wheel.
    static Ref<WordSubmitAction> NewSubmission(const GameDetailDto& game, const Text& word, const Text& id) {
        auto submit = Make<WordSubmitAction>();
        submit->Id = id;
        submit->UserId = game.Players.at(0)->UserId;
        // The date lies within the puzzle's day, whatever the clock says when the word is posted.
        // Tests about late words set another date.
        submit->TurnDate = game.StartDate.AddMinutes(1);
        submit->SelectedIndices = SpellOnWheel(*PuzzleOf(game)->TilesCollection, word.View());
        return submit;
    }

    static Ref<DailyPuzzleDataParcel> PuzzleOf(const GameDetailDto& game) {
        return GetParcelOrFail<DailyPuzzleDataParcel>(game.Data);
    }
    void WinPieces(const Client& player, const char* count) const {
        // The command below needs this setting. It adds pieces to the calendar of the month that
        // the server's clock shows, without any puzzle being played.
        server.Set("setting=developer-commands-enabled:true");
        CommandEvent command;
        command.Key = "puzzle-grant-puzzle-pieces";
        command.Arguments = {count};
        // A failed ASSERT leaves only this helper, and the calling test goes on.
        ASSERT_FALSE(player.Failure(HttpMethod::Post, "debug-menu/commands", Pack(command)));
    }
    // The ids of the player's inbox entries that begin like this.
    static std::vector<std::string> InboxIds(const Client& player, std::string_view beginning) {
        std::vector<std::string> ids;
        // In the tests of monthly rewards, this is the first request after the clock has moved. So
        // reading the inbox must itself bring in what is owed.
        const auto inbox = player.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
        for (auto& entry : inbox->UnclaimedRewards) {
            if (entry->RewardId.View().starts_with(beginning)) ids.push_back(entry->RewardId.Str());
        }
        return ids;
    }
};

}

// The first two zones are the same in winter and in summer. In both, the new day begins at 5:00
// UTC, so in July the puzzle changes at 1:00 by the local daylight time. The sign in a TZ value is
// reversed: EAST-13 is 13 hours ahead of UTC, so its midnight is at 11:00 UTC on the day before.
TEST_F(ServerPuzzle, ANewPuzzleComesAtMidnightInTheStandardTimeOfTheServer) {
    struct Day {
        const char *zone, *evening, *lastMinute, *nextDay;
    };
    for (auto& [zone, evening, lastMinute, nextDay] : {
             Day{"EST5EDT", "2027-03-10T23:30:00Z", "2027-03-11T04:59:00Z", "2027-03-11T05:00:00Z"},
             Day{"EST5EDT", "2027-07-10T23:30:00Z", "2027-07-11T04:59:00Z", "2027-07-11T05:00:00Z"},
             Day{"EAST-13", "2027-03-10T07:00:00Z", "2027-03-10T10:59:00Z", "2027-03-10T11:00:00Z"},
             Day{"EAST-5:45", "2027-03-10T07:00:00Z", "2027-03-10T18:14:00Z", "2027-03-10T18:15:00Z"},
         }) {
        SCOPED_TRACE(nextDay);
        // The server starts again with the new zone. The test then goes back to UTC for itself.
        server.Restart([zone] { setenv("TZ", zone, 1); });
        setenv("TZ", "UTC", 1);
        SetClock(evening);
        // A new player has no puzzle yet, so each zone starts from nothing.
        const Player player(server);
        const auto game = Begin(player);
        // The first moment of each row falls on the 10th in its zone, such as 20:00 for 7:00 UTC
        // in EAST-13.
        EXPECT_EQ(PuzzleOf(*game)->PuzzleDate.Day(), 10);
        EXPECT_EQ(game->Expires, DateTime::Parse(nextDay));

        SetClock(lastMinute);
        EXPECT_EQ(Begin(player)->GameId, game->GameId);

        SetClock(nextDay);
        EXPECT_EQ(PuzzleOf(*Begin(player))->PuzzleDate, PuzzleOf(*game)->PuzzleDate.AddDays(1));
    }
}

// At 1:00 UTC on 11 March, it is still 20:00 on 10 March in EST5EDT. The puzzle of the 10th must
// therefore be today's puzzle again and last until 5:00 UTC.
TEST_F(ServerPuzzle, AfterAJourneyWestAPuzzleLastsUntilItsDayEndsThere) {
    SetClock("2027-03-10T12:00:00Z");
    const Player player(server);
    Begin(player);

    server.Restart([] { setenv("TZ", "EST5EDT", 1); });
    setenv("TZ", "UTC", 1);
    SetClock("2027-03-11T01:00:00Z");
    const auto game = player.Get<GameDetailDto>("puzzle");
    EXPECT_EQ(game->Expires, DateTime(2027, 3, 11, 5));
    ProcessEventsRequest turn;
    for (auto& word : PuzzleOf(*game)->RequiredWords) {
        turn.Actions.push_back(NewSubmission(*game, word, word));
        // This is after midnight in UTC but before the new end, so the words only count if the end
        // has moved.
        turn.Actions.back()->TurnDate = DateTime(2027, 3, 11, 1);
    }
    EXPECT_TRUE(player.Post<GameDetailDto>(Concat("hxgame/", game->GameId), turn)->IsGameOver());
}

TEST_F(ServerPuzzle, LastMonthsUnclaimedRewardsGoToTheInboxOnce) {
    SetClock("2027-03-31T12:00:00Z");
    const Player player(server);
    // Four pieces are enough for the first reward and for no other, which is why a single id is
    // expected below.
    WinPieces(player, "4");
    // March isn't over, so its reward can still be claimed from the calendar and isn't posted.
    EXPECT_THAT(InboxIds(player, "puzzle-"), IsEmpty());

    SetClock("2027-04-01T12:00:00Z");
    EXPECT_THAT(InboxIds(player, "puzzle-"), ElementsAre("puzzle-2027-3-0"));
    ASSERT_FALSE(player.Failure(HttpMethod::Post, "inbox/claim/puzzle-2027-3-0"));
    EXPECT_THAT(InboxIds(player, "puzzle-"), IsEmpty());

    // By now, March is settled. So a reward that is added later isn't owed for that month.
    SetClock("2027-05-01T12:00:00Z");
    EXPECT_THAT(InboxIds(player, "puzzle-"), IsEmpty());
    SqliteFile database(server.Folder() / "server.db");
    CalendarUserProfile unpaid;
    unpaid.MonthlyPieces = 100;
    // Gives the stored months many pieces and no claims, as if all rewards were new. Only the
    // state is written, so the settled mark stays, and this mark alone must keep the inbox empty.
    database.Run("UPDATE calendars SET state = ?", {Pack(unpaid)});
    EXPECT_THAT(InboxIds(player, "puzzle-"), IsEmpty());
}

// In August, March is a past month: its reward is posted and the month is settled. When the clock
// is right again, March must go on with its four pieces and its claim.
TEST_F(ServerPuzzle, PiecesAndClaimsSurviveAClockThatWasAhead) {
    const Player player(server);
    auto calendar = [&] { return player.Get<CalendarUserProfile>("puzzle/profile/me"); };

    SetClock("2027-03-30T12:00:00Z");
    WinPieces(player, "4");
    // The clock is months ahead for a while.
    SetClock("2027-08-30T12:00:00Z");
    EXPECT_THAT(InboxIds(player, "puzzle-"), ElementsAre("puzzle-2027-3-0"));
    // Gives August a calendar too, so that a month later than the current one exists when the
    // clock goes back.
    WinPieces(player, "1");

    SetClock("2027-03-30T13:00:00Z");
    ASSERT_FALSE(player.Failure(HttpMethod::Post, "inbox/claim/puzzle-2027-3-0"));
    EXPECT_EQ(calendar()->MonthlyPieces, 4);
    EXPECT_THAT(calendar()->ClaimedCalendarRewardIndices, ElementsAre(0));
    // Saving these pieces must reopen March, which was settled in August. The first reward is
    // already claimed, so the entry expected in April comes from a further one.
    WinPieces(player, "100");
    SetClock("2027-04-01T12:00:00Z");
    EXPECT_FALSE(InboxIds(player, "puzzle-2027-3-").empty())
        << "The rewards for the pieces won since then are still owed";
}

TEST_F(ServerPuzzle, ALatePuzzleDoublesTheFullChestOfItsOwnDay) {
    static constexpr int PointsOfFullChest = 150;
    // One total lies below the points of a full chest and one above, so both outcomes are seen.
    for (int points : {100, 200}) {
        SetClock("2027-03-28T12:00:00Z");
        const Player player(server);
        // Numbers the day as the server does, by whole days of ticks. The tally below and the id
        // of the inbox entry both use this number.
        const int day = int(DateTime(2027, 3, 28, 0, 0, 0, 0, DateTimeKind::Utc).Ticks() / TimeSpan::PerDay);
        // Writes the day's points straight into the database, so the chest is full or not without
        // any game being played for it.
        SqliteFile(server.Folder() / "server.db")
            .Run("INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, ?)", {player.userId, day, points});
        const auto game = Begin(player);
        const auto puzzle = PuzzleOf(*game);
        // The id expected at the end contains this place, so the test stops here if another chest
        // is to be doubled that day.
        ASSERT_EQ(puzzle->RewardedDPCIndex, 1);

        SetClock("2027-03-29T12:00:00Z");
        EXPECT_THAT(InboxIds(player, "doubled-"), IsEmpty());
        ProcessEventsRequest turn;
        for (auto& word : puzzle->RequiredWords) {
            if (turn.Actions.empty()) {
                // This word comes a second late. The others must still count.
                auto late = turn.Actions.emplace_back(Make<WordSubmitAction>());
                late->Id = "late";
                late->UserId = player.userId;
                late->TurnDate = game->Expires->AddSeconds(1);
            }
            // Each required word is also sent with a date in time, the first one included, so the
            // puzzle gets solved in spite of the late action.
            turn.Actions.push_back(NewSubmission(*game, word, word));
        }
        const auto refusal = player.Failure(HttpMethod::Post, Concat("hxgame/", game->GameId), Pack(turn));
        ASSERT_FALSE(refusal) << refusal->ToString();

        if (points < PointsOfFullChest) {
            EXPECT_THAT(InboxIds(player, "doubled-"), IsEmpty());
        } else {
            EXPECT_THAT(InboxIds(player, "doubled-"), ElementsAre(Concat("doubled-1-", day)));
        }
    }
}

// A puzzle can only begin on its own day, so all three are begun before the first is solved.
TEST_F(ServerPuzzle, AStreakCountsPuzzlesThatArriveLate) {
    // In the second case, the clock was ahead when the last puzzle began.
    for (const char* now : {"2027-03-31T13:00:00Z", "2027-03-30T13:00:00Z"}) {
        const Player player(server);
        std::vector<Ref<GameDetailDto>> games;
        for (const char* day : {"2027-03-29T12:00:00Z", "2027-03-30T12:00:00Z", "2027-03-31T12:00:00Z"}) {
            SetClock(day);
            games.push_back(Begin(player));
        }

        // The last day comes first and the middle one last. The streak is 1 until the 30th joins
        // both ends, and must then be 3. In the second case, the 31st is tomorrow by then.
        for (size_t day : {2, 0, 1}) {
            ProcessEventsRequest turn;
            for (auto& word : PuzzleOf(*games[day])->RequiredWords) {
                turn.Actions.push_back(NewSubmission(*games[day], word, word));
            }
            ASSERT_FALSE(player.Failure(HttpMethod::Post, Concat("hxgame/", games[day]->GameId), Pack(turn)));
            SetClock(now);
        }

        const auto profile = player.Get<ProfileResponse>(Concat("profile/get/", player.userId))->Profile;
        EXPECT_EQ(profile->Stats->UserStats.Get("WinStreak.ANAGRAM.DAILY_PUZZLE"), 3) << now;
    }
}

TEST_F(ServerPuzzle, NewWordsFromASecondDeviceCount) {
    server.allowsErrors = true;  // the rules log an error for a hint that isn't due
    const Player player(server);
    const auto game = Begin(player);
    const auto words = PuzzleOf(*game)->RequiredWords;
    // Sends the actions. Returns how many words are found by then, or Refused.
    constexpr int64_t Refused = -1;
    // Counts the word actions stored in the game, so a repeated word doesn't raise the number. A
    // refused request gives no answer.
    auto countWordsAfter = [&](const std::vector<Ref<ActionBase>>& actions) {
        ProcessEventsRequest turn;
        turn.Actions = actions;
        const auto answer = player.Post<GameDetailDto>(Concat("hxgame/", game->GameId), turn);
        if (!answer) return Refused;
        return int64_t(std::ranges::count_if(
            PuzzleOf(*answer)->Actions, [](auto& action) { return action.template Is<WordSubmitAction>(); }));
    };
    // This hint isn't due, as if the first device had used it.
    auto hint = Make<DailyPuzzleHintBoostAction>();
    hint->Id = "hint";
    hint->UserId = game->Players.at(0)->UserId;
    // A free hint needs no payment, so it is the rules that refuse it and not an empty purse.
    hint->IsFreebie = true;

    EXPECT_EQ(countWordsAfter({NewSubmission(*game, words.at(0), "first")}), 1);
    // The id is new, so the server can't skip this as an action it knows. It must recognise the
    // word itself and accept it without counting it twice.
    EXPECT_EQ(countWordsAfter({NewSubmission(*game, words[0], "second")}), 1);
    // The hint is the only action, so its refusal fails the whole request.
    EXPECT_EQ(countWordsAfter({hint}), Refused);
    // One refusal among four actions doesn't fail the request. The known word adds nothing and the
    // two new ones raise the count from 1 to 3.
    EXPECT_EQ(countWordsAfter({NewSubmission(*game, words[0], "third"), hint,
                  NewSubmission(*game, words.at(1), "fourth"), NewSubmission(*game, words.at(2), "fifth")}),
        3);
}
