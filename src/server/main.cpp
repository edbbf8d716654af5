// The game server that stands in for the real one, on this machine.
//
//   lexaro-server --data DIR [--port N] [--for-clients] [--developers] [--test [--time FILE]]
//
// Prints the port that it listens on, and behind it what became of a damaged database (api/server_process.h). Where a server
// runs for the folder already, it prints that one's and ends. A client holds a shared lock on DIR/clients; started for them, the
// server ends with the last one, by hand never.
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
    int port = 0;  // any
    bool forClients = false;
    bool developers = false;  // take what they like from the console, whatever the settings say
    bool test = false;
    fs::path time;  // the test's, in place of the real one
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
            throw InvalidArgument(Concat("no such option: ", name));
        }
    }
    if (options.data.empty()) throw InvalidArgument("call it with --data DIR");
    return options;
}

static int OpenLock(const fs::path& file) {
    int opened = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    return opened >= 0 ? opened : throw IoError("cannot write to " + file.string());
}

static std::optional<int> ReadPort(const fs::path& file) {
    auto text = ReadFile(file);
    return text ? ParseNumber<int>(AsChars(*text)) : std::nullopt;
}

// The port of a server that has the folder already, or none: then it is ours until the end.
static std::optional<int> FindOther(const fs::path& data) {
    int lock = OpenLock(data / "server");
    while (flock(lock, LOCK_EX | LOCK_NB) != 0) {
        if (auto port = ReadPort(data / "port")) return port;
        usleep(10'000);  // it is about to listen
    }
    return std::nullopt;
}

int main(int count, char** arguments) try {
    // requests have a thread each, and come one by one: a heap of its own would be made and lost each time
    mallopt(M_ARENA_MAX, 1);
    const Options options = Read({arguments, size_t(count)});
    fs::create_directories(options.data);
    // whoever reads the sessions in it can play for everybody
    fs::permissions(options.data, fs::perms::owner_all);
    if (auto port = FindOther(options.data)) {
        std::cout << *port << std::endl;
        return 0;
    }
    std::error_code none;
    // there is none after a start that was broken off
    fs::rename(options.data / "port", options.data / "last-port", none);
    const int before = ReadPort(options.data / "last-port").value_or(0);  // clients remember addresses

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
    // however busy the machine, tests run alike
    const auto patience = std::chrono::seconds(options.test ? 600 : 1);
    // else it is large, and the port opens before
    bool isKnown = isDamaged.wait_for(patience) == std::future_status::ready;
    Repair repair{};
    std::optional<Database> opened;
    std::optional<DateTime> last;
    int failures = 0;  // by damage that IsDamaged doesn't find, as when an index lacks an entry
    while (!opened) try {
            repair = std::max(repair, RepairDatabase(file, isKnown && isDamaged.get(), RaiseVersions));
            opened.emplace(file);
            CompleteAccounts(*opened);
            last = LastVisit(*opened);
        } catch (const MalformedError& failure) {
            opened.reset();
            Log::Error(failure);
            if (++failures > 2) throw;
            if (failures == 2 || !MendIndexes(file)) SetAside(file);  // for a repair
        } catch (const IoError&) {
            opened.reset();
            if (std::exchange(isKnown, true)) throw;
            // the check may have held SQLite's lock on the file: when it has ended, we try once more
            isDamaged.wait();
        }
    Database& database = *opened;
    TestControl test;
    CommonServiceFactory::Register<IClock>(options.test ? Make<WorldClock>(test.machine, std::nullopt)
                                                        : Make<WorldClock>(Make<Machine>(), last));
    RegisterServices(database);
    Router router(database, AllRooms());
    Caretaker caretaker(file, database, router);
    // after a repair it is a new file, and needs no check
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
        throw IoError("cannot write to " + options.data.string());
    }
    std::cout << port
              << (repair == Repair::FromCopy         ? " restored"
                         : repair == Repair::Emptied ? " emptied"
                                                     : "")
              << std::endl;
    caretaker.Begin(isDamaged, last.has_value());
    if (!time) std::thread(&Router::Attend, &router).detach();
    if (!time) KeepDoing(5, [watch = std::make_shared<ArchiveWatch>(router.push)] { watch->Look(); });
    web.Serve();
    return 0;
} catch (const std::exception& failure) {
    std::cerr << "lexaro-server: " << failure.what() << '\n';
    std::cout << failure.what() << std::endl;  // in place of the port
    return 1;
}
