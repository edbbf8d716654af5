// Tests what a player can do while the server is away, with the whole client and the real game server.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/progress_routes.h"
#include "platform/network/client_action_log.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/offline_responses.h"
#include "rules/play/api/records/game.h"

using namespace Lexaro;

namespace {

struct OfflinePlay : testing::Test, RunningGame {
    Service<ILexaroProfileService> profile;
    Service<ILexaroPurchaseService> store;
    Service<IPopupsService> popups;
    Service<NetworkService> network;

    void Open() {
        troubled = true;  // errors are logged while the server is away, and when it refuses something
        settings["kd-config-offline-enabled"] = "true";
        Start();
        // The setting takes effect at the next start.
        Quit();
        Start();
        Give("Gems", 300);
    }
    int Owns(const Text& key) { return profile->GetInventory(key); }
    // Changes the count on the server only. The client doesn't hear of it.
    void Adjust(const Text& key, int quantity) {
        auto request = Make<CommodityCreditRequest>();
        request->CommodityKey = key;
        request->Quantity = quantity;
        bool done = false;
        network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            Api::AdjustInventory(request), [&](const auto&) { done = true; }));
        Until([&] { return done; });
    }
    void TakeServerAway() {
        std::string faults = "503";
        for (int i = 0; i < 500; ++i) faults += ",503";
        TellServer("route=&faults=" + faults);
    }
    void BringServerBack() {
        TellServer("faults=");
        Until([&] { return !Service<ClientActionLog>()->HasPendingClientActionsToSend(); });
        profile->RefreshInventory();
        Wait(1);
    }
    void BuyCoins() {
        store->GetSingleProduct("CoinStore", "Coins2500",
            [this](const Ref<PurchaseItemModel>& item) { store->Buy(Make<LexaroPurchaseModel>(item)); });
        Tap("Card/Accept");
    }
};

}

TEST_F(OfflinePlay, APurchaseWorksAtOnceAndReachesTheServerOnce) {
    Open();
    const int gems = Owns("Gems");
    const int coins = Owns("Coins");
    store->GetProducts("CoinStore", nullptr);
    Wait(1);

    TakeServerAway();
    BuyCoins();
    Until([&] { return Owns("Coins") == coins + 2500; });
    EXPECT_EQ(Owns("Gems"), gems - 100);
    EXPECT_TRUE(Service<ClientActionLog>()->HasPendingClientActionsToSend());

    // The server is still away, so the purchase is only on the disk now.
    Quit();
    Start();
    Until([&] { return !Service<ClientActionLog>()->HasPendingClientActionsToSend(); });
    profile->RefreshInventory();
    Wait(1);
    EXPECT_EQ(Owns("Coins"), coins + 2500);
    EXPECT_EQ(Owns("Gems"), gems - 100);
}

TEST_F(OfflinePlay, ARefusedPurchaseIsUndoneWithANotice) {
    Open();
    const int coins = Owns("Coins");
    store->GetProducts("CoinStore", nullptr);
    Wait(1);

    Adjust("Gems", -Owns("Gems"));  // spent on another device
    TakeServerAway();
    BuyCoins();
    Until([&] { return Owns("Coins") == coins + 2500; });

    TakePrizes();
    BringServerBack();
    EXPECT_EQ(Owns("Coins"), coins);
    EXPECT_EQ(Owns("Gems"), 0);
    Until([&] { return Reads("Card").find("undone") != std::string::npos; });
}

// OfflineResponses remembers the quests that the server has listed, and gives each prize once.
TEST_F(OfflinePlay, AQuestsPrizeCanBeCollectedOnce) {
    Open();
    auto list = Make<ChallengesGetResponse>();
    auto& quest = *list->Challenges.emplace_back(Make<ChallengeDto>());
    quest.Id = "300-1";
    quest.Goal = 5;
    quest.Progress = 5;
    auto& prize = *quest.Rewards.emplace_back(Make<Prize>());
    prize.CommodityKey = "Coins";
    prize.Quantity = 70;
    auto live = Response::Success<ChallengesGetResponse>(list);

    auto ask = [&](auto request) {
        auto asked = NetworkRequestFactory::CreateNetworkRequest(std::move(request), nullptr);
        return Service<OfflineResponses>()->GetResponse(*asked);
    };

    Service<OfflineResponses>()->DecorateCompletedResponse(
        *NetworkRequestFactory::CreateNetworkRequest(Api::ListChallenges(), nullptr), *live);

    auto answer = ask(Api::DismissChallenge("300-1")).As<ResponseOf<ChallengeDismissResponse>>();
    ASSERT_TRUE(answer);
    EXPECT_EQ(
        answer->Data->ChallengeInventoryAdjustments.at(0)->Adjustments->Adjustments.at(0)->Quantity, 70);
    EXPECT_FALSE(ask(Api::DismissChallenge("300-1"))) << "The prize can be collected only once";
    EXPECT_TRUE(ask(Api::ListChallenges()).As<ResponseOf<ChallengesGetResponse>>()->Data->Challenges.empty());
}
