// The base class of all modules with boosts. It charges players for the boosts that they use, and turns
// boosts that came with another purchase into free uses.
#pragma once
#include "rules/play/boost_costs.h"

namespace Lexaro {

bool ChangesRack(BoostType type);
// Counts the uses of a boost since the last turn, or since the last boost that changed the rack.
int CountUsesOnRack(const GameRulesDataParcel& game, BoostType type);

class BaseBoostModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

protected:
    // Turns the boosts that were bought before the game into free uses for the first player. Derived classes
    // call this at the start of the game.
    void ResolvePreGameBoosts();
    // Calls `apply`, which returns whether the boost had an effect. If it had one, the player is charged
    // and the use is counted. If `apply` throws, the player pays nothing.
    void UseBoost(const BoostUsageAction& use, GameModuleProcessFlags flags, Callee<bool()> apply);

    Ref<GameRulesDataParcel> Rules;
    Ref<BoostsDataParcel> Boosts;  // null if the game has no boosts

private:
    std::optional<BoostCostLogic> _costs;
};

}
