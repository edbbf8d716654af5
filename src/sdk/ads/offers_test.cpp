// Tests what the player gets for watching videos. They are really shown, unlike those of FakeVideos.
#include <gtest/gtest.h>

#include "framework/shell/api/navigation_service.h"
#include "match/board/testing.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/economy_routes.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/testing.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/ads/api/ads_service.h"

using namespace Lexaro;

namespace {

// Starts a match with adverts switched on. The tests compare the number of gems on the server
// before and after, so a reward or a cost that only the client shows isn't enough to pass.
struct VideoOffers : testing::Test, InTheArenas<RunningMatch> {
    Service<IAdsService> ads;

    VideoOffers() {
        settings["ads-enabled"] = "true";
        Start();
        // The tests ask for a video soon after they start, so the fixture waits for the service
        // and for its first loaded video.
        WaitUntil([&] { return ads->IsReady() && ads->IsRewardedVideoLoaded(); });
    }
    // Watches the video to its end.
    void WatchVideo() {
        AwaitNode("CloseAdvert");
        // A video that is closed too early needs a second tap, on LeaveAdvert, and earns nothing.
        // This wait outlasts the video, so that one tap closes it and the reward is due.
        Wait(16);
        Tap("CloseAdvert");
    }
    static LexaroBoostModel& Radar() {
        return *Service<ILexaroGameService>()->Boosts().GetBoostByType(BoostType::WordRadarBoost);
    }
    void PressRadar() {
        // The radar can be NOT_AVAILABLE for a while, so the tap is held back until it has any
        // other state.
        WaitUntil([&] { return Radar().BoostErrorMessageStates != BoostErrorMessageStates::NOT_AVAILABLE; });
        Tap("Boost_WordRadarBoost");
    }
};

}

TEST_F(VideoOffers, OneVideoPerGamePaysForABooster) {
    Wait(1);
    ControlServer("seed=7");
    EnterGame(CreateGame(Lexaro::GameMode::MODERN)->GameId);
    AwaitTurn();
    PressRadar();  // the first use is free
    PlayAWord();

    // The free use is spent, so the next one in this game is paid for with a video, which is the
    // state IAA.
    EXPECT_EQ(Radar().BoostState, BoostStates::IAA);
    const int gems = CountOnServer("Gems");

    // The player leaves the first video before its end.
    PressRadar();
    Tap("CloseAdvert");
    Tap("LeaveAdvert");
    WaitUntil([&] { return !IsShown("AdsOverlay"); });
    // A video that is left early must not count as a use of the booster.
    EXPECT_FALSE(Board().Boosts.FindUse(BoostType::WordRadarBoost));

    WaitUntil([&] { return ads->IsRewardedVideoLoaded(); });
    PressRadar();
    WatchVideo();
    WaitUntil([&] { return bool(Board().Boosts.FindUse(BoostType::WordRadarBoost)); });

    PlayAWord();
    // The one video of this game is used up, so the state moves on from IAA to IAC. The gems are
    // still the same, because neither the free use nor the video costs any.
    EXPECT_EQ(Radar().BoostState, BoostStates::IAC);
    EXPECT_EQ(CountOnServer("Gems"), gems);
}

TEST_F(VideoOffers, TheStoreGivesItsRewardUpToTheLimit) {
    Service<ILexaroPurchaseService> store;
    Ref<PurchaseItemModel> offer;
    store->GetSingleProduct("FreeOffers", "FreeGems", [&](const auto& item) { offer = item; });
    WaitUntil([&] { return bool(offer); });
    auto buy = [&] {
        // The next purchase needs a loaded video, and the popup of the reward before it has to be
        // gone.
        WaitUntil([&] { return ads->IsRewardedVideoLoaded() && !popups->IsPopupOpen(); });
        store->Buy(Make<LexaroPurchaseModel>(offer));
    };
    const int gems = CountOnServer("Gems");
    const int limit = offer->ItemLimit->PurchaseLimitPerCustomer;

    buy();
    Tap("CloseAdvert");
    Tap("LeaveAdvert");
    WaitUntil([&] { return !IsShown("AdsOverlay"); });
    EXPECT_EQ(CountOnServer("Gems"), gems);

    for (int times = 1; times <= limit; ++times) {
        buy();
        WatchVideo();
        Tap("Collect");
        // The video that was left above doesn't count. If the offer gave 5 gems, the third pass
        // would expect 15 more than at the start.
        EXPECT_EQ(CountOnServer("Gems"), gems + times * offer->FirstCredit().Quantity);
        EXPECT_EQ(offer->ItemLimit->PurchasesCount, times);
    }

    // A client that claims one more reward without a video gets nothing.
    auto claim = Make<HarbixPurchaseRequest>();
    // The loop has used up the limit, so the server has to refuse this claim and leave the gems as
    // they were after the last pass.
    claim->StoreListingName = offer->Name;
    Ref<ResponseOf<PurchaseResponse>> response;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::BuyWithCurrency(claim, "forged"), [&](auto received) { response = received; });
    WaitUntil([&] { return bool(response); });
    EXPECT_FALSE(response->IsSuccess);
    EXPECT_EQ(CountOnServer("Gems"), gems + limit * offer->FirstCredit().Quantity);
}

TEST_F(VideoOffers, AVideoPaysForTheFirstRoundOfTheMarathon) {
    // The room of the marathon, or null while the arenas don't show it.
    auto marathon = [] {
        // The rooms are asked for again on each call, so that the waits below notice changes.
        auto rooms = TheArenas()->GetRooms();
        auto found = std::ranges::find(rooms, 4, [](auto& room) { return room->TierId; });
        return found == rooms.end() ? nullptr : *found;
    };
    OpenArenas();
    WaitUntil([&] { return bool(marathon()); });
    // A start that is two hours away moves the clock by 121 minutes. If the room has already
    // started, nothing is skipped.
    if (const auto wait = marathon()->StartsOn - Clock::Instance()->ServerTime(); wait.Ticks() > 0) {
        Skip(wait + TimeSpan::FromMinutes(1));
        // The room can be missing for a moment after the skip, so it is checked before CanPlay is
        // read.
        WaitUntil([&] { return marathon() && marathon()->CanPlay; });
    }

    const int gems = CountOnServer("Gems");
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA, "4");
    Tap("Enter");
    WatchVideo();
    // The next round costs gems.
    WaitUntil([&] {
        // A game id means that the video has let the player in. Only then is the entry cost that
        // of the round after it.
        return !marathon()->GameId.Empty() && TheArenas()->GetEntryCost(*marathon())->CommodityKey == "Gems";
    });
    EXPECT_EQ(CountOnServer("Gems"), gems);
}
