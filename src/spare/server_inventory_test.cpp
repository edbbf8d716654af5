/*
 * One chain of inventory changes runs against a pretend server, from the call to the final
 * callback. The test then checks the local balance, the number of requests and the content of the
 * first one.
 */
#include "spare/server_inventory.h"

#include <gtest/gtest.h>

#include "platform/foundation/clock.h"
#include "platform/network/testing.h"
#include "platform/services/inventory_service.h"
#include "platform/services/user_service.h"
#include "spare/commodity_deductions.h"

using namespace Kindrel;
using Testing::PretendServer;

TEST(ServerInventory, SendsOnlyChangesAndSubtractsPendingDeductions) {
    PretendServer server;
    CommonServiceFactory::Register<IClock, Clock>();
    Service<DiskBasedCache>()->Flush();
    Service<UserService>()->User = Make<DeviceUserDto>();
    Service<UserService>()->User->Id = 7;
    auto transaction = Make<InventoryTransactionResponse>();
    transaction->Inventory = Make<InventoryResponse>();
    transaction->Inventory->OwnedItems["Gems"] = Make<UserInventoryLineItemDto>();
    transaction->Inventory->OwnedItems["Gems"]->Count = 100;
    server.Answer("inventory/adjust", Response::Success<InventoryTransactionResponse>(transaction));
    CommodityDeductions deductions;
    deductions.Add("a game", "Gems", 10);

    // The optional tells "not answered yet" from "answered without an error", since success is
    // reported as a null error.
    std::optional<Ref<Error>> answer;
    ServerInventory::Adjust(
        {{"Coins", 0}, {"Gems", -5}, {"Stars", 2}}, [&](const Ref<Error>& error) { answer = error; });
    PretendServer::RunUntil([&] { return answer.has_value(); });
    EXPECT_FALSE(*answer);
    // The balance is the server's 100 minus the pending 10. The -5 isn't subtracted locally,
    // because the answer is taken as the new total.
    EXPECT_EQ(Service<InventoryService>()->GetBalance("Gems"), 90);

    const auto calls = server.Calls();
    // Coins has the quantity 0 and is never sent, which leaves Gems and Stars. The check is an
    // ASSERT because calls[0] is read next.
    ASSERT_EQ(calls.size(), 2u);
    const auto request = Service<ISerializer>()->Deserialize<CommodityCreditRequest>(calls[0].body);
    EXPECT_EQ(Concat(request->UserId, ' ', request->CommodityKey, ' ', request->Quantity, ' ',
                  request->LedgerEntryType->InternalValue, ' ', request->ReferenceType->InternalValue, ' ',
                  request->Memo),
        "7 Gems -5 Unknown Game In game use");
    EXPECT_EQ(request->TransactionId.Size(), 32u);
    // The deduction reached an object that UpdateInventory made for itself, so it outlives a
    // single object and has to be removed here.
    deductions.Remove("a game");
}
