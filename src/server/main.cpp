// The game server. It runs on the same machine as its clients.
//
//   lexaro-server --data DIR [--port N] [--for-clients] [--developers] [--test [--time FILE]]
//
// It prints the port on which it listens, and whether it has lost data because the database was
// damaged (api/server_process.h). If there is a server for the folder already, this one prints
// the other's port and ends.
//
//   lexaro-server --try-content
//
// looks for mistakes in content/ instead, prints them and ends (server/checks/trial_run.h).
//
// Each client holds a shared lock on DIR/clients. With --for-clients, the server ends when the last client
// has gone. Otherwise it runs until it is stopped.
#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>
#include <unistd.h>

#include <future>
#include <iostream>

#include "server/api/server_process.h"
#include "app/startup/api/records/settings.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/simulated_time.h"
#include "platform/foundation/build_commit.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log_output.h"
#include "rules/modes/set_up_rules.h"
#include "server/caretaker.h"
#include "server/core/archives.h"
#include "server/core/content.h"
#include "server/core/database_check.h"
#include "server/core/database_files.h"
#include "server/core/database_repair.h"
#include "server/core/repeated_task.h"
#include "server/core/site.h"
#include "server/core/web.h"
#include "server/core/world_clock.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/features.h"
#include "server/checks/trial_run.h"

using namespace Lexaro;
using namespace Lexaro::Server;
namespace fs = std::filesystem;

struct Options {
    fs::path dataFolder;
    int port = 0;  // 0: the same as last time, if it is free
    bool endsWithLastClient = false;
    bool allowsDeveloperCommands = false;  // whatever the settings say
    bool isTest = false;
    bool triesContent = false;  // only looks for mistakes in content/, and ends
    fs::path timeFile;  // for SimulatedTime, used with --test
};

static Options ReadOptions(std::span<char*> words) {
    Options options;
    for (size_t i = 1; i < words.size(); ++i) {
        std::string_view name = words[i];
        const bool hasValue = i + 1 < words.size();
        if (name == "--test") {
            options.isTest = true;
        } else if (name == "--try-content") {
            options.triesContent = true;
            return options;  // a hash can follow, see server.cmake
        } else if (name == "--for-clients") {
            options.endsWithLastClient = true;
        } else if (name == "--developers") {
            options.allowsDeveloperCommands = true;
        } else if (name == "--data" && hasValue) {
            options.dataFolder = words[++i];
        } else if (name == "--time" && hasValue) {
            options.timeFile = words[++i];
        } else if (name == "--port" && hasValue) {
            const auto port = ParseNumber<uint16_t>(words[++i]);
            if (!port) throw InvalidArgument(Concat("This is no port: ", words[i]));
            options.port = *port;
        } else {
            throw InvalidArgument(Concat("There is no option ", name));
        }
    }
    if (options.dataFolder.empty()) throw InvalidArgument("The option --data DIR is missing");
    return options;
}

static int OpenLockFile(const fs::path& file) {
    const int descriptor = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (descriptor < 0) throw IoError("Can't write to " + file.string());
    return descriptor;
}

static std::optional<int> ReadPort(const fs::path& file) {
    auto text = ReadFile(file);
    return text ? ParseNumber<int>(AsChars(*text)) : std::nullopt;
}

// A number that Linux chooses when the computer starts, so no two computers have the same.
static Bytes ComputerNumber() {
    return ReadFile("/proc/sys/kernel/random/boot_id").value_or(Bytes());
}

// Whether the server that has written "port" runs on this computer. Several computers may share the folder.
static bool IsServerOnThisComputer(const fs::path& data) {
    const Bytes own = ComputerNumber();
    const Bytes servers = ReadFile(data / "computer").value_or(Bytes());
    return own.empty() || servers.empty() || servers == own;
}

// Locks the folder until this server ends. If another server runs for it already, this returns
// the other's port instead.
static std::optional<int> LockFolder(const fs::path& data) {
    static constexpr int MinTries = 50;
    const int lockFile = OpenLockFile(data / "server");
    for (int tries = 1; flock(lockFile, LOCK_EX | LOCK_NB) != 0; ++tries) {
        if (errno != EWOULDBLOCK) throw IoError("Can't lock " + data.string());
        if (const auto port = ReadPort(data / "port")) {
            if (IsServerOnThisComputer(data)) return port;
            // If the other server has only just locked the folder, these files are still those of an earlier
            // one, which may have run elsewhere.
            if (tries >= MinTries) throw IoError(OpenOnAnotherComputer);
        }
        usleep(10'000);  // the other server is still starting
    }
    return std::nullopt;
}

// The opened database, and what its start has shown.
struct DatabaseStart {
    std::optional<Database> database;
    Repair repair{};
    bool isCheckOver = false;
    std::optional<DateTime> lastVisit;  // empty if nobody has played yet
};

// Whether some match has a later version in the copy than in the database. Then a backup program has put back
// an earlier database. The dates of the last visits don't tell this, because somebody may have set the clock
// back. Besides, if the last server was killed, SQLite adds its log, with the last visits, to the database.
static bool HasLostTurns(const fs::path& file) try {
    const fs::path copy = CopyPathOf(file);
    if (!fs::exists(copy)) return false;
    SqliteFile newer(copy);
    newer.Run("ATTACH ? AS current", {Text(file.string())});
    const auto lostTurns = newer.Run(
        "SELECT 1 FROM main.games copied JOIN current.games USING (id) "
        "WHERE copied.version > games.version LIMIT 1");
    return !lostTurns.empty();
} catch (const IoError&) {
    return false;  // the copy can't be read
}

// Opens the database, and repairs it if necessary. `isDamaged` is the result of the check, which may still be
// running. If it takes longer than `maxWait`, the database is opened before the check is over.
static DatabaseStart OpenDatabase(
    const fs::path& file, const std::shared_future<bool>& isDamaged, std::chrono::seconds maxWait) {
    DatabaseStart start;
    start.isCheckOver = isDamaged.wait_for(maxWait) == std::future_status::ready;
    // Counts damage that the check doesn't find, such as an index that lacks an entry.
    int hiddenDamage = 0;
    while (!start.database) {
        try {
            const bool isKnownDamaged = start.isCheckOver && isDamaged.get();
            start.repair = std::max(start.repair, RepairDatabase(file, isKnownDamaged, RaiseGameVersions));
            start.database.emplace(file);
            CompleteAccounts(*start.database);
            start.lastVisit = LastVisit(*start.database);
            if (HasLostTurns(file)) {
                Log::Warn("The database is older than its copy");
                RaiseGameVersions(file);
            }
        } catch (const MalformedError& failure) {
            start.database.reset();
            Log::Error(failure);
            ++hiddenDamage;
            if (hiddenDamage > 2) throw;
            // If rebuilding the indexes doesn't help, the next round repairs the file.
            if (hiddenDamage == 2 || !RebuildIndexes(file)) RenameToDamaged(file);
        } catch (const IoError&) {
            start.database.reset();
            if (start.isCheckOver) throw;
            // The check may have locked the file. So we wait for its end, and try once more.
            isDamaged.wait();
            start.isCheckOver = true;
        }
    }
    return start;
}

// How long after the start the first copy of the database is made.
static std::chrono::minutes CopyDelay(const DatabaseStart& start, bool wasCopyCurrent) {
    const bool hasBeenPlayed = start.lastVisit.has_value();
    if (!hasBeenPlayed) return std::chrono::minutes(60);
    const bool isCopyCurrent = wasCopyCurrent && start.repair == Repair::NotNeeded;
    return std::chrono::minutes(isCopyCurrent ? 5 : 0);
}

// Starts all modes once, and prints the faults. The build calls this with the option --try-content.
static int TryContent() {
#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)  // they report to stderr
    if (!std::freopen("/dev/null", "w", stderr)) return 1;  // the log would repeat the faults
#endif
    const auto faults = FindFaultsInTrialRun();
    for (auto& fault : faults) std::cout << fault << '\n';
    return faults.empty() ? 0 : 1;
}

int main(int count, char** arguments) try {
    // Each request has its own thread, but only one runs at a time. So they all share one heap,
    // instead of creating a new one for each.
    mallopt(M_ARENA_MAX, 1);
    const Options options = ReadOptions({arguments, size_t(count)});
    if (options.triesContent) return TryContent();
    const fs::path& data = options.dataFolder;
    fs::create_directories(data);
    // Anyone who can read the sessions in this folder can play in the name of all players.
    fs::permissions(data, fs::perms::owner_all);
    if (const auto otherPort = LockFolder(data)) {
        std::cout << *otherPort << std::endl;
        return 0;
    }
    std::error_code missing;
    // There is no file "port" if the last start was interrupted. Then "last-port" stays as it is.
    fs::rename(data / "port", data / "last-port", missing);
    // Clients remember the address, so the server tries to get the same port again.
    const int lastPort = ReadPort(data / "last-port").value_or(0);

    std::optional<SimulatedTime> simulatedTime;
    if (options.isTest && !options.timeFile.empty()) simulatedTime.emplace(options.timeFile);
    LogOutput::Open(data / "log");
#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)  // they report to stderr
    // The server may outlive the client that has started it, so it mustn't keep that client's terminal open.
    // log.txt has all lines of the log, too.
    const bool hasClientsTerminal = options.endsWithLastClient && !options.isTest;
    if (hasClientsTerminal && !std::freopen("/dev/null", "w", stderr)) {
        Log::Warn("The server keeps the terminal of a client");
    }
#endif
    LogOutput::NoteStart(BuildCommit().View());
    const auto settings = Make<ServerSettings>();
    if (options.allowsDeveloperCommands) {
        settings->Override(Text(Settings::DeveloperCommandsEnabled.Key), "true");
    }
    CommonServiceFactory::Register<ServerSettings>(settings);
    CommonServiceFactory::Register<ISettings>(settings);
    SetUpRules(ContentFolder() / "rules");

    Site site{.uploads = data / "uploads", .downloads = data / "downloads", .archives = data / "archives"};
    fs::create_directories(site.uploads);
    const fs::path file = data / "server.db";
    const bool wasCopyCurrent = IsCopyCurrent(file);
    const auto isDamaged = std::async(std::launch::async, IsDamaged, file).share();
    // Tests always wait for the check, so that they run in the same way on a busy machine.
    DatabaseStart start = OpenDatabase(file, isDamaged, std::chrono::seconds(options.isTest ? 600 : 1));
    Database& database = *start.database;
    TestControl test;
    CommonServiceFactory::Register<IClock>(options.isTest
            ? Make<WorldClock>(test.machine, std::nullopt)
            : Make<WorldClock>(Make<Machine>(), start.lastVisit));
    RememberTurnsIn(data / "turns.json", start.lastVisit.has_value());
    RegisterServices(database);
    Router router(database, MakeRouterHooks());
    Caretaker caretaker(file, database, router);
    // Until the check is over, nothing may change. A file that was just repaired needs no check.
    router.isReadOnly = !start.isCheckOver && start.repair == Repair::NotNeeded;
    if (options.isTest) {
        UseTestPrices();
        test.SetFirstSeed(data);
        test.pauseRouter = [&] { return router.Pause(); };
        test.runMaintenance = [&] { caretaker.RunMaintenance(); };
        test.setReadOnly = [&](bool isReadOnly) { router.isReadOnly = isReadOnly; };
        router.beforeRoute = [&](const Route& route) { test.SeedRandomNumbers(route); };
    }
    Web web(router, data, options.isTest ? &test : nullptr);
    const int port = web.Bind(options.port ? options.port : lastPort);
    if (options.port && port != options.port) throw IoError(Concat("Port ", options.port, " is in use"));
    site.url = Concat("http://127.0.0.1:", port);
    CommonServiceFactory::Register<Site>(Make<Site>(site));
    if (options.endsWithLastClient) {
        caretaker.EndWithLastClient(OpenLockFile(data / "clients"), /*withCopy=*/!options.isTest);
    }
    // "port" comes last, because other servers wait for it.
    const bool isAnnounced =
        WriteFile(data / "computer", ComputerNumber()) && WriteFile(data / "port", std::to_string(port));
    if (!isAnnounced) throw IoError("Can't write to " + data.string());
    const char* loss = "";
    if (start.repair == Repair::FromCopy) {
        loss = PrintedIfRestored;
    } else if (start.repair == Repair::Emptied) {
        loss = PrintedIfEmptied;
    }
    std::cout << port << loss << std::endl;
    caretaker.StartRegularWork(isDamaged, CopyDelay(start, wasCopyCurrent));
    // In simulated time, nothing happens between requests.
    if (!simulatedTime) {
        std::thread(&Router::RunErrandsForever, &router).detach();
        KeepDoing(
            /*pauseSeconds=*/5,
            [watch = std::make_shared<ArchiveWatch>(router.push)] { watch->NotifyOfChanges(); });
    }
    web.Serve();
    Log::Error("The server can't accept connections any more");
    // Nothing is destroyed, because other threads still use the database and the router.
    std::_Exit(1);
} catch (const std::exception& failure) {
    std::cerr << "lexaro-server: " << failure.what() << '\n';
    std::cout << failure.what() << std::endl;  // the client reads this instead of the port
    return 1;
}
