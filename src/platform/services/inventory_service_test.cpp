#include "platform/services/inventory_service.h"

#include <gtest/gtest.h>

#include "platform/foundation/api/records/commodities.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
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
    using Events = std::vector<std::string>;

    Ref<TestClock> clock = Make<TestClock>(DateTime(2024, 5, 1));
    Ref<InventoryService> inventory;
    Events events;
    Connections connections;

    Inventories() {
        CommonServiceFactory::Register<ISerializer, Serializers>();
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<ICommodityService, Commodities>();
        Service<DiskBasedCache>()->Flush();
        inventory = Make<InventoryService>();
        connections +=
            DomainEvents::RegisterDomainEventHandler<InventoryItemUpdatedEvent>([this](auto& event) {
                const char* source = event.EntireInventoryUpdated ? "server: " : "";
                events.push_back(
                    Concat(source, event.InventoryItem->CommodityKey, " was ", event.PreviousQuantity));
            });
        connections += DomainEvents::RegisterDomainEventHandler<LocalInventoryItemUpdatedEvent>(
            [this](auto& event) { events.push_back(Concat(event.OldBalance, " -> ", event.NewBalance)); });
        connections += DomainEvents::RegisterDomainEventHandler<InventoryUpdatedEvent>(
            [this](auto&) { events.push_back("inventory"); });
    }
    ~Inventories() override { Engine::Device::SetNetwork(Engine::Reachability::LocalNetwork); }

    Ref<Inventory> InventoryWith(
        const char* key, int quantity, std::optional<DateTime> rechargeStart = std::nullopt) {
        auto newInventory = Make<Inventory>();
        auto item = Make<InventoryItem>();
        item->CommodityKey = key;
        item->Quantity = quantity;
        item->RechargeStartTime = rechargeStart;
        newInventory->InventoryItems.Set(key, item);
        return newInventory;
    }
    Events ConsumeEvents() { return std::exchange(events, {}); }
};

}

TEST_F(Inventories, SpendingMoreThanThePlayerOwnsFails) {
    inventory->UpdateEntireInventoryLocally(InventoryWith("Coins", 3));
    EXPECT_EQ(ConsumeEvents(), (Events{"server: Coins was 0", "inventory"}));

    EXPECT_TRUE(Errors::Economy::InsufficientFunds.Is(inventory->AdjustInventoryLocally("Coins", -5)));
    EXPECT_EQ(inventory->AdjustInventoryLocally("Coins", 0), nullptr);
    EXPECT_EQ(ConsumeEvents(), Events{});
    EXPECT_EQ(inventory->AdjustInventoryLocally("Coins", -3), nullptr);
    EXPECT_EQ(ConsumeEvents(), (Events{"inventory", "Coins was 3", "3 -> 0"}));

    EXPECT_EQ(inventory->AdjustInventoryLocally("Gems", 2), nullptr);
    EXPECT_EQ(inventory->GetBalance("Gems"), 2);

    // A balance stops at the largest int, or at the commodity's cap.
    inventory->AdjustInventoryLocally("Gems", std::numeric_limits<int>::max());
    EXPECT_EQ(inventory->GetBalance("Gems"), std::numeric_limits<int>::max());
    inventory->AdjustInventoryLocally("Lives", 9);
    EXPECT_EQ(inventory->GetBalance("Lives"), 5);
}

TEST_F(Inventories, AnOlderAnswerChangesNothing) {
    DateTime early = clock->now;
    clock->now = early.AddSeconds(1);
    inventory->UpdateEntireInventoryLocally(InventoryWith("Coins", 3));
    inventory->UpdateEntireInventoryLocally(InventoryWith("Coins", 9), early);
    EXPECT_EQ(inventory->GetBalance("Coins"), 3);

    inventory->UpdateEntireInventoryLocally(InventoryWith("Coins", 9), early, /*forceUpdate=*/true);
    EXPECT_EQ(inventory->GetBalance("Coins"), 9);
}

TEST_F(Inventories, LivesRechargeWhileThePlayerIsOffline) {
    clock->Update();
    DateTime rechargeStart = clock->now.AddMinutes(-35);
    // The server sends this many lives, which have been recharging for 35 minutes. That is enough for three
    // more. Returns how many the player has a moment later.
    auto livesAfterUpdate = [&](int quantity) {
        inventory->UpdateEntireInventoryLocally(InventoryWith("Lives", quantity, rechargeStart),
            /*requestTime=*/std::nullopt, /*forceUpdate=*/true);
        clock->now = clock->now.AddSeconds(1.5);
        clock->Update();
        return inventory->GetBalance("Lives");
    };

    EXPECT_EQ(livesAfterUpdate(2), 2);  // while the client is online, only the server adds lives
    Engine::Device::SetNetwork(Engine::Reachability::None);
    EXPECT_EQ(livesAfterUpdate(2), 5);
    EXPECT_EQ(
        inventory->Inventory()->InventoryItems.At("Lives")->RechargeStartTime, rechargeStart.AddMinutes(30));
    EXPECT_EQ(livesAfterUpdate(3), 5);
    EXPECT_EQ(livesAfterUpdate(1), 4);

    inventory->AdjustInventoryLocally("Lives", 1);
    inventory->AdjustInventoryLocally("Lives", -1);  // the ten minutes for the next one begin now
    EXPECT_EQ(inventory->Inventory()->InventoryItems.At("Lives")->RechargeStartTime, clock->now);
}
