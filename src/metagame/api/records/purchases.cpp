#include "metagame/api/records/purchases.h"

#include "metagame/api/enums/purchases.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"

namespace Harbix {

const RecordType HarbixPurchaseRequest::record = RecordType::Of<HarbixPurchaseRequest>("HarbixPurchaseRequest", &PurchaseRequest::record, {
    {101, "ClientTransactionId", &HarbixPurchaseRequest::ClientTransactionId},
    {102, "LedgerEntryType", &HarbixPurchaseRequest::LedgerEntryType},
    {103, "ReferenceType", &HarbixPurchaseRequest::ReferenceType},
    {104, "ReferenceId", &HarbixPurchaseRequest::ReferenceId},
    {105, "TransactionData", &HarbixPurchaseRequest::TransactionData},
});

const RecordType PurchaseStateDto::record = RecordType::Of<PurchaseStateDto>("PurchaseStateDto", nullptr, {
    {1, "UserId", &PurchaseStateDto::UserId},
    {2, "ClientTransactionId", &PurchaseStateDto::ClientTransactionId},
    {3, "StorePurchaseTransactionId", &PurchaseStateDto::StorePurchaseTransactionId},
    {4, "PurchaseState", &PurchaseStateDto::PurchaseState},
    {5, "RedemptionState", &PurchaseStateDto::RedemptionState},
    {6, "TransactionState", &PurchaseStateDto::TransactionState},
});

const RecordType HarbixPurchaseResponse::record = RecordType::Of<HarbixPurchaseResponse>("HarbixPurchaseResponse", nullptr, {
    {1, "PurchaseResponse", &HarbixPurchaseResponse::PurchaseResponse},
    {2, "PurchaseState", &HarbixPurchaseResponse::PurchaseState},
});

const RecordType PurchaseInitRequest::record = RecordType::Of<PurchaseInitRequest>("PurchaseInitRequest", nullptr, {
    {1, "ClientTransactionId", &PurchaseInitRequest::ClientTransactionId},
});

const RecordType PurchaseStateUpdateRequest::record = RecordType::Of<PurchaseStateUpdateRequest>("PurchaseStateUpdateRequest", nullptr, {
    {1, "ClientTransactionId", &PurchaseStateUpdateRequest::ClientTransactionId},
});

}
