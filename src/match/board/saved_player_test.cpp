// A player of an earlier version goes on playing with this one. Each archive saved_player_N.tar.gz contains
// the files that an earlier version has left on the player's device, and the database of the game server. N
// is the number of upgrade steps that this database has seen.
#include "base/files.h"
#include "base/json.h"
#include "engine/device.h"
#include "engine/preferences.h"
#include "match/board/match_testing.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/services/user_service.h"
#include "server/core/saved_players.h"

using namespace Lexaro;
namespace fs = std::filesystem;

namespace {

struct KeptPlayer : Match, testing::WithParamInterface<int> {
    const fs::path unpackedFolder = _serverData / "kept";
    const fs::path serverDatabase = _serverData / "0" / "server.db";

    static void RunCommand(const std::string& command) {
        if (std::system(command.c_str()) != 0) throw IoError(command);
    }
    // Puts the player's files where the client and the server look for them.
    void Unpack() {
        fs::create_directories(unpackedFolder);
        RunCommand(Concat(
            "tar -xzf ", Server::Testing::SavedPlayer(GetParam()).string(), " -C ", unpackedFolder.string()));
        fs::create_directories(serverDatabase.parent_path());
        fs::copy_file(unpackedFolder / "server.db", serverDatabase);
        fs::copy(unpackedFolder / "device", Device::DataFolder(),
            fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        const Value preferences =
            ParseJson(AsChars(ReadFile(unpackedFolder / "device/preferences.json").value()));
        for (auto& [key, value] : preferences.As<Value::Map>()) {
            auto& shared = Preferences::Shared();
            if (value.Is<Text>()) {
                shared.Set(key.View(), value.As<Text>().View());
            } else if (value.Is<double>()) {
                shared.Set(key.View(), float(value.As<double>()));
            } else {
                shared.Set(key.View(), value.To<int>());
            }
        }
    }
    // Damages every second file on the player's device, beginning with the first (0) or the second one (1).
    static void DamageFiles(size_t first, void (*damage)(const fs::path& file)) {
        std::set<fs::path> files;  // sorted, so that each file is in one half
        for (auto& file : fs::recursive_directory_iterator(Device::DataFolder())) {
            if (file.is_regular_file()) files.insert(file.path());
        }
        size_t number = 0;
        for (auto& file : files) {
            if (number % 2 == first) damage(file);
            ++number;
        }
    }
};

}

INSTANTIATE_TEST_SUITE_P(FromVersion, KeptPlayer, testing::ValuesIn(Server::Testing::SavedPlayers()),
    testing::PrintToStringParamName());

TEST_P(KeptPlayer, CanContinueAMatchFromAnEarlierVersion) {
    Unpack();
    Start();
    Wait(1);

    auto& games = Service<IGameDataService>()->Games();
    auto game = std::ranges::find(games, Lexaro::GameMode::CLASSIC, &GameDetailDto::GameMode);
    ASSERT_NE(game, games.end());
    EnterGame((*game)->GameId);
    AwaitTurn();

    EXPECT_EQ(Turns(), "PLAY * PLAY *");

    PlayWord();
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY * PLAY * PLAY *");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
}

// Every file on the player's device is emptied, cut, scrambled and removed once. Each time, only half of the
// files are damaged, so that either the account or the device's ID is still there.
TEST_P(KeptPlayer, IsRecognisedDespiteDamagedFiles) {
    allowsClientErrors = true;
    allowsServerErrors = true;
    const std::pair<const char*, void (*)(const fs::path&)> accidents[] = {
        {"emptied", [](const fs::path& file) { fs::resize_file(file, 0); }},
        {"cut", [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); }},
        {"scrambled",
            [](const fs::path& file) { WriteFile(file, std::string(size_t(fs::file_size(file)), '?')); }},
        {"removed", [](const fs::path& file) { fs::remove(file); }},
    };
    for (size_t half : {0, 1}) {
        for (auto& [what, damage] : accidents) {
            for (auto& folder : {unpackedFolder, serverDatabase.parent_path(), Device::DataFolder()}) {
                fs::remove_all(folder);
            }
            Unpack();
            DamageFiles(half, damage);

            const Testing::HeardLog complaints;  // the client reports files that it can't read
            Start();
            EXPECT_EQ(Service<UserService>()->User->Id, 100'000'000) << what << half;
            EXPECT_EQ(std::ranges::count(Service<IGameDataService>()->Games(), Lexaro::GameMode::CLASSIC,
                          &GameDetailDto::GameMode),
                1)
                << what << half;
            Quit();
        }
    }
}

TEST_P(KeptPlayer, IsToldIfTheFileOfPendingMovesIsDamaged) {
    allowsClientErrors = true;
    Unpack();
    fs::create_directories(Device::DataFolder() / "PendingMoves");
    WriteFile(Device::DataFolder() / "PendingMoves/100000000.dat", "?");

    Start();
    EXPECT_EQ(TextOf("Dialog/Box/Title"), "A file was damaged");
}

// Makes a new archive, with this version. Run it before you add an upgrade step, so that the step is tested
// with what players have now. The older archives must stay, because only they test the earlier steps:
//   build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter=*MakesTheArchive
TEST_F(KeptPlayer, DISABLED_MakesTheArchive) {
    const fs::path archive = Server::Testing::SavedPlayer(Server::Database::LatestVersion());
    if (fs::exists(archive)) GTEST_SKIP() << archive << " has seen the same upgrade steps, so it is enough";
    StartMatch();
    for (int turn = 0; turn < 2; ++turn) {
        PlayWord();
        AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
        AwaitTurn();
    }
    Wait(2);
    Quit();
    Wait(0);

    fs::create_directories(unpackedFolder);
    Kindrel::SqliteFile(serverDatabase).Run("VACUUM INTO ?", {Text((unpackedFolder / "server.db").string())});
    fs::copy(Device::DataFolder(), unpackedFolder / "device", fs::copy_options::recursive);
    fs::remove_all(unpackedFolder / "device/assets");
    RunCommand(Concat("tar -czf ", archive.string(), " --owner=0 --group=0 --mtime=2026-01-01 -C ",
        unpackedFolder.string(), " ."));
}
