// The game server. It runs on the same machine as its clients.
//
//   lexaro-server --data DIR [--port N] [--for-clients] [--developers] [--test [--time FILE]]
//
// It prints the port on which it listens, and whether it has lost data because the database was
// damaged (api/server_process.h). If there is a server for the folder already, this one prints
// the other's port and ends.
//
// Each client holds a shared lock on DIR/clients. With --for-clients, the server ends when the last client
// has gone. Otherwise it runs until it is stopped.
#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>
#include <unistd.h>

#include <future>
#include <iostream>

#include "app/startup/api/records/settings.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/simulated_time.h"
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
#include "server/core/keep_doing.h"
#include "server/core/site.h"
#include "server/core/web.h"
#include "server/core/world_clock.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/rooms.h"

using namespace Lexaro;
using namespace Lexaro::Server;
namespace fs = std::filesystem;

struct Options {
    fs::path data;
    int port = 0;  // 0: the same as last time, if it is free
    bool forClients = false;
    bool developers = false;  // allows the developers' commands, whatever the settings say
    bool test = false;
    fs::path time;  // the file for SimulatedTime, used with --test
};

static Options Read(std::span<char*> words) {
    Options options;
    for (size_t i = 1; i < words.size(); ++i) {
        std::string_view name = words[i];
        const bool more = i + 1 < words.size();
        if (name == "--test") {
            options.test = true;
        } else if (name == "--for-clients") {
            options.forClients = true;
        } else if (name == "--developers") {
            options.developers = true;
        } else if (name == "--data" && more) {
            options.data = words[++i];
        } else if (name == "--time" && more) {
            options.time = words[++i];
        } else if (name == "--port" && more) {
            options.port = ParseNumber<int>(words[++i]).value_or(0);
        } else {
            throw InvalidArgument(Concat("There is no option ", name));
        }
    }
    if (options.data.empty()) throw InvalidArgument("The option --data DIR is missing");
    return options;
}

static int OpenLock(const fs::path& file) {
    int opened = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (opened < 0) throw IoError("Can't write to " + file.string());
    return opened;
}

static std::optional<int> ReadPort(const fs::path& file) {
    auto text = ReadFile(file);
    return text ? ParseNumber<int>(AsChars(*text)) : std::nullopt;
}

// Returns the port of the server that runs for this folder already. If there is none, this one
// holds the lock until it ends.
static std::optional<int> FindOther(const fs::path& data) {
    int lock = OpenLock(data / "server");
    while (flock(lock, LOCK_EX | LOCK_NB) != 0) {
        if (auto port = ReadPort(data / "port")) return port;
        usleep(10'000);  // the other server is still starting
    }
    return std::nullopt;
}

int main(int count, char** arguments) try {
    // Each request has its own thread, but only one runs at a time. So they all share one heap,
    // instead of creating a new one for each.
    mallopt(M_ARENA_MAX, 1);
    const Options options = Read({arguments, size_t(count)});
    fs::create_directories(options.data);
    // Anyone who can read the sessions in this folder can play in the name of all players.
    fs::permissions(options.data, fs::perms::owner_all);
    if (auto port = FindOther(options.data)) {
        std::cout << *port << std::endl;
        return 0;
    }
    std::error_code none;
    // There is no file "port" if the last start was interrupted. Then "last-port" stays as it is.
    fs::rename(options.data / "port", options.data / "last-port", none);
    // Clients remember the address, so the server tries to get the same port again.
    const int before = ReadPort(options.data / "last-port").value_or(0);

    std::optional<SimulatedTime> time;
    if (options.test && !options.time.empty()) time.emplace(options.time);
    LogOutput::Open(options.data / "log");
    const auto settings = Make<ServerSettings>();
    if (options.developers) settings->Override(Text(Settings::DeveloperCommandsEnabled.Key), "true");
    CommonServiceFactory::Register<ServerSettings>(settings);
    CommonServiceFactory::Register<ISettings>(settings);
    SetUpRules(ContentFolder() / "rules");

    Site site{.uploads = options.data / "uploads",
        .downloads = options.data / "downloads",
        .archives = options.data / "archives"};
    fs::create_directories(site.uploads);
    const fs::path file = options.data / "server.db";
    const auto isDamaged = std::async(std::launch::async, IsDamaged, file).share();
    // Tests always wait for the check, so that they run in the same way on a busy machine.
    const auto patience = std::chrono::seconds(options.test ? 600 : 1);
    // If the database is so large that the check takes longer, the port is
    // opened before the check ends.
    bool isKnown = isDamaged.wait_for(patience) == std::future_status::ready;
    Repair repair{};
    std::optional<Database> opened;
    std::optional<DateTime> last;
    // Counts damage that IsDamaged doesn't find, such as an index that lacks an entry.
    int failures = 0;
    while (!opened) {
        try {
            repair = std::max(repair, RepairDatabase(file, isKnown && isDamaged.get(), RaiseVersions));
            opened.emplace(file);
            CompleteAccounts(*opened);
            last = LastVisit(*opened);
        } catch (const MalformedError& failure) {
            opened.reset();
            Log::Error(failure);
            ++failures;
            if (failures > 2) throw;
            // If rebuilding the indexes doesn't help, the next round repairs the file.
            if (failures == 2 || !MendIndexes(file)) SetAside(file);
        } catch (const IoError&) {
            opened.reset();
            if (std::exchange(isKnown, true)) throw;
            // The check may have locked the file. So we wait for its end, and try once more.
            isDamaged.wait();
        }
    }
    Database& database = *opened;
    TestControl test;
    CommonServiceFactory::Register<IClock>(options.test ? Make<WorldClock>(test.machine, std::nullopt)
                                                        : Make<WorldClock>(Make<Machine>(), last));
    RegisterServices(database);
    Router router(database, AllRooms());
    Caretaker caretaker(file, database, router);
    // Until the check is over, nothing may change. A file that was just repaired needs no check.
    router.isReadOnly = !isKnown && repair == Repair::NotNeeded;
    if (options.test) {
        UseTestPrices();
        test.Begin(options.data);
        test.pause = [&] { return router.Pause(); };
        test.tidy = [&] { caretaker.Tidy(); };
        test.setReadOnly = [&](bool is) { router.isReadOnly = is; };
        router.BeforeRoute = [&](const Route& route) { test.Seed(route); };
    }
    Web web(router, options.data, options.test ? &test : nullptr);
    const int port = web.Bind(options.port ? options.port : before);
    site.url = Concat("http://127.0.0.1:", port);
    CommonServiceFactory::Register<Site>(Make<Site>(site));
    if (options.forClients) caretaker.EndWithLastClient(OpenLock(options.data / "clients"), !options.test);
    if (!WriteFile(options.data / "port", std::to_string(port))) {
        throw IoError("Can't write to " + options.data.string());
    }
    const char* loss = "";
    if (repair == Repair::FromCopy) {
        loss = " restored";
    } else if (repair == Repair::Emptied) {
        loss = " emptied";
    }
    std::cout << port << loss << std::endl;
    caretaker.Begin(isDamaged, last.has_value());
    // In simulated time, nothing happens between requests.
    if (!time) std::thread(&Router::Attend, &router).detach();
    if (!time) KeepDoing(5, [watch = std::make_shared<ArchiveWatch>(router.push)] { watch->Look(); });
    web.Serve();
    return 0;
} catch (const std::exception& failure) {
    std::cerr << "lexaro-server: " << failure.what() << '\n';
    std::cout << failure.what() << std::endl;  // the client reads this instead of the port
    return 1;
}
