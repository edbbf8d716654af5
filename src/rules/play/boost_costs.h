// Works out what boosts cost, and charges players for them. The price is looked up and checked before the
// boost is applied, and paid afterwards.
#pragma once
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// Translates between boosts and their commodity keys in the economy. The first two functions throw
// InvalidArgument if there is no counterpart.
namespace BoostCommodityMapping {
BoostType GetBoostTypeFromCommodityKey(const Text& key);
Text GetCommodityKeyFromBoostType(BoostType type);
// The commodity that a store listing grants when it sells this boost. Also knows the V2 boosts.
Text GetListedKey(BoostType type);
}

// The cost of using a boost. If the action names no store listing, it takes one of the player's free uses.
// Otherwise the player pays the listing's price.
class BoostCostLogic {
public:
    explicit BoostCostLogic(DataParcels parcels) : _parcels(std::move(parcels)) {}

    // Whether the use costs nothing at all, because the boost is free in this game or the action is replayed.
    bool HasBypassCost(const BoostUsageAction& use, GameModuleProcessFlags flags) const;

    using Price = ICommonStorefrontService::LineItems;
    // Also counts the advert that the player has watched for the boost. Throws CommonException if the player
    // can't pay the price.
    Price PreparePayment(const BoostUsageAction& use);
    void Pay(const BoostUsageAction& use, const Price& price, const OrderedMap<Text, Value>& transactionData);

private:
    LedgerEntry MakeLedgerEntry(const BoostUsageAction& use, OrderedMap<Text, Value> data) const;

    DataParcels _parcels;
};

// The boosts of LexaroBoostsV2DataParcel have no price here, only a limited number of uses. Throws
// CommonException if the player has none left in this turn or in this game.
void CheckUsesLeft(const LexaroBoostsV2DataParcel& boosts, const BoostUsageAction& use);

}
