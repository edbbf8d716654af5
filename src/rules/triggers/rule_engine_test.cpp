/*
 * Runs rules from JSON through the real engine, with a fixed clock and the made-up data of one
 * player, and compares each result with the expected one. The fixture registers the clock, the
 * data service and the engine, so rules that ask for services get these. Ring's status depends on
 * itself, which shows that such a question ends in an exception. The last test works on
 * EventTables alone, with two owners in one database in memory.
 */
#include "rules/triggers/rule_engine.h"

#include <gtest/gtest.h>

#include "base/json.h"
#include "metagame/api/records/dynamic_content.h"
#include "rules/triggers/event_tables.h"
#include "rules/triggers/rule_types.h"

using namespace Lexaro;

namespace {

// With an HourAnchor of 5, this still belongs to Monday.
const DateTime Tuesday(2024, 1, 30, 3, 0, 0, 0, DateTimeKind::Utc);

// Fixes the time for CALENDAR_RESTRICT rules, which read the clock directly, and for EVENT rules,
// which reach it through the default GetNow().
struct NightClock : Clock {
    DateTime ServerTime() override { return Tuesday; }
};

// The data of a player, for rules to ask for.
struct AnnsData : ILexaroRuleDataService {
    // HoldsForAnn passes user 0, so a USER_ID rule falls back to this 7.
    int UserId() const override { return 7; }
    int GetPlayerLevel(int) override { return 5; }
    OrderedMap<Text, int> GetInventory(int) override { return {{"Coins", 100}}; }
    Value GetUserAttribute(int, const Text& key) override {
        // A bool, a fraction and a text, so that the cases cover conversion to text as well as to
        // int. A key that isn't in the map has no value, and its rule doesn't hold.
        return Value(Value::Map{{"Vip", true}, {"Days", 2.5}, {"Land", "b"}})[key];
    }
    Text GetGameConfig(int, const Text& key) override {
        // The blanks and capitals must not matter to a BOOL setting. In the second setting, "12"
        // is text inside JSON. As an INT it is more than 9, though as text it would sort before
        // it.
        return OrderedMap<Text, Text>{{"on", " TRUE "}, {"all", R"({"size": "12"})"}}.Get(key);
    }
    Ref<EventSummaryModel> GetEventSummary(int, const Text& name) override {
        if (name != "won") return nullptr;
        auto summary = Make<EventSummaryModel>();
        // Halves show how days are rounded: to the nearest whole number, and ties to the even one.
        // So 3.5 days count as 4, and 2.5 as 2.
        summary->FirstOccurrence = Tuesday.AddDays(-3.5);
        summary->LastOccurrence = Tuesday.AddDays(-2.5);
        return summary;
    }
    Ref<UserFeatureStatsDto> DynamicContentStats(int, int) override {
        auto stats = Make<UserFeatureStatsDto>();
        // Two entries, with 6 for component 2. ACTION compares 2 without a ComponentId and 6 with
        // ComponentId 2.
        stats->ActionCount = {{1, 4}, {2, 6}};
        return stats;
    }
    std::optional<MetagameObjectFacts> GetMetagameObject(int, const Text& key) override {
        if (key == "Tile") return MetagameObjectFacts{3, 3, [] { return MetagameObjectStatus::COMPLETED; }};
        if (key == "Ring") return MetagameObjectFacts{0, {}, StatusOfRing};
        return {};
    }
    // Depends on a rule that asks for the same status.
    static MetagameObjectStatus StatusOfRing() {
        // Evaluating this rule asks for Ring's status again while the first question is still
        // open, so StatusOf throws before a status is returned.
        return MetagameObjectStatus(
            HoldsForAnn(RuleOf("METAGAME", "Metagame", "'Type': 'STATUS', 'Key': 'Ring'")));
    }
    DateTime GetLastDatePlayed(int) override { return Tuesday; }
    DateTime GetInstallDate(int) override { return Tuesday; }
    Text GetPhotoUrl(int) override { return nullptr; }
    bool HasDefaultGameMode(int, int) override { return false; }
    bool IsAddressBookConnected(int) override { return false; }
    // No value, which a STATS rule takes as 0. So Wins EQUAL the default Val of 0 holds.
    Value GetUserStat(int, const Text&) override { return {}; }
    int GetEventOccurrences(int, const Text&, DateTime, DateTime) override { return 0; }

    // Returns a rule as JSON. `params` is the type of its parameters without "RuleParams".
    static std::string RuleOf(const char* key, const char* params, const std::string& members) {
        return Concat("{'Key': '", key, "', 'Params': {'$type': '", params, "RuleParams', ", members, "}}");
    }
    // Whether the rule holds for the player.
    static bool HoldsForAnn(const std::string& rule) {
        return Service<IRuleEngineService>()->Eval(std::vector{FromJson<RuleDto>(rule)});
    }
};

// Derives from AnnsData so that tests can call RuleOf and HoldsForAnn by their bare names.
struct RuleEngine : testing::Test, AnnsData {
    RuleEngine() {
        CommonServiceFactory::Register<IClock, NightClock>();
        CommonServiceFactory::Register<IRuleDataService, AnnsData>();
        CommonServiceFactory::Register<IRuleEngineService, LexaroRuleEngineService>();
    }
    static std::string Player(const std::string& members) { return RuleOf("PLAYER", "Player", members); }
    static std::string Group(const char* key, const std::string& rules) {
        return RuleOf(key, "AndOr", "'Rules': [" + rules + "]");
    }
};

}

TEST_F(RuleEngine, EachKindOfRuleReadsItsOwnData) {
    const std::string trueRule = Player("'Type': 'LEVEL', 'Operator': 'MORE_EQUAL', 'Value': 5");
    // PLUGIN isn't registered. Evaluated directly it throws, but as a member of a group it counts
    // as false.
    const std::string unknownRule = "{'Key': 'PLUGIN'}";
    // Several results come from defaults. Without DateValue, INSTALL_DATE fails even for
    // NOT_EQUAL. 'unset' reads as false, which equals the default BoolVal. BOOSTERS_IN_ACTIVE_GAME
    // without parameters expects false, and the data service's default answer is false. For the
    // calendar, Tuesday 03:00 less 5 hours is Monday 22:00, so the day is 0.
    const std::pair<std::string, bool> cases[] = {
        {trueRule, true},
        {Player("'Type': 'LEVEL', 'Operator': 'MORE', 'Value': 5"), false},
        {Player("'Type': 'LEVEL', 'Operator': 'IN', 'Value': 5"), false},
        {"{'Key': 'PLAYER'}", false},
        {Player("'Type': 'FB_CONNECTED', 'Value': 0"), true},
        {Player("'Type': 'PHOTO_UPLOADED', 'Value': 1"), false},
        {Player("'Type': 'USER_ID', 'Operator': 'IN', 'StrValue': '3, 7'"), true},
        {Player("'Type': 'INSTALL_DATE', 'Operator': 'NOT_EQUAL'"), false},
        {Player("'Type': 'INSTALL_DATE', 'Operator': 'MORE', 'DateValue': '01/29/2024 23:00:00'"), true},
        {Player("'Type': 'USER_ATTRIBUTE', 'Key': 'Vip', 'Operator': 'EQUAL', 'StrValue': 'true'"), true},
        {Player("'Type': 'USER_ATTRIBUTE', 'Key': 'Days', 'Operator': 'LESS', 'StrValue': '3'"), true},
        {Player("'Type': 'USER_ATTRIBUTE', 'Key': 'Land', 'Operator': 'IN', 'StrValue': 'a, B ,c'"), true},
        {Player("'Type': 'USER_ATTRIBUTE', 'Key': 'None', 'Operator': 'NOT_EQUAL', 'StrValue': 'x'"), false},
        {RuleOf("COMMODITY", "Commodity", "'Key': 'Coins', 'Amount': 100"), true},
        {RuleOf("COMMODITY", "Commodity", "'Key': 'Coins', 'Amount': 101"), false},
        {RuleOf("STATS", "Stat", "'StatKey': 'Wins', 'Operator': 'EQUAL'"), true},
        {RuleOf("DYNAMIC_CONTENT", "DynamicContent", "'Type': 'ACTION', 'Operator': 'EQUAL', 'Value': 2"),
            true},
        {RuleOf("DYNAMIC_CONTENT", "DynamicContent",
             "'Type': 'ACTION', 'Operator': 'EQUAL', 'Value': 6, 'ComponentId': 2"),
            true},
        {RuleOf("EVENT", "Event", "'EventName': 'lost', 'Type': 'OCCURRENCES', 'Operator': 'EQUAL'"), true},
        {RuleOf("EVENT", "Event", "'EventName': 'lost', 'Type': 'EVENT_VALUE', 'Operator': 'EQUAL'"), false},
        {RuleOf("EVENT", "Event",
             "'EventName': 'won', 'Type': 'DAYS_SINCE_LAST_OCCURRENCE', 'Operator': 'EQUAL', 'IntValue': 2"),
            true},
        {RuleOf("EVENT", "Event",
             "'EventName': 'won', 'Type': 'DAYS_SINCE_FIRST_OCCURRENCE', 'Operator': 'EQUAL', 'IntValue': 4"),
            true},
        {RuleOf("GAME_CONFIG", "GameConfig",
             "'ConfigKey': 'on', 'RuleType': 'VALUE', 'ValueType': 'BOOL', 'BoolVal': true"),
            true},
        {RuleOf("GAME_CONFIG", "GameConfig",
             "'ConfigKey': 'unset', 'RuleType': 'ATTRIBUTE', 'ValueType': 'BOOL'"),
            true},
        {RuleOf("GAME_CONFIG", "GameConfig",
             "'ConfigKey': 'all', 'RuleType': 2, 'AttributeName': 'size', 'ValueType': 'INT', 'Operator': 'MORE', 'IntVal': 9"),
            true},
        {RuleOf("CALENDAR_RESTRICT", "Calendar",
             "'SpecifierType': 'DOW', 'HourAnchor': 5, 'Operator': 'EQUAL', 'Val': 0"),
            true},
        {RuleOf("METAGAME", "Metagame", "'Key': 'Tile', 'Type': 'STATUS', 'Value': 5"), true},
        {RuleOf("METAGAME", "Metagame", "'Key': 'Tile', 'Type': 'AMOUNT_TO_COMPLETE'"), true},
        {RuleOf("METAGAME", "Metagame", "'Key': 'None', 'Type': 'AMOUNT'"), false},
        {"{'Key': 'BOOSTERS_IN_ACTIVE_GAME'}", true},
        {Group("AND", ""), true},
        {Group("OR", ""), false},
        {Group("AND", trueRule + "," + unknownRule), false},
        // The last rule has no parameters and would throw, but the one before it already holds.
        {Group("OR", unknownRule + "," + trueRule + ", {'Key': 'COMMODITY'}"), true},
    };
    for (auto& [rule, holds] : cases) EXPECT_EQ(HoldsForAnn(rule), holds) << rule;
}

TEST_F(RuleEngine, InvalidRulesThrow) {
    // In order: a kind that isn't registered, parameters of another kind, a commodity without a
    // key, the text "b" compared as a number, and a status that depends on itself.
    const std::string rules[] = {
        "{'Key': 'PLUGIN'}",
        RuleOf("PLAYER", "Stat", "'Val': 1"),
        RuleOf("COMMODITY", "Commodity", "'Amount': 1"),
        Player("'Type': 'USER_ATTRIBUTE', 'Key': 'Land', 'Operator': 'LESS'"),
        RuleOf("METAGAME", "Metagame", "'Type': 'STATUS', 'Key': 'Ring'"),
    };
    for (auto& rule : rules) {
        EXPECT_THROW(HoldsForAnn(rule), Exception) << rule;
    }
    // Only the engine of this game knows METAGAME rules.
    EXPECT_FALSE(RuleEngineService().Get<MetagameRule>());
    EXPECT_EQ(LexaroRuleEngineService().Get<MetagameRule>()->ToDto()->Key, RuleKeys::METAGAME);
}

TEST_F(RuleEngine, AWeekBeginsOnMondayAtTheHourAnchor) {
    // The anchor moves Tuesday 03:00 back to Monday 29 January, 22:00. Val 4 adds four days, which
    // gives Friday 2 February, and that day begins at 05:00.
    auto rule = FromJson<CalendarRuleParams>("{'SpecifierType': 'DOW', 'HourAnchor': 5, 'Val': 4}");
    EXPECT_EQ(GetQualifyingDate(*rule, Tuesday), DateTime(2024, 2, 2, 5));
}

TEST(EventTables, MergingKeepsTheHigherCountOfEachHour) {
    SqliteFile file(":memory:");
    EventTables::CreateTables(file);
    // Both owners begin with 1, so a loose prefix match would mix their rows.
    EventTables phone(file, "1:");
    EventTables tablet(file, "11:");

    phone.AddOccurrence("paid", Tuesday.AddMinutes(10), "499", /*addUp=*/true);
    phone.AddOccurrence("paid", Tuesday.AddMinutes(50), "299", /*addUp=*/true);
    phone.AddOccurrence("paid", Tuesday.AddMinutes(70), "2", /*addUp=*/true);
    EXPECT_EQ(phone.FindSummary("paid")->LastValue, "800");
    // Start and end are the same hour, and both are included, so this counts just the events at
    // 03:10 and 03:50. The third, at 04:10, is in the next hour.
    EXPECT_EQ(phone.CountOccurrences("paid", Tuesday, Tuesday), 2);
    EXPECT_TRUE(tablet.SummariesAfter({}).empty());

    tablet.AddOccurrence("paid", Tuesday.AddMinutes(55), "5", /*addUp=*/false);
    tablet.AddOccurrence("paid", Tuesday.AddHours(5), "6", /*addUp=*/false);
    tablet.Merge(phone.OccurrencesFrom({}), phone.SummariesAfter({}));
    // In the first hour, the phone's 2 occurrences replace the tablet's 1.
    EXPECT_EQ(tablet.CountOccurrences("paid", Tuesday, Tuesday.AddDays(1)), 4);
    // The phone's 03:10 is the earlier start. The tablet's 08:00 is later than the phone's 04:10,
    // so "6" stays. Of the totals 2 and 3, the larger is kept.
    auto summary = tablet.FindSummary("paid");
    EXPECT_EQ(std::tuple(summary->FirstOccurrence, summary->LastValue, summary->TotalOccurrences),
        std::tuple(Tuesday.AddMinutes(10), Text("6"), 3));
    // Without an owner, the range covers the rows of both.
    EXPECT_EQ(EventTables(file).SummariesAfter({}).size(), 2);
}
