// Tests that the server's database survives restarts, updates of the program, and damage by the disk.
#include "server/core/database.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/file.h>
#include <sys/socket.h>

#include <future>

#include "base/files.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/database_check.h"
#include "server/core/database_copy.h"
#include "server/core/database_files.h"
#include "server/core/database_repair.h"
#include "server/core/router.h"
#include "server/core/town_testing.h"
#include "server/economy/adverts.h"
#include "server/players/accounts.h"
#include "social/api/records/friends.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;
using Server::Database;
using Server::Pack;
using Server::Repair;
namespace fs = std::filesystem;

namespace {

// A folder for a server and its database. It is removed after the test.
struct KeptGames : testing::Test {
    const fs::path folder = fs::temp_directory_path() / Guid::New().Digits();
    const fs::path file = folder / "server.db";
    KeptGames() { fs::create_directories(folder); }
    ~KeptGames() override { fs::remove_all(folder); }

    // Waits until the server has ended, which it does after its last client. Before that, it copies the
    // database, unless it runs with --test.
    void AwaitEnd() const {
        const int lock = open((folder / "server").c_str(), O_RDWR | O_CLOEXEC);
        flock(lock, LOCK_EX);
        close(lock);
    }
};

// A server with --test. It is killed at the end of the scope, and its folder stays.
struct Host {
    ServerProcess process;
    explicit Host(const fs::path& folder) : process(folder, {"--test"}) {}
    ~Host() { process.Kill(); }
};

}

TEST_F(KeptGames, OldDatabasesAreUpgradedStepByStep) {
    // Each version of the program adds a column, and a step that fills it. The last step fails.
    static constexpr const char* tables[] = {
        "CREATE TABLE IF NOT EXISTS friends (name TEXT)",
        "CREATE TABLE IF NOT EXISTS friends (name TEXT, since INTEGER DEFAULT 7)",
        "CREATE TABLE IF NOT EXISTS friends (name TEXT, since INTEGER DEFAULT 7, met INTEGER)",
    };
    static constexpr const char* steps[] = {
        "UPDATE friends SET since = since + 1", "UPDATE friends SET met = since + 1", "DELETE FROM nowhere"};
    // Opens the file as that version of the program would.
    auto play = [](SqliteFile& games, size_t version) {
        Server::Upgrade(games, std::span(tables).subspan(version, 1), std::span(steps).first(version));
    };
    auto state = [](SqliteFile& games) {
        return ToJson(Value(Value::List{
            games.Run("SELECT since FROM friends")[0][0], games.Run("SELECT met FROM friends")[0][0]}));
    };

    // The second file skips version 1.
    for (std::vector<size_t> versions : {std::vector<size_t>{0, 1, 2, 2}, {0, 2}}) {
        SqliteFile games(folder / Concat(versions.size()));
        for (size_t version : versions) {
            play(games, version);
            if (version == 0) games.Run("INSERT INTO friends VALUES ('Ada')");
        }
        EXPECT_EQ(state(games), "[8,9]");

        // Neither a step that fails nor an older program changes anything.
        EXPECT_THROW(Server::Upgrade(games, std::span(tables).last(1), steps), IoError);
        EXPECT_THROW(play(games, 1), IoError);
        EXPECT_EQ(state(games), "[8,9]");
    }

    // A new file skips all steps, also the one that fails.
    SqliteFile fresh(folder / "new.db");
    Server::Upgrade(fresh, std::span(tables).last(1), steps);
    EXPECT_EQ(fresh.Run("PRAGMA user_version")[0][0].To<int>(), 3);
}

// The database in kept_player.tar.gz is the oldest one that we have.
TEST_F(KeptGames, AnUpgradedDatabaseHasAllColumnsOfANewOne) {
    const std::string unpack =
        Concat("tar -xzf src/match/board/kept_player.tar.gz -C ", folder.string(), " ./server.db");
    ASSERT_EQ(std::system(unpack.c_str()), 0);
    auto columns = [](const fs::path& of) {
        std::set<std::string> all;
        static constexpr const char* list =
            "SELECT t.name, c.name, c.type, c.pk, ifnull(c.dflt_value, '') FROM sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table'";
        for (auto& row : Database(of).Run(list)) {
            all.insert(ToJson(Value(Value::List(row.begin(), row.end()))));
        }
        return all;
    };

    const auto old = columns(file);
    for (auto& column : columns(folder / "new.db")) EXPECT_TRUE(old.contains(column)) << column;
    EXPECT_EQ(Database(file).Run("SELECT count(*) FROM sessions JOIN accounts ON id = user")[0][0],
        Value(int64_t(1)));
}

// Changes a table but not its index, as if the disk had damaged one of them. During the change, the index is
// missing from SQLite's schema, so SQLite doesn't update it.
static void ChangeWithoutIndex(const char* index, const fs::path& file, const char* change) {
    auto schema = [&](const char* statement, const std::vector<Value>& arguments) {
        SqliteFile opened(file);
        opened.Run("PRAGMA writable_schema = 1");
        return opened.Run(statement, arguments);
    };
    const auto row = schema(
        "DELETE FROM sqlite_schema WHERE name = ? RETURNING type, name, tbl_name, rootpage, sql", {index})
                         .at(0);
    SqliteFile(file).Run(change);
    schema("INSERT INTO sqlite_schema VALUES (?, ?, ?, ?, ?)", {row.begin(), row.end()});
}

TEST_F(KeptGames, ADamagedDatabaseIsRestoredFromItsCopy) {
    auto overwrite = [](const fs::path& what, size_t from) {
        std::fstream stream(what, std::ios::in | std::ios::out | std::ios::binary);
        stream.seekp(std::streamoff(from));
        stream << std::string(20'000, '?');
    };
    std::string device;
    std::string match;  // the route of Alma's match
    int version = 0;
    {
        ServerProcess process(folder);
        Client client(process.Url());
        device = client.device;
        client.Register("Alma");
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        const auto game = client.Post<GameDetailDto>("hxgame", request);
        match = "hxgame/" + game->GameId.Str();
        version = game->Version;
        EXPECT_EQ(process.Lost(), ServerProcess::Loss::None);
    }
    AwaitEnd();

    const fs::path log = file.string() + "-wal";
    const fs::path copy = file.string() + ".copy";
    auto turnEmptyTableIntoList = [&] {
        const auto page = SqliteFile(file)
                              .Run("SELECT rootpage FROM sqlite_schema WHERE name = 'reports'")[0][0]
                              .To<size_t>();
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary)
            .seekp(std::streamoff(page - 1) * 4096)
            .put('\2');
    };
    auto forbidWriting = [&] {
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(18).put('\3');
    };
    auto emptyFile = [&] {
        fs::resize_file(file, 0);
        fs::remove(log);
    };
    auto removeFile = [&] {
        fs::remove(file);
        fs::remove(log);
    };
    auto removeFileAndDamageCopy = [&] {
        ChangeWithoutIndex("game_versions", copy, "UPDATE games SET version = version + 1");
        removeFile();
    };
    using Loss = ServerProcess::Loss;
    struct Accident {
        const char* what;
        std::function<void()> happen;
        Loss loss = Loss::SinceCopy;
    };
    const Accident accidents[] = {
        {"the header is overwritten", [&] { overwrite(file, 0); }},
        {"the second page is overwritten", [&] { overwrite(file, 4096); }},
        {"an empty table seems to list other pages", turnEmptyTableIntoList},
        {"the header forbids writing", forbidWriting, Loss::None},
        {"the second half is missing", [&] { fs::resize_file(file, fs::file_size(file) / 2); }},
        {"the file is empty", emptyFile},
        {"the file is missing", removeFile},
        {"the file is missing, and an index of the copy lacks an entry", removeFileAndDamageCopy},
    };
    for (auto& [what, happen, loss] : accidents) {
        // Opens and closes the file, so that SQLite writes its log into it.
        { SqliteFile whole(file); }
        happen();
        ServerProcess process(folder);
        EXPECT_EQ(process.Lost(), loss) << what;
        Client client(process.Url());
        client.device = device;
        const auto user = client.Get<UserLoginResponse>("me/sessions");
        EXPECT_EQ(user->Name, "Alma") << what;
        client.token = user->SecretKey.Str();
        EXPECT_GT(client.Get<GameDetailDto>(match)->Version, version + 10)
            << what << ": Alma's device may know moves that are lost, so the version must be higher";
        process.Kill();  // so it makes no copy when it ends
    }

    // Without SQLite's log, only the changes since the last start are lost.
    fs::resize_file(log, 0);
    {
        Host host(folder);
        Client client(host.process.Url());
        client.device = device;
        EXPECT_EQ(client.Get<UserLoginResponse>("me/sessions")->Name, "Alma");
    }

    // A file without players doesn't replace a copy that has some. Instead, the file is restored from it.
    fs::remove(file);
    fs::remove(log);
    { Database empty(file); }
    EXPECT_THROW(Server::CopyDatabase(file), InvalidOperation);
    EXPECT_THROW(Server::RepairDatabase(file, false, [](auto&) { throw IoError("it was ended"); }), IoError);
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::FromCopy)
        << "After an interrupted repair, the next start repairs the file from the beginning";

    // A copy without players has nothing to restore. Then all accounts are lost.
    const fs::path first = folder / "first.db";
    { Database empty(first.string() + ".copy"); }
    WriteFile(first, std::string(20'000, '?'));
    EXPECT_TRUE(Server::IsDamaged(first));
    Server::SetAside(first);  // as a running server does when it finds the damage
    EXPECT_FALSE(Server::MendIndexes(first))
        << "The file is missing and mustn't be created, because first.db.damaged waits for its repair";
    EXPECT_EQ(Server::RepairDatabase(first, false), Repair::Emptied);

    // Now both the file and its copy are damaged.
    overwrite(file, 0);
    overwrite(copy, 0);
    Host host(folder);
    EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::All);
    Client client(host.process.Url());
    EXPECT_TRUE(client.Register("Alma"));
}

TEST_F(KeptGames, APictureSurvivesAFullDiskAndAChangeOfPort) {
    ImageUpload first, second;
    first.ImageStream = Bytes(AsBytes("\x89PNG, the first"));
    second.ImageStream = Bytes(AsBytes("\x89PNG, the second"));
    std::string token;
    int userId = 0, port = 0;
    auto shown = [&](const Client& client) {
        const auto profile = client.Get<ProfileResponse>(Concat("profile/get/", userId))->Profile;
        return Http("GET", profile->PictureUrl.Str()).body;
    };

    {
        const Host host(folder);
        Client client(host.process.Url());
        userId = client.Register("Alma")->Id;
        token = client.token;
        port = host.process.Port();

        EXPECT_FALSE(client.Failure(HttpMethod::Put, "me/picture", Pack(first)));
        Http("POST", client.url + "/test?disk=full");
        EXPECT_TRUE(client.Failure(HttpMethod::Put, "me/picture", Pack(second)));
        Http("POST", client.url + "/test?disk=free");
        EXPECT_EQ(shown(client), AsChars(first.ImageStream));
    }

    // Another program takes the server's port.
    const int taken = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int yes = 1;
    setsockopt(taken, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    ASSERT_EQ(bind(taken, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(listen(taken, 1), 0);

    {
        const Host host(folder);
        Client client(host.process.Url());
        client.token = token;
        EXPECT_NE(host.process.Port(), port);
        EXPECT_EQ(shown(client), AsChars(first.ImageStream));
    }
    close(taken);
}

// SQLite's checks don't notice when bytes within a value have changed.
TEST_F(KeptGames, ADamagedRecordIsMissingUntilItIsRestored) {
    const fs::path copy = file.string() + ".copy";
    const fs::path hiddenCopy = folder / "good";
    std::string token;
    // Runs the server while `play` sends requests, and waits until it has copied the database and ended.
    auto visit = [&](auto&& play) {
        {
            ServerProcess process(folder);
            Client client(process.Url());
            client.token = token;
            play(client);
        }
        AwaitEnd();
        // Opens and closes the file, so that SQLite writes its log into it.
        { SqliteFile whole(file); }
    };
    auto gamesOf = [](const Client& client) {
        OrderedMap<Text, int> versions;
        const auto list = client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
        for (auto& game : list->Games) versions.Set(game->GameId, game->Version);
        return versions;
    };
    // Damages the beginning of a value wherever it is stored in the file.
    auto overwrite = [&](const char* query, const Value& id) {
        const Bytes kept = SqliteFile(file).Run(query, {id})[0][0].As<Bytes>();
        std::string all(AsChars(*ReadFile(file)));
        const std::string part(AsChars(kept).substr(0, 64));
        for (size_t at = 0; (at = all.find(part, at)) != all.npos;) {
            all.replace(at, part.size(), std::string(part.size(), '?'));
        }
        WriteFile(file, AsBytes(all));
    };

    int friendId = 0;
    OrderedMap<Text, int> games;
    visit([&](Client& client) {
        friendId = client.Register("Benno")->Id;
        client.device = "another";
        client.token.clear();
        client.Register("Alma");
        token = client.token;
        EXPECT_FALSE(client.Failure(HttpMethod::Post, Concat("me/favorites/", friendId)));
        for (int game = 0; game < 2; ++game) {
            EXPECT_TRUE(client.Post<GameDetailDto>("hxgame", LexaroGameCreateRequest()));
        }
        games = gamesOf(client);
    });
    ASSERT_EQ(games.Count(), 2u);

    const Text damaged = games.begin()->first;
    overwrite("SELECT game FROM games WHERE id = ?", damaged);
    overwrite("SELECT profile FROM accounts WHERE id = ?", friendId);

    // Without a copy, the damaged game is missing, and everything else works.
    fs::rename(copy, hiddenCopy);
    FriendsModuleRequest friends;
    friends.Filter = FriendFilters::FAVORITES;
    visit([&](Client& client) {
        EXPECT_EQ(gamesOf(client).Count(), 1u);
        EXPECT_TRUE(client.Post<FriendsModuleResponse>("me/friends", friends));
    });

    // With the copy, the server restores both records when it makes the next copy.
    fs::rename(hiddenCopy, copy);
    visit([](Client&) {});
    visit([&](Client& client) {
        // The version must be higher, because clients refuse an older one.
        EXPECT_GT(gamesOf(client).Get(damaged), games.Get(damaged));
        EXPECT_EQ(
            client.Get<ProfileResponse>(Concat("profile/get/", friendId))->Profile->DisplayName, "Benno");
    });
}

// The check of a large database takes minutes on a slow disk.
TEST_F(KeptGames, RequestsThatOnlyReadDoNotWaitForTheCheck) {
    CommonServiceFactory::Register<IClock, Clock>();
    static constexpr Endpoint<> Look{HttpMethod::Get, "look"};
    static constexpr Endpoint<> Play{HttpMethod::Post, "play"};
    Database database(file);
    auto play = [](Server::Call& call) {
        call.database.Run("INSERT INTO awarded_games VALUES ('a game')");
        return Response::Success();
    };
    Server::Router router(database,
        {
            .routes = {{Look, [](Server::Call&) { return Response::Success(); }, true}, {Play, play, true}},
            .findSession = nullptr,
            .accountOfGuest = nullptr,
            .findGuest = nullptr,
            .noteSeen = nullptr,
            .purseState = [](int) { return int64_t(0); },
            .noteErrand = [](Database&, int) {},
            .takeErrand = [](Database&) { return std::optional<Server::Errand>(); },
            .nextErrand = nullptr,
            .dateMoved = nullptr,
        });
    auto ask = [&](HttpMethod method, const char* route) {
        const auto sent = Client("").Build(method, route);
        const std::string query = sent.url.substr(sent.url.find('?') + 1);
        const std::string signature = sent.headers[0].substr(sent.headers[0].find(' ') + 1);
        return Server::Unpack<Response>(
            router.Answer({method, route, query, "", signature, AsBytes(sent.body)}))
            ->IsSuccess;
    };
    auto played = [&] { return SqliteFile(file).Run("SELECT count(*) FROM awarded_games")[0][0].To<int>(); };

    router.isReadOnly = true;
    EXPECT_TRUE(ask(HttpMethod::Get, "look"));
    auto playing = std::async(std::launch::async, ask, HttpMethod::Post, "play");
    EXPECT_EQ(playing.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    EXPECT_EQ(played(), 0);

    router.isReadOnly = false;
    EXPECT_TRUE(playing.get());
    EXPECT_EQ(played(), 1);
}

TEST_F(KeptGames, ADamagedIndexIsRebuiltBeforeTheCopy) {
    { Database empty(file); }
    ChangeWithoutIndex("open_seats", file, "INSERT INTO seats (user, game_id) VALUES (7, 'a game')");
    auto state = [](const fs::path& of) {
        return SqliteFile(of).Run("PRAGMA integrity_check")[0][0].ToText();
    };
    EXPECT_NE(state(file), "ok");

    Server::CopyDatabase(file);
    EXPECT_EQ(state(file), "ok");
    EXPECT_EQ(state(file.string() + ".copy"), "ok");
}

TEST_F(KeptGames, RowsHiddenByAMisplacedOneAreFoundAgain) {
    constexpr int First = 0x01020304;
    for (Database purses(file); int user : {First, First + 1, First + 2}) {
        purses.Run("INSERT INTO possessions VALUES (?, 'Coins', 7)", {user});
    }
    // The key of the second row gets a much larger user id, so that the row belongs behind the others.
    std::string bytes(AsChars(*ReadFile(file)));
    bytes[bytes.find("\1\2\3\5Coins")] = 'x';
    WriteFile(file, AsBytes(bytes));
    auto found = [&] {
        return SqliteFile(file).Run("SELECT 1 FROM possessions WHERE user = ?", {First + 2}).size();
    };

    EXPECT_EQ(found(), 0u);
    Server::CopyDatabase(file);
    EXPECT_EQ(found(), 1u);
    EXPECT_EQ(SqliteFile(file).Run("SELECT count(*) FROM possessions")[0][0].To<int>(), 3);
}

// Overwrites the sector that contains these words with zeros.
static void LoseSectorWith(const fs::path& file, std::string_view words) {
    static constexpr size_t Sector = 512;
    const Bytes bytes = *ReadFile(file);
    const size_t at = AsChars(bytes).find(words);
    ASSERT_NE(at, std::string_view::npos);
    std::fstream(file, std::ios::in | std::ios::out | std::ios::binary)
        .seekp(std::streamoff(at / Sector * Sector))
        .write(std::string(Sector, '\0').data(), Sector);
}

TEST_F(KeptGames, ALostSectorDoesNotReachTheCopy) {
    constexpr int First = 0x01020304;
    Database(file).Run(
        "WITH RECURSIVE users (id) AS (VALUES (?1) UNION ALL SELECT id + 1 FROM users WHERE id < ?1 + 999) INSERT INTO possessions SELECT id, 'Coins', 7 FROM users",
        {First});
    Server::CopyDatabase(file);

    LoseSectorWith(file, "\1\2\4\4Coins");  // the key of a row in the middle

    EXPECT_THROW(Server::CopyDatabase(file), Server::DamageError);
    EXPECT_TRUE(Server::IsDamaged(file)) << "The next start repairs the file";
    EXPECT_EQ(
        SqliteFile(file.string() + ".copy").Run("SELECT count(*) FROM possessions")[0][0].To<int>(), 1000);
}

TEST_F(KeptGames, OnlyDamagedRowsAreTakenFromTheCopy) {
    constexpr int First = 0x01020304, Rows = 1000;
    const fs::path copy = file.string() + ".copy";
    auto count = [&](const char* what) {
        return SqliteFile(file).Run(Concat("SELECT count(*) FROM ", what).c_str())[0][0].To<int>();
    };
    for (bool isSetAside : {false, true}) {
        fs::remove(file);
        fs::remove(copy);
        {
            Database games(file);
            games.Run("INSERT INTO accounts (id) VALUES (7)");
            games.Run(
                "WITH RECURSIVE users (id) AS (VALUES (?1) UNION ALL SELECT id + 1 FROM users WHERE id < ?1 + ?2 - 1) INSERT INTO possessions SELECT id, 'Coins', 7 FROM users",
                {First, Rows});
            games.Run("INSERT INTO games (id, version) SELECT 'game ' || user, 1 FROM possessions");
            // Seats refer to games by rowid. With some rows missing, a repair mustn't number them again.
            games.Run("DELETE FROM games WHERE rowid < 10");
        }
        Server::CopyDatabase(file);
        {
            Database games(file);
            for (auto* change : {"UPDATE possessions SET count = 8",
                     "INSERT INTO possessions SELECT user + 10000, key, 8 FROM possessions",
                     "UPDATE games SET version = 2", "INSERT INTO games (id, version) VALUES ('the last', 2)",
                     "INSERT INTO favorites VALUES (7, 8)", "DELETE FROM accounts"}) {
                games.Run(change);
            }
        }
        LoseSectorWith(file, "\1\2\4\4Coins");  // the key of a row in the middle
        LoseSectorWith(file, Concat("game ", First + Rows / 2));
        std::string bytes(AsChars(*ReadFile(file)));
        bytes[bytes.find("TABLE phones")] = 'x';  // damages the description of a table
        if (isSetAside) bytes[0] = 's';  // damages the header
        WriteFile(file, AsBytes(bytes));
        ASSERT_TRUE(Server::IsDamaged(file));
        if (isSetAside) Server::SetAside(file);

        // The first repair is interrupted.
        EXPECT_THROW(
            Server::RepairDatabase(file, !isSetAside, [](auto&) { throw IoError("it was ended"); }), IoError);
        EXPECT_EQ(Server::RepairDatabase(file, !isSetAside), Repair::FromCopy);
        EXPECT_FALSE(Server::IsDamaged(file));

        EXPECT_EQ(count("favorites"), 1);
        EXPECT_EQ(count("accounts"), 1)
            << "Accounts are never deleted, so the disk must have lost the one that only the copy has";
        // Next to the lost sector, a row with a damaged key may remain.
        EXPECT_EQ(count("possessions WHERE key = 'Coins'"), 2 * Rows);
        EXPECT_GT(count("possessions WHERE count = 8"), 2 * Rows - 300)
            << "Only the rows of the damaged page may be as old as the copy";
        EXPECT_EQ(count("games"), Rows - 9 + 1);
        EXPECT_GT(count("games WHERE version = 2"), Rows - 300);
        EXPECT_EQ(count("games WHERE id = 'the last' AND rowid = 1001"), 1);
    }

    // An older program didn't rename the damaged file after its repair. It isn't used again, because it is
    // older than the copy.
    fs::rename(file.string() + ".before-repair", file.string() + ".damaged");
    Database(file).Run("DELETE FROM favorites");
    Server::CopyDatabase(file);
    fs::remove(file);

    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::FromCopy);
    EXPECT_EQ(count("favorites"), 0);
}

TEST_F(KeptGames, ATableMixedUpWithAnotherIsRestoredFromTheCopy) {
    constexpr size_t Page = 4096, Rows = 2000;
    // The first page of a large table lists its other pages. It begins with a header of 12 bytes, and
    // pointers of 2 bytes to the entries of the list.
    constexpr size_t Second = 12 + 2;
    std::vector<size_t> roots;  // where the first pages of both tables begin
    {
        Database players(file);
        players.Run("INSERT INTO accounts (id) VALUES (7)");
        for (auto* rows : {"hearts SELECT i, 7000", "puzzle_languages SELECT i, 8000"}) {
            players.Run(
                Concat(
                    "WITH RECURSIVE n (i) AS (VALUES (1) UNION ALL SELECT i + 1 FROM n WHERE i < ?) INSERT INTO ",
                    rows, " FROM n")
                    .c_str(),
                {int(Rows)});
        }
        for (auto& row :
            players.Run("SELECT rootpage FROM sqlite_schema WHERE name IN ('hearts', 'puzzle_languages')")) {
            roots.push_back(Page * (row[0].To<size_t>() - 1));
        }
    }
    Server::CopyDatabase(file);

    std::string bytes(AsChars(*ReadFile(file)));
    // Where the second entry begins. Its first 4 bytes are the number of the page.
    auto child = [&](size_t root) {
        return root + 256 * uint8_t(bytes[root + Second]) + uint8_t(bytes[root + Second + 1]);
    };
    bytes.replace(child(roots[0]), 4, bytes, child(roots[1]), 4);
    WriteFile(file, AsBytes(bytes));
    ASSERT_TRUE(Server::IsDamaged(file));

    EXPECT_EQ(Server::RepairDatabase(file, true), Repair::FromCopy);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM hearts WHERE due = 7000").size(), Rows);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM puzzle_languages WHERE language = 8000").size(), Rows);
}

// Either the database is missing, and its copy has lost a sector. Or there is no copy yet, and a damaged page
// number makes a table use one of its pages twice.
TEST_F(KeptGames, ARepairWithoutAnIntactCopySavesMostRows) {
    constexpr size_t Page = 4096;
    const fs::path copy = file.string() + ".copy";
    for (bool isGone : {true, false}) {
        fs::remove(file);
        fs::remove(copy);
        size_t hearts = 0;  // where the table's first page begins
        {
            Database players(file);
            players.Run("INSERT INTO accounts (id) VALUES (7)");
            players.Run(
                "WITH RECURSIVE n (i) AS (VALUES (1) UNION ALL SELECT i + 1 FROM n WHERE i < 2000) INSERT INTO hearts SELECT i, 7000 FROM n");
            players.Run("INSERT INTO awarded_games VALUES ('a game')");
            const auto page =
                players.Run("SELECT rootpage FROM sqlite_schema WHERE name = 'hearts'")[0][0].To<size_t>();
            hearts = Page * (page - 1);
        }
        if (isGone) {
            Server::CopyDatabase(file);
            LoseSectorWith(copy, "a game");
            ASSERT_TRUE(Server::IsDamaged(copy));
            fs::remove(file);
        } else {
            // The table's first page lists its other pages. The number of the last one is in the page's
            // header, the number of the first one at its end. Here, the first number overwrites the last.
            std::string bytes(AsChars(*ReadFile(file)));
            bytes.replace(hearts + 8, 4, bytes, hearts + Page - 6, 4);
            WriteFile(file, AsBytes(bytes));
            ASSERT_TRUE(Server::IsDamaged(file));
        }

        EXPECT_EQ(Server::RepairDatabase(file, !isGone), Repair::FromCopy);
        EXPECT_EQ(SqliteFile(file).Run("SELECT id FROM accounts").size(), 1u);
        EXPECT_GT(SqliteFile(file).Run("SELECT 1 FROM hearts WHERE due = 7000").size(), 1000u);
    }
}

TEST_F(KeptGames, ARepairEndsDespiteAKeyOfTheWrongType) {
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    // Changes the description of the table.
    auto change = [&](const char* from, const char* to) {
        SqliteFile opened(file);
        opened.Run("PRAGMA writable_schema = 1");
        opened.Run("UPDATE sqlite_schema SET sql = replace(sql, ?, ?) WHERE name = 'guests'", {from, to});
    };
    change("guest TEXT", "guest");
    SqliteFile(file).Run(
        "WITH RECURSIVE n (i) AS (VALUES (1000) UNION ALL SELECT i + 1 FROM n WHERE i < 2999) INSERT INTO guests SELECT i || '', 7 FROM n");
    // While the column has no type, this key is a number, and comes before all others. As a text, it belongs
    // behind them.
    SqliteFile(file).Run("INSERT INTO guests VALUES (9999, 7)");
    change("guest PRIMARY", "guest TEXT PRIMARY");

    ASSERT_TRUE(Server::IsDamaged(file));
    EXPECT_EQ(Server::RepairDatabase(file, true), Repair::FromCopy);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM guests").size(), 2001u);
}

TEST_F(KeptGames, DamageWhileTheServerRunsIsRepairedSoon) {
    std::string token;
    auto games = [&](const Client& client) {
        return client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.size();
    };
    size_t before = 0;
    {
        const Host host(folder);
        Client client(host.process.Url());
        client.Register("Alma");
        token = client.token;
        SqliteFile(file).Run(
            "WITH RECURSIVE n (i) AS (VALUES (1000) UNION ALL SELECT i + 1 FROM n WHERE i < 1999) INSERT INTO awarded_games SELECT 'match ' || i FROM n");
        Http("POST", client.url + "/test?tidy=now");
        ASSERT_TRUE(client.Post<GameDetailDto>("hxgame", LexaroGameCreateRequest()));
        before = games(client);

        LoseSectorWith(file, "match 1500");
        // So long after the last request, no player seems to be active, and the server needn't wait with the
        // repair.
        EXPECT_EQ(Http("POST", client.url + "/test?clock=2040-01-01T12:00:00Z&tidy=now").status, 0)
            << "The server has ended, and clients start another one";
    }

    const Host host(folder);
    EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::SinceCopy);
    Client client(host.process.Url());
    client.token = token;
    EXPECT_EQ(games(client), before);
    EXPECT_EQ(SqliteFile(file)
                  .Run("SELECT count(*) FROM awarded_games WHERE id GLOB 'match [0-9][0-9][0-9][0-9]'")[0][0]
                  .To<int>(),
        1000);
}

TEST_F(KeptGames, AnEmptyCopyIsReplaced) {
    const fs::path copy = file.string() + ".copy";
    {
        Database players(file);
        players.Run("INSERT INTO accounts (id) VALUES (7)");
    }
    WriteFile(copy, Bytes());

    Server::CopyDatabase(
        file, [](auto&, auto& old) { return SqliteFile(old).Run("SELECT 1 FROM accounts").empty(); });

    EXPECT_EQ(SqliteFile(copy).Run("SELECT id FROM accounts").size(), 1u);
}

TEST_F(KeptGames, AFileWithADamagedIndexIsNotReplacedByItsCopy) {
    constexpr int First = 0x01020304, Friend = 0x05060708;
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    Database(file).Run(
        "WITH RECURSIVE users (id) AS (VALUES (?1) UNION ALL SELECT id + 1 FROM users WHERE id < ?1 + 999) INSERT INTO favorites SELECT id, ?2 FROM users",
        {First, Friend});

    LoseSectorWith(file, "\5\6\7\10\1\2\4\100");  // an entry of the index favorites_by_other
    ASSERT_TRUE(Server::IsDamaged(file));

    EXPECT_EQ(Server::RepairDatabase(file, true), Repair::NotNeeded);
    EXPECT_FALSE(Server::IsDamaged(file));
    EXPECT_EQ(SqliteFile(file).Run("SELECT user FROM favorites WHERE other = ?", {Friend}).size(), 1000u)
        << "The copy doesn't have these rows";
}

TEST_F(KeptGames, ADamagedIndexCostsNoRows) {
    constexpr int User = 0x01020304, Friend = 0x05060708;
    Database(file).Run("INSERT INTO favorites VALUES (?, ?)", {User, Friend});

    std::string bytes(AsChars(*ReadFile(file)));
    const size_t inIndex = bytes.find("\5\6\7\10\1\2\3\4");
    ASSERT_NE(inIndex, bytes.npos);
    bytes[inIndex] = 'x';
    WriteFile(file, AsBytes(bytes));
    Server::CopyDatabase(file);

    EXPECT_EQ(
        SqliteFile(file).Run("SELECT 1 FROM favorites WHERE user = ? AND other = ?", {User, Friend}).size(),
        1u);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM favorites WHERE other = ?", {Friend}).size(), 1u);
}

TEST_F(KeptGames, ADamagedVersionNumberDoesNotLockTheDatabase) {
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    const int version = SqliteFile(file).Run("PRAGMA user_version")[0][0].To<int>();
    for (int damaged : {0, version + 4}) {
        SqliteFile(file).Run(Concat("PRAGMA user_version = ", damaged).c_str());
        EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
        EXPECT_EQ(Database(file).Run("SELECT id FROM accounts").size(), 1u) << damaged;
    }

    SqliteFile(file.string() + ".copy").Run(Concat("PRAGMA user_version = ", version + 4).c_str());
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
    EXPECT_EQ(Database(file).Run("SELECT id FROM accounts").size(), 1u)
        << "Only the version in the copy is damaged";

    // A newer program has used the database, and has copied it.
    for (auto* of : {"", ".copy"}) {
        SqliteFile(file.string() + of).Run(Concat("PRAGMA user_version = ", version + 4).c_str());
    }
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
    EXPECT_THROW(Database{file}, IoError);

    // The newer program ended before it made a copy. But it has stored its version twice.
    SqliteFile(file.string() + ".copy").Run(Concat("PRAGMA user_version = ", version).c_str());
    SqliteFile(file).Run(Concat("PRAGMA application_id = ", version + 4).c_str());
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
    EXPECT_THROW(Database{file}, IoError);
}

// The file and its copy store their version twice each. The numbers differ if the disk has damaged one of
// them, or if a player has put an old backup beside a newer copy.
TEST_F(KeptGames, TheCorrectVersionNumberIsRecognised) {
    const int version = Database::Version();
    const struct {
        const char* what;
        int own, again;  // user_version and application_id of the file
        int copy, copyAgain;  // the same numbers of the copy
        int seen;  // user_version of the file after the repair
    } cases[] = {
        {"an old backup", version - 1, version - 1, version, version, version - 1},
        {"an old backup from a program that stored its version once", version - 1, 0, version, version,
            version - 1},
        {"both are from such a program, and the file is damaged", 0, 0, version - 1, 0, version - 1},
        {"the same, but a higher bit is damaged", version + 8, 0, version - 1, 0, version - 1},
        {"damaged just after an update", version + 8, version, version - 1, version - 1, version},
        {"only the second number is damaged", version, version + 8, version, version, version},
        {"from a newer program", version + 1, version + 1, version, version, version + 1},
    };
    for (auto& [what, own, again, copy, copyAgain, seen] : cases) {
        for (auto* of : {"", ".copy"}) {
            fs::remove(file.string() + of);
            Database players(file.string() + of);
            players.Run("INSERT INTO accounts (id) VALUES (7)");
            players.Run(Concat("PRAGMA user_version = ", *of ? copy : own).c_str());
            players.Run(Concat("PRAGMA application_id = ", *of ? copyAgain : again).c_str());
        }

        EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded) << what;
        EXPECT_EQ(SqliteFile(file).Run("PRAGMA user_version")[0][0].To<int>(), seen) << what;
    }
}

TEST_F(KeptGames, ABackupIsRestoredUnchangedAfterAnEarlierRepair) {
    const fs::path copy = file.string() + ".copy";
    const fs::path backup = folder / "backup";
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    fs::copy_file(copy, backup);
    for (bool isAllLost : {false, true}) {
        // The file is damaged and repaired.
        Database(file).Run("INSERT OR IGNORE INTO favorites VALUES (7, 8)");
        if (isAllLost) {
            WriteFile(file, std::string(20'000, '?'));
            fs::remove(copy);
        } else {
            LoseSectorWith(file, "CREATE TABLE");
        }
        ASSERT_TRUE(Server::IsDamaged(file));
        EXPECT_EQ(Server::RepairDatabase(file, true), isAllLost ? Repair::Emptied : Repair::FromCopy);

        // The player removes the database, and puts yesterday's backup in the place of the copy.
        fs::remove(file);
        fs::copy_file(backup, copy, fs::copy_options::overwrite_existing);
        fs::last_write_time(copy, fs::file_time_type::clock::now() - std::chrono::hours(24));

        EXPECT_EQ(Server::RepairDatabase(file, false), Repair::FromCopy);
        EXPECT_TRUE(SqliteFile(file).Run("SELECT 1 FROM favorites").empty());
        EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM accounts").size(), 1u);
    }
}

TEST_F(KeptGames, AnInterruptedRepairLosesNothingFromTheCopy) {
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Database(file).Run("INSERT INTO favorites VALUES (7, 8)");
    Server::CopyDatabase(file);
    fs::remove(file);
    { Database empty(file); }

    // The disk is full during the first repair: SQLite leaves its log behind, and the repair fails.
    EXPECT_THROW(
        Server::RepairDatabase(file, false,
            [](auto& fresh) { WriteFile(fresh.string() + "-wal", std::string("the disk is full")); }),
        IoError);
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::FromCopy);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM favorites").size(), 1u);
}

TEST_F(KeptGames, ADamagedTableDefinitionCostsNoRows) {
    for (auto [right, damaged] : {std::pair("hearts (user", "iearts (user"), {"hearts (user", "hearts (User"},
             {"due INTEGER)", "dte INTEGER)"}, {"INTEGER PRIMARY", "INTEGEZ PRIMARY"}}) {
        for (bool isSetAside : {false, true}) {
            fs::remove(file);
            fs::remove(file.string() + ".copy");
            for (Database players(file);
                auto* row : {"accounts (id) VALUES (7)", "hearts VALUES (7, 7000)"}) {
                players.Run(Concat("INSERT INTO ", row).c_str());
            }
            Server::CopyDatabase(file);

            std::string bytes(AsChars(*ReadFile(file)));
            bytes.replace(bytes.find(right, bytes.find("CREATE TABLE hearts")), std::strlen(right), damaged);
            WriteFile(file, AsBytes(bytes));

            const bool isDamaged = Server::IsDamaged(file);
            if (isSetAside) Server::SetAside(file);
            Server::RepairDatabase(file, isDamaged);

            EXPECT_EQ(Database(file).Run("SELECT 1 FROM hearts WHERE user = 7 AND due = 7000").size(), 1u)
                << damaged;
        }
    }
}

// SQLite's check doesn't find this damage. It shows only when the index is read.
TEST_F(KeptGames, TheServerStartsDespiteADamagedIndex) {
    constexpr int User = 0x01020304;
    Database(file).Run(
        "INSERT INTO presence (user, seen) VALUES (?, ?)", {User, DateTime(2027, 3, 10).Ticks()});
    std::string bytes(AsChars(*ReadFile(file)));
    // An entry of the index begins with a header of 3 bytes. Then come 8 bytes for the date, and the player.
    const size_t inIndex = bytes.find("\3\6\4");
    ASSERT_EQ(bytes.substr(inIndex + 11, 4), "\1\2\3\4");
    bytes[inIndex] = char(0x83);  // the size of the header
    WriteFile(file, AsBytes(bytes));
    ASSERT_FALSE(Server::IsDamaged(file));

    Host host(folder);
    EXPECT_EQ(Http("GET", host.process.Url() + "/clientcheck").status, 200);
}

// SQLite can't change a row if an index lacks its entry.
TEST_F(KeptGames, AnIncompleteIndexIsRebuiltWhenItIsNeeded) {
    ProfileDTO profile;
    profile.UserId = 7;
    profile.DisplayName = "Alma";
    profile.Stats = Make<ProfileStatsDTO>();
    Database(file).Run("INSERT INTO accounts (id, profile) VALUES (7, ?)", {Pack(profile)});
    // In the index, the account is still incomplete. So the server tries to complete it when it starts.
    ChangeWithoutIndex("accounts_in_outline", file, "UPDATE accounts SET hides = 4");
    const Host host(folder);
    EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::None);

    Client client(host.process.Url());
    client.Register("Benno");
    Http("POST", client.url + "/test?tidy=now");
    ChangeWithoutIndex("accounts_in_outline", file, "UPDATE accounts SET average = 77");
    ImageUpload picture;
    picture.ImageStream = Bytes(AsBytes("\x89PNG"));
    auto isRefused = [&] { return client.Failure(HttpMethod::Put, "me/picture", Pack(picture)) != nullptr; };
    // The server rebuilds the index soon after the first failure.
    for (int tries = 0; isRefused(); ++tries) {
        ASSERT_LT(tries, 600);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

TEST_F(KeptGames, ADamagedAccountDoesNotAffectOthers) {
    CommonServiceFactory::Register<IClock>(Make<Clock>());
    const DateTime tomorrow = DateTime::UtcNow().AddDays(1);
    Database accounts(file);
    // The disk has damaged the first profile: its statistics are missing.
    for (int userId : {7, 8}) {
        ProfileDTO profile;
        profile.UserId = userId;
        profile.DisplayName = "Alma";
        profile.NoAdsExpiration = tomorrow;
        if (userId == 8) profile.Stats = Make<ProfileStatsDTO>();
        accounts.Run("INSERT INTO accounts (id, profile) VALUES (?, ?)", {userId, Pack(profile)});
        accounts.Run("INSERT INTO presence (user, seen) VALUES (?, ?)", {userId, tomorrow.Ticks()});
    }

    Server::CompleteAccounts(accounts);
    EXPECT_EQ(accounts.Run("SELECT id FROM accounts WHERE name = 'alma'").size(), 1u);

    Server::MoveNoAds(accounts, tomorrow, TimeSpan::FromDays(1));
    EXPECT_EQ(Server::FindProfile(accounts, 8)->NoAdsExpiration, tomorrow.AddDays(1));
}

TEST(DamagedRecords, DoNotBreakAnyPage) {
    TestServer server;
    server.mayFail = true;
    server.Set("clock=2027-03-09T12:00:00Z");
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    const Player client(server.Url(), "Alma");
    const Player other(server.Url(), "Benno");
    const int userId = client.userId;
    PlayMatch(client, other, 6);
    client.ReachLevel(1);
    server.Set("clock=2027-03-10T12:00:00Z");
    LexaroGameCreateRequest game;
    game.GameMode = ::Lexaro::GameMode::DAILY_PUZZLE;
    game.Locale = GameLocale::English_US;
    ASSERT_TRUE(client.Post<GameDetailDto>("hxgame", game));
    game = LexaroGameCreateRequest();
    game.SetOpponentUserId(other.userId);
    std::vector<Text> games;
    for (int i = 0; i < 4; ++i) games.push_back(client.Post<GameDetailDto>("hxgame", game)->GameId);
    // The progress of each quest.
    auto progress = [&] {
        std::map<Text, int> all;
        const auto list = client.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) all[quest->Id] = quest->Progress;
        return all;
    };
    const auto before = progress();

    // Each of the four matches gets a damaged version or summary.
    SqliteFile database(server.Folder() / "server.db");
    for (auto [column, value] :
        {std::pair("version", "''"), {"version", "NULL"}, {"version", "1 << 40"}, {"summary", "''"}}) {
        database.Run(
            Concat("UPDATE games SET ", column, " = ", value, " WHERE id = ?").c_str(), {games.back()});
        games.pop_back();
    }
    // One record of each kind is damaged.
    for (auto* damaged : {
             "UPDATE presence SET returned = 1 << 62 WHERE user = ?",
             "UPDATE possessions SET count = NULL WHERE user = ?",
             "UPDATE counted SET count = NULL WHERE user = ?",
             "UPDATE puzzles SET game = x'FF' WHERE user = ?",
             "INSERT INTO inbox (user, id, entry) VALUES (?, 'a letter', x'FF')",
             "INSERT INTO calendars (user, key, state) VALUES (?, '2027-2', x'FF')",
             "INSERT INTO journeys VALUES (?, 'adventure-1', x'FF', 0)",
             "INSERT INTO ladder_climbs (user, key, kind, state) VALUES (?, 'duels-1', 'duels', x'FF')",
             "INSERT INTO showdowns VALUES (?, x'FF')",
             "REPLACE INTO leagues (user, round, tier) VALUES (?, 1 << 20, -125)",
         }) {
        database.Run(damaged, {userId});
    }

    const std::string profile = Concat("profile/get/", userId);
    for (auto* page : {"puzzle", "inbox/unclaimed", "adventure", "treeclimbs", "showdown", "leagues/status",
             "inventory/me/inventory", profile.c_str()}) {
        EXPECT_FALSE(client.Failure(HttpMethod::Get, page)) << page;
    }
    for (auto* list : {"hxgame/list", "hxgame/history"}) {
        EXPECT_FALSE(client.Failure(HttpMethod::Post, list, Pack(LexaroGameListRequest()))) << list;
    }
    EXPECT_EQ(progress(), before);
    client.ReachLevel(2);  // brings prizes
    EXPECT_EQ(
        client.Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.At("Stars")->Count, 100'000);
}
