/*
 * Drives a NetworkService through queueing, sending, retrying and failing, with PretendServer at
 * the other end, and tests a task limiter and an idle timeout on their own. The fixture queues
 * requests whose callbacks write to `answers`, lets the game run until enough of them have come,
 * and compares that list with the calls that reached the server. Faults given to SetFaults are
 * used up in order, one for each HTTP call, and afterwards the server answers normally. Tests
 * therefore set their faults before they queue anything.
 */
#include "platform/network/network_service.h"

#include <gtest/gtest.h>

#include "engine/device.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/storage_files.h"
#include "platform/foundation/testing.h"
#include "platform/network/api/network_events.h"
#include "platform/network/api/records/banned_event.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/obfuscated_request.h"
#include "platform/network/testing.h"
#include "wire/api/records/small_modules.h"

using namespace Kindrel;
using Config = NetworkRequestConfig;
using Testing::PretendServer;

namespace {

// The server is declared before the network, so it exists when the network is fetched and is
// destroyed after it.
struct NetworkServiceTest : testing::Test {
    PretendServer server;
    Ref<NetworkService> network = PretendServer::Network();
    std::vector<std::string> answers;  // "route" or "route: error code", in the order in which they came

    // Returns the request so that a test can cancel or stop it later. The callback adds one entry
    // each time it is called, so a request that is answered twice shows up twice.
    Ref<NetworkRequest> QueueRequest(const Text& route, NetworkRequestPriority priority = Config::High) {
        auto request = NetworkRequestFactory::CreateNetworkRequest(
            TypedRequest<void>{Config::Post(route, Make<StringResponse>(), priority)},
            [this, route](Ref<Response> answer) {
                // A request to "waits" that fails with code -17 becomes "waits: -17", a successful
                // one just "waits".
                answers.push_back(
                    answer->Error ? Concat(route, ": ", answer->Error->ErrorCode) : route.Str());
            });
        network->QueueNetworkRequest(request);
        return request;
    }
    // The count is a total since the start of the test: after one answer, ten more need
    // RunUntilAnswers(11).
    void RunUntilAnswers(size_t count) {
        PretendServer::RunUntil([&] { return answers.size() >= count; });
    }
    // A batch is one HTTP call with the route "$batchparallel", whatever it contains. The list
    // shows how requests were grouped, not which ones arrived.
    std::vector<std::string> HttpRoutes() {
        std::vector<std::string> routes;
        for (auto& call : server.Calls()) routes.push_back(call.route);
        return routes;
    }
};

using Strings = std::vector<std::string>;

}

TEST_F(NetworkServiceTest, RequestsAreSentInBatches) {
    // Nine requests of low priority wait for a tenth one, which completes their batch.
    for (int i = 0; i < 9; ++i) QueueRequest(Concat("low", i), Config::Low);
    // Gives the nine requests a chance to leave too early. The check below finds only "alone" at
    // the server.
    PretendServer::Pass(5, 1);
    QueueRequest("alone", Config::Alone);
    RunUntilAnswers(1);
    EXPECT_EQ(HttpRoutes(), Strings{"alone"});

    QueueRequest("tenth", Config::Low);
    // One earlier answer and ten from the batch make eleven. The callbacks of a batch keep the
    // order of queueing, so "low0" is at index 1 and "tenth" at index 10.
    RunUntilAnswers(11);
    EXPECT_EQ(HttpRoutes(), (Strings{"alone", "$batchparallel"}));
    EXPECT_EQ(answers[1], "low0");
    EXPECT_EQ(answers[10], "tenth");

    // The high request doesn't wait for ten and takes the low one along in a second batch, while
    // the background request travels by itself. That makes four calls so far.
    QueueRequest("low", Config::Low);
    QueueRequest("high");
    QueueRequest("background", Config::Background);
    RunUntilAnswers(14);
    auto routes = HttpRoutes();
    // The batch and the background request may reach the server in either order.
    std::ranges::sort(routes);
    EXPECT_EQ(routes, (Strings{"$batchparallel", "$batchparallel", "alone", "background"}));

    network->AllowNetworkRequestBatching = false;
    QueueRequest("a");
    QueueRequest("b", Config::Low);
    RunUntilAnswers(16);
    // Without batching, "a" and "b" take a call each, and the low one no longer waits for others:
    // 4 + 2 = 6.
    EXPECT_EQ(HttpRoutes().size(), 6u);
}

TEST_F(NetworkServiceTest, TheNetworkIsIdleWhileOnlyLowRequestsWait) {
    QueueRequest("low", Config::Low);
    // A low request may wait for its batch for a long time, so it doesn't count as activity. The
    // high one does, until it is answered.
    EXPECT_TRUE(network->IsIdle());
    QueueRequest("high");
    EXPECT_FALSE(network->IsIdle());
    RunUntilAnswers(2);
    EXPECT_TRUE(network->IsIdle());
}

TEST_F(NetworkServiceTest, ARequestMadeWhileSendingIsSentNext) {
    auto asking = network->NetworkRequestQueued.Connect([&](const Ref<NetworkRequest>& request) {
        // Without the comparison, "second" would queue yet another request, and so on without end.
        if (request->Endpoint == "first") QueueRequest("second");
    });
    QueueRequest("first");
    RunUntilAnswers(2);

    EXPECT_EQ(HttpRoutes().size(), 2u);
}

TEST_F(NetworkServiceTest, AnUnansweredRequestIsRepeatedUnchanged) {
    Strings connectivityChanges;
    auto connection = DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([&](auto& e) {
        connectivityChanges.push_back(e.IsOnline ? "online" : e.OfflineReason.Or("offline").Str());
    });
    network->SessionToken = "token";
    // Five faults are followed by a proper answer, which makes the six calls expected below.
    server.SetFaults({PretendServer::Status(429), PretendServer::Status(503), PretendServer::CutShort(),
        PretendServer::CutShort(), PretendServer::Status(503)});

    QueueRequest("turn", Config::Alone);
    RunUntilAnswers(1);

    auto calls = server.Calls();
    ASSERT_EQ(calls.size(), 6u);
    for (auto& call : calls) {
        // An equal nonce and signature show that a retry sends the same request again instead of
        // building a new one.
        EXPECT_EQ(call.nonce, calls[0].nonce);
        EXPECT_EQ(call.signature, calls[0].signature);
        EXPECT_EQ(call.token, "token");
    }
    // The caller hears nothing of the five failed attempts.
    EXPECT_EQ(answers, Strings{"turn"});
    EXPECT_EQ(server.CheckCount(), 4);
    EXPECT_EQ(
        connectivityChanges, (Strings{"offline", "NoConnectionServiceUnavailable", "online", "online"}));
    // The date in all answers of PretendServer.
    const DateTime serverTime(2050, 1, 1, 12);
    EXPECT_LT(std::abs((*network->ApproximateServerTime() - serverTime).TotalMinutes()), 1);
}

TEST_F(NetworkServiceTest, AScrambledRequestIsSentOutsideBatches) {
    auto data = Make<StringResponse>();
    data->Value = "secret";
    // Prepared here so that the handler below can send what a scrambling server would: the
    // serialized answer, scrambled as a whole.
    Bytes scrambled = Serializers().Serialize(*Response::Success<StringResponse>(data));
    Obfuscate(scrambled);
    std::vector<Text> receivedTexts;
    auto requestScrambled = [&] {
        network->QueueNetworkRequest(ObfuscatedRequests::CreateNetworkRequest(
            TypedRequest<StringResponse>{Config::Post("hidden", data)},
            [&](const Ref<ResponseOf<StringResponse>>& answer) {
                receivedTexts.push_back(answer->Data ? answer->Data->Value : nullptr);
            }));
    };
    std::string encryptedHeader;
    server.SetFaults({[&](auto& request, auto& response) {
        encryptedHeader = request.get_header_value("X-Kindrel-Encrypted");
        response.set_content(std::string(AsChars(scrambled)), "application/x-protobuf");
    }});

    requestScrambled();
    PretendServer::RunUntil([&] { return !receivedTexts.empty(); });
    // Ordinary requests stand on both sides of the scrambled one, so a batch made from neighbours
    // in the queue would swallow it.
    QueueRequest("open");
    requestScrambled();
    QueueRequest("other");
    PretendServer::RunUntil([&] { return receivedTexts.size() == 2 && answers.size() == 2; });
    // The server's second answer wasn't scrambled, and had no data.
    EXPECT_EQ(receivedTexts, (std::vector<Text>{"secret", nullptr}));
    EXPECT_EQ(encryptedHeader, "true");

    Bytes sent = server.Calls()[0].body;
    EXPECT_EQ(std::string(AsChars(sent)).find("secret"), std::string::npos);
    Obfuscate(sent);
    EXPECT_EQ(Serializers().Deserialize<StringResponse>(sent)->Value, "secret");
    // Inside a batch, the route "hidden" wouldn't appear in this list.
    EXPECT_EQ(std::ranges::count(HttpRoutes(), "hidden"), 2);
}

TEST_F(NetworkServiceTest, ASilentServerCountsAsSlowThenAsLost) {
    std::vector<bool> slow;
    auto connection = DomainEvents::RegisterDomainEventHandler<SlowNetworkStatusChangedEvent>(
        [&](auto& e) { slow.push_back(e.IsNetworkSlow); });
    server.SetFaults({server.Silence()});
    network->NetworkTimeoutSeconds = 10;
    QueueRequest("turn", Config::Alone);
    // The first call must be on its way before the timeout is raised, so that it keeps its limit
    // of ten seconds.
    PretendServer::RunUntil([&] { return server.Calls().size() == 1; }, 0);
    // The next attempt must not time out.
    network->NetworkTimeoutSeconds = 1e9;

    // Stops just short of the threshold. The two steps after it both lie beyond, yet the change is
    // reported only once.
    Frame::Step(SlowNetwork::WarningThresholdSeconds - 0.1);
    EXPECT_TRUE(slow.empty());

    Frame::Step(1);
    Frame::Step(1);
    EXPECT_EQ(slow, std::vector{true});

    // After ten seconds, the request is sent again.
    Frame::Step(4);
    PretendServer::RunUntil([&] { return !answers.empty(); }, 0);
    EXPECT_EQ(slow, (std::vector{true, false}));
    EXPECT_EQ(server.Calls().size(), 2u);
}

TEST_F(NetworkServiceTest, FailedRequestsShareOneServerCheck) {
    Testing::HeardLog log;
    // As long as the check fails, the service can't come back online, so both broken requests have
    // to wait.
    server.CheckStatus = 503;
    server.SetFaults({PretendServer::CutShort(), PretendServer::CutShort()});
    QueueRequest("one", Config::Alone);
    QueueRequest("two", Config::Alone);

    // The two warnings are the sign that both requests have failed. Only then can the test show
    // that they wait for the same check.
    PretendServer::RunUntil(
        [&] { return log.Messages(LogLevel::Warn).size() == 2 && server.CheckCount() > 0; }, 0);
    PretendServer::Pass(20, 0);
    server.CheckStatus = 200;

    RunUntilAnswers(2);
    // One check is refused with 503 and one is answered with 200. Separate checks for each request
    // would give a higher count.
    EXPECT_EQ(server.CheckCount(), 2);
}

TEST_F(NetworkServiceTest, EachCallerIsAnsweredOnceDespiteFaults) {
    // The fixed seed draws the same faults and priorities in each run, so a failure can be
    // repeated. The draws use % because the results of standard distributions may differ between
    // libraries.
    std::mt19937 random(7);
    // What can happen to a call. With nullptr, the server answers.
    const PretendServer::Handler faults[] = {
        PretendServer::Status(429), PretendServer::Status(503), PretendServer::CutShort(), nullptr, nullptr};
    std::vector<PretendServer::Handler> plannedFaults;
    // Two of the five entries are nullptr, so about two in five of these calls succeed.
    for (int i = 0; i < 60; ++i) plannedFaults.push_back(faults[random() % std::size(faults)]);
    server.SetFaults(plannedFaults);

    Strings requested;
    for (int i = 0; i < 100; ++i) {
        requested.push_back(std::to_string(i));
        QueueRequest(requested.back(), NetworkRequestPriority(random() % 4));
        // A frame passes after about every third request, so some are queued together and others
        // between two sends.
        if (random() % 3 == 0) Frame::Step(0.01);
    }
    // The last low requests may not fill a batch, and would wait for companions that never come.
    network->Flush();
    RunUntilAnswers(requested.size());

    // Leaves time for surplus answers, which would make `answers` longer than `requested`.
    PretendServer::Pass(10, 1);
    // Priorities and retries change the order of the answers. Both lists are sorted as text, with
    // "10" before "2" in either.
    std::ranges::sort(answers);
    std::ranges::sort(requested);
    EXPECT_EQ(answers, requested);
}

TEST_F(NetworkServiceTest, NothingIsSentWithoutANetwork) {
    Engine::Device::SetNetwork(Engine::Reachability::None);
    QueueRequest("turn", Config::Alone);
    PretendServer::RunUntil([&] { return !network->IsOnline(); });
    PretendServer::Pass(20, 1);
    // While the device itself has no network, the service doesn't ask the server whether it is
    // there.
    EXPECT_EQ(server.CheckCount(), 0);

    // The return of the network is enough: the waiting request is sent without being queued again.
    Engine::Device::SetNetwork(Engine::Reachability::LocalNetwork);
    RunUntilAnswers(1);
    EXPECT_EQ(answers, Strings{"turn"});
    EXPECT_TRUE(network->IsOnline());
}

TEST_F(NetworkServiceTest, ACancelledRequestFailsOnceAndIsNotSent) {
    Engine::Device::SetNetwork(Engine::Reachability::None);
    // One of them waits for a batch and the other needs none, so cancelling is tested for both
    // ways of sending.
    const Ref<NetworkRequest> cancelled[] = {
        QueueRequest("waits", Config::Low), QueueRequest("travels", Config::Alone)};
    PretendServer::RunUntil([&] { return !network->IsOnline(); });

    for (auto& request : cancelled) {
        request->Cancel();
        request->Cancel();
    }
    // No frame has passed since the calls, so Cancel runs the callback before it returns. The
    // second Cancel adds nothing.
    EXPECT_EQ(answers, (Strings{"waits: -17", "travels: -17"}));

    Engine::Device::SetNetwork(Engine::Reachability::LocalNetwork);
    QueueRequest("next", Config::Low);
    network->Flush();
    RunUntilAnswers(3);
    PretendServer::Pass(10, 1);
    EXPECT_EQ(HttpRoutes(), Strings{"next"});
}

TEST_F(NetworkServiceTest, CancellingTheOnlyRequestDoesNotStopReconnecting) {
    // The failing check keeps the service offline until the test permits its return.
    server.CheckStatus = 503;
    server.SetFaults({PretendServer::CutShort()});
    auto only = QueueRequest("only", Config::Alone);
    PretendServer::RunUntil([&] { return !network->IsOnline(); });

    only->Cancel();
    server.CheckStatus = 200;
    // No request is left whose success could show that the server is back, so the service has to
    // go on checking by itself.
    PretendServer::RunUntil([&] { return network->IsOnline(); });

    EXPECT_EQ(HttpRoutes(), Strings{"only"});
}

TEST_F(NetworkServiceTest, RequestsCanFailAtOnceIfTheServerIsLost) {
    // The broken connection becomes error -15 for the caller at once, and the service still counts
    // as online.
    network->AlwaysOnline = true;
    server.SetFaults({PretendServer::CutShort(), PretendServer::CutShort()});
    QueueRequest("one", Config::Alone);
    RunUntilAnswers(1);
    EXPECT_TRUE(network->IsOnline());

    network->AlwaysOnline = false;
    // The caller gets the same code as before, but this time the service goes offline too.
    network->OfflineIsError = true;
    QueueRequest("two", Config::Alone);
    RunUntilAnswers(2);
    EXPECT_FALSE(network->IsOnline());

    // The offline state doesn't refuse this request. Both faults are used up, so it succeeds.
    QueueRequest("three", Config::Alone);
    RunUntilAnswers(3);
    EXPECT_EQ(answers, (Strings{"one: -15", "two: -15", "three"}));
}

TEST_F(NetworkServiceTest, OnlyAnUnsentRequestCanBeStopped) {
    auto stopped = QueueRequest("stopped", Config::Low);
    // The low request still waits for its batch, so it can be taken out of the queue.
    EXPECT_TRUE(network->ForceStopNetworkRequest(*stopped));

    auto sent = QueueRequest("sent", Config::Low);
    network->Flush();
    RunUntilAnswers(1);
    EXPECT_FALSE(network->ForceStopNetworkRequest(*sent));
    EXPECT_EQ(server.Routes(), Strings{"sent"});
}

TEST_F(NetworkServiceTest, AnErrorHandlerRunsBeforeTheCallback) {
    auto& handlers = NetworkRequest::GlobalErrorHandlers();
    handlers[-77] = [&](const Response&) { answers.push_back("handler"); };
    server.Answer("turn", Response::Failure(Make<Error>(-77, "Not now", 400)));

    QueueRequest("turn");
    RunUntilAnswers(2);
    // The handlers are global and outlive this test, while this one refers to its fixture.
    handlers.erase(-77);
    EXPECT_EQ(answers, (Strings{"handler", "turn: -77"}));
}

TEST_F(NetworkServiceTest, MaintenanceRefusesRequestsUntilTheServerIsBack) {
    Strings maintenance;
    auto connection = DomainEvents::RegisterDomainEventHandler<MaintenanceModeEvent>(
        [&](auto& e) { maintenance.push_back(e.OnMaintenance ? e.ErrorMessage.Str() : "over"); });
    const int maintenanceStatus = 569;
    server.SetFaults(
        {PretendServer::Reply(*Response::Failure(Make<Error>(-10, "Back at noon", 503)), maintenanceStatus)});
    // The check has to report maintenance as well. With 200, the service would take the server for
    // available again.
    server.CheckStatus = maintenanceStatus;
    QueueRequest("first", Config::Alone);
    RunUntilAnswers(1);

    QueueRequest("second", Config::Alone);
    EXPECT_EQ(answers.size(), 1u);  // the second callback isn't called before the next frame
    RunUntilAnswers(2);
    EXPECT_EQ(answers, (Strings{"first: -10", "second: -15"}));
    // The second request was refused with -15 without any call to the server.
    EXPECT_EQ(server.Calls().size(), 1u);

    server.CheckStatus = 200;
    // Two events are expected: the start, with the message of the failed request, and the end,
    // once a check is answered with 200.
    PretendServer::RunUntil([&] { return maintenance.size() == 2; }, 0.01);
    EXPECT_EQ(maintenance, (Strings{"Back at noon", "over"}));

    QueueRequest("third", Config::Alone);
    RunUntilAnswers(3);
    EXPECT_EQ(answers[2], "third");
}

TEST_F(NetworkServiceTest, ABanIsReportedWithItsEndDate) {
    network->SessionToken = "token";
    std::vector<BannedEvent> bans;
    auto connection =
        DomainEvents::RegisterDomainEventHandler<BannedEvent>([&](auto& e) { bans.push_back(e); });
    auto forbid = [](UnauthorizedRequestType type, std::optional<DateTime> until) {
        auto data = Make<UnauthorizedResponse>();
        data->Type = type;
        data->ExpiresOn = until;
        return PretendServer::Reply(*Response::Success<UnauthorizedResponse>(data), 403);
    };
    server.SetFaults({forbid(UnauthorizedRequestType::DeviceIsBanned, DateTime(2051, 1, 1)),
        forbid(UnauthorizedRequestType::UserIsBanned, {}), forbid(UnauthorizedRequestType::Generic, {})});

    // A batch is one call and uses one fault. The three faults thus go to "a" with "b", to "c" and
    // to "d".
    QueueRequest("a");
    QueueRequest("b");
    RunUntilAnswers(2);  // both in one batch
    QueueRequest("c");
    RunUntilAnswers(3);
    QueueRequest("d");
    RunUntilAnswers(4);

    EXPECT_EQ(answers, (Strings{"a: 4107", "b: 4107", "c: 4104", "d: -4"}));
    // Each refused call raises at most one event: one for the batch of two, one for "c", and none
    // for the generic refusal of "d".
    ASSERT_EQ(bans.size(), 2u);
    EXPECT_EQ(bans[0].BannedUntilUtc, DateTime(2051, 1, 1));
}

TEST_F(NetworkServiceTest, ARequestDroppedByAResetGetsNoCallback) {
    server.SetFaults({server.Silence()});
    QueueRequest("running", Config::Alone);
    // Waits for the call to arrive, so that the reset meets one request under way and one in the
    // queue.
    PretendServer::RunUntil([&] { return server.Calls().size() == 1; });
    QueueRequest("waiting", Config::Low);

    network->Reset();
    QueueRequest("next");
    RunUntilAnswers(1);
    // A late callback of a dropped request would appear during this time.
    PretendServer::Pass(5, 1);

    EXPECT_EQ(answers, Strings{"next"});
}

TEST_F(NetworkServiceTest, NoTokenReachesTheLog) {
    Testing::HeardLog log;
    network->SessionToken = "abc123";
    server.SetFaults({PretendServer::Status(429), PretendServer::Status(500)});
    QueueRequest("turn");
    RunUntilAnswers(1);

    // With an empty log, the loop below would pass without having checked anything.
    EXPECT_FALSE(log.Lines().empty());
    for (auto& line : log.Lines()) EXPECT_EQ(line.message.find("abc123"), std::string::npos) << line.message;
}

TEST(PriorityConcurrencyLimiter, RunsTheMostUrgentAndThenTheOldestTask) {
    PriorityConcurrencyLimiter limiter(2);
    std::list<PriorityConcurrencyLimiter::Slot> slots;
    // The marks below show these slots in order. The first two find free places and run at once,
    // whatever their urgency.
    for (int urgency : {0, 0, 2, 1, 1, 0}) slots.push_back(limiter.Enter(urgency));
    auto running = [&] {
        std::string marks;
        for (auto& slot : slots) marks += slot.Ready() ? 'x' : '-';
        return marks;
    };

    EXPECT_EQ(running(), "xx----");
    // The freed place goes to the last task, with urgency 0, ahead of the older ones with 2 and 1.
    slots.erase(slots.begin());
    EXPECT_EQ(running(), "x---x");

    // The first task in the queue, which is the least urgent, gives up.
    slots.erase(std::next(slots.begin()));
    // The third place goes to the older of the two tasks with urgency 1.
    limiter.SetMaxConcurrency(3);
    EXPECT_EQ(running(), "xx-x");
    EXPECT_EQ(limiter.CurrentCount(), 3);

    // Each destroyed slot may let in a waiting task, whose own slot is destroyed next, so the
    // count still ends at 0.
    slots.clear();
    EXPECT_EQ(limiter.CurrentCount(), 0);
}

TEST(TimeOutYieldInstruction, OnlyASilentServerIsTimedOut) {
    // This server sends its answer byte by byte, whenever the test allows one more.
    std::mutex lock;
    std::condition_variable more;
    int allowed = 0;
    httplib::Server server;
    // Closes the connection after one request, so that no idle connection delays the stop.
    server.set_keep_alive_max_count(1);
    server.Get("/slow", [&](auto&, auto& response) {
        response.set_content_provider("text/plain", [&](size_t sent, auto& sink) {
            std::unique_lock hold(lock);
            // `sent` counts the bytes already written: the first byte needs `allowed` to be 1, the
            // second needs 2.
            more.wait(hold, [&] { return allowed > int(sent); });
            return sink.write("a", 1);
        });
    });
    int port = server.bind_to_any_port("127.0.0.1");
    std::thread thread([&] { server.listen_after_bind(); });
    {
        auto call = Engine::Http::Send({.url = Concat("http://127.0.0.1:", port, "/slow")});
        SlowNetwork network;
        // In the loop, 27 seconds pass without a timeout, because each new byte starts the ten
        // seconds afresh.
        TimeOutYieldInstruction wait(call, /*idleSeconds=*/10, network);
        for (int i = 0; i < 3; ++i) {
            {
                std::lock_guard hold(lock);
                ++allowed;
            }
            more.notify_all();
            while (call.TransferredBytes() < uint64_t(i + 1)) std::this_thread::yield();
            Frame::Advance(9);
            EXPECT_FALSE(wait.Ready());
        }
        // The idle time runs from the check that noticed the last byte, not from its arrival.
        // After 9.9 seconds it isn't over, after 10.1 it is.
        Frame::Advance(9.9);
        EXPECT_FALSE(wait.Ready());
        Frame::Advance(0.2);
        EXPECT_TRUE(wait.Ready());
        EXPECT_TRUE(wait.Result());
    }
    // The server can't stop while its handler waits.
    {
        std::lock_guard hold(lock);
        allowed = 1 << 20;
    }
    more.notify_all();
    server.stop();
    // The thread uses the local server, so it must have ended before the variables are destroyed.
    thread.join();
}
