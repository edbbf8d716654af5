/*
 * Tries out calendars against faulty files, edited event lists and clocks that are wrong. The
 * first tests work on Calendar and TakeTurns directly or on the real content files, while the last
 * two run a TestServer, change its date and look at its pages and database. The clock service and
 * the file of RememberTurnsIn outlive a single call, so a test that depends on them sets them
 * before it asks for the current round.
 */
#include "server/modes/calendar.h"

#include <gtest/gtest.h>

#include "metagame/api/records/charms.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "server/core/content.h"
#include "server/core/testing.h"
#include "server/modes/ladders.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server;
using namespace Lexaro::Server::Testing;
using Kindrel::Testing::TestClock;

TEST(ServerCalendar, IsRefusedWithoutHoursOrEvents) {
    // Gives access to ReadTree, which is protected.
    struct Reader : ContentFile {
        // Naming the member through Reader passes the access check, yet the pointer has the type
        // of a ContentFile member, so it works on a file that isn't a Reader.
        static Holder Read(const ContentFile& file, const Value& tree) {
            return (file.*&Reader::ReadTree)(tree);
        }
    };
    int calendarCount = 0;
    for (auto* file : ContentFile::All()) {
        const auto bytes = ReadFile(ContentFolder() / "server" / file->Name);
        // A file that can't be read becomes an empty text, which has no calendar and is skipped
        // below. The count at the end keeps the test from passing when nothing was found.
        const std::string text(bytes ? AsChars(*bytes) : "");
        const std::string_view calendar = "\"Calendar\": {";
        if (text.find(calendar) == text.npos) continue;
        EXPECT_NO_THROW(Reader::Read(*file, ParseJson(text, true)));

        // A calendar whose breaks leave no hours.
        for (size_t at = text.find(calendar); at != text.npos; at = text.find(calendar, at + 1)) {
            std::string faulty = text;
            // The replaced part stops before the first closing brace, which then closes the faulty
            // calendar. This needs calendars without nested braces. Six hours with a break of six
            // are refused because CheckCalendar wants Hours to be greater. Each pass edits a fresh
            // copy, so the other calendars of the file stay valid and `at` still fits the text.
            faulty.replace(at, text.find('}', at) - at, Concat(calendar, "\"Hours\": 6, \"BreakHours\": 6"));
            EXPECT_THROW(Reader::Read(*file, ParseJson(faulty, true)), FormatError)
                << file->Name << ' ' << at;
            ++calendarCount;
        }
        // A file without the things that take turns.
        for (const char* list : {"Events", "Albums", "Currencies"}) {
            auto tree = ParseJson(text, true).As<Value::Map>();
            // Looks at the top level only, where the calendar and its list are neighbours.
            // Calendars deeper in the tree are covered by the loop above.
            if (!tree.Contains("Calendar") || !tree.Contains(list)) continue;
            tree.Set(list, Value::List());
            EXPECT_THROW(Reader::Read(*file, tree), FormatError) << file->Name << ' ' << list;
        }
    }
    EXPECT_GE(calendarCount, 12);
}

TEST(ServerCalendar, WeeklyRoundsBeginOnMondayUnlessShifted) {
    auto at = [](const char* time) { return *DateTime::Parse(time); };
    Server::Calendar weekly;
    const Round week = weekly.RoundAt(at("2026-12-26T18:00:00Z"));
    EXPECT_EQ(week.Start, at("2026-12-21T00:00:00Z"));
    EXPECT_EQ(week.End, at("2026-12-28T00:00:00Z"));
    // The end of a round is already part of the next one if there is no break between them.
    EXPECT_EQ(weekly.RoundAt(week.End).Number, week.Number + 1);

    // 4 * 24 + 18 hours after Monday midnight is Friday at 18:00. A break of 120 hours leaves 168
    // - 120 = 48 hours, so the round ends on Sunday at 18:00. Wednesday the 30th lies in the
    // break, and RoundAt still returns the weekend before it.
    weekly.ShiftHours = 4 * 24 + 18;
    weekly.BreakHours = 5 * 24;
    const Round weekend = weekly.RoundAt(at("2026-12-30T00:00:00Z"));
    EXPECT_EQ(weekend.Start, at("2026-12-25T18:00:00Z"));
    EXPECT_EQ(weekend.End, at("2026-12-27T18:00:00Z"));
}

// If a saved round lies ahead, a clock was ahead or the calendar was edited. Such a round counts as past.
TEST(ServerCalendar, ASavedRoundFromTheFutureCountsAsPast) {
    CommonServiceFactory::Register<IClock>(Make<Clock>());
    Server::Calendar weekly;
    const Round current = weekly.Current();
    const struct {
        int number;
        DateTime start;
        bool isPast;
    } cases[] = {
        {current.Number - 3, weekly.RoundNumbered(current.Number - 3).Start, true},
        {current.Number, current.Start, false},
        {current.Number + 1, weekly.RoundNumbered(current.Number - 1).Start, true},
        {current.Number + 900, weekly.RoundNumbered(current.Number - 1).Start, true},
    };
    // With N as the current number, N + 1 and N + 900 both get the start of round N - 1, which
    // makes them past, but each keeps its own number.
    for (auto& [number, start, isPast] : cases) {
        SCOPED_TRACE(number - current.Number);
        EXPECT_EQ(weekly.StoredRound(number).Number, number);
        EXPECT_EQ(weekly.StoredRound(number).Start, start);
        EXPECT_EQ(weekly.IsPast(number), isPast);
    }
}

// Players notice an edit only when they update, perhaps some rounds later. Whatever runs then must go on.
TEST(ServerCalendar, TheCurrentEventGoesOnWhenItsListIsEdited) {
    // The test keeps this reference to move the time later. It is a Wednesday noon, so adding
    // seven days leads to the next weekly round.
    const auto clock = Make<TestClock>(DateTime(2027, 3, 10, 12));
    CommonServiceFactory::Register<IClock>(clock);
    using Names = std::vector<Text>;
    // Each call makes a new Calendar with a TurnShift of 0, as if the file had just been read.
    // What carries over between calls is only what TakeTurns remembers under "test".
    auto readCurrent = [](const Names& names, int hours = 7 * 24) {
        Server::Calendar calendar;
        calendar.Hours = hours;
        TakeTurns("test", calendar, names);
        return calendar.Current().PickFrom(names);
    };
    const auto folder = std::filesystem::temp_directory_path() / Guid::New().Digits();

    for (auto& list : {Names{"A", "B", "C"}, Names{"B", "C", "A"}, Names{"C", "A", "B"}}) {
        // A file for each list, named after its first event, so that one pass doesn't inherit the
        // turns of another.
        RememberTurnsIn(folder / list[0].Str());
        readCurrent(list);
        // Two rounds go by without a read, so the event to preserve isn't the one that was current
        // at the last read.
        clock->now = clock->now.AddDays(14);
        const Text current = readCurrent(list);
        SCOPED_TRACE(Concat("The current event is ", current));

        Names longer = list;
        longer.push_back("D");
        // Without a shift, a longer list would change the event: round 10 picks index 10 % 3 = 1,
        // but 10 % 4 = 2 after the addition. A TurnShift of 3 brings it back, as 13 % 4 = 1.
        EXPECT_EQ(readCurrent(longer), current);
        longer.insert(longer.begin(), "E");
        EXPECT_EQ(readCurrent(longer), current);
        EXPECT_EQ(readCurrent(longer, /*hours=*/72), current);
        EXPECT_EQ(readCurrent(longer), current);

        // If the event itself is removed, the next one begins.
        auto place = std::ranges::find(longer, current);
        // `erase` returns the place of the following name. In E, A, B, C, D with B as the current
        // event, that is C.
        place = longer.erase(place);
        const Text next = place == longer.end() ? longer[0] : *place;
        EXPECT_EQ(readCurrent(longer), next);
        // Four names are left, so 28 days are one full cycle and lead back to the same event.
        clock->now = clock->now.AddDays(7 * std::ssize(longer));
        EXPECT_EQ(readCurrent(longer), next);
    }

    Names threeWeeks;
    RememberTurnsIn(folder / "equal");
    for (int week = 0; week < 3; ++week) {
        // Three rounds in a row must go through all three places. If the second A were mistaken
        // for the first when the list is read again, the turn would slip back and B could be
        // missed.
        threeWeeks.push_back(readCurrent({"A", "A", "B"}));
        clock->now = clock->now.AddDays(7);
    }
    EXPECT_EQ(std::ranges::count(threeWeeks, "B"), 1);

    // These people have played before the server remembered anything. The list had two events then.
    for (const char* file : {"even week", "odd week"}) {
        // Without a file TakeTurns does nothing, so this is the plain choice by round number,
        // which players had before.
        RememberTurnsIn({});
        const Text current = readCurrent({"A", "B"});
        RememberTurnsIn(folder / file, /*hasPlayers=*/true);
        EXPECT_EQ(readCurrent({"A", "B", "C"}), current);
        // The next round number has the other parity, so both A and B get to be the current event
        // once.
        clock->now = clock->now.AddDays(7);
    }
    // Ends the remembering before its folder is deleted, so that later tests don't use a file in
    // it.
    RememberTurnsIn({});
    std::filesystem::remove_all(folder);
}

TEST(ServerCalendar, BootingWithTheClockBehindChangesNoSavedDate) {
    TestServer server;
    server.Set("clock=2027-03-10T12:00:00Z");
    const Player player(server);
    const int userId = player.userId;
    // 15 minutes ahead of the server's clock, so these dates are plausible now but lie years ahead
    // in 2010.
    const DateTime later(2027, 3, 10, 12, 15, 0, 0, DateTimeKind::Utc);
    // Opens the pages that read the saved dates.
    auto openPages = [&] {
        for (auto* page : {"adventure", "treeclimbs", "store", "inbox/unclaimed"}) {
            EXPECT_FALSE(player.Failure(HttpMethod::Get, page)) << page;
        }
    };
    // Lets the server create its own rows first. The row in `challenges` is never inserted by this
    // test.
    openPages();

    SqliteFile database(server.Folder() / "server.db");
    ClimbState duels;
    duels.NextEntry = later;
    database.Run("INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, 'duels', ?)",
        {userId, player.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0)->Key, Pack(duels)});
    CalendarUserProfile puzzles;
    puzzles.MonthlyPieces = 100;
    database.Run("INSERT INTO calendars (user, key, state) VALUES (?, '2027-3', ?)", {userId, Pack(puzzles)});
    database.Run("INSERT OR REPLACE INTO hearts VALUES (?, ?)", {userId, later.Ticks()});
    database.Run("INSERT INTO purchase_limits VALUES (?, 'Gift', 1, ?)", {userId, later.Ticks()});

    static constexpr const char* queries[] = {
        "SELECT state FROM ladder_climbs WHERE kind = 'duels'",
        "SELECT state FROM calendars",
        "SELECT due FROM hearts",
        "SELECT until FROM purchase_limits",
        "SELECT dismissed FROM challenges WHERE id = 'posted'",
    };
    auto readDates = [&] {
        std::vector<std::vector<SqliteFile::Row>> results;
        for (auto* query : queries) results.push_back(database.Run(query));
        return results;
    };
    const auto before = readDates();

    // The machine was just switched on, and its clock is years behind.
    server.Set("told=no&date=2010-01-01T12:00:00Z");
    openPages();
    const auto afterBoot = readDates();
    // Then the network confirms this date, and the server trusts it.
    server.Set("told=yes");
    openPages();
    const auto afterConfirmation = readDates();

    for (size_t i = 0; i < std::size(queries); ++i) {
        SCOPED_TRACE(queries[i]);
        // Two empty results would be equal too, so each query has to find its row.
        EXPECT_EQ(before[i].size(), 1u);
        EXPECT_TRUE(afterBoot[i] == before[i]);
        EXPECT_FALSE(afterConfirmation[i] == before[i])
            << "Now the saved date seems to come from a clock that was ahead";
    }
}

TEST(ServerCalendar, CorrectingAClockThatWasBehindExpiresNoGifts) {
    TestServer server;
    server.Set("date=2026-11-01T12:00:00Z");
    const Player player(server);
    player.Give("Charm.UnlimitedDuels.2h", 2);
    player.Give("NoAds.Hour");
    // Exactly one is expected, so a second welcome gift would fail the test as well as a lost one.
    auto hasWelcomeGift = [&] {
        const auto entries = player.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards;
        return std::ranges::count(entries, "welcome", [](auto& entry) { return entry->RewardId; }) == 1;
    };
    auto charms = [&] { return player.Get<UserCharmsResponse>("charms/me")->UserCharms; };

    EXPECT_TRUE(hasWelcomeGift());
    ASSERT_EQ(charms().size(), 2u);
    EXPECT_FALSE(player.Failure(HttpMethod::Post, Concat("charms/activate/", charms()[0]->InboxRewardId)));

    server.Set("date=2026-12-31T12:00:00Z");
    EXPECT_TRUE(hasWelcomeGift());
    EXPECT_EQ(charms().size(), 2u) << "One charm is active, and one is kept";
    const auto profile = player.Get<ProfileResponse>(Concat("profile/get/", player.userId))->Profile;
    // The hour without ads was given at 12:00 on November 1. The correction moves its end by the
    // same 60 days, from 13:00 on that day to 13:00 on December 31.
    EXPECT_EQ(profile->NoAdsExpiration, DateTime(2026, 12, 31, 13));
    // Now two hours really pass after the correction, which uses up the active charm of two hours
    // and leaves the other.
    server.Set("clock=2026-12-31T14:00:00Z");
    EXPECT_EQ(charms().size(), 1u);
}
