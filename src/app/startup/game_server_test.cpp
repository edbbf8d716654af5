#include "app/startup/game_server.h"

#include <gtest/gtest.h>

#include "app/startup/api/records/startup_routes.h"
#include "app/startup/testing.h"
#include "engine/http.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

using namespace Lexaro;

TEST(GameServer, ThatIsLostComesBackEachTime) {
    RunningGame game;
    game.Start();
    Service<NetworkService> network;
    for (int i = 0; i < 2; ++i) {
        RunningGame::TellServer("route=config&faults=die");
        for (auto last = Http::Send({.url = network->BaseUrl + "/config"}); !last.Ready();) std::this_thread::yield();
        bool answered = false;
        network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(Api::GetSettings(), [&](auto) { answered = true; }));
        game.Until([&] { return answered; });
    }
}
