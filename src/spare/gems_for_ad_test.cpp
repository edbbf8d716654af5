/*
 * Starts the game with ads on, binds the button to a free gems offer, invokes it twice in a row
 * and closes the video. The callbacks' order and the number of gems then show whether one purchase
 * or two took place.
 */
#include "spare/gems_for_ad.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/profile_service.h"
#include "sdk/ads/api/ads_service.h"

using namespace Lexaro;

struct GemsForAnAdvert : testing::Test, RunningGame {};

TEST_F(GemsForAnAdvert, ADoubleTapPaysOnlyOnce) {
    settings["ads-enabled"] = "true";
    Start();
    auto model = Make<AdForGemsModel>();
    Service<ILexaroPurchaseService>()->GetSingleProduct(
        "FreeOffers", "FreeGems", [&](const auto& item) { model->SetPurchaseItem(item); });
    WaitUntil([&] { return bool(model->PurchaseItem); });
    std::vector<std::string> calls;
    model->OnWillWatchAd = [&] { calls.emplace_back("will watch"); };
    model->OnAdWatched = [&](bool isPaid) { calls.emplace_back(isPaid ? "paid" : "not paid"); };
    model->OnFlyUpFinished = [&] { calls.emplace_back("finished"); };

    auto& view = AwaitNode("Lobby").Add<GetGemsWithAdVM>();
    view.Bind(model);
    WaitUntil([&] { return Observer(&view, "_canWatch").GetValue<bool>(); });
    // Read before the taps, because the offer's 3 gems come on top of what the player already has.
    const int gems = Service<ILexaroProfileService>()->GetInventory("Gems");

    Observer(&view, "_watchAd").InvokeAction();
    // The first purchase still waits for the video, so _isWatching is true and Watch returns
    // before it calls OnWillWatchAd or Buy again.
    Observer(&view, "_watchAd").InvokeAction();
    AwaitNode("CloseAdvert");
    Wait(16);
    Tap("CloseAdvert");

    WaitUntil([&] { return calls.size() >= 3; });
    EXPECT_EQ(calls, (std::vector<std::string>{"will watch", "paid", "finished"}));
    EXPECT_EQ(Service<ILexaroProfileService>()->GetInventory("Gems"), gems + 3);
}
