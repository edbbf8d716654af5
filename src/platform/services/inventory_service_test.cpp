#include "platform/services/inventory_service.h"

#include <gtest/gtest.h>

#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/testing.h"
#include "platform/network/network_service.h"
#include "engine/device.h"
#include "wire/serializers.h"

using namespace Kindrel;
using Testing::TestClock;

namespace {

// Knows only the commodity "Lives". A player can have five, and gets a new one every ten minutes.
struct Commodities : ICommodityService {
    Ref<CommodityDto> GetCommodity(const Text& key) const override {
        if (key != "Lives") return nullptr;
        auto lives = Make<CommodityDto>();
        lives->Cap = 5;
        lives->RechargeAmount = 1;
        lives->RechargeTime = TimeSpan(0, 10, 0);
        return lives;
    }
    Text AutoConfigGitHash() const override { return nullptr; }
};

struct Inventories : testing::Test {
    Ref<TestClock> clock = Make<TestClock>(DateTime(2024, 5, 1));
    Ref<InventoryService> inventory;
    std::string heard;
    Connections listening;

    Inventories() {
        CommonServiceFactory::Register<ISerializer, Serializers>();
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<ICommodityService, Commodities>();
        Service<DiskBasedCache>()->Flush();
        inventory = Make<InventoryService>();
        listening += DomainEvents::RegisterDomainEventHandler<InventoryItemUpdatedEvent>([this](auto& event) {
            heard += Concat(event.InventoryItem->CommodityKey, event.PreviousQuantity,
                event.EntireInventoryUpdated ? "! " : " ");
        });
        listening += DomainEvents::RegisterDomainEventHandler<LocalInventoryItemUpdatedEvent>(
            [this](auto& event) { heard += Concat(event.OldBalance, '>', event.NewBalance, ' '); });
        listening += DomainEvents::RegisterDomainEventHandler<InventoryUpdatedEvent>(
            [this](auto&) { heard += "all "; });
    }
    ~Inventories() override { Engine::Device::SetNetwork(Engine::Reachability::LocalNetwork); }

    Ref<Inventory> Of(const char* key, int quantity, std::optional<DateTime> rechargeStart = std::nullopt) {
        auto all = Make<Inventory>();
        auto item = Make<InventoryItem>();
        item->CommodityKey = key;
        item->Quantity = quantity;
        item->RechargeStartTime = rechargeStart;
        all->InventoryItems.Set(key, item);
        return all;
    }
    std::string Heard() { return std::exchange(heard, ""); }
};

}

TEST_F(Inventories, SpendingMoreThanThePlayerOwnsFails) {
    inventory->UpdateEntireInventoryLocally(Of("Coins", 3));
    EXPECT_EQ(Heard(), "Coins0! all ");

    EXPECT_EQ(inventory->AdjustInventoryLocally("Coins", -5)->ErrorCode, 15011);
    EXPECT_EQ(inventory->AdjustInventoryLocally("Coins", 0), nullptr);
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(inventory->AdjustInventoryLocally("Coins", -3), nullptr);
    EXPECT_EQ(Heard(), "all Coins3 3>0 ");

    EXPECT_EQ(inventory->AdjustInventoryLocally("Gems", 2), nullptr);
    EXPECT_EQ(inventory->GetBalance("Gems"), 2);

    inventory->AdjustInventoryLocally("Gems", std::numeric_limits<int>::max());
    EXPECT_EQ(inventory->GetBalance("Gems"), std::numeric_limits<int>::max());

    inventory->AdjustInventoryLocally("Lives", 9);
    EXPECT_EQ(inventory->GetBalance("Lives"), 5);
}

TEST_F(Inventories, AnOlderAnswerChangesNothing) {
    DateTime early = clock->now;
    clock->now = early.AddSeconds(1);
    inventory->UpdateEntireInventoryLocally(Of("Coins", 3));
    inventory->UpdateEntireInventoryLocally(Of("Coins", 9), early);
    EXPECT_EQ(inventory->GetBalance("Coins"), 3);

    inventory->UpdateEntireInventoryLocally(Of("Coins", 9), early, /*forceUpdate=*/true);
    EXPECT_EQ(inventory->GetBalance("Coins"), 9);
}

TEST_F(Inventories, LivesRechargeWhileThePlayerIsOffline) {
    clock->Update();
    DateTime start = clock->now.AddMinutes(-35);
    auto lives = [&](int quantity) {
        inventory->UpdateEntireInventoryLocally(
            Of("Lives", quantity, start), /*requestTime=*/std::nullopt, /*forceUpdate=*/true);
        clock->now = clock->now.AddSeconds(1.5);
        clock->Update();
        return inventory->GetBalance("Lives");
    };

    EXPECT_EQ(lives(2), 2);  // while the client is online, only the server adds lives
    Engine::Device::SetNetwork(Engine::Reachability::None);
    EXPECT_EQ(lives(2), 5);
    EXPECT_EQ(inventory->Inventory()->InventoryItems.At("Lives")->RechargeStartTime, start.AddMinutes(30));
    EXPECT_EQ(lives(3), 5);
    EXPECT_EQ(lives(1), 4);

    inventory->AdjustInventoryLocally("Lives", 1);
    inventory->AdjustInventoryLocally("Lives", -1);  // the ten minutes for the next one begin now
    EXPECT_EQ(inventory->Inventory()->InventoryItems.At("Lives")->RechargeStartTime, clock->now);
}
