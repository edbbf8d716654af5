// Tests how the remote configuration controls adverts, in the whole client.
#include "sdk/ads/remote_ads.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "base/json.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/offer_wall.h"
#include "sdk/ads/supply.h"
#include "sdk/ads/testing.h"
#include "sdk/analytics/api/testing.h"
#include "sdk/config/dynamic_config.h"
#include "sdk/core/mount_point.h"
#include "sdk/core/service_factory.h"

using namespace Lexaro;

namespace {

// Collects the events about adverts.
struct Heard : QuietAnalytics {
    std::vector<std::pair<Text, Value::Map>> all;
    void TrackCustomEvent(const Text& name, const Value::Map& facts, Corvane::EventPriority) override {
        if (name.View().starts_with("sys.ad_")) all.emplace_back(name, facts);
    }
    const Value::Map* Last(std::string_view name) const {
        auto found =
            std::ranges::find(all.rbegin(), all.rend(), name, [](auto& event) { return event.first.View(); });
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

    RemoteAdverts() {
        settings["ads-enabled"] = "true";
        UseNarrowWindow();  // the lobby of a wide window has no banner
    }

    // Stores this remote configuration as if the program had received it in an earlier run. `types` has the
    // properties of each type.
    static void Knows(const Value::Map& types) {
        Value::Map kept;
        for (auto& [name, properties] : types) {
            kept.Set(name, Value::Map{{"timestamp", DateTime::UtcNow()}, {"properties", properties}});
        }
        const auto files = Corvane::GetMountPointForLocalPersistentStorage("zintera-remoteconfig");
        std::filesystem::create_directories(files.ConvertRelativeMountPointPathToFullPath(""));
        files.WriteAllBytes("dynamic_remote_config_cache.json", AsBytes(ToJson(Value(kept))));
    }
    void StartWithAdverts() {
        Start();
        CommonServiceFactory::Register<IAnalyticsEventApi>(heard);
        Until([&] { return ads->IsReady(); });
    }
    // Also allows the adverts that the player doesn't ask for. New players see no banners.
    void StartWithAllAdverts() {
        StartWithAdverts();
        ReachLevel(6);  // restarts the client
        CommonServiceFactory::Register<IAnalyticsEventApi>(heard);
        Until([&] { return ads->IsReady(); });
        AllowUnaskedAdverts();
    }
    // Asks for an advert of each type once. The banner appears by itself.
    void AskForAll() {
        StartWithAllAdverts();
        Wait(3);
        std::optional<bool> wasShown;
        ads->ShowInterstitial(AdsPlacement::GAUNTLET_WON_INTERSTITIAL, [&](bool shown) { wasShown = shown; });
        if (!wasShown) {
            Wait(6);
            Tap("CloseAdvert");
        }
        Until([&] { return wasShown.has_value(); });
        Until([&] { return !Sees("AdsOverlay"); });

        Watch();
        TakePrizes();
        Service<IOfferWallService>()->ShowOfferWall([](bool) {});
        Wait(1);
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        Wait(1);
    }
    // Whether an event with this name was reported for an advert of this type at this place.
    bool WasTold(std::string_view name, std::string_view type, std::string_view placement) const {
        return std::ranges::any_of(heard->all, [&](auto& event) {
            return event.first == name && event.second.Get("ad_type").ToText() == type &&
                event.second.Get("display_placement").ToText() == placement;
        });
    }
    static constexpr std::pair<const char*, const char*> Kinds[] = {
        {"banner", AdsPlacement::BANNER},
        {"interstitial", AdsPlacement::GAUNTLET_WON_INTERSTITIAL},
        {"rewarded", AdsPlacement::STORE_REWARDED},
        {"offerwall", AdsPlacement::OFFERWALL},
    };

    // Asks for a video and watches it to its end. Returns false if there was none.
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

// The properties of "PlayerShieldConfig-android" with a single rule.
Value::List Rule(const char* tag, const char* predicate) {
    return {Value::Map{{"id", "guests"}, {"version", 3}, {"key", "any"},
        {"value", Concat(R"({"predicate": ")", predicate, "\"}")}, {"tags", Value::List{tag}}}};
}

}

TEST_F(RemoteAdverts, AreNotShownToShieldedPlayersAndTheReasonIsSent) {
    Knows({{"PlayerShieldConfig-android", Rule("rule_static", "2 > 1")}});
    StartWithAdverts();

    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    EXPECT_FALSE(Watch());
    EXPECT_EQ(heard->LastOf("sys.ad_display_opp_skipped", "reason"), "GAME_USER_NOT_ELIGIBLE");
    EXPECT_EQ(heard->LastOf("sys.ad_display_opp_skipped", "reason_detail"),
        R"(Player Shield - {"id":"guests","version":"3","predicate":"2 > 1"})");
}

TEST_F(RemoteAdverts, EachKindIsReportedFromRequestToEnd) {
    AskForAll();
    for (auto& [type, placement] : Kinds) {
        for (auto* step :
            {"sys.ad_display_requested", "sys.ad_will_display", "sys.ad_displayed", "sys.ad_dismissed"}) {
            EXPECT_TRUE(WasTold(step, type, placement)) << type << ": " << step;
        }
    }
}

TEST_F(RemoteAdverts, AreNotShownIfTheServerDisablesThem) {
    Knows({{"AdsSupplyConfig", Value::List{Value::Map{{"key", "ads_enabled"}, {"value", "false"}}}}});
    AskForAll();
    for (auto& [type, placement] : Kinds) {
        EXPECT_FALSE(WasTold("sys.ad_displayed", type, placement)) << type;
        EXPECT_TRUE(WasTold("sys.ad_display_opp_skipped", type, placement)) << type;
    }
}

TEST_F(RemoteAdverts, TheStoreSaysWhenTheNextVideoIsAvailable) {
    Knows({{"AdsSupplyConfig",
        Value::List{Value::Map{{"key", "properties"}, {"tags", Value::List{"placement_store"}},
            {"value", R"({"cappingRules": [{"impressions": 1, "period": 2, "unit": "HOUR"}],
                      "rewardOptions": [{"probability": 1, "currency": "gems", "quantity": 5, "signature": ""}]})"}}}}});
    StartWithAdverts();
    EXPECT_FALSE(ads->NextRewardedVideo(AdsPlacement::STORE_REWARDED));

    ASSERT_TRUE(Watch());
    EXPECT_EQ(heard->LastOf("sys.ad_rewarded", "reward_item"), "gems");
    EXPECT_EQ(heard->LastOf("sys.ad_rewarded", "reward_quantity"), "5");
    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    ASSERT_TRUE(ads->NextRewardedVideo(AdsPlacement::STORE_REWARDED));
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, StoreFrontContexts::FreeOffers);
    Await("SoldOut");
    Look("store-video-again");

    Skip(TimeSpan::FromMinutes(121));
    Until([] { return !Sees("SoldOut"); });
    EXPECT_TRUE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
}

TEST_F(RemoteAdverts, TheServerCanSwitchOffOneKind) {
    Knows({{"AdsSupplyConfig",
        Value::List{Value::Map{{"key", "ads_enabled"}, {"value", " TRUE "}},
            Value::Map{
                {"key", "ads_enabled"}, {"value", "false"}, {"tags", Value::List{"type_rewarded"}}}}}});
    StartWithAdverts();

    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    EXPECT_TRUE(Harbix::AdsSupplyConfig::IsAllowed(Harbix::AdType::INTERSTITIAL));
}

TEST_F(RemoteAdverts, TheServersSettingsLetASecondNetworkBidAndWin) {
    StartWithAdverts();
    EXPECT_FALSE(heard->Last("sys.ad_competition"));

    Harbix::RemoteAds::Register();  // as in main.cpp
    Corvane::SdkService<Corvane::DynamicRemoteConfig>()->Fetch();
    Until([&] { return Harbix::RemoteAds::AuctionEnabled(); });

    std::map<Text, int> won;
    for (int i = 0; i < 20 && won.size() < 2; ++i) {
        Wait(3);  // until both networks have an advert
        ASSERT_TRUE(Watch());
        const Text winner = heard->LastOf("sys.ad_competition", "mediator_won");
        ++won[winner];
        const double atHand = heard->Last("sys.ad_competition")->Get("impression_revenue_max").To<double>();
        const double bid = heard->Last("sys.ad_competition")->Get("impression_revenue_nimbus").To<double>();
        const double floor = heard->Last("sys.ad_competition")->Get("floor_price_nimbus").To<double>();
        EXPECT_GT(floor, atHand * 1000);
        EXPECT_EQ(winner == "nimbus", bid * 1000 >= floor) << bid << " " << floor;
        EXPECT_EQ(heard->LastOf("sys.ad_displayed", "ad_mediator"), winner);
        EXPECT_EQ(heard->LastOf("sys.ad_displayed", "competition_id"),
            heard->LastOf("sys.ad_competition", "competition_id"));
        EXPECT_EQ(heard->LastOf("sys.ad_dismissed", "display_funnel_id"),
            heard->LastOf("sys.ad_displayed", "display_funnel_id"));
        // The next advert is being loaded. Its events must not have the id of this one.
        Wait(2);
        EXPECT_FALSE(heard->Last("sys.ad_loaded")->Find("display_funnel_id"));
    }
    EXPECT_EQ(won.size(), 2u);
}

TEST_F(RemoteAdverts, ATallWindowShowsAndReportsALobbyBanner) {
    StartWithAllAdverts();
    Await("AdsBanner/Strip");
    Look("lobby-banner-upright");

    Until([&] { return heard->LastOf("sys.ad_dismissed", "reason") == "REFRESH"; }, 40);
    EXPECT_EQ(heard->LastOf("sys.ad_dismissed", "ad_type"), "banner");
    EXPECT_EQ(heard->LastOf("sys.ad_displayed", "display_placement"), "game.mainLobbyBanner");
}
