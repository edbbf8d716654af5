// What all modules with boosts have in common: what came with a purchase becomes a free use, and who uses a boost pays.
#pragma once
#include "rules/play/boost_costs.h"

namespace Lexaro {

bool ChangesRack(BoostType type);
// since the last turn, or a boost that changed the rack
int CountUsesOnRack(const GameRulesDataParcel& game, BoostType type);

class BaseBoostModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

protected:
    // Boosts that were bought before the game; the first player has them.
    void ResolvePreGameBoosts();
    // Charges and counts the use, unless `apply` says that it had no effect. Nobody pays for what throws.
    void Use(const BoostUsageAction& use, GameModuleProcessFlags flags, Callee<bool()> apply);

    Ref<GameRulesDataParcel> Rules;
    Ref<BoostsDataParcel> Boosts;  // null in a game without them

private:
    std::optional<BoostCostLogic> _costs;
};

}
