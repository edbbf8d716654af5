// Tests the adverts that the player hasn't asked for: those between two turns, and banners.
#include <gtest/gtest.h>

#include "base/json.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/testing.h"

using namespace Lexaro;
using enum BoardManagerStates;

namespace {

// Makes the game's window tall enough for banners.
struct TallWindow {
    TallWindow() { setenv("LEXARO_SIZE", "366x760", 1); }
    ~TallWindow() { unsetenv("LEXARO_SIZE"); }
};

struct Interstitials : testing::Test, TallWindow, RunningMatch {
    Service<IAdsService> ads;

    // Sends the rule that allows adverts between two turns. The game's own data has none.
    static void OfferBetweenTurns() {
        PushDynamicContentDomainEvent pushed;
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(
            "{'FeatureId': 9001, 'ContentType': 'DATA', 'ServerComponents': [{'Type': 'ADS_INTERSTITIALS_CONFIG'}]}");
        pushed.DynamicDTO->ServerComponents[0]->Data =
            R"({"LoadPlacementId": "game.classicTurn", "Cooldown": 600})";
        DomainEvents::Raise(pushed);
    }
    void Play() {
        ASSERT_TRUE(LayWord(0.5));
        Tap("Play");
    }
};

}

TEST_F(Interstitials, AppearBetweenTurnsButNotTooOften) {
    settings["ads-enabled"] = "true";
    settings["ads-banner-placement-eligibility"] =
        R"({"AllowLobby": true, "AllowedGameModes": [{"GameMode": "CLASSIC"}, {"GameMode": "BLITZ"}]})";
    Start();
    Until([&] { return ads->IsReady(); });
    AllowUnaskedAdverts();
    EXPECT_FALSE(ads->IsBannerEligible());  // new players see no banners

    ReachLevel(6);
    Until([&] { return ads->IsReady(); });
    AllowUnaskedAdverts();
    Await("AdsBanner/Strip");
    Look("lobby-banner");
    OfferBetweenTurns();

    Enter(Create(Lexaro::GameMode::BLITZ)->GameId);
    Tap("MatchScreen/Banner/Strip");
    Wait(1);
    EXPECT_TRUE(IsOnBoard()) << "The banner led away while the player's clock was running.";
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen())
        << "The banner opened a popup while the player's clock was running.";

    Enter(Create()->GameId);
    Await("MatchScreen/Banner/Strip");
    Look("board-banner");

    Play();
    AwaitState(SHOW_AD);
    Await("AdsOverlay");
    Shot("advert-between-turns");
    Wait(6);
    EXPECT_EQ(Manager().State(), SHOW_AD);
    Tap("CloseAdvert");
    AwaitTurn();

    Play();  // too soon for another advert
    AwaitTurn();
    EXPECT_FALSE(Sees("AdsOverlay"));

    Skip(TimeSpan::FromMinutes(21));
    Play();
    Tap("CloseAdvert");
    AwaitTurn();

    Skip(TimeSpan::FromMinutes(21));
    Give("NoAds.Hour");  // an hour without adverts
    Until([&] { return !ads->IsBannerEligible(); });
    Play();
    AwaitTurn();
}
