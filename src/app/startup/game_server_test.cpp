/*
 * Kills the server under a running client and checks that requests are answered again, and that
 * the player is told when a damaged database was replaced by its copy.
 */
#include "app/startup/game_server.h"

#include <gtest/gtest.h>

#include "app/startup/api/records/startup_routes.h"
#include "app/startup/testing.h"
#include "base/files.h"
#include "engine/http.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"

using namespace Lexaro;

namespace {

struct LostServer : testing::Test, RunningGame {
    Service<NetworkService> network;

    void KillServer() {
        // This only arms the fault. The config request below sets it off, and the loop waits until
        // that request has ended.
        ControlServer("route=config&faults=die");
        for (auto last = Http::Send({.url = network->BaseUrl + "/config"}); !last.Ready();) {
            std::this_thread::yield();
        }
    }
    void AwaitAnswer() {
        bool answered = false;
        network->QueueNetworkRequest(
            NetworkRequestFactory::CreateNetworkRequest(Api::GetSettings(), [&](auto) { answered = true; }));
        WaitUntil([&] { return answered; });
    }
};

}

TEST_F(LostServer, IsStartedAgainEachTime) {
    Start();
    // The second round shows that a server which was itself a restart is replaced as well.
    for (int i = 0; i < 2; ++i) {
        KillServer();
        AwaitAnswer();
    }
}

TEST_F(LostServer, ADialogSaysWhenABackupWasRestored) {
    Start();
    Quit();  // at the end of each session, the server copies its database
    Start();
    allowsServerErrors = true;

    KillServer();
    // Has to happen while the server is down, before AwaitAnswer gives the client time to start it
    // again.
    WriteFile(_serverData / "0" / "server.db", AsBytes("no database"));
    AwaitAnswer();

    WaitUntil([] { return IsShown("Dialog") && TextOf("Dialog").find("restored") != std::string::npos; });
}
