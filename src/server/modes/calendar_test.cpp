#include "server/modes/calendar.h"

#include <gtest/gtest.h>

#include "metagame/api/records/charms.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/sqlite_file.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "server/core/content.h"
#include "server/core/testing.h"
#include "server/modes/ladders.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server;
using namespace Lexaro::Server::Testing;

TEST(ServerCalendar, IsRefusedWithoutHoursOrEvents) {
    // Gives access to Make, which is protected.
    struct Reader : ContentFile {
        static Holder Read(const ContentFile& file, const Value& tree) { return (file.*&Reader::Make)(tree); }
    };
    int calendars = 0;
    for (auto* file : ContentFile::All()) {
        const auto text = ReadFile(ContentFolder() / "server" / file->Name);
        const std::string good(text ? AsChars(*text) : "");
        const std::string_view calendar = "\"Calendar\": {";
        for (size_t at = good.find(calendar); at != good.npos; at = good.find(calendar, at + 1)) {
            std::string spoiled = good;
            spoiled.replace(at, good.find('}', at) - at, Concat(calendar, "\"Hours\": 6, \"BreakHours\": 6"));
            EXPECT_NO_THROW(Reader::Read(*file, ParseJson(good, true)));
            EXPECT_THROW(Reader::Read(*file, ParseJson(spoiled, true)), FormatError)
                << file->Name << ' ' << at;
            ++calendars;
        }
        if (good.find(calendar) == good.npos) continue;
        for (const char* turns : {"Events", "Albums", "Currencies"}) {
            auto tree = ParseJson(good, true).As<Value::Map>();
            if (!tree.Contains("Calendar") || !tree.Contains(turns)) continue;
            tree.Set(turns, Value::List());
            EXPECT_THROW(Reader::Read(*file, tree), FormatError) << file->Name << ' ' << turns;
        }
    }
    EXPECT_GE(calendars, 12);
}

TEST(ServerCalendar, WeeklyRoundsBeginOnMondayUnlessShifted) {
    auto at = [](const char* time) { return *DateTime::Parse(time); };
    Server::Calendar weekly;
    const Round week = weekly.At(at("2026-12-26T18:00:00Z"));
    EXPECT_EQ(week.Start, at("2026-12-21T00:00:00Z"));
    EXPECT_EQ(week.End, at("2026-12-28T00:00:00Z"));
    EXPECT_EQ(weekly.At(week.End).Number, week.Number + 1);

    weekly.ShiftHours = 4 * 24 + 18;
    weekly.BreakHours = 5 * 24;
    const Round weekend = weekly.At(at("2026-12-30T00:00:00Z"));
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
        {current.Number - 3, weekly.Numbered(current.Number - 3).Start, true},
        {current.Number, current.Start, false},
        {current.Number + 1, weekly.Numbered(current.Number - 1).Start, true},
        {current.Number + 900, weekly.Numbered(current.Number - 1).Start, true},
    };
    for (auto& [number, start, isPast] : cases) {
        SCOPED_TRACE(number - current.Number);
        EXPECT_EQ(weekly.Kept(number).Number, number);
        EXPECT_EQ(weekly.Kept(number).Start, start);
        EXPECT_EQ(weekly.IsPast(number), isPast);
    }
}

TEST(ServerCalendar, BootingWithTheClockBehindChangesNoSavedDate) {
    TestServer server;
    Client client(server);
    server.Set("clock=2027-03-10T12:00:00Z");
    const int userId = client.Register()->Id;
    const DateTime later(2027, 3, 10, 12, 15, 0, 0, DateTimeKind::Utc);
    // Opens the pages that read the saved dates.
    auto look = [&] {
        for (auto* page : {"adventure", "treeclimbs", "store", "inbox/unclaimed"}) {
            EXPECT_FALSE(client.Failure(HttpMethod::Get, page)) << page;
        }
    };
    look();

    SqliteFile database(server.Folder() / "server.db");
    ClimbState duels;
    duels.NextEntry = later;
    database.Run("INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, 'duels', ?)",
        {userId, client.Get<LexaroTreeClimbResponse>("treeclimbs")->Trees.at(0)->Key, Pack(duels)});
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
    auto kept = [&] {
        std::vector<std::vector<SqliteFile::Row>> all;
        for (auto* query : queries) all.push_back(database.Run(query));
        return all;
    };
    const auto before = kept();

    // The machine was just switched on, and its clock is years behind.
    server.Set("told=no&date=2010-01-01T12:00:00Z");
    look();
    const auto early = kept();
    // Then the network confirms this date, and the server trusts it.
    server.Set("told=yes");
    look();
    const auto trusted = kept();

    for (size_t i = 0; i < std::size(queries); ++i) {
        SCOPED_TRACE(queries[i]);
        EXPECT_EQ(before[i].size(), 1u);
        EXPECT_TRUE(early[i] == before[i]);
        EXPECT_FALSE(trusted[i] == before[i])
            << "Now the saved date seems to come from a clock that was ahead";
    }
}

TEST(ServerCalendar, CorrectingAClockThatWasBehindExpiresNoGifts) {
    TestServer server;
    Client client(server);
    server.Set("date=2026-11-01T12:00:00Z&setting=inventory-adjust-may-credit:true");
    const std::string profile = Concat("profile/get/", client.Register()->Id);
    CommodityCreditRequest charms, quiet;
    charms.CommodityKey = "Charm.UnlimitedDuels.2h";
    charms.Quantity = 2;
    quiet.CommodityKey = "NoAds.Hour";
    quiet.Quantity = 1;
    for (auto* credit : {&charms, &quiet}) {
        ASSERT_FALSE(client.Failure(HttpMethod::Post, "inventory/adjust", Pack(*credit)));
    }
    // Whether the welcome gift is in the inbox.
    auto waits = [&] {
        const auto entries = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards;
        return std::ranges::count(entries, "welcome", [](auto& entry) { return entry->RewardId; }) == 1;
    };
    auto owned = [&] { return client.Get<UserCharmsResponse>("charms/me")->UserCharms; };

    EXPECT_TRUE(waits());
    ASSERT_EQ(owned().size(), 2u);
    EXPECT_FALSE(client.Failure(HttpMethod::Post, Concat("charms/activate/", owned()[0]->InboxRewardId)));

    server.Set("date=2026-12-31T12:00:00Z");
    EXPECT_TRUE(waits());
    EXPECT_EQ(owned().size(), 2u) << "One charm is active, and one is kept";
    EXPECT_EQ(client.Get<ProfileResponse>(profile)->Profile->NoAdsExpiration, DateTime(2026, 12, 31, 13));
    server.Set("clock=2026-12-31T14:00:00Z");
    EXPECT_EQ(owned().size(), 1u);
}
