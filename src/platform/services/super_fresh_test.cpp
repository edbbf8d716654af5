#include "platform/services/super_fresh.h"

#include <gtest/gtest.h>

#include "platform/network/testing.h"
#include "platform/services/commodity_manifest.h"

using namespace Kindrel;
using Testing::PretendServer;

TEST(SuperFresh, SavedDataIsUsedUntilANewVersionComes) {
    PretendServer server;
    CommonServiceFactory::Register<IClock, Clock>();
    Service<DiskBasedCache>()->Flush();
    auto offer = [&](const char* version, int cap) {
        auto manifest = Make<CommodityService::Manifest>();
        manifest->Version = version;
        manifest->AllCommodities["Lives"] = Make<::Lexaro::CommodityDto>();
        manifest->AllCommodities["Lives"]->Cap = cap;
        server.Answer("config/commodity/manifest", Response::Success<CommodityService::Manifest>(manifest));
    };
    int news = 0;
    auto commodities = Make<CommodityService>();
    auto hear = commodities->Updated().Connect([&](auto&) { ++news; });

    server.Fail({server.Silence()});
    EXPECT_FALSE(commodities->GetCommodity("Lives"));
    server.Run([&] { return server.Calls().size() == 1; });
    // The client restarts, so the answer never comes.
    server.Network()->Reset();

    offer("1", 5);
    commodities->UpdateCommodities();
    server.Run([&] { return news == 1; });
    EXPECT_TRUE(commodities->GetCommodity("Lives"));

    commodities->UpdateCommodities();  // the server has the same version
    server.Run([&] { return server.Calls().size() == 3; });
    for (int i = 0; i < 20; ++i) Frame::Step(0.01);
    EXPECT_EQ(news, 1);

    Service<DiskBasedCache>()->ShutDown();
    EXPECT_TRUE(Make<CommodityService>()->GetCommodity("Lives")) << "The manifest was saved on this device";
}

TEST(SuperFresh, DataFromAClockThatWasAheadIsRequestedAgain) {
    struct SetClock : Clock {
        DateTime now = DateTime::UtcNow().AddDays(90);
        DateTime DeviceTime() override { return now; }
    };
    PretendServer server;
    const auto clock = Make<SetClock>();
    CommonServiceFactory::Register<IClock>(clock);
    Service<DiskBasedCache>()->Flush();
    auto manifest = Make<CommodityService::Manifest>();
    manifest->AllCommodities["Lives"] = Make<::Lexaro::CommodityDto>();
    server.Answer("config/commodity/manifest", Response::Success<CommodityService::Manifest>(manifest));
    auto commodities = Make<CommodityService>();
    server.Run([&] { return commodities->GetCommodity("Lives") != nullptr; });
    EXPECT_EQ(server.Calls().size(), 1u);

    clock->now = DateTime::UtcNow();
    commodities->GetCommodity("Lives");
    server.Run([&] { return server.Calls().size() == 2; });
    CommonServiceFactory::Register<IClock, Clock>();
}
