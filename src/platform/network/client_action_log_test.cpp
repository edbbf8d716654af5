/*
 * Plays through lost connections and failing servers to check that recorded actions reach the
 * server, and do so ahead of other requests. The fixture signs in user 7 with an empty log. A test
 * sets faults, which the server uses up one per call, records actions or queues requests, and runs
 * frames until a condition holds. A CheckStatus of 503 keeps the client offline, and 200 lets it
 * return. The last two tests cover the answers that a request gets from this device when the
 * server fails.
 */
#include "platform/network/client_action_log.h"

#include <gtest/gtest.h>

#include "engine/device.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/api_request_tracker.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/offline_responses.h"
#include "platform/network/testing.h"
#include "platform/services/user_service.h"

using namespace Kindrel;
using Testing::PretendServer;
using Config = NetworkRequestConfig;
using Strings = std::vector<std::string>;

namespace {

struct ClientActions : testing::Test {
    static constexpr Endpoint<void, StringResponse> GetQuests{HttpMethod::Get, "quests"};

    PretendServer server;
    Ref<NetworkService> network = PretendServer::Network();
    Ref<ClientActionLog> log;

    ClientActions() {
        CommonServiceFactory::Register<IClock, Clock>();
        // Must come before the log is made, whose constructor loads the file of the signed-in
        // user.
        std::filesystem::remove_all(Engine::Device::DataFolder() / "ClientActions");
        Service<UserService>()->User = Make<DeviceUserDto>();
        Service<UserService>()->User->Id = 7;
        CommonServiceFactory::Register<ClientActionLog>(log = Make<ClientActionLog>());
    }
    // Records an action. The server will answer that it has processed it.
    void RecordAction() {
        auto action = Make<TransactionClientAction>();
        auto answer = Make<ClientActionsResponse>();
        answer->Processed = {action->Id};
        server.Answer("clientactions", Response::Success<ClientActionsResponse>(answer));
        log->Record(action);
    }
    Ref<NetworkRequest> QueueRequest(TypedRequest<void> request) {
        auto asked = NetworkRequestFactory::CreateNetworkRequest(
            std::move(request), [this](const Ref<Response>&) { ++answers; });
        network->QueueNetworkRequest(asked);
        return asked;
    }
    static void RunUntil(const std::function<bool()>& condition, double secondsAFrame = 0.01) {
        PretendServer::RunUntil(
            [&] {
                // The log sends from the clock's ticker, so the clock has to move with the frames.
                Clock::Instance()->Update();
                return condition();
            },
            secondsAFrame);
    }
    bool AreActionsSent() const { return !log->HasPendingClientActionsToSend(); }
    Strings Routes() {
        Strings routes;
        for (auto& call : server.Calls()) routes.push_back(call.route);
        return routes;
    }
    int answers = 0;
};

}

TEST_F(ClientActions, AreSentAgainAfterASoftRestart) {
    server.SetFaults({server.Silence()});
    RecordAction();

    RunUntil([&] { return server.Calls().size() == 1; });
    // Drops the unanswered request with its callback. That frees the log to send the same action
    // again, which makes the second call.
    network->Reset();  // as when the client restarts
    RunUntil([&] { return AreActionsSent(); });
    EXPECT_EQ(server.Calls().size(), 2u);
}

TEST_F(ClientActions, AreSentBeforeWaitingRequests) {
    network->SetMaxNumberOfConcurrentApiRequests(1);
    server.CheckStatus = 503;
    server.SetFaults({PretendServer::CutShort()});

    QueueRequest({Config::Get("games", Config::Alone)});  // takes the only slot
    RunUntil([&] { return !network->IsOnline(); });

    RecordAction();
    server.CheckStatus = 200;
    RunUntil([&] { return answers == 1; });

    // The first call is cut short. Its request waits for the connection and gets its turn again
    // only after the action, though it was queued first.
    EXPECT_EQ(Routes(), (Strings{"games", "clientactions", "games"}));
    network->SetMaxNumberOfConcurrentApiRequests(5);
}

TEST_F(ClientActions, KeepTheClientOfflineUntilTheyAreSent) {
    server.SetFaults({PretendServer::Status(503)});
    server.CheckStatus = 503;
    RecordAction();
    bool isOver = false;
    log->DrainPendingClientActions(5, [&] { isOver = true; });
    // At half a second a frame, the timeout of 5 seconds takes about ten frames.
    RunUntil([&] { return isOver; }, 0.5);
    EXPECT_TRUE(network->ForceOffline);

    QueueRequest({Config::Post("turn", nullptr, Config::Alone)});
    // Time passes, yet the turn must not be sent while the action is pending.
    PretendServer::Pass(5, 0.5);
    server.CheckStatus = 200;
    RunUntil([&] { return answers == 1; }, 0.5);

    EXPECT_FALSE(network->ForceOffline);
    EXPECT_EQ(Routes(), (Strings{"clientactions", "clientactions", "turn"}));
}

TEST_F(ClientActions, AreRunByTheirRegisteredExecutor) {
    int done = 0;
    // Replaces the executor from the log's constructor, which would only warn about empty
    // adjustments.
    log->RegisterExecutor<TransactionClientAction>([&](auto& action) {
        if (action.Adjustments.empty()) throw InvalidArgument("nothing");
        ++done;
    });

    auto trade = Make<TransactionClientAction>();
    EXPECT_FALSE(log->Execute(trade));
    EXPECT_TRUE(AreActionsSent());

    trade->Adjustments = {Make<LineItemAdjustmentDto>()};
    EXPECT_TRUE(log->Execute(trade));
    // No executor is registered for this type, so it fails without raising the count.
    EXPECT_FALSE(log->Execute(Make<InternalPurchaseAction>()));
    EXPECT_EQ(done, 1);
    // No frame has passed since the action was recorded, so no answer can have removed it.
    EXPECT_FALSE(AreActionsSent());
}

TEST_F(ClientActions, AnOfflineAnswerStillLetsTheClientReconnect) {
    Service<OfflineResponses> offline;
    int liveAnswers = 0;
    offline->InstallDecorator(GetQuests, [&](auto&, auto&, bool isLive) {
        if (isLive) ++liveAnswers;
        return true;
    });
    server.SetFaults({PretendServer::CutShort()});
    // Otherwise the client could be online again before the test looks, if this thread is delayed.
    server.CheckStatus = 503;
    int answerCount = 0;
    auto requestQuests = [&] {
        network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            GetQuests().At(NetworkRequestPriority::Alone), [&](const auto&) { ++answerCount; }));
        RunUntil([&, before = answerCount] { return answerCount > before; });
    };

    requestQuests();
    // The answer came from this device, as the connection was cut, so liveAnswers is still 0 here.
    EXPECT_FALSE(network->IsOnline());
    server.CheckStatus = 200;
    RunUntil([&] { return network->IsOnline(); });

    // Developers can save an answer of the server in a file, from which offline answers then start.
    const auto file = OfflineResponses::GetBakedResponseFilename("quests");
    auto data = Make<StringResponse>();
    data->Value = "baked";
    server.Answer("quests", Response::Success<StringResponse>(data));
    offline->BakeNextResponse("quests");
    requestQuests();
    EXPECT_EQ(liveAnswers, 1);

    const auto request = QueueRequest({Config::Get("quests", Config::Low)});
    const auto answer = offline->GetResponse(*request).As<ResponseOf<StringResponse>>();
    EXPECT_EQ(answer->Data->Value, "baked");
    std::filesystem::remove(file);
}

TEST_F(ClientActions, FailedRequestsGetTheOfflineAnswer) {
    Service<OfflineResponses>()->InstallDecorator(GetQuests, [](auto&, auto&, bool) { return true; });
    Strings reasons;
    Service<KindrelAnalytics>()->EventTracker = [&](auto&, const Value::Map& request) {
        // The actions are sent as requests too; only the reasons for quests count here.
        if (request.Get("path") == Value("quests")) {
            reasons.push_back(request.Get("failure_reason").ToText().Str());
        }
    };
    auto requestQuests = [&] {
        bool isSuccess = false;
        network->QueueNetworkRequest(
            NetworkRequestFactory::CreateNetworkRequest(GetQuests().At(NetworkRequestPriority::Alone),
                [&](const auto& answer) { isSuccess = answer->IsSuccess; }));
        RunUntil([&] { return isSuccess; });
        // Starts the next round online, so that its failure reason comes from its own fault.
        RunUntil([&] { return network->IsOnline(); });
    };

    requestQuests();
    server.SetFaults({PretendServer::CutShort()});
    requestQuests();

    network->NetworkTimeoutSeconds = 5;
    server.SetFaults({server.Silence()});
    // The server doesn't answer the first attempt to send this action, so the next request isn't sent.
    RecordAction();
    requestQuests();
    // The action must be gone before the next fault is set, or it could take that fault instead of
    // the request.
    RunUntil([&] { return AreActionsSent(); });
    network->NetworkTimeoutSeconds = 1e9;

    server.SetFaults({PretendServer::Status(569)});  // maintenance
    requestQuests();

    // One reason per round: an untroubled answer, a cut connection, an action that blocked the
    // request until the 5 seconds were over, and the status 569.
    EXPECT_EQ(reasons,
        (Strings{"none", "lost_connection_offline_response", "client_action_timeout",
            "network_error_offline_response"}));
    // The function refers to variables of this test, so it must not outlive it.
    Service<KindrelAnalytics>()->EventTracker = nullptr;
}
