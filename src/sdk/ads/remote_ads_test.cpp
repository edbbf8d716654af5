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
struct AdEventLog : QuietAnalytics {
    std::vector<std::pair<Text, Value::Map>> events;
    void TrackCustomEvent(const Text& name, const Value::Map& facts, Corvane::EventPriority) override {
        // Other events of the game are dropped, so the last event is always one about adverts.
        if (name.View().starts_with("sys.ad_")) events.emplace_back(name, facts);
    }
    const Value::Map* LastEvent(std::string_view name) const {
        // The search runs backwards to find the latest event of this name. The pointer leads into
        // the vector, so it must not be kept while more events can arrive.
        auto found = std::ranges::find(
            events.rbegin(), events.rend(), name, [](auto& event) { return event.first.View(); });
        return found == events.rend() ? nullptr : &found->second;
    }
    Text LastValue(std::string_view name, const char* key) const {
        auto* facts = LastEvent(name);
        // A missing event and a missing fact give different texts, so a failed comparison tells
        // which of the two it was.
        return facts ? facts->Get(key).ToText().OrIfEmpty("") : Text("no such event");
    }
};

// Runs the whole client with adverts and records their events. A test that needs a remote
// configuration stores it first, then calls one of the methods that start the client, and only
// then asks for adverts.
struct RemoteAdverts : testing::Test, RunningGame {
    Service<IAdsService> ads;
    Ref<AdEventLog> adEvents = Make<AdEventLog>();

    RemoteAdverts() {
        settings["ads-enabled"] = "true";
        UseNarrowWindow();  // the lobby of a wide window has no banner
    }

    // Stores this remote configuration as if the program had received it in an earlier run. `types` has the
    // properties of each type.
    static void StoreRemoteConfig(const Value::Map& types) {
        Value::Map config;
        for (auto& [name, properties] : types) {
            // The current time makes the stored configuration count as fresh, so the client uses
            // it instead of replacing it at once.
            config.Set(name, Value::Map{{"timestamp", DateTime::UtcNow()}, {"properties", properties}});
        }
        const auto files = Corvane::GetMountPointForLocalPersistentStorage("zintera-remoteconfig");
        // The client hasn't started yet, so the folder may still be missing.
        std::filesystem::create_directories(files.ConvertRelativeMountPointPathToFullPath(""));
        files.WriteAllBytes("dynamic_remote_config_cache.json", AsBytes(ToJson(Value(config))));
    }
    void StartWithAdverts() {
        Start();
        // The log takes its place after Start, so events that were sent during the start aren't in
        // it.
        CommonServiceFactory::Register<IAnalyticsEventApi>(adEvents);
        WaitUntil([&] { return ads->IsReady(); });
    }
    // Also allows the adverts that the player doesn't ask for. New players see no banners.
    void StartWithAllAdverts() {
        StartWithAdverts();
        ReachLevel(6);  // restarts the client
        // The restart sets up the services anew, so the log has to be registered a second time and
        // the ads service awaited again.
        CommonServiceFactory::Register<IAnalyticsEventApi>(adEvents);
        WaitUntil([&] { return ads->IsReady(); });
        AllowUnaskedAdverts();
    }
    // Asks for an advert of each type once. The banner appears by itself.
    void RequestAllKinds() {
        StartWithAllAdverts();
        Wait(3);
        std::optional<bool> wasShown;
        ads->ShowInterstitial(AdsPlacement::GAUNTLET_WON_INTERSTITIAL, [&](bool shown) { wasShown = shown; });
        // If adverts are disabled, the answer comes at once and there is no advert to close.
        // Waiting for the button would then fail the test.
        if (!wasShown) {
            Wait(6);
            Tap("CloseAdvert");
        }
        WaitUntil([&] { return wasShown.has_value(); });
        WaitUntil([&] { return !IsShown("AdsOverlay"); });

        WatchVideo();
        CollectPrizes();
        Service<IOfferWallService>()->ShowOfferWall([](bool) {});
        Wait(1);
        // The offer wall is a part of the store. Going home leaves it, so that its end can be
        // reported like that of the other kinds.
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
        Wait(1);
    }
    // Whether an event with this name was reported for an advert of this type at this place.
    bool WasReported(std::string_view name, std::string_view type, std::string_view placement) const {
        // All three values have to be in the same event. A banner and a video that each match in
        // part don't count.
        return std::ranges::any_of(adEvents->events, [&](auto& event) {
            return event.first == name && event.second.Get("ad_type").ToText() == type &&
                event.second.Get("display_placement").ToText() == placement;
        });
    }
    // The name of each type in the events, with the place at which RequestAllKinds lets it appear.
    // Both have to change together.
    static constexpr std::pair<const char*, const char*> Kinds[] = {
        {"banner", AdsPlacement::BANNER},
        {"interstitial", AdsPlacement::GAUNTLET_WON_INTERSTITIAL},
        {"rewarded", AdsPlacement::STORE_REWARDED},
        {"offerwall", AdsPlacement::OFFERWALL},
    };

    // Asks for a video and watches it to its end. Returns false if there was none.
    bool WatchVideo() {
        std::optional<bool> answer;
        ads->ShowRewardedVideo(AdsPlacement::STORE_REWARDED, [&](bool watched) { answer = watched; });
        // A refused request is answered before ShowRewardedVideo returns, so there is only
        // something to watch while the answer is missing.
        if (!answer) {
            AwaitNode("CloseAdvert");
            Wait(16);
            Tap("CloseAdvert");
        }
        WaitUntil([&] { return answer.has_value(); });
        // The answer can come before the overlay has gone. A test that goes on to tap something
        // needs the screen to be free.
        WaitUntil([&] { return !IsShown("AdsOverlay"); });
        return *answer;
    }
};

// The properties of "PlayerShieldConfig-android" with a single rule.
Value::List ShieldRule(const char* tag, const char* predicate) {
    // The rules are looked up by their tag alone, so the key doesn't matter. The id and the
    // version come back in the description of the rule.
    return {Value::Map{{"id", "guests"}, {"version", 3}, {"key", "any"},
        {"value", Concat(R"({"predicate": ")", predicate, "\"}")}, {"tags", Value::List{tag}}}};
}

}

TEST_F(RemoteAdverts, AreNotShownToShieldedPlayersAndTheReasonIsSent) {
    StoreRemoteConfig({{"PlayerShieldConfig-android", ShieldRule("rule_static", "2 > 1")}});
    StartWithAdverts();

    // "2 > 1" holds for every player, so the video is neither offered nor shown, even when it is
    // asked for directly.
    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    EXPECT_FALSE(WatchVideo());
    EXPECT_EQ(adEvents->LastValue("sys.ad_display_opp_skipped", "reason"), "GAME_USER_NOT_ELIGIBLE");
    // The detail is the text from FirstMatchingRule, in which the version 3 has become a text in
    // quotes.
    EXPECT_EQ(adEvents->LastValue("sys.ad_display_opp_skipped", "reason_detail"),
        R"(Player Shield - {"id":"guests","version":"3","predicate":"2 > 1"})");
}

TEST_F(RemoteAdverts, AreOnlyLoadedWhenNoRuleShieldsThePlayer) {
    // The rule is dynamic because a static one would stay in force for the whole run, even after
    // the server has replaced it.
    StoreRemoteConfig({{"PlayerShieldConfig-android", ShieldRule("rule_dynamic", "2 > 1")}});
    StartWithAdverts();
    // Without the shield, a video would be loaded within this time.
    Wait(3);
    EXPECT_FALSE(ads->IsRewardedVideoLoaded());

    // The rules are requested again after an hour. The server's own rule doesn't concern this player.
    Skip(TimeSpan::FromMinutes(61));
    // Fetch requests only types that are registered, so this has to come first.
    Harbix::RemoteAds::Register();  // as in main.cpp
    Corvane::SdkService<Corvane::DynamicRemoteConfig>()->Fetch();
    // The video is now loaded without a restart, since the rule is evaluated again.
    WaitUntil([&] { return ads->IsRewardedVideoLoaded(); });
}

TEST_F(RemoteAdverts, EachKindIsReportedFromRequestToEnd) {
    RequestAllKinds();
    for (auto& [type, placement] : Kinds) {
        // With four kinds and four steps, sixteen reports are expected. The message names the kind
        // and the step that is missing.
        for (auto* step :
            {"sys.ad_display_requested", "sys.ad_will_display", "sys.ad_displayed", "sys.ad_dismissed"}) {
            EXPECT_TRUE(WasReported(step, type, placement)) << type << ": " << step;
        }
    }
    for (auto& [event, facts] : adEvents->events) {
        if (event == "sys.ad_displayed") EXPECT_NE(facts.Get("load_funnel_id").ToText(), "unknown");
    }
}

TEST_F(RemoteAdverts, AreNotShownIfTheServerDisablesThem) {
    // The property has no tags, so it switches off all types at once.
    StoreRemoteConfig(
        {{"AdsSupplyConfig", Value::List{Value::Map{{"key", "ads_enabled"}, {"value", "false"}}}}});
    RequestAllKinds();
    for (auto& [type, placement] : Kinds) {
        EXPECT_FALSE(WasReported("sys.ad_displayed", type, placement)) << type;
        // An advert that isn't shown still has to be reported as a skipped opportunity.
        EXPECT_TRUE(WasReported("sys.ad_display_opp_skipped", type, placement)) << type;
    }
}

TEST_F(RemoteAdverts, TheStoreSaysWhenTheNextVideoIsAvailable) {
    // One video in two hours is allowed at this place. The only reward has the probability 1, so
    // every draw below 1 picks it and the test can expect exactly 5 gems.
    StoreRemoteConfig({{"AdsSupplyConfig",
        Value::List{Value::Map{{"key", "properties"}, {"tags", Value::List{"placement_store"}},
            {"value", R"({"cappingRules": [{"impressions": 1, "period": 2, "unit": "HOUR"}],
                      "rewardOptions": [{"probability": 1, "currency": "gems", "quantity": 5, "signature": ""}]})"}}}}});
    StartWithAdverts();
    // While a video is allowed now, there is no later time to name.
    EXPECT_FALSE(ads->NextRewardedVideo(AdsPlacement::STORE_REWARDED));

    ASSERT_TRUE(WatchVideo());
    EXPECT_EQ(adEvents->LastValue("sys.ad_rewarded", "reward_item"), "gems");
    EXPECT_EQ(adEvents->LastValue("sys.ad_rewarded", "reward_quantity"), "5");
    // The single impression is used up, so the place is closed and the time of the next video is
    // known. The store shows the offer as sold out for as long.
    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    ASSERT_TRUE(ads->NextRewardedVideo(AdsPlacement::STORE_REWARDED));
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, StoreFrontContexts::FreeOffers);
    AwaitNode("SoldOut");

    // The period of two hours is 120 minutes, so one more minute is enough to open the place
    // again.
    Skip(TimeSpan::FromMinutes(121));
    WaitUntil([] { return !IsShown("SoldOut"); });
    EXPECT_TRUE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
}

TEST_F(RemoteAdverts, TheServerCanSwitchOffOneKind) {
    // The value " TRUE " tests that spaces and capitals don't matter. The property with the tag of
    // the type wins over the one without tags, so only videos are switched off.
    StoreRemoteConfig({{"AdsSupplyConfig",
        Value::List{Value::Map{{"key", "ads_enabled"}, {"value", " TRUE "}},
            Value::Map{
                {"key", "ads_enabled"}, {"value", "false"}, {"tags", Value::List{"type_rewarded"}}}}}});
    StartWithAdverts();

    EXPECT_FALSE(ads->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED));
    EXPECT_TRUE(Harbix::AdsSupplyConfig::IsAllowed(Harbix::AdType::INTERSTITIAL));
}

TEST_F(RemoteAdverts, TheServersSettingsLetASecondNetworkBidAndWin) {
    StartWithAdverts();
    // There is no auction until an advert is to be shown, so the log has no competition yet.
    EXPECT_FALSE(adEvents->LastEvent("sys.ad_competition"));
    ASSERT_TRUE(WatchVideo());
    // Without a configuration from the server the auction is disabled, but it is still reported,
    // with a floor price of 0.
    EXPECT_EQ(adEvents->LastValue("sys.ad_competition", "engine_status"), "rtb_disabled");
    EXPECT_EQ(adEvents->LastValue("sys.ad_competition", "floor_price_nimbus"), "0");

    Harbix::RemoteAds::Register();  // as in main.cpp
    Corvane::SdkService<Corvane::DynamicRemoteConfig>()->Fetch();
    // The new settings arrive some time after Fetch. A video that is watched before that would
    // still run without the auction.
    WaitUntil([&] { return Harbix::RemoteAds::AuctionEnabled(); });

    std::map<Text, int> winCounts;
    // Which network wins differs from video to video. The loop ends as soon as both have won, and
    // gives up after 20 videos.
    for (int i = 0; i < 20 && winCounts.size() < 2; ++i) {
        Wait(3);  // until both networks have an advert
        ASSERT_TRUE(WatchVideo());
        const Text winner = adEvents->LastValue("sys.ad_competition", "mediator_won");
        ++winCounts[winner];
        const double loadedRevenue =
            adEvents->LastEvent("sys.ad_competition")->Get("impression_revenue_max").To<double>();
        const double bid =
            adEvents->LastEvent("sys.ad_competition")->Get("impression_revenue_nimbus").To<double>();
        const double floor =
            adEvents->LastEvent("sys.ad_competition")->Get("floor_price_nimbus").To<double>();
        // Revenues are for one impression, while the floor is for a thousand. With a loaded advert
        // worth 0.012 the floor has to be above 12. A bid of 0.015 then wins against a floor of
        // 13, because 15 is at least 13.
        EXPECT_GT(floor, loadedRevenue * 1000);
        EXPECT_EQ(winner == "nimbus", bid * 1000 >= floor) << bid << " " << floor;
        EXPECT_EQ(adEvents->LastValue("sys.ad_displayed", "ad_mediator"), winner);
        // The same id links the auction to the advert that it led to, and the id of the display
        // stays the same until the advert is closed.
        EXPECT_EQ(adEvents->LastValue("sys.ad_displayed", "competition_id"),
            adEvents->LastValue("sys.ad_competition", "competition_id"));
        EXPECT_EQ(adEvents->LastValue("sys.ad_dismissed", "display_funnel_id"),
            adEvents->LastValue("sys.ad_displayed", "display_funnel_id"));
        // The next advert is being loaded. Its events must not have the id of this one.
        Wait(2);
        EXPECT_FALSE(adEvents->LastEvent("sys.ad_loaded")->Find("display_funnel_id"));
    }
    // This fails if one network has won all 20 times.
    EXPECT_EQ(winCounts.size(), 2u);
}

TEST_F(RemoteAdverts, ATallWindowShowsAndReportsALobbyBanner) {
    StartWithAllAdverts();
    // The video hides the banner's place, so the loading is canceled and reported as failed. The
    // banner can only appear once the lobby is visible again.
    WatchVideo();  // covers the lobby while its first banner is loading
    EXPECT_EQ(adEvents->LastValue("sys.ad_load_failed", "reason"), "AD_CANCELED");
    AwaitNode("AdsBanner/Strip");

    // A banner stays for a while before another replaces it, so this wait has a limit of its own.
    WaitUntil([&] { return adEvents->LastValue("sys.ad_dismissed", "reason") == "REFRESH"; }, 40);
    EXPECT_EQ(adEvents->LastValue("sys.ad_dismissed", "ad_type"), "banner");
    EXPECT_EQ(adEvents->LastValue("sys.ad_displayed", "display_placement"), "game.mainLobbyBanner");
}
