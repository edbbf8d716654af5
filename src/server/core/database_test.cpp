// What was played yesterday, and by an older program, is played on today.
#include "server/core/database.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>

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
        ServerProcess process(folder);
        Client client(process.Url());
        device = client.device;
        client.Register("Alma");
        EXPECT_EQ(process.Lost(), ServerProcess::Loss::None);
    }
    const int ended = open((folder / "server").c_str(), O_RDWR | O_CLOEXEC);  // it ends with its last client, and leaves a copy
    flock(ended, LOCK_EX);
    close(ended);
    for (size_t from : {0, 4096}) {  // its head, and the first of its pages
        damage(file, from);
        Host host(folder);
        EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::SinceCopy) << from;
        Client client(host.process.Url());
        client.device = device;
        EXPECT_EQ(client.Get<UserLoginResponse>("me/sessions")->Name, "Alma") << from;
        EXPECT_TRUE(fs::exists(file.string() + ".damaged"));
    }
    damage(file, 0), damage(file.string() + ".copy", 0);
    Host host(folder);
    EXPECT_EQ(host.process.Lost(), ServerProcess::Loss::All);
    Client client(host.process.Url());
    EXPECT_TRUE(client.Register("Alma"));
}
