/*
 * Converts commodity data from one record type to another, and answers questions about inventories
 * and purchases. The functions keep no state: they read their arguments and return a new record or
 * a result. The inventory questions all end in the HasItemAndQuantity template of the header, with
 * different predicates. Both lists of granted goods come from one template, EachGranted, so a
 * field added there reaches both.
 */
#include "spare/commodity_rules.h"

#include "base/strings.h"
#include "spare/records/commodities.h"
#include "spare/records/purchases.h"

namespace Kindrel {

bool IsMappedTo(const Commodity& commodity, const Text& enumeration, int value) {
    return commodity.MappedType == enumeration && commodity.MappedValue == value;
}

// The switch has no default, so a compiler can warn when an enumerator lacks a case. The throw is
// for numbers that are no enumerator at all. ToCommodityItemType is the inverse, so a new type
// needs a case in both.
InventoryItemType ToInventoryItemType(CommodityItemType type) {
    switch (type) {
        case CommodityItemType::Inventory: return InventoryItemType::Own;
        case CommodityItemType::Giftable: return InventoryItemType::Giftable;
    }
    throw NotImplemented("No such type of item");
}
CommodityItemType ToCommodityItemType(InventoryItemType type) {
    switch (type) {
        case InventoryItemType::Own: return CommodityItemType::Inventory;
        case InventoryItemType::Giftable: return CommodityItemType::Giftable;
    }
    throw NotImplemented("No such type of item");
}

// ---- Amounts ----

Ref<CommodityCredit> CreditOf(const Commodity& commodity, const Text& categoryKey, int quantity) {
    // ItemType isn't set here and keeps the record's default. ToString reads it to tell gifts
    // apart.
    auto credit = Make<CommodityCredit>();
    credit->CommodityId = commodity.Id;
    credit->MappedValue = commodity.MappedValue;
    credit->MappedType = commodity.MappedType;
    credit->CommodityKey = commodity.Key;
    credit->CommodityCategoryId = commodity.CategoryId;
    credit->CategoryKey = categoryKey;
    credit->Name = commodity.Name;
    credit->PluralName = commodity.PluralName;
    credit->Quantity = quantity;
    return credit;
}

Text FormatName(const CommodityCredit& credit) {
    // Any quantity but 1 takes the plural, so 0 gives "0 coins". If the plural name is empty, the
    // singular stands in.
    return Concat(
        credit.Quantity, ' ', credit.Quantity == 1 ? credit.Name : credit.PluralName.OrIfEmpty(credit.Name));
}
Text ToString(const CommodityCredit& credit) {
    return Concat(credit.Quantity, credit.ItemType == CommodityItemType::Giftable ? " gifts of " : " ",
        credit.CommodityKey);
}

// ---- Inventories ----

bool HasItemAndQuantity(const InventoryGetResponse& inventory, int commodityId, int quantity) {
    // One entry has to hold the whole quantity, because entries aren't added up: two entries of 3
    // don't satisfy a quantity of 5.
    return HasItemAndQuantity(
        inventory, [&](auto& item) { return item.CommodityId == commodityId; }, quantity);
}
bool HasItem(const InventoryGetResponse& inventory, int commodityId) {
    return HasItemAndQuantity(inventory, commodityId, 1);
}
bool HasCommodityKey(const InventoryGetResponse& inventory, const Text& key) {
    return HasItemAndQuantity(inventory, [&](auto& item) { return item.CommodityKey == key; }, 1);
}
bool HasEnumMappedTo(const InventoryGetResponse& inventory, int value) {
    return HasItemAndQuantity(inventory, [&](auto& item) { return item.CommodityMappedValue == value; }, 1);
}

// ---- Granted commodities ----

template <class Granted>
static std::optional<std::vector<Ref<Granted>>> EachGranted(const InventoryTransactionResponse& transaction) {
    // No adjustments at all gives nullopt, while an adjustment record without lines gives an empty
    // list.
    if (!transaction.Adjustments) return std::nullopt;
    std::vector<Ref<Granted>> all;
    for (auto& line : transaction.Adjustments->Adjustments) {
        auto& granted = *all.emplace_back(Make<Granted>());
        granted.CommodityKey = line->CommodityKey;
        granted.Quantity = line->Quantity;
        granted.Metadata = line->Metadata;
        if constexpr (requires { granted.Tags; }) granted.Tags = line->Tags;
        // The instance ids are stored by key for the whole transaction, not by line. Two lines
        // with the same key therefore both get the full list for it.
        granted.CommodityInstanceIds = transaction.Adjustments->CommodityInstanceIds.Get(line->CommodityKey);
    }
    return all;
}

std::optional<std::vector<Ref<GrantedRewardDto>>> ToGrantedRewardModels(
    const InventoryTransactionResponse& transaction) {
    return EachGranted<GrantedRewardDto>(transaction);
}
std::optional<std::vector<Ref<GrantedLineItemAdjustmentDto>>> ToGrantedLineItemAdjustmentModels(
    const InventoryTransactionResponse& transaction) {
    return EachGranted<GrantedLineItemAdjustmentDto>(transaction);
}

// ---- Purchases ----

ValidationResult IsValid(const BasePurchaseCreateRequest& purchase) {
    ValidationResult result;
    // Purchases from other stores pass without a check here. For this one, both fields are tested
    // before returning, so a request that lacks both gets two errors.
    if (purchase.Store != PlatformStore::GoogleCheckout) return result;
    if (purchase.StoreReceiptData.Empty()) result.AddError("StoreReceiptData is required");
    if (purchase.StoreReceiptSignature.Empty()) result.AddError("StoreReceiptSignature is required");
    return result;
}

Ref<StoreListingSkuDto> ToStoreListing(const InternalPurchaseAction& purchase) {
    auto listing = Make<StoreListingSkuDto>();
    listing->Name = purchase.StoreListingName;
    listing->IapSku = purchase.IapSku;
    listing->PurchaseLimitPerCustomer = purchase.PurchaseLimitPerCustomer;
    listing->PurchaseLimitReset = purchase.PurchaseLimitReset;
    listing->PurchaseLimitResetFixed = purchase.PurchaseLimitResetFixed;
    listing->Debit = purchase.Debits;
    listing->Credit = purchase.Credits;
    listing->ExtraCredit = purchase.ExtraCredits;
    return listing;
}

}
