// Tests the banners in the lobbies of game modes. Only tall windows have them, and only for the modes that
// the server names.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/shell/api/popups_service.h"
#include "sdk/ads/testing.h"

using namespace Lexaro;

namespace {

struct LobbyBanners : testing::Test, RunningGame {};

}

TEST_F(LobbyBanners, AppearOnlyWhereTheServerAllowsThem) {
    Display::OpenHidden(366, 793);
    settings["ads-enabled"] = "true";
    settings["ads-banner-placement-eligibility"] = R"({"AllowLobby": false, "AllowedGameModes": [
        {"GameMode": "GAUNTLET", "GameModeLobbyAssetBundleTag": "Gauntlet"}, {"GameMode": "ADVENTURE", "GameModeLobbyAssetBundleTag": "adventures"},
        {"GameMode": "DAILY_PUZZLE", "GameModeLobbyAssetBundleTag": "dailypuzzle"}]})";
    Start();
    ReachLevel(12);
    CollectPrizes();
    Service<IAdsService> ads;
    WaitUntil([&] { return ads->IsReady(); });
    AllowUnaskedAdverts();
    Wait(2);
    EXPECT_FALSE(IsShown("AdsBanner/Strip"));

    Service<IPopupsService> popups;
    // The buttons that lead to each lobby.
    const std::vector<const char*> buttonPaths[] = {
        {"AdventuresCard", "Card/Accept"},
        {"NewGame", "Sections/Section/Cards/GauntletCard"},
        {"EventsTab", "EventCardDailyPuzzle", "Accept"},
    };
    for (auto& path : buttonPaths) {
        for (auto* button : path) Tap(button);
        AwaitNode("Banner/Strip");
        popups->DestroyAllPopups();
        AwaitNoPopup();
    }
}
