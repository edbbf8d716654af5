// Tests what a player can do while the server is away, with the whole client and the real game server.
#include <gtest/gtest.h>

#include "app/startup/testing.h"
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
    Service<NetworkService> network;

    // Starts the client with a player who can play offline, and who has enough gems to buy coins.
    void StartWithOfflinePlay() {
        allowsClientErrors =
            true;  // errors are logged while the server is away, and when it refuses something
        settings["kd-config-offline-enabled"] = "true";
        Start();
        // The setting takes effect at the next start.
        Quit();
        Start();
        Give("Gems", 300);
    }
    int OwnedCount(const Text& key) { return profile->GetInventory(key); }
    // Changes the count on the server only. The client doesn't hear of it.
    void AdjustOnServer(const Text& key, int quantity) {
        auto request = Make<CommodityCreditRequest>();
        request->CommodityKey = key;
        request->Quantity = quantity;
        bool done = false;
        network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            Api::AdjustInventory(request), [&](const auto&) { done = true; }));
        WaitUntil([&] { return done; });
    }
    // Waits until the server knows what the player has done offline, and then loads the inventory from it.
    void Synchronize() {
        WaitUntil([&] { return !Service<ClientActionLog>()->HasPendingClientActionsToSend(); });
        profile->RefreshInventory();
        Wait(1);
    }
    // Offline, the client can only sell what it has seen in the store before.
    void LoadCoinStore() {
        store->GetProducts("CoinStore", nullptr);
        Wait(1);
    }
    void BuyCoins() {  // 2500 coins for 100 gems
        store->GetSingleProduct("CoinStore", "Coins2500",
            [this](const Ref<PurchaseItemModel>& item) { store->Buy(Make<LexaroPurchaseModel>(item)); });
        Tap("Card/Accept");
    }
};

}

TEST_F(OfflinePlay, APurchaseWorksAtOnceAndReachesTheServerOnce) {
    StartWithOfflinePlay();
    const int gems = OwnedCount("Gems");
    const int coins = OwnedCount("Coins");
    LoadCoinStore();

    RefuseRequests();
    BuyCoins();
    WaitUntil([&] { return OwnedCount("Coins") == coins + 2500; });
    EXPECT_EQ(OwnedCount("Gems"), gems - 100);
    EXPECT_TRUE(Service<ClientActionLog>()->HasPendingClientActionsToSend());

    // The server is still away, so the purchase is only on the disk now. The server starts anew, too.
    Quit();
    Start();
    Synchronize();
    EXPECT_EQ(OwnedCount("Coins"), coins + 2500);
    EXPECT_EQ(OwnedCount("Gems"), gems - 100);
}

TEST_F(OfflinePlay, ARefusedPurchaseIsUndoneWithANotice) {
    StartWithOfflinePlay();
    const int coins = OwnedCount("Coins");
    LoadCoinStore();

    AdjustOnServer("Gems", -OwnedCount("Gems"));  // spent on another device
    RefuseRequests();
    BuyCoins();
    WaitUntil([&] { return OwnedCount("Coins") == coins + 2500; });

    CollectPrizes();
    ControlServer("faults=");
    Synchronize();
    EXPECT_EQ(OwnedCount("Coins"), coins);
    EXPECT_EQ(OwnedCount("Gems"), 0);
    WaitUntil([&] { return TextOf("Card").find("undone") != std::string::npos; });
}

// OfflineResponses remembers the quests that the server has listed, and gives each prize once.
TEST_F(OfflinePlay, AQuestsPrizeCanBeCollectedOnce) {
    StartWithOfflinePlay();
    Service<OfflineResponses> offline;
    auto answerOffline = [&](auto request) {
        return offline->GetResponse(
            *NetworkRequestFactory::CreateNetworkRequest(std::move(request), nullptr));
    };

    auto quests = Make<ChallengesGetResponse>();
    auto& quest = *quests->Challenges.emplace_back(Make<ChallengeDto>());
    quest.Id = "300-1";
    quest.Goal = 5;
    quest.Progress = 5;
    auto& prize = *quest.Rewards.emplace_back(Make<Prize>());
    prize.CommodityKey = "Coins";
    prize.Quantity = 70;
    auto listed = Response::Success<ChallengesGetResponse>(quests);
    offline->DecorateCompletedResponse(
        *NetworkRequestFactory::CreateNetworkRequest(Api::ListChallenges(), nullptr), *listed);

    auto collected = answerOffline(Api::DismissChallenge("300-1")).As<ResponseOf<ChallengeDismissResponse>>();
    ASSERT_TRUE(collected);
    auto& adjustments = *collected->Data->ChallengeInventoryAdjustments.at(0)->Adjustments;
    EXPECT_EQ(adjustments.Adjustments.at(0)->Quantity, 70);
    EXPECT_FALSE(answerOffline(Api::DismissChallenge("300-1"))) << "The prize can be collected only once";
    auto left = answerOffline(Api::ListChallenges()).As<ResponseOf<ChallengesGetResponse>>();
    EXPECT_TRUE(left->Data->Challenges.empty());
}
