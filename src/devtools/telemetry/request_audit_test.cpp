/*
 * Sends three requests through a pretend server and checks that the audit has a finished log entry
 * for each of them, but one shared total for the two paths that differ only in their number.
 */
#include "devtools/telemetry/request_audit.h"

#include <gtest/gtest.h>

#include "platform/network/network_request_factory.h"
#include "platform/network/testing.h"

using namespace Lexaro;

TEST(RequestAudit, ListsEachRequestAndTheTotalsOfEachRoute) {
    Kindrel::Testing::PretendServer server;
    RequestAudit audit;
    int answers = 0;
    auto sendRequest = [&](const char* route) {
        TypedRequest<void> request{
            NetworkRequestConfig::Post(route, Make<StringResponse>(), NetworkRequestPriority::Alone)};
        server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            std::move(request), [&](const Ref<Response>&) { ++answers; }));
    };
    sendRequest("games/17/play");
    sendRequest("bots");
    sendRequest("games/18/play");
    server.RunUntil([&] { return answers == 3; });

    ASSERT_EQ(audit.Log().size(), 3u);
    for (auto& entry : audit.Log()) {
        EXPECT_TRUE(entry.endTime && entry.priority == NetworkRequestPriority::Alone) << entry.route;
    }

    const auto routes = audit.Routes();
    // The paths with 17 and 18 both count under games/{}/play, so three requests give two routes,
    // and the one with two calls comes before bots with one.
    ASSERT_EQ(routes.size(), 2u);
    EXPECT_EQ(routes[0].first, "Post games/{}/play");
    EXPECT_EQ(routes[0].second.calls, 2);
}
