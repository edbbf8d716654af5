// What can be asked of commodities, of what is owned of them and of what somebody was given.
#pragma once
#include "platform/foundation/api/records/client_actions.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/store.h"
#include "platform/foundation/validation_result.h"
#include "spare/records/commodities.h"
#include "spare/records/purchases.h"

namespace Kindrel {

// Those that the platform itself knows.
namespace CommodityKeys {
inline constexpr const char *USD = "USD", *USP = "USP", *Coins = "Coins", *Stars = "Stars", *NoAds = "NoAds",
                            *Energy = "Energy", *FreeTournaments = "FreeTournaments",
                            *RollixBonusRolls = "BonusRoll", *TournamentTokens = "TournamentToken",
                            *DiamondRollix = "DiamondRollix", *UnknownScratcher = "UnknownScratcher",
                            *UnknownWinningScratcher = "UnkwnWinnerScratcher",
                            *EmptyScratcher = "EmptyScratcher",
                            *Buffs = "BF.",  // how each buff's begins
                                *ClubPoints = "Club.Points", *OpenPiggyBank = "PB.Open", *Key = "Key",
                            *SecretMachine = "SecretMachine",
                            *GoalClimbObjectivePoints = "GoalClimbObjectivePoints";
inline constexpr const char* All[] = {USD, USP, Coins, Stars, NoAds, Energy, FreeTournaments,
    RollixBonusRolls, TournamentTokens, DiamondRollix, UnknownScratcher, UnknownWinningScratcher,
    EmptyScratcher, Buffs, ClubPoints, OpenPiggyBank, Key, SecretMachine, GoalClimbObjectivePoints};
}

// ---- Of a Commodity, CommodityDto or BaseCommodityDto ----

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
bool IsMappedTo(const Commodity& commodity, const Text& enumeration, int value);  // "Kindrel.Common.SsoType"

OrderedMap<Text, Text> GetCommodityToCategoryDictionary(const auto& manifest) {
    OrderedMap<Text, Text> categories;
    for (auto& [key, commodity] : manifest.AllCommodities) categories.Set(key, commodity->CategoryKey);
    return categories;
}

InventoryItemType ToInventoryItemType(CommodityItemType type);
CommodityItemType ToCommodityItemType(InventoryItemType type);

// ---- Amounts ----

Ref<CommodityCredit> CreditOf(const Commodity& commodity, const Text& categoryKey, int quantity = 0);
Text FormatName(const CommodityCredit& credit);  // "5 coins"
Text ToString(const CommodityCredit& credit);  // "5 Coins", "2 gifts of Energy"

// ---- What is owned: gifts that wait don't count ----

template <std::predicate<const BasicCommodityInfo&> Matches>
bool HasItemAndQuantity(const InventoryGetResponse& inventory, const Matches& matches, int quantity) {
    return std::ranges::any_of(
        inventory.Items, [&](auto& item) { return item->Quantity >= quantity && matches(*item); });
}
bool HasItemAndQuantity(const InventoryGetResponse& inventory, int commodityId, int quantity);
bool HasItem(const InventoryGetResponse& inventory, int commodityId);
bool HasCommodityKey(const InventoryGetResponse& inventory, const Text& key);
bool HasEnumMappedTo(const InventoryGetResponse& inventory, int value);

// ---- What somebody was given; none when nothing says so ----

std::optional<std::vector<Ref<GrantedRewardDto>>> ToGrantedRewardModels(
    const InventoryTransactionResponse& transaction);
std::optional<std::vector<Ref<GrantedLineItemAdjustmentDto>>> ToGrantedLineItemAdjustmentModels(
    const InventoryTransactionResponse& transaction);

// ---- Purchases ----

ValidationResult IsValid(const BasePurchaseCreateRequest& purchase);

// The listing that it stands for.
Ref<StoreListingSkuDto> ToStoreListing(const InternalPurchaseAction& purchase);

}
