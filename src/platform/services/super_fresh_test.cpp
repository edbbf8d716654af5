#include "platform/services/super_fresh.h"

#include <gtest/gtest.h>

#include "platform/foundation/testing.h"
#include "platform/network/testing.h"
#include "platform/services/commodity_manifest.h"

using namespace Kindrel;
using Testing::PretendServer;
using Testing::TestClock;

// Lets the server send a manifest that contains only "Lives".
static void OfferManifest(PretendServer& server, const char* version, int cap) {
    auto manifest = Make<CommodityService::Manifest>();
    manifest->Version = version;
    manifest->AllCommodities["Lives"] = Make<::Lexaro::CommodityDto>();
    manifest->AllCommodities["Lives"]->Cap = cap;
    server.Answer("config/commodity/manifest", Response::Success<CommodityService::Manifest>(manifest));
}

TEST(SuperFresh, SavedDataIsUsedUntilANewVersionComes) {
    PretendServer server;
    CommonServiceFactory::Register<IClock, Clock>();
    Service<DiskBasedCache>()->Flush();
    int updates = 0;
    auto commodities = Make<CommodityService>();
    auto connection = commodities->Updated().Connect([&](auto&) { ++updates; });

    server.SetFaults({server.Silence()});
    EXPECT_FALSE(commodities->GetCommodity("Lives"));
    server.RunUntil([&] { return server.Calls().size() == 1; });
    // The client restarts, so the answer never comes.
    server.Network()->Reset();

    OfferManifest(server, "1", /*cap=*/5);
    commodities->UpdateCommodities();
    server.RunUntil([&] { return updates == 1; });
    EXPECT_TRUE(commodities->GetCommodity("Lives"));

    commodities->UpdateCommodities();  // the server has the same version
    server.RunUntil([&] { return server.Calls().size() == 3; });
    server.Pass(20);
    EXPECT_EQ(updates, 1);

    OfferManifest(server, "2", /*cap=*/7);
    server.RunUntil([&] {
        if (updates == 1) commodities->UpdateCommodities();  // ignored while the last request is under way
        return updates == 2;
    });
    EXPECT_EQ(commodities->GetCommodity("Lives")->Cap, 7);

    Service<DiskBasedCache>()->ShutDown();
    EXPECT_EQ(Make<CommodityService>()->GetCommodity("Lives")->Cap, 7)
        << "The manifest was saved on this device";
}

TEST(SuperFresh, DataFromAClockThatWasAheadIsRequestedAgain) {
    PretendServer server;
    const auto clock = Make<TestClock>(DateTime::UtcNow().AddDays(90));
    CommonServiceFactory::Register<IClock>(clock);
    Service<DiskBasedCache>()->Flush();
    OfferManifest(server, "1", /*cap=*/5);
    auto commodities = Make<CommodityService>();
    server.RunUntil([&] { return commodities->GetCommodity("Lives") != nullptr; });
    EXPECT_EQ(server.Calls().size(), 1u);

    clock->now = DateTime::UtcNow();
    commodities->GetCommodity("Lives");
    server.RunUntil([&] { return server.Calls().size() == 2; });
    CommonServiceFactory::Register<IClock, Clock>();
}
