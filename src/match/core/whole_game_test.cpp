// Plays whole games against a server that fails now and then, with a client that is killed now and then.
#include <gtest/gtest.h>

#include "engine/device.h"
#include "framework/assets/api/testing.h"
#include "match/core/game_data_service.h"
#include "match/core/game_service.h"
#include "metagame/api/testing.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/random.h"
#include "platform/foundation/testing.h"
#include "platform/games/game_queries.h"
#include "platform/services/kindrel_services.h"
#include "platform/services/user_service.h"
#include "rules/modes/set_up_rules.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "rules/words/bots/bot_move_helper.h"
#include "server/core/testing.h"

using namespace Lexaro;
using Server::Testing::TestServer;
namespace fs = std::filesystem;

namespace {

// The device's clock runs, but the server's stands still, because the test has set it.
struct DeviceClock : Clock {
    const DateTime start{2024, 1, 31, 12, 0, 0, 0, DateTimeKind::Utc};
    DateTime now = start;
    DateTime DeviceTime() override { return now; }
    DateTime ServerTime() override { return start; }
};

struct Player {
    TestServer server;
    const std::string steadySettings =
        Concat("seed=", 1 + testing::UnitTest::GetInstance()->random_seed() * 1000,
            "&clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[0,0]");
    Ref<DeviceClock> clock;
    std::unique_ptr<KindrelServices> platform;
    Ref<GameDataService> games;

    Player() {
        fs::remove_all(Engine::Device::DataFolder());
        server.Set(steadySettings);
        Start();
        bool created = false;
        Service<UserService>()->Create([&](const auto& error) { created = !error; });
        Run([&] { return created; });
        StartGameService();
    }

    void Start() {
        clock = Make<DeviceClock>();
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<IDataEventService, DataEventService>();
        CommonServiceFactory::Register<ILexaroProfileService, QuietProfile>();
        CommonServiceFactory::Register<ILocalizationService, PlainTexts>();
        CommonServiceFactory::Register<ILexaroPlayerService, QuietPlayers>();
        CommonServiceFactory::Register<IBotService, QuietBots>();
        CommonServiceFactory::Register<ILexaroGameService, LexaroGameService>();
        RegisterNewcomers();
        SetUpRules("content/rules");
        platform = std::make_unique<KindrelServices>();
        KindrelServicesConfiguration config;
        config.ServerUrl = server.Url();
        config.NetworkTimeoutSeconds = 1e9;  // the time of the test runs faster than the network
        platform->Initialize(config);
        Run([&] { return platform->IsInitialized(); });
    }
    void StartGameService() {
        games = Make<GameDataService>();
        bool ready = false;
        games->Initialize([&] { ready = true; });
        Run([&] { return ready; });
    }

    // Ends the client as a crash would. What it saves while it ends is lost, because its folder is copied
    // first and put back afterwards.
    void Kill() {
        const auto folder = Engine::Device::DataFolder();
        const auto copy = fs::path(folder.string() + "-killed");
        std::error_code changing;
        do {
            fs::remove_all(copy);
            fs::copy(folder, copy, fs::copy_options::recursive, changing);
        } while (changing);
        games = nullptr;
        platform = nullptr;
        Testing::Reset();
        fs::remove_all(folder);
        fs::rename(copy, folder);
        Start();
        StartGameService();
    }
    void RestartServer() {
        server.Restart();
        server.Set(steadySettings);
    }

    void Run(const std::function<bool()>& until) {
        while (!until()) {
            clock->now = clock->now.AddMilliseconds(1);
            clock->Update();
            Frame::Step(0.001);
            std::this_thread::yield();
        }
    }
};

}

// With --gtest_shuffle --gtest_repeat=1000, it plays a thousand different games.
TEST(WholeGame, EveryMoveReachesTheServerOnceDespiteFailures) {
    Player player;
    auto& random = ThreadSafeRandom::Random();
    Text gameId;
    player.games->CreateGame(
        Make<LexaroGameCreateRequest>(), [&](const auto& answer) { gameId = answer->Data->GameId; });
    player.Run([&] { return !gameId.Empty(); });

    std::vector<Text> playedIds;
    while (!player.games->GetGameById(gameId)->IsGameOver()) {
        // The player makes the best move, and the client applies it to its own record.
        ASSERT_LT(playedIds.size(), 100u);
        auto game = DeepCopy(player.games->GetGameById(gameId));
        Ref<ActionBase> action = Make<PassTurnAction>();
        auto tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*game);
        if (!tiles.empty()) {
            auto play = Make<PlayTilesAction>();
            play->Tiles = tiles;
            action = play;
        }
        action->UserId = game->CurrentPlayerId;
        HxGameProgressManager manager(game);
        manager.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        ASSERT_TRUE(manager.ProcessAction(action));
        playedIds.push_back(action->Id);

        // The client sends the move. On the way, the server may fail, and the client may be killed.
        const char* faults[] = {"", "", "503", "cut", "garbage", "twice", "die"};
        std::string fault = faults[random.Next(0, std::size(faults))];
        SCOPED_TRACE(fault);
        if (!fault.empty()) player.server.Set("route=hxgame&faults=" + fault);
        player.games->PlayTurn(game, manager.GetProcessRequest(), nullptr);
        // Another thread is writing the move to the disk. A client that is killed before that would lose it.
        Service<LocalStorage>()->FlushToDisk();
        for (int frames = random.Next(0, 200); frames > 0; --frames) Frame::Step(0.001);
        if (random.Next(0, 3) == 0) player.Kill();
        if (fault == "die") player.RestartServer();

        // Waits until the opponent has answered.
        player.Run([&] {
            player.games->Refresh();
            const auto game = player.games->GetGameById(gameId);
            return !player.games->HasAnyPendingAction() && game &&
                (game->IsGameOver() || game->CurrentPlayerId == OwnUserId());
        });
    }

    auto& serverActions =
        GetParcel<ClassicLexaroDataParcel>(player.games->GetGameById(gameId)->Data)->Actions;
    for (auto& id : playedIds) {
        EXPECT_EQ(std::ranges::count(serverActions, id, [](auto& action) { return action->Id; }), 1);
    }
}
