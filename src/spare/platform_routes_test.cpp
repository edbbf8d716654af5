/*
 * Sends one of the spare endpoints through the ordinary request factory and queue to a pretend
 * server.
 */
#include "spare/platform_routes.h"

#include <gtest/gtest.h>

#include "platform/network/network_request_factory.h"
#include "platform/network/testing.h"
#include "spare/records/platform.h"

using namespace Lexaro;

TEST(PlatformRoutes, WorkWithOrdinaryNetworkRequests) {
    Kindrel::Testing::PretendServer server;
    auto branch = Make<AutoConfigBranchInfo>();
    branch->Hash = "abc";
    // The answer is registered under the finished path, with "beta" already in the place of "{}".
    server.Answer("debug-menu/ac-branch/refresh/beta", Response::Success<AutoConfigBranchInfo>(branch));
    Text hash;
    auto request = NetworkRequestFactory::CreateNetworkRequest(Api::RefreshAutoConfigBranch("beta"),
        [&](const Ref<ResponseOf<AutoConfigBranchInfo>>& answer) { hash = answer->Data->Hash; });
    server.Network()->QueueNetworkRequest(request);
    // The hash stays empty until the callback has run, so it serves as the sign that the answer
    // arrived.
    server.RunUntil([&] { return !hash.Empty(); });
    EXPECT_EQ(hash, "abc");
    EXPECT_EQ(server.Calls().at(0).method, "PUT");
}
