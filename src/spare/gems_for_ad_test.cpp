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
    Until([&] { return bool(model->PurchaseItem); });
    std::vector<std::string> told;
    model->OnWillWatchAd = [&] { told.emplace_back("asked"); };
    model->OnAdWatched = [&](bool isPaid) { told.emplace_back(isPaid ? "paid" : "not paid"); };
    model->OnFlyUpFinished = [&] { told.emplace_back("there"); };

    auto& view = Await("Lobby").Add<GetGemsWithAdVM>();
    view.Bind(model);
    Until([&] { return Observer(&view, "_canWatch").GetValue<bool>(); });
    const int gems = Service<ILexaroProfileService>()->GetInventory("Gems");

    Observer(&view, "_watchAd").InvokeAction();
    Observer(&view, "_watchAd").InvokeAction();
    Await("CloseAdvert");
    Wait(16);
    Tap("CloseAdvert");

    Until([&] { return told.size() >= 3; });
    EXPECT_EQ(told, (std::vector<std::string>{"asked", "paid", "there"}));
    EXPECT_EQ(Service<ILexaroProfileService>()->GetInventory("Gems"), gems + 3);
}
