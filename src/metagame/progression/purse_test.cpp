// When the client asks for the purse by itself.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/shell/api/popup_config.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/api/network_events.h"
#include "platform/network/harbix_network_request_factory.h"

using namespace Lexaro;

namespace {

struct Purse : testing::Test, RunningGame {
    Service<ILexaroProfileService> profile;
    int lists = 0;
    Connection counting;

    void SetUp() override {
        Start();
        counting = Service<NetworkService>()->NetworkRequestQueued.Connect(
            [this](const Ref<NetworkRequest>& request) {
                lists += request->Endpoint == Text(Api::GetFullInventory.Path);
            });
        Wait(5);
        lists = 0;
    }
    void TearDown() override { Quit(); }
    int Coins() const { return profile->GetInventory("Coins"); }
    void Pay(int coins) {  // the server does, and this device isn't told
        TellServer("setting=inventory-adjust-may-credit:true");
        auto request = Make<CommodityCreditRequest>();
        request->CommodityKey = "Coins";
        request->Quantity = coins;
        bool isPaid = false;
        Service<INetworkRequestService>()->SendNetworkRequest(
            Api::AdjustInventory(request), [&](const auto& answer) { isPaid = answer->IsSuccess; });
        Until([&] { return isPaid; });
    }
};

}

TEST_F(Purse, IsAskedForOnceAllIsQuiet) {
    const int coins = Coins();
    Wait(60);
    EXPECT_EQ(lists, 0) << "nothing has changed";

    for (int i = 0; i < 10; ++i) Pay(1);
    Wait(2);
    EXPECT_EQ(Coins(), coins + 10);
    EXPECT_EQ(lists, 1);

    profile->CreditInventory("Coins", 50);  // which the server doesn't know of
    Wait(2);
    EXPECT_EQ(Coins(), coins + 10);
    EXPECT_EQ(lists, 2);

    Service<IPopupsService> popups;
    popups->OpenPopup(Make<PopupConfig>("RestoreTransactionPopupContent", "popups/profile.ab"));
    Until([&] { return popups->IsPopupOpen(); });
    Pay(5);
    Wait(120);
    EXPECT_EQ(Coins(), coins + 10);
    EXPECT_EQ(lists, 2) << "it may show what has been counted, and is not to be undone";
    popups->DestroyAllPopups();
    Wait(2);
    EXPECT_EQ(Coins(), coins + 15);
    EXPECT_EQ(lists, 3);

    DomainEvents::Raise(PurseNamedEvent{1});  // by a server that has begun anew, with lower numbers
    Wait(2);
    EXPECT_EQ(lists, 4);
}

TEST_F(Purse, IsAskedForAgainWhenAnotherAnswerNamesANewerOneMeanwhile) {
    int64_t newest = 0;
    auto named = DomainEvents::RegisterDomainEventHandler<PurseNamedEvent>(
        [&](auto& e) { newest = std::max(newest, e.State); });
    auto asked =
        Service<NetworkService>()->NetworkRequestQueued.Connect([&](const Ref<NetworkRequest>& request) {
            if (request->Endpoint == Text(Api::GetFullInventory.Path) && lists == 1) {
                DomainEvents::Raise(PurseNamedEvent{newest + 1});
            }
        });
    Pay(1);
    Wait(10);
    EXPECT_EQ(lists, 2);
}
