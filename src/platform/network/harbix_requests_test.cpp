/*
 * Tests requests, petitions, network health, settings, throttling and the offline queue with a
 * pretend server and a clock that the tests set. Connectivity is changed by raising
 * ConnectivityChangedEvent, so no real connection has to be lost. The request test waits with
 * RunUntil for its answers, while the health test raises single updates after moving the clock.
 */
#include <gtest/gtest.h>

#include "engine/device.h"
#include "framework/mvvm/main.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/testing.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_health_service.h"
#include "platform/network/network_offline_queue_service.h"
#include "platform/network/testing.h"
#include "platform/network/simple_petition.h"
#include "platform/network/throttled_action.h"

using namespace Harbix;
using Config = NetworkRequestConfig;
using Kindrel::Testing::PretendServer;
using Kindrel::Testing::TestClock;
using Strings = std::vector<std::string>;

namespace {

struct HarbixRequests : testing::Test {
    PretendServer server;
    Ref<TestClock> clock = Make<TestClock>(DateTime(2024, 1, 1));
    Ref<HarbixNetworkRequestFactory> requests =
        CommonServiceFactory::GetService<HarbixNetworkRequestFactory>();

    HarbixRequests() { CommonServiceFactory::Register<IClock>(clock); }
    // Raises one update at the new time. Zero seconds lets a change of the device be noticed, and
    // a negative number sets the clock back.
    void UpdateAfter(double seconds) {
        clock->now = clock->now.AddSeconds(seconds);
        Main::OnUpdate().Raise();
    }
};

}

TEST_F(HarbixRequests, ReportTheirResultAfterAnsweringTheCaller) {
    Strings calls;
    Ref<Function<void()>> retry;
    Connections connections;
    connections += requests->OnRequestSuccess.Connect([&] { calls.push_back("success"); });
    connections += requests->OnRequestFailure.Connect([&](auto failure) {
        calls.push_back(Concat(failure.Context, " ", failure.Error->ErrorCode));
        retry = failure.Retry;
    });

    server.Answer("game", Response::Failure(Make<Error>(6001, "It's not your turn", 409)));
    requests->SendNetworkRequest(TypedRequest<StringResponse>{Config::Post("game").AddParameter("a", "1")},
        [&](Ref<ResponseOf<StringResponse>> answer) {
            calls.push_back(answer->IsSuccess ? "data" : "refused");
        });
    // Two entries mean that both the callback and the signal have run; their order is what counts
    // here.
    PretendServer::RunUntil([&] { return calls.size() == 2; });
    EXPECT_EQ(calls, (Strings{"refused", "game Post 6001"}));

    server.Answer("game", Response::Success<StringResponse>(Make<StringResponse>()));
    (*retry)();
    PretendServer::RunUntil([&] { return calls.size() == 4; });
    EXPECT_EQ(calls[2], "data");
    EXPECT_EQ(calls[3], "success");
    // A retry is a newly made request with a nonce of its own, not the old one sent twice.
    EXPECT_NE(server.Calls()[0].nonce, server.Calls()[1].nonce);

    // No endpoint is set, so this throws while the request is made, and nothing is queued.
    EXPECT_THROW(requests->CreateNetworkRequest(TypedRequest<void>(), nullptr), InvalidArgument);
}

TEST_F(HarbixRequests, ACancelledPetitionGetsNoCallback) {
    for (bool cancelled : {false, true}) {
        int answers = 0;
        Function<void(Ref<Response>)> callback = [&](Ref<Response>) { ++answers; };
        // The wrapper must replace the callback itself, since the test calls the same variable
        // afterwards and expects the petition to decide.
        auto petition = NetworkHelper::RequestCallbackWrapper(callback);
        if (cancelled) petition->Cancel();
        callback(Response::Success());
        EXPECT_EQ(answers, cancelled ? 0 : 1);
        EXPECT_EQ(petition->Status, cancelled ? PetitionStatus::CANCELED : PetitionStatus::COMPLETED);
    }
}

TEST_F(HarbixRequests, TheNetworkIsHealthySomeSecondsAfterReconnecting) {
    CommonServiceFactory::Register<IDataEventService, DataEventService>();
    Strings statuses;
    auto connection = DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [&](auto& e) { statuses.push_back(EnumName(e.Status).Str()); });
    NetworkHealthService health;
    health.Initialize();
    EXPECT_TRUE(health.IsHealthy());

    DomainEvents::Raise(ConnectivityChangedEvent{false});
    UpdateAfter(60);
    DomainEvents::Raise(ConnectivityChangedEvent{true});
    // Exactly 5 seconds after the reconnection still counts as settling. The next update, at 5.1
    // seconds, brings CONNECTED_HEALTHY.
    UpdateAfter(5);
    EXPECT_EQ(statuses, Strings{"CONNECTED_UNHEALTHY"});
    UpdateAfter(0.1);

    Device::SetNetwork(Reachability::None);
    UpdateAfter(0);
    EXPECT_FALSE(health.NetworkHealthModel()->IsReachable);
    // The device's network doesn't touch the time of the last change, so the healthy status
    // returns at once, without settling.
    Device::SetNetwork(Reachability::LocalNetwork);
    UpdateAfter(0);
    EXPECT_EQ(
        statuses, (Strings{"CONNECTED_UNHEALTHY", "CONNECTED_HEALTHY", "DISCONNECTED", "CONNECTED_HEALTHY"}));

    DomainEvents::Raise(ConnectivityChangedEvent{false});
    DomainEvents::Raise(ConnectivityChangedEvent{true});
    EXPECT_FALSE(health.IsHealthy());
    // The last change now lies an hour ahead. It must not count as recent, or the network would
    // stay unhealthy for that hour.
    UpdateAfter(-3600);  // the clock was ahead and has been corrected
    EXPECT_TRUE(health.IsHealthy());
}

TEST_F(HarbixRequests, TheServersNetworkSettingsAreApplied) {
    Kindrel::Testing::GiveSettings(
        {{"network-timeout-seconds", "3"}, {"network-request-batching-allowed", "false"}});

    NetworkConfigManager::Update(*server.Network());
    EXPECT_EQ(server.Network()->NetworkTimeoutSeconds, 5);  // the minimum
    EXPECT_FALSE(server.Network()->AllowNetworkRequestBatching);
    // No value was given for this setting, so its default holds.
    EXPECT_TRUE(server.Network()->Treat503AsOffline);
    EXPECT_EQ(NetworkConfigManager::SavedTimeoutSeconds(), 5);
    // The settings are saved on the device and would otherwise reach later tests.
    PlayerPrefsProxy::DeleteAll();
}

TEST_F(HarbixRequests, AThrottledActionRunsOncePerInterval) {
    int runs = 0;
    ThrottledAction action([&] { ++runs; }, TimeSpan::FromSeconds(10));

    EXPECT_TRUE(action.UpdateIfNeeded());
    clock->now = clock->now.AddSeconds(10);
    // At exactly 10 seconds the interval isn't over yet.
    EXPECT_FALSE(action.UpdateIfNeeded());

    EXPECT_TRUE(action.UpdateIfNeeded(/*forceUpdate=*/true));
    // 10.1 seconds after the forced run, the action is due again.
    clock->now = clock->now.AddSeconds(10.1);
    EXPECT_TRUE(action.UpdateIfNeeded());

    TeardownStartEvent::Raise();  // the client starts anew and forgets the last run
    EXPECT_TRUE(action.UpdateIfNeeded());
    EXPECT_EQ(runs, 4);
}

TEST_F(HarbixRequests, QueuedActionsWaitForTheServer) {
    NetworkOfflineQueueService queue;
    std::string done;
    queue.QueueAction([&] { done += "a"; });

    DomainEvents::Raise(ConnectivityChangedEvent{false});
    queue.QueueAction([&] { done += "b"; });
    queue.QueueAction([&] { done += "c"; });
    EXPECT_EQ(done, "a");

    // The waiting actions run inside Raise, b before c, so no frame is needed.
    DomainEvents::Raise(ConnectivityChangedEvent{true});
    EXPECT_EQ(done, "abc");
}
