// Tests when the client fetches the inventory from the server on its own.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/shell/api/popup_config.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"

using namespace Lexaro;

namespace {

struct Purse : testing::Test, RunningGame {
    Service<ILexaroProfileService> profile;
    int fetchCount = 0;  // requests for the inventory
    Connection requestConnection;

    void SetUp() override {
        Start();
        requestConnection = Service<NetworkService>()->NetworkRequestQueued.Connect(
            [this](const Ref<NetworkRequest>& request) {
                if (request->Endpoint == Text(Api::GetFullInventory.Path)) ++fetchCount;
            });
        Wait(5);
        fetchCount = 0;
    }
    void TearDown() override { Quit(); }
    int Coins() const { return profile->GetInventory("Coins"); }
    // Lets the server credit the coins.
    static auto RequestCoins(int coins) {
        ControlServer("setting=inventory-adjust-may-credit:true");
        auto request = Make<CommodityCreditRequest>();
        request->CommodityKey = "Coins";
        request->Quantity = coins;
        return SendRequest(Api::AdjustInventory(request));
    }
    // The same, but the client doesn't add the coins to its own count.
    void CreditOnServer(int coins) {
        const auto answer = RequestCoins(coins);
        WaitUntil([&] { return answer.Ready() && answer.Result()->IsSuccess; });
    }
    // The same, and the client adds the coins when the server has answered.
    static Routine Earn(int coins) {
        const auto answer = co_await RequestCoins(coins);
        Service<ILexaroProfileService>()->ProcessInventoryTransactionResponse(answer->Data);
    }
};

}

TEST_F(Purse, IsFetchedAfterAChangeOnceNoPopupIsOpen) {
    const int coins = Coins();
    Wait(60);
    EXPECT_EQ(fetchCount, 0) << "Nothing has changed";

    for (int i = 0; i < 10; ++i) CreditOnServer(1);
    Wait(2);
    EXPECT_EQ(Coins(), coins + 10);
    EXPECT_EQ(fetchCount, 1);

    profile->CreditInventory("Coins", 50);  // the server doesn't know of these coins
    Wait(2);
    EXPECT_EQ(Coins(), coins + 10);
    EXPECT_EQ(fetchCount, 2);

    Service<IPopupsService> popups;
    popups->OpenPopup(Make<PopupConfig>("RestoreTransactionPopupContent", "popups/profile.ab"));
    WaitUntil([&] { return popups->IsPopupOpen(); });
    CreditOnServer(5);
    Wait(120);
    EXPECT_EQ(Coins(), coins + 10);
    EXPECT_EQ(fetchCount, 2) << "The open popup may show counts, which must not change meanwhile";
    popups->DestroyAllPopups();
    Wait(2);
    EXPECT_EQ(Coins(), coins + 15);
    EXPECT_EQ(fetchCount, 3);

    // A server that has restarted may name a lower state of the inventory than before.
    DomainEvents::Raise(PurseStateReceivedEvent{1});
    Wait(2);
    EXPECT_EQ(fetchCount, 4);
}

TEST_F(Purse, IsFetchedAgainIfItChangesDuringTheFetch) {
    int64_t newestState = 0;
    auto stateConnection = DomainEvents::RegisterDomainEventHandler<PurseStateReceivedEvent>(
        [&](auto& e) { newestState = std::max(newestState, e.State); });

    // While the inventory is being fetched, another answer names a newer state of it.
    auto requestConnection =
        Service<NetworkService>()->NetworkRequestQueued.Connect([&](const Ref<NetworkRequest>& request) {
            if (request->Endpoint == Text(Api::GetFullInventory.Path) && fetchCount == 1) {
                DomainEvents::Raise(PurseStateReceivedEvent{newestState + 1});
            }
        });

    CreditOnServer(1);
    Wait(10);
    EXPECT_EQ(fetchCount, 2);
}

TEST_F(Purse, CountsAChangeOnceIfItsAnswerComesWithAnInventory) {
    const int coins = Coins();

    Routines routines;
    routines.Start(Earn(100));
    profile->RefreshInventory();
    Wait(0.5);

    EXPECT_EQ(Coins(), coins + 100);
}
