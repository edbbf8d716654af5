// What was played yesterday, and by an older program, is played on today.
#include "server/core/database.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/testing.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "server/core/testing.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Database;
using Server::Repair;
namespace fs = std::filesystem;

namespace {

struct KeptGames : testing::Test {
    const fs::path folder = fs::temp_directory_path() / Guid::New().Digits(), file = folder / "server.db";
    KeptGames() { fs::create_directories(folder); }
    ~KeptGames() override { fs::remove_all(folder); }
};

// A folder that a server runs on, until it is killed.
struct Host {
    ServerProcess process;
    explicit Host(const fs::path& folder) : process(folder, {"--test"}) {}
    ~Host() { process.Kill(); }
};

std::vector<std::string> Lines(const char* name) {
    auto text = ReadFile(fs::path(__FILE__).parent_path() / name);
    if (!text) throw IoError(Concat(name, " is not there: start the tests from the top of the checkout"));
    std::istringstream stream(std::string(AsChars(*text)));
    std::vector<std::string> lines;
    for (std::string line; std::getline(stream, line);) {
        if (!line.empty() && line[0] != '#') lines.push_back(line);
    }
    return lines;
}

}

TEST_F(KeptGames, OldFilesAreBroughtToTodaysFormStepByStep) {
    static constexpr const char* tables[] = {"CREATE TABLE IF NOT EXISTS friends (name TEXT, since INTEGER DEFAULT 7)"};
    static constexpr const char* steps[] = {"ALTER TABLE friends ADD since INTEGER DEFAULT 7", "UPDATE friends SET since = since + 1", "DELETE FROM nowhere"};
    const std::span all(steps);
    SqliteFile old(file);
    old.Run("CREATE TABLE friends (name TEXT)");
    old.Run("INSERT INTO friends VALUES ('Ada')");
    auto since = [&] { return old.Run("SELECT since FROM friends")[0][0].To<int>(); };

    Server::Upgrade(old, tables, all.first(1));
    EXPECT_EQ(since(), 7);
    for (int again = 0; again < 2; ++again) Server::Upgrade(old, tables, all.first(2));
    EXPECT_EQ(since(), 8);
    EXPECT_THROW(Server::Upgrade(old, tables, all), IoError);  // a step that fails changes nothing
    EXPECT_THROW(Server::Upgrade(old, tables, all.first(1)), IoError);
    EXPECT_EQ(since(), 8);

    SqliteFile fresh(folder / "new.db");
    Server::Upgrade(fresh, tables, all);
    EXPECT_EQ(fresh.Run("PRAGMA user_version")[0][0].To<int>(), 3);
}

TEST_F(KeptGames, ADamagedFileIsSetAsideAndItsCopyTakesItsPlace) {
    auto damage = [](const fs::path& what, size_t from) {
        { SqliteFile whole(what); }  // what waits in its log is written
        std::fstream stream(what, std::ios::in | std::ios::out | std::ios::binary);
        stream.seekp(std::streamoff(from));
        stream << std::string(20'000, '?');
    };
    std::string device;
    {
        Host host(folder);
        Client client(host.process.Url());
        device = client.device;
        client.Register("Ada");
        EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::None);
    }
    Server::CopyDatabase(file);
    for (size_t from : {0, 4096}) {  // its head, and the first of its pages
        damage(file, from);
        Host host(folder);
        EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::SinceCopy) << from;
        Client client(host.process.Url());
        client.device = device;
        EXPECT_EQ(client.Get<UserLoginResponse>("me/sessions")->Name, "Ada") << from;
        EXPECT_TRUE(fs::exists(file.string() + ".damaged"));
    }
    damage(file, 0), damage(file.string() + ".copy", 0);
    Host host(folder);
    EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::All);
    Client client(host.process.Url());
    EXPECT_TRUE(client.Register("Ada"));
}

// saved_game.sql: a player who has begun a game, as the first release kept him. It is never made anew.
TEST_F(KeptGames, AGameOfTheFirstReleaseIsPlayedOn) {
    {
        SqliteFile saved(file);
        SqliteFile::Change change(saved);
        for (auto& statement : Lines("saved_game.sql")) saved.Run(statement.c_str());
        change.Keep();
    }
    Host host(folder);
    Client client(host.process.Url());
    client.device = "saved-device";
    auto user = client.Get<UserLoginResponse>("me/sessions");
    ASSERT_TRUE(user);
    client.token = user->SecretKey.Str();
    EXPECT_EQ(client.Get<ProfileResponse>(Concat("profile/get/", user->Id))->Profile->DisplayName, "Ada");
    auto games = client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
    ASSERT_EQ(games.size(), 1u);
    auto taken = [](const GameDetailDto& game) { return GetParcel<GameRulesDataParcel>(game.Data)->TurnCount(); };
    const int before = taken(*games[0]);
    EXPECT_GT(before, 0);
    ProcessEventsRequest turn;
    turn.Actions = {Make<PassTurnAction>()};
    turn.Actions[0]->UserId = user->Id;
    turn.Actions[0]->Id = "today";
    auto game = client.Post<GameDetailDto>(Concat("hxgame/", games[0]->GameId), turn);
    ASSERT_TRUE(game);
    EXPECT_GE(taken(*game), before + 2);  // his, and his opponent's
}

// ---- Stored records ----

static std::string NameOf(const ValueType& type) {
    static constexpr const char* names[] = {"Bool", "Int8", "UInt8", "Int16", "UInt16", "Int32", "UInt32", "Int64", "UInt64", "Float", "Double", "Enum",
                                            "Text", "Bytes", "DateTime", "TimeSpan", "Guid", "Decimal", "Record", "Optional", "List", "Set", "Map"};
    switch (type.kind) {
        case Kind::Record: return type.record->FullName();
        case Kind::Enum: return NameOf(*type.element);  // its number is what is kept
        case Kind::Map: return Concat("Map<", NameOf(*type.key), ", ", NameOf(*type.element), ">");
        case Kind::Optional: case Kind::List: case Kind::Set: return Concat(names[int(type.kind)], "<", NameOf(*type.element), ">");
        default: return names[int(type.kind)];
    }
}

// Each field of the record, of what is derived from it, and of all records in them.
static void Describe(const RecordType& type, std::set<const RecordType*>& known, std::set<std::string>& lines) {
    if (!known.insert(&type).second) return;
    for (auto& include : type.Includes()) {
        lines.insert(Concat(type.FullName(), " ", include.number, " is ", include.type->FullName()));
        Describe(*include.type, known, lines);
    }
    for (auto* field : type.Fields()) {
        lines.insert(Concat(type.FullName(), " ", field->number, " ", field->name, " ", NameOf(*field->type)));
        for (auto* value : {field->type, field->type->key, field->type->element}) {
            while (value && value->kind != Kind::Record) value = value->element;
            if (value) Describe(*value->record, known, lines);
        }
    }
}

// A number that once stood for a field stands for it for ever: else kept games are lost. Fields may be added, and with
// LEXARO_KEEP_FIELDS=1 this test adds them to the list.
TEST(StoredRecords, KeepTheNumbersOfTheirFields) {
    std::set<const RecordType*> known;
    std::set<std::string> today;
    for (auto* root : {"GameDetailDto", "ProfileDTO", "ProfileStatsDTO", "StatWordPlay", "HeadToHeadStatsDto", "LexaroRewardInboxEntryModel",
                       "UserFeatureStatsDto", "MasterGachaPendingResponse", "PurchaseResponse", "LootGeneratorStateDto", "ClaimPrizeboxDto",
                       "ShowdownEntrant", "ClimbState", "CalendarUserProfile", "Journey"}) {
        auto* type = RecordType::Named(root);
        ASSERT_TRUE(type) << root;
        Describe(*type, known, today);
    }
    const fs::path list = fs::path(__FILE__).parent_path() / "stored_fields.txt";
    if (std::getenv("LEXARO_KEEP_FIELDS")) {
        std::string text = "# What stands in kept games: record, number, name and type of each field. Lines are only ever added.\n";
        auto all = today;
        if (fs::exists(list)) std::ranges::copy(Lines("stored_fields.txt"), std::inserter(all, all.end()));
        for (auto& line : all) text += line + '\n';
        ASSERT_TRUE(WriteFile(list, AsBytes(text)));
    }
    for (auto& line : Lines("stored_fields.txt")) EXPECT_TRUE(today.contains(line)) << "Kept games need this: " << line;
}
