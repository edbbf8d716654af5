// Adverts as the maker's remote configuration has them, in the whole client.
#include "sdk/ads/remote_ads.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "base/json.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/supply.h"
#include "sdk/analytics/api/testing.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/core/mount_point.h"
#include "sdk/core/service_factory.h"

using namespace Lexaro;

namespace {

struct Heard : QuietAnalytics {
    std::vector<std::pair<Text, Value::Map>> all;
    void TrackCustomEvent(const Text& name, const Value::Map& facts, Corvane::EventPriority) override {
        if (name.View().starts_with("sys.ad_")) all.emplace_back(name, facts);
    }
    const Value::Map* Last(std::string_view name) const {
        auto found = std::ranges::find(all.rbegin(), all.rend(), name, [](auto& event) { return event.first.View(); });
        return found == all.rend() ? nullptr : &found->second;
    }
    Text LastOf(std::string_view name, const char* key) const {
        auto* facts = Last(name);
        return facts ? facts->Get(key).ToText().OrIfEmpty("") : Text("no such event");
    }
};

struct RemoteAdverts : testing::Test, RunningGame {
    Service<IAdsService> ads;
    Ref<Heard> heard = Make<Heard>();

    RemoteAdverts() { settings["ads-enabled"] = "true"; }

    // What the maker's answer to an earlier run was: of each type its properties.
    static void Knows(const Value::Map& types) {
        Value::Map kept;
        for (auto& [name, properties] : types) kept.Set(name, Value::Map{{"timestamp", DateTime::UtcNow()}, {"properties", properties}});
        const auto files = Corvane::GetMountPointForLocalPersistentStorage("zintera-remoteconfig");
        std::filesystem::create_directories(files.ConvertRelativeMountPointPathToFullPath(""));
        files.WriteAllBytes("dynamic_remote_config_cache.json", AsBytes(ToJson(Value(kept))));
    }
    void StartWithAdverts() {
        Start();
        CommonServiceFactory::Register<IAnalyticsEventApi>(heard);
        Until([&] { return ads->IsReady(); });
    }
    bool Watch() {
        std::optional<bool> answer;
        ads->ShowRewardedVideo(AdsPlacement::STORE_REWARDED, [&](bool watched) { answer = watched; });
        if (!answer) {
            Await("CloseAdvert");
            Wait(16);
            Tap("CloseAdvert");
        }
        Until([&] { return answer.has_value(); });
        Until([&] { return !Sees("AdsOverlay"); });
        return *answer;
    }
};

Value::List Rule(const char* tag, const char* predicate) {
    return {Value::Map{{"id", "guests"}, {"version", 3}, {"key", "any"}, {"value", Concat(R"({"predicate": ")", predicate, "\"}")}, {"tags", Value::List{tag}}}};
}

}

TEST_F(RemoteAdverts, WhoIsShieldedSeesNoneAndTheCollectorHearsWhy) {
    Knows({{"PlayerShieldConfig-android", Rule("rule_static", "2 > 1")}});
    StartWithAdverts();
    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    EXPECT_FALSE(Watch());
    EXPECT_EQ(heard->LastOf("sys.ad_display_opp_skipped", "reason"), "GAME_USER_NOT_ELIGIBLE");
    EXPECT_EQ(heard->LastOf("sys.ad_display_opp_skipped", "reason_detail"), "Player Shield - guests, version 3");
}

TEST_F(RemoteAdverts, TheServerSwitchesOffOneKind) {
    Knows({{"AdsSupplyConfig", Value::List{Value::Map{{"key", "ads_enabled"}, {"value", " TRUE "}},
                                           Value::Map{{"key", "ads_enabled"}, {"value", "false"}, {"tags", Value::List{"type_rewarded"}}}}}});
    StartWithAdverts();
    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    EXPECT_TRUE(Harbix::AdsSupplyConfig::IsAllowed(Harbix::AdType::INTERSTITIAL));
}

TEST_F(RemoteAdverts, ByTheServersDocumentsASecondNetworkBidsAndSometimesWins) {
    StartWithAdverts();
    EXPECT_FALSE(heard->Last("sys.ad_competition"));
    Harbix::RemoteAds::Register();
    Corvane::SdkService<Corvane::DynamicRemoteConfig>()->Fetch();
    Until([&] { return Harbix::RemoteAds::IsTrue(Harbix::RemoteAds::Setting("bidvault_enabled")); });

    std::map<Text, int> won;
    for (int i = 0; i < 20 && won.size() < 2; ++i) {
        Wait(3);  // both have loaded
        ASSERT_TRUE(Watch());
        const Text winner = heard->LastOf("sys.ad_competition", "mediator_won");
        ++won[winner];
        const double atHand = heard->Last("sys.ad_competition")->Get("impression_revenue_max").To<double>();
        const double bid = heard->Last("sys.ad_competition")->Get("impression_revenue_nimbus").To<double>();
        const double floor = heard->Last("sys.ad_competition")->Get("floor_price_nimbus").To<double>();
        EXPECT_GT(floor, atHand * 1000);
        EXPECT_EQ(winner == "nimbus", bid * 1000 >= floor) << bid << " " << floor;
        EXPECT_EQ(heard->LastOf("sys.ad_displayed", "ad_mediator"), winner);
        EXPECT_EQ(heard->LastOf("sys.ad_displayed", "competition_id"), heard->LastOf("sys.ad_competition", "competition_id"));
        EXPECT_EQ(heard->LastOf("sys.ad_dismissed", "display_funnel_id"), heard->LastOf("sys.ad_displayed", "display_funnel_id"));
        Wait(2);  // the next one loads: nothing of this one goes with it
        EXPECT_FALSE(heard->Last("sys.ad_loaded")->Find("display_funnel_id"));
        EXPECT_FALSE(heard->Last("sys.ad_loaded")->Find("creative_id"));
    }
    EXPECT_EQ(won.size(), 2u);
}

TEST_F(RemoteAdverts, TheLobbyOfAnUprightWindowHasABannerThatIsToldOf) {
    StartWithAdverts();
    ReachLevel(6);
    CommonServiceFactory::Register<IAnalyticsEventApi>(heard);
    Until([&] { return ads->IsReady(); });
    Await("AdsBanner/Strip");
    Look("lobby-banner-upright");
    Until([&] { return heard->LastOf("sys.ad_dismissed", "reason") == "REFRESH"; }, 40);
    EXPECT_EQ(heard->LastOf("sys.ad_dismissed", "ad_type"), "banner");
    EXPECT_EQ(heard->LastOf("sys.ad_displayed", "display_placement"), "game.mainLobbyBanner");
}
