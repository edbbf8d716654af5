/*
 * Requests to read or change the player's inventory are queued here, and their answers arrive
 * later in callbacks. An inventory in an answer is rebuilt as local records, reduced by the
 * pending deductions and handed to the inventory service with the time at which its request was
 * made. The changes of one call form a chain: the handler of each answer sends the next change, so
 * no two of them are under way at once.
 */
#include "spare/server_inventory.h"

#include "base/guid.h"
#include "metagame/api/records/economy_routes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/inventory_service.h"
#include "platform/services/user_service.h"
#include "spare/commodity_deductions.h"
#include "spare/ledger_entries.h"

namespace Kindrel::ServerInventory {

static void UpdateInventory(const InventoryResponse& response, DateTime requestTime) {
    auto inventory = Make<Inventory>();
    for (auto& [key, line] : response.OwnedItems) {
        auto item = Make<InventoryItem>();
        inventory->InventoryItems[key] = item;
        item->CommodityKey = key;
        item->Quantity = line->Count;
        item->ModifiedDate = line->Modified;
        item->RechargeStartTime = line->RechargeDate;
    }
    // Deducting has to come before the handover, or the balance would include what games have
    // already used: 100 owned with 10 pending must arrive as 90.
    CommodityDeductions().Deduct(*inventory);
    Service<InventoryService>()->UpdateEntireInventoryLocally(inventory, requestTime);
}

void Refresh(Answer<Ref<Error>> onComplete) {
    auto onAnswer = [requestTime = Clock::Instance()->ServerTime(), onComplete = std::move(onComplete)](
                        const Ref<ResponseOf<InventoryResponse>>& answer) {
        if (answer->Data) UpdateInventory(*answer->Data, requestTime);
        onComplete(answer->Error);
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::GetInventory(), std::move(onAnswer)));
}

static Ref<CommodityCreditRequest> ToRequest(const Text& commodityKey, int quantity) {
    auto request = Make<CommodityCreditRequest>();
    request->UserId = Service<UserService>()->User->Id;
    request->CommodityKey = commodityKey;
    request->Quantity = quantity;
    request->LedgerEntryType = LedgerEntryTypes::Unknown;
    request->ReferenceType = ReferenceType::Game;
    request->ItemType = InventoryItemType::Own;
    request->TransactionId = Guid::New().Digits();
    // Adjust drops zero quantities first, so the sign alone decides: 2 is a bonus and -5 is a use.
    request->Memo = quantity > 0 ? "In game bonus" : "In game use";
    return request;
}

void Adjust(std::vector<std::pair<Text, int>> changes, Answer<Ref<Error>> onComplete) {
    std::erase_if(changes, [](auto& change) { return change.second == 0; });
    // This also ends the chain once the last change has succeeded. If all quantities were zero,
    // success is reported at once and nothing is sent.
    if (changes.empty()) return onComplete(nullptr);
    const auto request = ToRequest(changes.front().first, changes.front().second);
    changes.erase(changes.begin());
    // The time is taken anew for each link of the chain. The lambda is mutable because it moves
    // its captured list and callback on to the next call.
    auto onAnswer = [changes, requestTime = Clock::Instance()->ServerTime(),
                        onComplete = std::move(onComplete)](
                        const Ref<ResponseOf<InventoryTransactionResponse>>& answer) mutable {
        // Data is used before success is checked, so a failed answer that still carries an
        // inventory updates this device too.
        if (answer->Data) {
            if (answer->Data->Inventory) UpdateInventory(*answer->Data->Inventory, requestTime);
            InventoryTransactionEvent event;
            if (answer->Data->Adjustments) event.Adjustments = answer->Data->Adjustments->Adjustments;
            event.ExtraData = answer->Data->ExtraData;
            DomainEvents::Raise(event);
        }
        if (!answer->IsSuccess) return onComplete(answer->Error);
        Adjust(std::move(changes), std::move(onComplete));
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::AdjustInventory(request), std::move(onAnswer)));
}

}
