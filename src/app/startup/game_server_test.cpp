#include "app/startup/game_server.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "app/startup/testing.h"
#include "base/numbers.h"
#include "engine/http.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

using namespace Lexaro;

namespace {

// Takes a port before anybody else can.
struct Squatter {
    explicit Squatter(int port) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        sockaddr_in at{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        taken = bind(socket, reinterpret_cast<sockaddr*>(&at), sizeof at) == 0;
    }
    ~Squatter() { close(socket); }
    int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    bool taken;
};

}

TEST(GameServer, ThatIsLostComesBackEachTimeAlsoAtAnotherAddress) {
    RunningGame game;
    game.Start();
    auto network = CommonServiceFactory::GetService<NetworkService>();
    for (int i = 0; i < 2; ++i) {
        std::string before = network->BaseUrl;
        RunningGame::TellServer("route=config&faults=die");
        for (auto last = Http::Send({.url = before + "/config"}); !last.Ready();) std::this_thread::yield();
        std::optional<Squatter> squatter;
        for (int tries = 0; tries < 100'000 && !(squatter && squatter->taken); ++tries) {  // the rest of it goes a moment later
            squatter.emplace(*ParseNumber<int>(before.substr(before.rfind(':') + 1)));
        }
        ASSERT_TRUE(squatter->taken);

        bool answered = false;
        network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(NetworkRequestConfig::Get("config"), [&](auto) { answered = true; }));
        game.Until([&] { return answered; });
        EXPECT_NE(network->BaseUrl, before);
    }
}
