// Tests the events that the real game server pushes to the whole client.
#include "platform/network/pusher_service.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "base/awaited.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/testing.h"

using namespace Lexaro;

namespace {

struct Push : testing::Test, RunningGame {
    Service<IPusherService> pusher;
    Service<UserService> user;

    Push() { Start(); }
    // Subscribes to a channel. Returns the error, or null.
    Ref<Error> SubscribeAndGetError(const Text& channel) {
        Awaited<Ref<Error>> answer;
        pusher->Subscribe(channel, answer.Callback());
        WaitUntil([&] { return answer.Ready(); });
        return answer.Result();
    }
    // Makes frames until the event has arrived. The server pushes it in real time, which the time of the
    // frames doesn't follow.
    void AwaitPush(const std::function<bool()>& hasArrived) {
        for (int left = 20'000; !hasArrived() && left > 0; --left) {
            Frame(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(hasArrived());
    }
    // Lets another player begin a game against this one.
    Ref<GameDetailDto> Challenge(const Text& challenger) {
        Server::Testing::Client other(Service<NetworkService>()->BaseUrl);
        other.Register(challenger);
        LexaroGameCreateRequest request;
        request.SetOpponentName(user->User->Name);
        return other.Post<GameDetailDto>("hxgame", request);
    }
    void ExpectToHearOfANewGame(const Text& challenger) {
        EXPECT_FALSE(SubscribeAndGetError(Concat(user->User->Id)));
        auto game = Challenge(challenger);
        AwaitPush([&] { return Service<IGameDataService>()->GetGameById(game->GameId) != nullptr; });
    }
};

}

TEST_F(Push, NewGamesArriveEvenAfterTheServerHasRestarted) {
    ExpectToHearOfANewGame("Ann");

    // The next request to this route ends the server.
    ControlServer("route=config&faults=die");
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        TypedRequest<void>{NetworkRequestConfig::Get("config/features", NetworkRequestPriority::Alone)},
        nullptr));
    AwaitPush([&] { return !pusher->IsConnected(); });
    WaitUntil([&] { return Service<NetworkService>()->IsOnline(); });
    ASSERT_FALSE(pusher->IsConnected());

    auto missed = Challenge("Dora");
    WaitUntil([&] { return Service<IGameDataService>()->GetGameById(missed->GameId) != nullptr; }, 4);
    ExpectToHearOfANewGame("Ben");

    ControlServer("route=config&faults=die");
    // This time the request comes from another client, and this player's client sends none.
    Server::Testing::Client(Service<NetworkService>()->BaseUrl)
        .Build(HttpMethod::Get, "config/features")
        .Send();
    AwaitPush([&] { return !pusher->IsConnected(); });
    AwaitPush([&] { return pusher->IsConnected(); });
    ExpectToHearOfANewGame("Cem");
}

TEST_F(Push, EachSubscriptionReportsItsResult) {
    EXPECT_TRUE(Errors::General::Unauthorized.Is(SubscribeAndGetError("private-3")));

    std::map<Text, int> codes;
    pusher->SubscribeBatch({"room", "presence-left", Concat(user->User->Id)},
        [&](Ref<Error> error, Text name) { codes[name] = error ? error->ErrorCode : 0; });
    pusher->Unsubscribe("presence-left");
    WaitUntil([&] { return codes.size() == 3; });
    EXPECT_EQ(codes,
        (std::map<Text, int>{
            {"private-room", -4}, {"presence-left", -50002}, {Concat("private-", user->User->Id), 0}}));

    user->Logout();
    EXPECT_FALSE(pusher->IsConnected());
}
