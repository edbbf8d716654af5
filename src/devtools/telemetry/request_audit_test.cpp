#include "devtools/telemetry/request_audit.h"

#include <gtest/gtest.h>

#include "platform/network/network_request_factory.h"
#include "platform/network/testing.h"

using namespace Lexaro;

TEST(RequestAudit, ListsEachRequestAndTheTotalsOfEachRoute) {
    Kindrel::Testing::PretendServer server;
    RequestAudit audit;
    int answers = 0;
    auto ask = [&](const char* route) {
        TypedRequest<void> request{
            NetworkRequestConfig::Post(route, Make<StringResponse>(), NetworkRequestPriority::Alone)};
        server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            std::move(request), [&](const Ref<Response>&) { ++answers; }));
    };
    ask("games/17/play");
    ask("bots");
    ask("games/18/play");
    server.Run([&] { return answers == 3; });

    ASSERT_EQ(audit.Log().size(), 3u);
    for (auto& entry : audit.Log()) {
        EXPECT_TRUE(entry.answered && entry.priority == NetworkRequestPriority::Alone) << entry.route;
    }

    const auto routes = audit.Routes();
    ASSERT_EQ(routes.size(), 2u);
    EXPECT_EQ(routes[0].first, "Post games/{}/play");
    EXPECT_EQ(routes[0].second.calls, 2);
}
