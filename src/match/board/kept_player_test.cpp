// Somebody who played an earlier version plays on. His folder lies beside this file: his device's, and his game server's.
#include "base/files.h"
#include "base/json.h"
#include "engine/device.h"
#include "engine/preferences.h"
#include "match/board/match_testing.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/services/user_service.h"

using namespace Lexaro;
namespace fs = std::filesystem;

namespace {

// Puts the kept folders in place before the game starts. Tests call Unpack() first and Start()
// afterwards, so that the device and the server find the old files when they open them.
struct KeptPlayer : Match {
    // The archive's path is relative, so the tests have to run from the root of the source tree.
    const fs::path kept = "src/match/board/kept_player.tar.gz", unpacked = _serverData / "kept",
                   server = _serverData / "0" / "server.db";

    // A command that fails throws, so a missing archive ends the test here instead of letting it
    // go on with empty folders.
    static void Run(const std::string& command) {
        if (std::system(command.c_str()) != 0) throw IoError(command);
    }
    void Unpack() {
        fs::create_directories(unpacked);
        Run(Concat("tar -xzf ", kept.string(), " -C ", unpacked.string()));
        fs::create_directories(server.parent_path());
        // Without an option, copy_file throws if the target exists. A second Unpack() in the same
        // test therefore needs the folders removed first.
        fs::copy_file(unpacked / "server.db", server);
        // The device's folder may already hold files of its own, and the kept ones replace those
        // of the same name.
        fs::copy(unpacked / "device", Device::DataFolder(),
            fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        const Value preferences = ParseJson(AsChars(ReadFile(unpacked / "device/preferences.json").value()));
        for (auto& [key, value] : preferences.As<Value::Map>()) {
            auto& shared = Preferences::Shared();
            if (value.Is<Text>()) {
                shared.Set(key.View(), value.As<Text>().View());
            } else if (value.Is<double>()) {
                // A value that was parsed as a double, such as 0.5, is stored as a float. What is
                // neither text nor a double goes through To<int>() below.
                shared.Set(key.View(), float(value.As<double>()));
            } else {
                shared.Set(key.View(), value.To<int>());
            }
        }
    }
};

}

// The two pairs expected at first come from the two rounds that DISABLED_IsKept plays before it
// packs the folder. If that loop changes, the expected turns here change with it.
TEST_F(KeptPlayer, PlaysOn) {
    Unpack();
    Start();
    Wait(1);
    auto& games = Service<IGameDataService>()->Games();
    auto game = std::ranges::find(games, Lexaro::GameMode::CLASSIC, &GameDetailDto::GameMode);
    ASSERT_NE(game, games.end());
    Enter((*game)->GameId);
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY * PLAY *");
    PlayWord();
    // The opponent's state is awaited first, so that AwaitTurn() waits for the turn after the
    // answer and doesn't take the turn just played for it.
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();
    EXPECT_EQ(Turns(), "PLAY * PLAY * PLAY *");
    EXPECT_EQ(TilesOnBoard(), TilesInRecord());
}

// Each of his files is emptied once, cut once, scrambled once and removed once; what names him and his device never both at once.
TEST_F(KeptPlayer, IsKnownWhateverHappensToHisFiles) {
    troubled = hurtsServer = true;
    const std::pair<const char*, void (*)(const fs::path&)> accidents[] = {
        {"emptied", [](const fs::path& file) { fs::resize_file(file, 0); }},
        {"cut", [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); }},
        {"scrambled",
            [](const fs::path& file) { WriteFile(file, std::string(size_t(fs::file_size(file)), '?')); }},
        {"removed", [](const fs::path& file) { fs::remove(file); }},
    };
    // Two halves times four accidents make eight runs. With half 0 the files 0, 2, 4 and so on are
    // damaged, with half 1 the files 1, 3, 5 and so on.
    for (size_t half : {0, 1}) {
        for (auto& [what, happen] : accidents) {
            for (auto& folder : {unpacked, server.parent_path(), Device::DataFolder()}) {
                fs::remove_all(folder);
            }
            Unpack();
            // The set sorts the paths, so a file has the same number in each run, whatever order
            // the directory is read in. It is also filled before the first accident, because files
            // shouldn't be removed while the iterator is still walking through the folder.
            std::set<fs::path> files;
            for (auto& file : fs::recursive_directory_iterator(Device::DataFolder())) {
                if (file.is_regular_file()) files.insert(file.path());
            }
            for (size_t number = 0; auto& file : files) {
                if (number++ % 2 == half) happen(file);
            }
            const Testing::HeardLog complaints;  // about what can't be read
            Start();
            EXPECT_EQ(Service<UserService>()->User->Id, 100'000'000) << what << half;
            EXPECT_EQ(std::ranges::count(Service<IGameDataService>()->Games(), Lexaro::GameMode::CLASSIC,
                          &GameDetailDto::GameMode),
                1)
                << what << half;
            // The game has to end before the next run removes the folders that it works with.
            Quit();
        }
    }
}

TEST_F(KeptPlayer, ReadsThatMovesAreMissingWhoseFileIsDamaged) {
    troubled = true;
    Unpack();
    fs::create_directories(Device::DataFolder() / "PendingMoves");
    // The file bears the player's id, the same 100000000 that the test above expects. Its single
    // character replaces whatever the kept folder had there.
    WriteFile(Device::DataFolder() / "PendingMoves/100000000.dat", "?");
    Start();
    EXPECT_EQ(Reads("Dialog/Box/Title"), "A file was damaged");
}

// Today's folder, for the versions to come. Run it when what is kept has got something new that deserves it:
//   build/check/lexaro-tests --gtest_also_run_disabled_tests --gtest_filter=KeptPlayer.DISABLED_IsKept
TEST_F(KeptPlayer, DISABLED_IsKept) {
    Open();
    for (int turn = 0; turn < 2; ++turn) {
        PlayWord();
        AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
        AwaitTurn();
    }
    Wait(2);
    Quit();
    Wait(0);
    fs::create_directories(unpacked);
    // VACUUM INTO writes a complete copy of the database into one new file, including what is
    // still in the write-ahead log. Copying the file itself could miss that part.
    Kindrel::SqliteFile(server).Run("VACUUM INTO ?", {Text((unpacked / "server.db").string())});
    fs::copy(Device::DataFolder(), unpacked / "device", fs::copy_options::recursive);
    fs::remove_all(unpacked / "device/assets");
    // A fixed owner and time keep the entries of the archive independent of who packs it and when.
    Run(Concat(
        "tar -czf ", kept.string(), " --owner=0 --group=0 --mtime=2026-01-01 -C ", unpacked.string(), " ."));
}
