/*
 * Covers the parts of a purchase that don't depend on how the service is implemented: making a
 * refused transaction, judging and reading a finished one, passing it to the callbacks, and
 * picking one offer from a storefront.
 */
#include "metagame/api/purchase_service.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"

namespace Lexaro {

Ref<PurchaseTransaction> PurchaseTransaction::MakeRefused(
    Ref<PurchaseItemModel> item, ::Harbix::PurchaseState state) {
    auto transaction = Make<PurchaseTransaction>();
    transaction->ItemModel = std::move(item);
    // The redemption state isn't given, so it falls back to its default.
    transaction->UpdateStates(TransactionState::RESOLVED, state);
    return transaction;
}

bool PurchaseTransaction::IsSuccesfulPurchase() const {
    // Payment alone isn't enough; the delivery must have been redeemed or acknowledged, too.
    return TransactionState == TransactionState::RESOLVED && PurchaseState == PurchaseState::CHARGED &&
        (RedemptionState == RedemptionState::REDEEMED || RedemptionState == RedemptionState::ACKNOWLEDGED);
}

std::vector<Text> PurchaseTransaction::GetPrizeBoxHashes(const Text& commodityKey) const {
    auto transaction = PurchaseResponse ? PurchaseResponse->TransactionResponse : nullptr;
    if (!transaction || !transaction->Adjustments) return {};
    return transaction->Adjustments->CommodityInstanceIds.Get(commodityKey);
}

void LexaroPurchaseModel::LaunchTransaction(const Ref<PurchaseTransaction>& transaction) const {
    // Loops over a copy, so a callback can add another one without breaking the loop. The new one
    // isn't called this time.
    for (auto& callback : std::vector(_callbacks)) {
        if (callback) callback(transaction);
    }
}

void ILexaroPurchaseService::GetSingleProduct(
    const Text& storefront, Text listingId, Answer<Ref<PurchaseItemModel>> callback) {
    GetProducts(storefront,
        [listingId = std::move(listingId), callback = std::move(callback)](const Products& products) {
            auto found =
                std::ranges::find(products, listingId, [](auto& product) { return product->ListingId; });
            // Also null if the offers couldn't be loaded, because the list is empty then.
            callback(found == products.end() ? nullptr : *found);
        });
}

}
