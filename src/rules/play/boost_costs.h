// What boosts cost a player. A price is looked up and checked first, and paid when the boost has done its work.
#pragma once
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// The economy's names of boosts. Both throw InvalidArgument for one that the other side does not know.
namespace BoostCommodityMapping {
BoostType GetBoostTypeFromCommodityKey(const Text& key);
Text GetCommodityKeyFromBoostType(BoostType type);
Text GetListedKey(BoostType type);  // what a listing that pays for it credits; the newer boosts, too
}

// A use without a listing takes a free one; any other takes what the listing says.
class BoostCostLogic {
public:
    explicit BoostCostLogic(DataParcels parcels) : _parcels(std::move(parcels)) {}

    bool HasBypassCost(const BoostUsageAction& use, GameModuleProcessFlags flags) const;

    using Price = ICommonStorefrontService::Lines;
    // throws CommonException when the player cannot pay it
    Price GetPrice(const BoostUsageAction& use) const;
    void Pay(const BoostUsageAction& use, const Price& price,
        const OrderedMap<Text, Value>& transactionData) const;

private:
    LedgerEntry EntryOf(const BoostUsageAction& use, OrderedMap<Text, Value> data) const;

    DataParcels _parcels;
};

// The newer boosts are counted only. Throws CommonException when none is left in this turn or in the game.
void CheckUses(const LexaroBoostsV2DataParcel& boosts, const BoostUsageAction& use);

}
