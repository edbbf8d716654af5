/*
 * Gives the fields of the purchase records their numbers.
 */
#include "metagame/api/records/purchases.h"

#include "metagame/api/enums/purchases.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"

namespace Harbix {

// Starts at 101 because the type extends PurchaseRequest. A number belongs to its record, not to
// the field's name: ClientTransactionId is 101 here, 2 in PurchaseStateDto and 1 in the last two.
RECORD(HarbixPurchaseRequest, ClientTransactionId = 101, LedgerEntryType = 102, ReferenceType = 103, ReferenceId = 104,
    TransactionData = 105);
RECORD(PurchaseStateDto, UserId = 1, ClientTransactionId = 2, StorePurchaseTransactionId = 3, PurchaseState = 4,
    RedemptionState = 5, TransactionState = 6);
RECORD(HarbixPurchaseResponse, PurchaseResponse = 1, PurchaseState = 2);
RECORD(PurchaseInitRequest, ClientTransactionId = 1);
RECORD(PurchaseStateUpdateRequest, ClientTransactionId = 1);

}
