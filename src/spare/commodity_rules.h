// Functions for commodities, inventories, granted rewards and purchases.
#pragma once
#include "platform/foundation/api/records/client_actions.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"
#include "platform/foundation/validation_result.h"
#include "spare/records/commodities.h"
#include "spare/records/purchases.h"

namespace Kindrel {

// The keys of the platform's own commodities. The keys of all buffs begin with Buffs.
namespace CommodityKeys {
inline constexpr const char *USD = "USD", *USP = "USP", *Coins = "Coins", *Stars = "Stars", *NoAds = "NoAds",
                            *Energy = "Energy", *FreeTournaments = "FreeTournaments",
                            *RollixBonusRolls = "BonusRoll", *TournamentTokens = "TournamentToken",
                            *DiamondRollix = "DiamondRollix", *UnknownScratcher = "UnknownScratcher",
                            *UnknownWinningScratcher = "UnkwnWinnerScratcher",
                            *EmptyScratcher = "EmptyScratcher", *Buffs = "BF.", *ClubPoints = "Club.Points",
                            *OpenPiggyBank = "PB.Open", *Key = "Key", *SecretMachine = "SecretMachine",
                            *GoalClimbObjectivePoints = "GoalClimbObjectivePoints";
inline constexpr const char* All[] = {USD, USP, Coins, Stars, NoAds, Energy, FreeTournaments,
    RollixBonusRolls, TournamentTokens, DiamondRollix, UnknownScratcher, UnknownWinningScratcher,
    EmptyScratcher, Buffs, ClubPoints, OpenPiggyBank, Key, SecretMachine, GoalClimbObjectivePoints};
}

// ---- Commodities. The argument is a Commodity, CommodityDto or BaseCommodityDto. ----

bool IsCapped(const auto& commodity) {
    return commodity.Cap.has_value();
}
bool CapCanIncrease(const auto& commodity) {
    return !commodity.CapIncreaseCommodityKey.Empty();
}
bool CanRechargeAmountIncrease(const auto& commodity) {
    return !commodity.RechargeAmountIncreaseCommodityKey.Empty();
}
bool IsRechargeable(const auto& commodity) {
    return commodity.RechargeAmount.value_or(0) != 0 &&
        commodity.RechargeTime.value_or(TimeSpan()) != TimeSpan() && commodity.Cap.value_or(0) != 0;
}
// The enumeration is given by its full name, such as "Kindrel.Common.SsoType".
bool IsMappedTo(const Commodity& commodity, const Text& enumeration, int value);

OrderedMap<Text, Text> GetCommodityToCategoryDictionary(const auto& manifest) {
    OrderedMap<Text, Text> categories;
    for (auto& [key, commodity] : manifest.AllCommodities) categories.Set(key, commodity->CategoryKey);
    return categories;
}

InventoryItemType ToInventoryItemType(CommodityItemType type);
CommodityItemType ToCommodityItemType(InventoryItemType type);

// ---- Amounts ----

Ref<CommodityCredit> CreditOf(const Commodity& commodity, const Text& categoryKey, int quantity = 0);
Text FormatName(const CommodityCredit& credit);  // with the name, such as "5 coins"
Text ToString(const CommodityCredit& credit);    // with the key, such as "5 Coins" or "2 gifts of Energy"

// ---- Inventories. Gifts that the player hasn't accepted yet don't count. ----

template <std::predicate<const BasicCommodityInfo&> Matches>
bool HasItemAndQuantity(const InventoryGetResponse& inventory, const Matches& matches, int quantity) {
    return std::ranges::any_of(
        inventory.Items, [&](auto& item) { return item->Quantity >= quantity && matches(*item); });
}
bool HasItemAndQuantity(const InventoryGetResponse& inventory, int commodityId, int quantity);
bool HasItem(const InventoryGetResponse& inventory, int commodityId);
bool HasCommodityKey(const InventoryGetResponse& inventory, const Text& key);
bool HasEnumMappedTo(const InventoryGetResponse& inventory, int value);

// ---- Granted commodities. The result is empty if the transaction doesn't tell about any. ----

std::optional<std::vector<Ref<GrantedRewardDto>>> ToGrantedRewardModels(
    const InventoryTransactionResponse& transaction);
std::optional<std::vector<Ref<GrantedLineItemAdjustmentDto>>> ToGrantedLineItemAdjustmentModels(
    const InventoryTransactionResponse& transaction);

// ---- Purchases ----

ValidationResult IsValid(const BasePurchaseCreateRequest& purchase);

// Returns the store listing that the action describes.
Ref<StoreListingSkuDto> ToStoreListing(const InternalPurchaseAction& purchase);

}
