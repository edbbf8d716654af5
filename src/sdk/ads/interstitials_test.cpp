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

// The order of the bases matters: TallWindow sets LEXARO_SIZE before RunningMatch is constructed,
// and clears it only after RunningMatch is destroyed.
struct Interstitials : testing::Test, TallWindow, RunningMatch {
    Service<IAdsService> ads;

    // Sends the rule that allows adverts between two turns. The game's own data has none.
    static void AllowAdvertsBetweenTurns() {
        PushDynamicContentDomainEvent pushed;
        pushed.DynamicDTO = FromJson<LocalTriggerDTO>(
            "{'FeatureId': 9001, 'ContentType': 'DATA', 'ServerComponents': [{'Type': 'ADS_INTERSTITIALS_CONFIG'}]}");
        // Data holds JSON as a text of its own, so it is set here and not nested in the outer
        // JSON.
        pushed.DynamicDTO->ServerComponents[0]->Data =
            R"({"LoadPlacementId": "game.classicTurn", "Cooldown": 600})";
        DomainEvents::Raise(pushed);
    }
    void PlayWord() {
        // A failed assertion leaves only this helper, before Play is tapped; the test that called
        // it goes on.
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
    WaitUntil([&] { return ads->IsReady(); });
    AllowUnaskedAdverts();
    EXPECT_FALSE(ads->IsBannerEligible());  // new players see no banners

    ReachLevel(6);
    WaitUntil([&] { return ads->IsReady(); });
    AllowUnaskedAdverts();
    AwaitNode("AdsBanner/Strip");
    AllowAdvertsBetweenTurns();

    EnterGame(CreateGame(Lexaro::GameMode::BLITZ)->GameId);
    Tap("MatchScreen/Banner/Strip");
    // A popup or a change of screen gets a second to appear; without the wait, the checks could
    // pass too early.
    Wait(1);
    EXPECT_TRUE(IsOnBoard()) << "The banner led away while the player's clock was running.";
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen())
        << "The banner opened a popup while the player's clock was running.";

    EnterGame(CreateGame()->GameId);
    // The upper edge of the match must meet the lower edge of the banner, so that they neither
    // overlap nor leave a gap.
    EXPECT_FLOAT_EQ(AwaitNode("MatchScreen/Match").Rect()->WorldRect().Max().y,
        AwaitNode("MatchScreen/Banner").Rect()->WorldRect().y)
        << "The banner covers the next match.";

    PlayWord();
    AwaitState(SHOW_AD);
    AwaitNode("AdsOverlay");
    // The advert doesn't end by itself: after six seconds the match is still held in SHOW_AD,
    // until CloseAdvert is tapped.
    Wait(6);
    EXPECT_EQ(Manager().State(), SHOW_AD);
    Tap("CloseAdvert");
    AwaitTurn();

    PlayWord();  // too soon for another advert
    AwaitTurn();
    EXPECT_FALSE(IsShown("AdsOverlay"));

    Skip(TimeSpan::FromMinutes(21));
    PlayWord();
    Tap("CloseAdvert");
    AwaitTurn();

    // This is as long as the wait that brought an advert before, so it is the hour without adverts
    // that keeps the next one away.
    Skip(TimeSpan::FromMinutes(21));
    Give("NoAds.Hour");  // an hour without adverts
    WaitUntil([&] { return !ads->IsBannerEligible(); });
    PlayWord();
    AwaitTurn();
}
