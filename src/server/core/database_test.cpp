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
#include "server/core/match_testing.h"
#include "server/core/saved_players.h"
#include "server/economy/adverts.h"
#include "server/modes/calendar.h"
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
    static constexpr size_t PageSize = 4096;  // of the database
    // Tests find numbers in the database by their bytes: these are "\1\2\3\4" and "\5\6\7\10".
    static constexpr int UserId = 0x01020304, FriendId = 0x05060708;

    const fs::path folder = fs::temp_directory_path() / Guid::New().Digits();
    const fs::path file = folder / "server.db";
    const fs::path copy = folder / "server.db.copy";
    KeptGames() { fs::create_directories(folder); }
    ~KeptGames() override { fs::remove_all(folder); }

    // Waits until the server has ended, which it does after its last client. Before that, it copies the
    // database, unless it runs with --test.
    void AwaitEnd() const {
        const int lock = open((folder / "server").c_str(), O_RDWR | O_CLOEXEC);
        flock(lock, LOCK_EX);
        close(lock);
    }
    void SaveAccountAndCopy() const {
        Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
        Server::CopyDatabase(file);
    }
    // SQLite writes its log into the file when the last connection is closed.
    void MergeLog() const { SqliteFile opened(file); }
    // Changes the bytes of the database, as a fault of the disk would.
    void Damage(const std::function<void(std::string& bytes)>& change) const {
        std::string bytes(AsChars(*ReadFile(file)));
        change(bytes);
        ASSERT_TRUE(WriteFile(file, AsBytes(bytes)));
    }
    // Overwrites the next 20 kB from this byte on.
    static void Overwrite(const fs::path& path, size_t from = 0) {
        std::fstream stream(path, std::ios::in | std::ios::out | std::ios::binary);
        stream.seekp(std::streamoff(from));
        stream << std::string(20'000, '?');
    }
    void RemoveFile() const {
        fs::remove(file);
        fs::remove(file.string() + "-wal");
    }
};

// A server with --test. It is killed at the end of the scope, and its folder stays.
struct ScopedServer : ServerProcess {
    explicit ScopedServer(const fs::path& folder) : ServerProcess(folder, {"--test"}) {}
    ~ScopedServer() { Kill(); }
};

// Adds a row for each of `count` numbers, of which `first` is the lowest:
// AddRows(database, "hearts SELECT n, 7000", 1, 2000).
void AddRows(SqliteFile& database, std::string_view tableAndValues, int first, int count) {
    const std::string statement =
        Concat("WITH RECURSIVE numbers (n) AS (VALUES (?1) UNION ALL SELECT n + 1 FROM numbers ",
            "WHERE n < ?1 + ?2 - 1) INSERT INTO ", tableAndValues, " FROM numbers");
    database.Run(statement.c_str(), {first, count});
}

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
    // Upgrades the file as that version of the program does.
    auto upgradeTo = [](SqliteFile& games, size_t version) {
        Server::UpgradeDatabase(
            games, std::span(tables).subspan(version, 1), std::span(steps).first(version));
    };
    auto contentOf = [](SqliteFile& games) {
        return ToJson(Value(Value::List{
            games.Run("SELECT since FROM friends")[0][0], games.Run("SELECT met FROM friends")[0][0]}));
    };

    // The second file skips version 1.
    for (std::vector<size_t> versions : {std::vector<size_t>{0, 1, 2, 2}, {0, 2}}) {
        SqliteFile games(folder / Concat(versions.size()));
        for (size_t version : versions) {
            upgradeTo(games, version);
            if (version == 0) games.Run("INSERT INTO friends VALUES ('Ada')");
        }
        EXPECT_EQ(contentOf(games), "[8,9]");

        // Neither a step that fails nor an older program changes anything.
        EXPECT_THROW(Server::UpgradeDatabase(games, std::span(tables).last(1), steps), IoError);
        EXPECT_THROW(upgradeTo(games, 1), IoError);
        EXPECT_EQ(contentOf(games), "[8,9]");
    }

    // A new file skips all steps, also the one that fails.
    SqliteFile newFile(folder / "new.db");
    Server::UpgradeDatabase(newFile, std::span(tables).last(1), steps);
    EXPECT_EQ(newFile.Run("PRAGMA user_version")[0][0].To<int>(), 3);
}

TEST_F(KeptGames, AnUpgradedDatabaseHasAllColumnsOfANewOne) {
    auto columnsOf = [](const fs::path& database) {
        std::set<std::string> columns;
        static constexpr const char* query =
            "SELECT t.name, c.cid, c.name, c.type, c.pk, ifnull(c.dflt_value, '') "
            "FROM sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table'";
        for (auto& row : Database(database).Run(query)) {
            columns.insert(ToJson(Value(Value::List(row.begin(), row.end()))));
        }
        return columns;
    };

    const auto latestColumns = columnsOf(folder / "new.db");
    for (int steps : Server::Testing::SavedPlayers()) {
        const std::string unpack = Concat("tar -xzf ", Server::Testing::SavedPlayer(steps).string(), " -C ",
            folder.string(), " ./server.db");
        ASSERT_EQ(std::system(unpack.c_str()), 0);
        const auto upgradedColumns = columnsOf(file);
        for (auto& column : latestColumns) {
            EXPECT_TRUE(upgradedColumns.contains(column)) << column << " after step " << steps;
        }
        EXPECT_EQ(Database(file).Run("SELECT count(*) FROM sessions JOIN accounts ON id = user")[0][0],
            Value(int64_t(1)));
    }
}

// The rounds of the arena Marathon became shorter, so their numbers are higher.
TEST_F(KeptGames, PlayersStayInTheMarathonWhenItsRoomsGetNewNumbers) {
    auto currentRoom = [](int hours) {
        Server::Calendar calendar;
        calendar.Hours = hours;
        calendar.ShiftHours = 1;
        return Concat("4-", calendar.RoundAt(DateTime::UtcNow()).Number);
    };
    Database(file).Run("INSERT INTO arena_games (room) VALUES (?)", {currentRoom(6)});
    SqliteFile(file).Run("PRAGMA user_version = 12");

    EXPECT_EQ(Database(file).Run("SELECT room FROM arena_games")[0][0].As<Text>(), currentRoom(5));
}

TEST_F(KeptGames, TheCopyFromBeforeAnUpdateStays) {
    const int earlierVersion = Database::LatestVersion() - 1;
    auto setVersion = [&](int version) {
        SqliteFile(file).Run(Concat("PRAGMA user_version = ", version).c_str());
    };
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    setVersion(earlierVersion);
    Server::CopyDatabase(file);

    setVersion(Database::LatestVersion());
    SqliteFile(file).Run("INSERT INTO accounts (id) VALUES (8)");
    for (int i = 0; i < 2; ++i) Server::CopyDatabase(file);

    SqliteFile kept(folder / "server.db.before-update");
    EXPECT_EQ(kept.Run("PRAGMA user_version")[0][0].To<int>(), earlierVersion);
    EXPECT_EQ(kept.Run("SELECT id FROM accounts").size(), 1u);
    EXPECT_EQ(SqliteFile(copy).Run("SELECT id FROM accounts").size(), 2u);
}

// Changes a table but not its index, as if the disk had damaged one of them. During the change, the index is
// missing from SQLite's schema, so SQLite doesn't update it.
static void ChangeWithoutIndex(const char* index, const fs::path& file, const char* change) {
    auto changeSchema = [&](const char* statement, const std::vector<Value>& arguments) {
        SqliteFile opened(file);
        opened.Run("PRAGMA writable_schema = 1");
        return opened.Run(statement, arguments);
    };
    const auto description = changeSchema(
        "DELETE FROM sqlite_schema WHERE name = ? RETURNING type, name, tbl_name, rootpage, sql", {index})
                                 .at(0);
    SqliteFile(file).Run(change);
    changeSchema(
        "INSERT INTO sqlite_schema VALUES (?, ?, ?, ?, ?)", {description.begin(), description.end()});
}

TEST_F(KeptGames, ADamagedDatabaseIsRestoredFromItsCopy) {
    using Loss = ServerProcess::Loss;
    std::string device;
    std::string match;  // the route of Alma's match
    int version = 0;
    {
        ServerProcess server(folder);
        const Player alma(server.Url(), "Alma");
        device = alma.device;
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        const auto game = alma.Post<GameDetailDto>("hxgame", request);
        match = "hxgame/" + game->GameId.Str();
        version = game->Version;
        EXPECT_EQ(server.DataLoss(), Loss::None);
    }
    AwaitEnd();

    const fs::path log = file.string() + "-wal";
    auto turnEmptyTableIntoList = [&] {
        const auto page = SqliteFile(file)
                              .Run("SELECT rootpage FROM sqlite_schema WHERE name = 'reports'")[0][0]
                              .To<size_t>();
        // A page that begins with 2 lists other pages.
        Damage([&](auto& bytes) { bytes[(page - 1) * PageSize] = 2; });
    };
    auto forbidWriting = [&] {
        // This byte is the version that a program needs to write the file. There is no version 3.
        Damage([](auto& bytes) { bytes[18] = 3; });
    };
    auto emptyFile = [&] {
        fs::resize_file(file, 0);
        fs::remove(log);
    };
    auto removeFileAndDamageCopy = [&] {
        ChangeWithoutIndex("game_versions", copy, "UPDATE games SET version = version + 1");
        RemoveFile();
    };
    struct Accident {
        const char* what;
        std::function<void()> cause;
        Loss loss = Loss::SinceCopy;
    };
    const Accident accidents[] = {
        {"the header is overwritten", [&] { Overwrite(file); }},
        {"the second page is overwritten", [&] { Overwrite(file, PageSize); }},
        {"an empty table seems to list other pages", turnEmptyTableIntoList},
        {"the header forbids writing", forbidWriting, Loss::None},
        {"the second half is missing", [&] { fs::resize_file(file, fs::file_size(file) / 2); }},
        {"the file is empty", emptyFile},
        {"the file is missing", [&] { RemoveFile(); }},
        {"the file is missing, and an index of the copy lacks an entry", removeFileAndDamageCopy},
    };
    for (auto& [what, cause, loss] : accidents) {
        MergeLog();
        cause();
        ServerProcess server(folder);
        EXPECT_EQ(server.DataLoss(), loss) << what;
        Client client(server.Url());
        client.device = device;
        const auto user = client.Get<UserLoginResponse>("me/sessions");
        EXPECT_EQ(user->Name, "Alma") << what;
        client.token = user->SecretKey.Str();
        EXPECT_GT(client.Get<GameDetailDto>(match)->Version, version + 10)
            << what << ": Alma's device may know moves that are lost, so the version must be higher";
        server.Kill();  // so it makes no copy when it ends
    }

    // Without SQLite's log, only the changes since the last start are lost.
    fs::resize_file(log, 0);
    {
        const ScopedServer server(folder);
        Client client(server.Url());
        client.device = device;
        EXPECT_EQ(client.Get<UserLoginResponse>("me/sessions")->Name, "Alma");
    }
}

// A backup program may put back the database of an earlier session, but not its copy and SQLite's log.
TEST_F(KeptGames, MatchesOfAnEarlierDatabaseGoOn) {
    const fs::path log = file.string() + "-wal";
    const fs::path earlierFile = folder / "earlier";
    const fs::path earlierCopy = folder / "earlier.copy";
    int userId = 0, version = 0;
    Text session;
    std::string match;  // the route of Alma's match
    {
        ServerProcess server(folder);
        const Player alma(server.Url(), "Alma");
        userId = alma.userId;
        session = alma.token;
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        const auto game = alma.Post<GameDetailDto>("hxgame", request);
        match = "hxgame/" + game->GameId.Str();
        version = game->Version;
    }
    AwaitEnd();
    EXPECT_EQ(fs::file_size(log), 0u) << "SQLite would add this log to the earlier database";
    fs::copy_file(file, earlierFile);
    fs::copy_file(copy, earlierCopy);

    struct Case {
        const char* what;
        std::function<void()> play;  // what later sessions have changed in the copy
        bool raisesVersions;
    };
    const Case cases[] = {
        {"nobody has played since", [] {}, false},
        {"Alma has taken a turn", [&] { SqliteFile(copy).Run("UPDATE games SET version = version + 1"); },
            true},
        {"the copy can't be read", [&] { Overwrite(copy); }, false},
    };
    for (auto& [what, play, raisesVersions] : cases) {
        fs::copy_file(earlierCopy, copy, fs::copy_options::overwrite_existing);
        play();
        fs::remove(log);
        fs::copy_file(earlierFile, file, fs::copy_options::overwrite_existing);

        const ScopedServer server(folder);
        const auto game = Player(server.Url(), userId, session).Get<GameDetailDto>(match);
        EXPECT_EQ(game->Version > version + 10, raisesVersions) << what;
    }
}

TEST_F(KeptGames, AFileWithoutPlayersDoesNotReplaceACopyThatHasSome) {
    SaveAccountAndCopy();
    RemoveFile();
    { Database empty(file); }
    EXPECT_THROW(Server::CopyDatabase(file), InvalidOperation);
    EXPECT_THROW(Server::RepairDatabase(file, false, [](auto&) { throw IoError("it was ended"); }), IoError);
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::FromCopy)
        << "After an interrupted repair, the next start repairs the file from the beginning";
}

TEST_F(KeptGames, WithoutAUsableCopyADamagedDatabaseBeginsAnew) {
    // This copy has no players, so there is nothing to restore.
    { Database empty(copy); }
    WriteFile(file, std::string(20'000, '?'));
    EXPECT_TRUE(Server::IsDamaged(file));
    Server::RenameToDamaged(file);  // as a running server does when it finds the damage
    EXPECT_FALSE(Server::RebuildIndexes(file))
        << "The file is missing and mustn't be created, because server.db.damaged waits for its repair";
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::Emptied);

    // Now both the file and its copy are damaged.
    SaveAccountAndCopy();
    Overwrite(file);
    Overwrite(copy);
    const ScopedServer server(folder);
    EXPECT_EQ(server.DataLoss(), ServerProcess::Loss::All);
    EXPECT_TRUE(Client(server.Url()).Register("Alma"));
}

TEST_F(KeptGames, APictureSurvivesAFullDiskAndAChangeOfPort) {
    ImageUpload first, second;
    first.ImageStream = Bytes(AsBytes("\x89PNG, the first"));
    second.ImageStream = Bytes(AsBytes("\x89PNG, the second"));
    std::string token;
    int userId = 0, port = 0;
    auto pictureOf = [](const Player& player) {
        const auto profile = player.Get<ProfileResponse>(Concat("profile/get/", player.userId))->Profile;
        return SendHttp("GET", profile->PictureUrl.Str()).body;
    };

    {
        const ScopedServer server(folder);
        const Player alma(server.Url(), "Alma");
        userId = alma.userId;
        token = alma.token;
        port = server.Port();

        EXPECT_FALSE(alma.Failure(HttpMethod::Put, "me/picture", Pack(first)));
        SendHttp("POST", server.Url() + "/test?disk=full");
        EXPECT_TRUE(alma.Failure(HttpMethod::Put, "me/picture", Pack(second)));
        SendHttp("POST", server.Url() + "/test?disk=free");
        EXPECT_EQ(pictureOf(alma), AsChars(first.ImageStream));
    }

    // Another program takes the server's port.
    const int otherProgram = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int yes = 1;
    setsockopt(otherProgram, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    ASSERT_EQ(bind(otherProgram, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(listen(otherProgram, 1), 0);

    {
        const ScopedServer server(folder);
        const Player alma(server.Url(), userId, token);
        EXPECT_NE(server.Port(), port);
        EXPECT_EQ(pictureOf(alma), AsChars(first.ImageStream));
    }
    close(otherProgram);
}

// SQLite's checks don't notice when bytes within a value have changed.
TEST_F(KeptGames, ADamagedRecordIsMissingUntilItIsRestored) {
    const fs::path hiddenCopy = folder / "good";
    std::string token;
    // Runs the server while `play` sends requests, and waits until it has copied the database and ended.
    auto visitServer = [&](auto&& play) {
        {
            ServerProcess server(folder);
            Client client(server.Url());
            client.token = token;
            play(client);
        }
        AwaitEnd();
        MergeLog();
    };
    auto gamesOf = [](const Client& client) {
        OrderedMap<Text, int> versions;
        const auto list = client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
        for (auto& game : list->Games) versions.Set(game->GameId, game->Version);
        return versions;
    };
    // Damages the beginning of a value wherever it is stored in the file.
    auto damageValue = [&](const char* query, const Value& id) {
        const Bytes value = SqliteFile(file).Run(query, {id})[0][0].As<Bytes>();
        const std::string beginning(AsChars(value).substr(0, 64));
        Damage([&](auto& bytes) {
            for (size_t at = 0; (at = bytes.find(beginning, at)) != bytes.npos;) {
                bytes.replace(at, beginning.size(), std::string(beginning.size(), '?'));
            }
        });
    };

    int friendId = 0;
    OrderedMap<Text, int> games;
    visitServer([&](Client& client) {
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

    const Text damagedGame = games.begin()->first;
    damageValue("SELECT game FROM games WHERE id = ?", damagedGame);
    damageValue("SELECT profile FROM accounts WHERE id = ?", friendId);

    // Without a copy, the damaged game is missing, and everything else works.
    fs::rename(copy, hiddenCopy);
    FriendsModuleRequest friends;
    friends.Filter = FriendFilters::FAVORITES;
    visitServer([&](Client& client) {
        EXPECT_EQ(gamesOf(client).Count(), 1u);
        EXPECT_TRUE(client.Post<FriendsModuleResponse>("me/friends", friends));
    });

    // With the copy, the server restores both records when it makes the next copy.
    fs::rename(hiddenCopy, copy);
    visitServer([](Client&) {});
    visitServer([&](Client& client) {
        // The version must be higher, because clients refuse an older one.
        EXPECT_GT(gamesOf(client).Get(damagedGame), games.Get(damagedGame));
        EXPECT_EQ(
            client.Get<ProfileResponse>(Concat("profile/get/", friendId))->Profile->DisplayName, "Benno");
    });

    // If the copy is current, the next one is made later. The records don't wait for it.
    damageValue("SELECT game FROM games WHERE id = ?", damagedGame);
    fs::last_write_time(file, fs::last_write_time(copy) - std::chrono::hours(1));
    visitServer([&](Client& client) {
        for (int tries = 0; gamesOf(client).Count() < 2; ++tries) {
            ASSERT_LT(tries, 600);
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    });
}

// The check of a large database takes minutes on a slow disk.
TEST_F(KeptGames, RequestsThatOnlyReadDoNotWaitForTheCheck) {
    CommonServiceFactory::Register<IClock, Clock>();
    static constexpr Endpoint<> Look{HttpMethod::Get, "look"};
    static constexpr Endpoint<> Play{HttpMethod::Post, "play"};
    Database database(file);
    auto look = [](Server::Call&) { return Response::Success(); };
    auto play = [](Server::Call& call) {
        call.database.Run("INSERT INTO awarded_games VALUES ('a game')");
        return Response::Success();
    };
    Server::Router router(database,
        {
            .routes = {{Look, look, /*everybody=*/true}, {Play, play, /*everybody=*/true}},
            .findUserBySession = nullptr,
            .getOrCreateGuestAccount = nullptr,
            .findGuest = nullptr,
            .recordVisit = nullptr,
            .purseState = [](int) { return int64_t(0); },
            .countErrandTries = [](Database&, int) {},
            .popNextErrand = [](Database&) { return std::optional<Server::Errand>(); },
            .nextErrandDate = nullptr,
            .onDateMoved = nullptr,
        });
    // Returns whether the request succeeds.
    auto sendRequest = [&](HttpMethod method, const char* route) {
        const auto request = Client("").Build(method, route);
        const std::string query = request.url.substr(request.url.find('?') + 1);
        const std::string signature = request.headers[0].substr(request.headers[0].find(' ') + 1);
        return Server::Unpack<Response>(
            router.Answer({method, route, query, "", signature, AsBytes(request.body)}))
            ->IsSuccess;
    };
    auto countGames = [&] {
        return SqliteFile(file).Run("SELECT count(*) FROM awarded_games")[0][0].To<int>();
    };

    router.isReadOnly = true;
    EXPECT_TRUE(sendRequest(HttpMethod::Get, "look"));
    auto playing = std::async(std::launch::async, sendRequest, HttpMethod::Post, "play");
    EXPECT_EQ(playing.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    EXPECT_EQ(countGames(), 0);

    router.isReadOnly = false;
    EXPECT_TRUE(playing.get());
    EXPECT_EQ(countGames(), 1);
}

TEST_F(KeptGames, ADamagedIndexIsRebuiltBeforeTheCopy) {
    { Database empty(file); }
    ChangeWithoutIndex("open_seats", file, "INSERT INTO seats (user, game_id) VALUES (7, 'a game')");
    auto stateOf = [](const fs::path& database) {
        return SqliteFile(database).Run("PRAGMA integrity_check")[0][0].ToText();
    };
    EXPECT_NE(stateOf(file), "ok");

    Server::CopyDatabase(file);
    EXPECT_EQ(stateOf(file), "ok");
    EXPECT_EQ(stateOf(copy), "ok");
}

TEST_F(KeptGames, RowsHiddenByAMisplacedOneAreFoundAgain) {
    for (Database players(file); int user : {UserId, UserId + 1, UserId + 2}) {
        players.Run("INSERT INTO possessions VALUES (?, 'Coins', 7)", {user});
    }
    // The key of the second row gets a much larger user id, so that the row belongs behind the others.
    Damage([](auto& bytes) { bytes[bytes.find("\1\2\3\5Coins")] = 'x'; });
    auto countThirdRow = [&] {
        return SqliteFile(file).Run("SELECT 1 FROM possessions WHERE user = ?", {UserId + 2}).size();
    };

    EXPECT_EQ(countThirdRow(), 0u);
    Server::CopyDatabase(file);
    EXPECT_EQ(countThirdRow(), 1u);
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
    {
        Database players(file);
        AddRows(players, "possessions SELECT n, 'Coins', 7", UserId, 1000);
    }
    Server::CopyDatabase(file);

    LoseSectorWith(file, "\1\2\4\4Coins");  // the key of a row in the middle

    EXPECT_THROW(Server::CopyDatabase(file), Server::DamageError);
    EXPECT_TRUE(Server::IsDamaged(file)) << "The next start repairs the file";
    EXPECT_EQ(SqliteFile(copy).Run("SELECT count(*) FROM possessions")[0][0].To<int>(), 1000);
}

TEST_F(KeptGames, OnlyDamagedRowsAreTakenFromTheCopy) {
    constexpr int Rows = 1000;
    auto count = [&](const char* rows) {
        return SqliteFile(file).Run(Concat("SELECT count(*) FROM ", rows).c_str())[0][0].To<int>();
    };
    for (bool isSetAside : {false, true}) {
        fs::remove(file);
        fs::remove(copy);
        {
            Database games(file);
            games.Run("INSERT INTO accounts (id) VALUES (7)");
            AddRows(games, "possessions SELECT n, 'Coins', 7", UserId, Rows);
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
        LoseSectorWith(file, Concat("game ", UserId + Rows / 2));
        Damage([&](auto& bytes) {
            bytes[bytes.find("TABLE phones")] = 'x';  // the description of a table
            if (isSetAside) bytes[0] = 's';  // the header
        });
        ASSERT_TRUE(Server::IsDamaged(file));
        if (isSetAside) Server::RenameToDamaged(file);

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
    constexpr size_t Rows = 2000;
    std::vector<size_t> roots;  // where the first pages of both tables begin
    {
        Database players(file);
        players.Run("INSERT INTO accounts (id) VALUES (7)");
        AddRows(players, "hearts SELECT n, 7000", 1, Rows);
        AddRows(players, "puzzle_languages SELECT n, 8000", 1, Rows);
        for (auto& row :
            players.Run("SELECT rootpage FROM sqlite_schema WHERE name IN ('hearts', 'puzzle_languages')")) {
            roots.push_back(PageSize * (row[0].To<size_t>() - 1));
        }
    }
    Server::CopyDatabase(file);

    // The first page of a large table lists its other pages. It begins with a header of 12 bytes, and with
    // pointers of 2 bytes to the entries of the list. An entry begins with the number of the page, in 4
    // bytes.
    Damage([&](auto& bytes) {
        auto secondEntry = [&](size_t root) {
            const size_t pointer = root + 12 + 2;
            return root + 256 * uint8_t(bytes[pointer]) + uint8_t(bytes[pointer + 1]);
        };
        bytes.replace(secondEntry(roots[0]), 4, bytes, secondEntry(roots[1]), 4);
    });
    ASSERT_TRUE(Server::IsDamaged(file));

    EXPECT_EQ(Server::RepairDatabase(file, true), Repair::FromCopy);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM hearts WHERE due = 7000").size(), Rows);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM puzzle_languages WHERE language = 8000").size(), Rows);
}

// Either the database is missing, and its copy has lost a sector. Or there is no copy yet, and a damaged page
// number makes a table use one of its pages twice.
TEST_F(KeptGames, ARepairWithoutAnIntactCopySavesMostRows) {
    for (bool isGone : {true, false}) {
        fs::remove(file);
        fs::remove(copy);
        size_t hearts = 0;  // where the table's first page begins
        {
            Database players(file);
            players.Run("INSERT INTO accounts (id) VALUES (7)");
            AddRows(players, "hearts SELECT n, 7000", 1, 2000);
            players.Run("INSERT INTO awarded_games VALUES ('a game')");
            const auto page =
                players.Run("SELECT rootpage FROM sqlite_schema WHERE name = 'hearts'")[0][0].To<size_t>();
            hearts = PageSize * (page - 1);
        }
        if (isGone) {
            Server::CopyDatabase(file);
            LoseSectorWith(copy, "a game");
            ASSERT_TRUE(Server::IsDamaged(copy));
            fs::remove(file);
        } else {
            // The table's first page lists its other pages. The number of the last one is in the page's
            // header, the number of the first one at its end. Here, the first number overwrites the last.
            Damage([&](auto& bytes) { bytes.replace(hearts + 8, 4, bytes, hearts + PageSize - 6, 4); });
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
    auto changeDescription = [&](const char* from, const char* to) {
        SqliteFile opened(file);
        opened.Run("PRAGMA writable_schema = 1");
        opened.Run("UPDATE sqlite_schema SET sql = replace(sql, ?, ?) WHERE name = 'guests'", {from, to});
    };
    changeDescription("guest TEXT", "guest");
    {
        SqliteFile players(file);
        AddRows(players, "guests SELECT n || '', 7", 1000, 2000);
        // While the column has no type, this key is a number, and comes before all others. As a text, it
        // belongs behind them.
        players.Run("INSERT INTO guests VALUES (9999, 7)");
    }
    changeDescription("guest PRIMARY", "guest TEXT PRIMARY");

    ASSERT_TRUE(Server::IsDamaged(file));
    EXPECT_EQ(Server::RepairDatabase(file, true), Repair::FromCopy);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM guests").size(), 2001u);
}

TEST_F(KeptGames, DamageWhileTheServerRunsIsRepairedSoon) {
    int userId = 0;
    std::string token;
    size_t matches = 0;
    auto countMatches = [](const Client& client) {
        return client.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games.size();
    };
    {
        const ScopedServer server(folder);
        const Player alma(server.Url(), "Alma");
        userId = alma.userId;
        token = alma.token;
        {
            SqliteFile database(file);
            AddRows(database, "awarded_games SELECT 'match ' || n", 1000, 1000);
        }
        SendHttp("POST", server.Url() + "/test?tidy=now");
        ASSERT_TRUE(alma.Post<GameDetailDto>("hxgame", LexaroGameCreateRequest()));
        matches = countMatches(alma);

        LoseSectorWith(file, "match 1500");
        // So long after the last request, no player seems to be active, and the server needn't wait with the
        // repair.
        EXPECT_EQ(SendHttp("POST", server.Url() + "/test?clock=2040-01-01T12:00:00Z&tidy=now").status, 0)
            << "The server has ended, and clients start another one";
    }

    const ScopedServer server(folder);
    EXPECT_EQ(server.DataLoss(), ServerProcess::Loss::SinceCopy);
    const Player alma(server.Url(), userId, token);
    EXPECT_EQ(countMatches(alma), matches);
    EXPECT_EQ(SqliteFile(file)
                  .Run("SELECT count(*) FROM awarded_games WHERE id GLOB 'match [0-9][0-9][0-9][0-9]'")[0][0]
                  .To<int>(),
        1000);
}

TEST_F(KeptGames, AnEmptyCopyIsReplaced) {
    {
        Database players(file);
        players.Run("INSERT INTO accounts (id) VALUES (7)");
    }
    WriteFile(copy, Bytes());

    Server::CopyDatabase(
        file, [](auto&, auto& old) { return SqliteFile(old).Run("SELECT 1 FROM accounts").empty(); });

    EXPECT_EQ(SqliteFile(copy).Run("SELECT id FROM accounts").size(), 1u);
}

TEST_F(KeptGames, ACopyIsCurrentUntilTheDatabaseChanges) {
    Database players(file);
    players.Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    const auto setAge = [](const fs::path& path, int hours) {
        fs::last_write_time(path, fs::file_time_type::clock::now() - std::chrono::hours(hours));
    };
    setAge(file, 3);
    setAge(file.string() + "-wal", 2);
    setAge(copy, 1);
    EXPECT_TRUE(Server::IsCopyCurrent(file));

    setAge(file.string() + "-wal", 0);
    EXPECT_FALSE(Server::IsCopyCurrent(file));
}

TEST_F(KeptGames, AFileWithADamagedIndexIsNotReplacedByItsCopy) {
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    {
        Database players(file);
        AddRows(players, Concat("favorites SELECT n, ", FriendId), UserId, 1000);
    }

    LoseSectorWith(file, "\5\6\7\10\1\2\4\100");  // an entry of the index favorites_by_other
    ASSERT_TRUE(Server::IsDamaged(file));

    EXPECT_EQ(Server::RepairDatabase(file, true), Repair::NotNeeded);
    EXPECT_FALSE(Server::IsDamaged(file));
    EXPECT_EQ(SqliteFile(file).Run("SELECT user FROM favorites WHERE other = ?", {FriendId}).size(), 1000u)
        << "The copy doesn't have these rows";
}

TEST_F(KeptGames, ADamagedIndexCostsNoRows) {
    Database(file).Run("INSERT INTO favorites VALUES (?, ?)", {UserId, FriendId});

    Damage([](auto& bytes) {
        const size_t entry = bytes.find("\5\6\7\10\1\2\3\4");  // of the index favorites_by_other
        ASSERT_NE(entry, bytes.npos);
        bytes[entry] = 'x';
    });
    Server::CopyDatabase(file);

    EXPECT_EQ(SqliteFile(file)
                  .Run("SELECT 1 FROM favorites WHERE user = ? AND other = ?", {UserId, FriendId})
                  .size(),
        1u);
    EXPECT_EQ(SqliteFile(file).Run("SELECT 1 FROM favorites WHERE other = ?", {FriendId}).size(), 1u);
}

TEST_F(KeptGames, ADamagedVersionNumberDoesNotLockTheDatabase) {
    Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
    Server::CopyDatabase(file);
    const int version = SqliteFile(file).Run("PRAGMA user_version")[0][0].To<int>();
    const int newer = version + 4;
    // Each file stores its version twice: as user_version and as application_id.
    auto setVersion = [](const fs::path& database, const char* name, int number) {
        SqliteFile(database).Run(Concat("PRAGMA ", name, " = ", number).c_str());
    };
    for (int damaged : {0, newer}) {
        setVersion(file, "user_version", damaged);
        EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
        EXPECT_EQ(Database(file).Run("SELECT id FROM accounts").size(), 1u) << damaged;
    }

    setVersion(copy, "user_version", newer);
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
    EXPECT_EQ(Database(file).Run("SELECT id FROM accounts").size(), 1u)
        << "Only the version in the copy is damaged";

    // A newer program has used the database, and has copied it.
    for (auto& database : {file, copy}) setVersion(database, "user_version", newer);
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
    EXPECT_THROW(Database{file}, IoError);

    // The newer program ended before it made a copy. But it has stored its version twice.
    setVersion(copy, "user_version", version);
    setVersion(file, "application_id", newer);
    EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded);
    EXPECT_THROW(Database{file}, IoError);
}

// The file and its copy store their version twice each. The numbers differ if the disk has damaged one of
// them, or if a player has put an old backup beside a newer copy.
TEST_F(KeptGames, TheCorrectVersionNumberIsRecognised) {
    const int version = Database::LatestVersion();
    const struct {
        const char* what;
        int version, secondVersion;  // user_version and application_id of the file
        int copyVersion, secondCopyVersion;  // the same numbers of the copy
        int recognised;  // user_version of the file after the repair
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
    auto create = [](const fs::path& database, int userVersion, int applicationId) {
        fs::remove(database);
        Database players(database);
        players.Run("INSERT INTO accounts (id) VALUES (7)");
        players.Run(Concat("PRAGMA user_version = ", userVersion).c_str());
        players.Run(Concat("PRAGMA application_id = ", applicationId).c_str());
    };
    for (auto& [what, first, second, copyFirst, copySecond, recognised] : cases) {
        create(file, first, second);
        create(copy, copyFirst, copySecond);

        EXPECT_EQ(Server::RepairDatabase(file, false), Repair::NotNeeded) << what;
        EXPECT_EQ(SqliteFile(file).Run("PRAGMA user_version")[0][0].To<int>(), recognised) << what;
    }
}

TEST_F(KeptGames, ABackupIsRestoredUnchangedAfterAnEarlierRepair) {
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
            fs::remove(copy);
            Database(file).Run("INSERT INTO accounts (id) VALUES (7)");
            Database(file).Run("INSERT INTO hearts VALUES (7, 7000)");
            Server::CopyDatabase(file);

            Damage([&](auto& bytes) {
                const size_t definition = bytes.find("CREATE TABLE hearts");
                bytes.replace(bytes.find(right, definition), std::strlen(right), damaged);
            });

            const bool isDamaged = Server::IsDamaged(file);
            if (isSetAside) Server::RenameToDamaged(file);
            Server::RepairDatabase(file, isDamaged);

            EXPECT_EQ(Database(file).Run("SELECT 1 FROM hearts WHERE user = 7 AND due = 7000").size(), 1u)
                << damaged;
        }
    }
}

// SQLite's check doesn't find this damage. It shows only when the index is read.
TEST_F(KeptGames, TheServerStartsDespiteADamagedIndex) {
    Database(file).Run(
        "INSERT INTO presence (user, seen) VALUES (?, ?)", {UserId, DateTime(2027, 3, 10).Ticks()});
    Damage([](auto& bytes) {
        // An entry of the index begins with a header of 3 bytes, the first of which is its size. Then come 8
        // bytes for the date, and the player.
        const size_t entry = bytes.find("\3\6\4");
        ASSERT_EQ(bytes.substr(entry + 3 + 8, 4), "\1\2\3\4");
        bytes[entry] = char(0x83);
    });
    ASSERT_FALSE(Server::IsDamaged(file));

    const ScopedServer server(folder);
    EXPECT_EQ(SendHttp("GET", server.Url() + "/clientcheck").status, 200);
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
    const ScopedServer server(folder);
    EXPECT_EQ(server.DataLoss(), ServerProcess::Loss::None);

    const Player benno(server.Url(), "Benno");
    SendHttp("POST", server.Url() + "/test?tidy=now");
    ChangeWithoutIndex("accounts_in_outline", file, "UPDATE accounts SET average = 77");
    ImageUpload picture;
    picture.ImageStream = Bytes(AsBytes("\x89PNG"));
    // The server rebuilds the index soon after the first failure.
    for (int tries = 0; benno.Failure(HttpMethod::Put, "me/picture", Pack(picture)); ++tries) {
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
    server.allowsErrors = true;
    server.Set("clock=2027-03-09T12:00:00Z");
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    const Player alma(server, "Alma");
    const Player benno(server, "Benno");
    PlayMatch(alma, benno, 6);
    alma.ReachLevel(1);
    server.Set("clock=2027-03-10T12:00:00Z");
    LexaroGameCreateRequest puzzle;
    puzzle.GameMode = ::Lexaro::GameMode::DAILY_PUZZLE;
    puzzle.Locale = GameLocale::English_US;
    ASSERT_TRUE(alma.Post<GameDetailDto>("hxgame", puzzle));
    LexaroGameCreateRequest match;
    match.SetOpponentUserId(benno.userId);
    std::vector<Text> matches;
    for (int i = 0; i < 4; ++i) matches.push_back(alma.Post<GameDetailDto>("hxgame", match)->GameId);
    auto progressOfQuests = [&] {
        std::map<Text, int> progress;
        const auto list = alma.Get<ChallengesGetResponse>("challenges");
        for (auto& quest : list->Challenges) progress[quest->Id] = quest->Progress;
        return progress;
    };
    const auto progress = progressOfQuests();

    // Each of the four matches gets a damaged version or summary.
    SqliteFile database(server.Folder() / "server.db");
    for (auto [column, value] :
        {std::pair("version", "''"), {"version", "NULL"}, {"version", "1 << 40"}, {"summary", "''"}}) {
        database.Run(
            Concat("UPDATE games SET ", column, " = ", value, " WHERE id = ?").c_str(), {matches.back()});
        matches.pop_back();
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
        database.Run(damaged, {alma.userId});
    }

    const std::string profile = Concat("profile/get/", alma.userId);
    for (auto* page : {"puzzle", "inbox/unclaimed", "adventure", "treeclimbs", "showdown", "leagues/status",
             "inventory/me/inventory", profile.c_str()}) {
        EXPECT_FALSE(alma.Failure(HttpMethod::Get, page)) << page;
    }
    for (auto* list : {"hxgame/list", "hxgame/history"}) {
        EXPECT_FALSE(alma.Failure(HttpMethod::Post, list, Pack(LexaroGameListRequest()))) << list;
    }
    EXPECT_EQ(progressOfQuests(), progress);
    alma.ReachLevel(2);  // brings prizes
    EXPECT_EQ(alma.OwnedCount("Stars"), 100'000);
}
