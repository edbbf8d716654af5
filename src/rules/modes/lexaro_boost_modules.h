// The modules that handle the boosts of the classic game.
#pragma once
#include "rules/modes/rack_boosts.h"
#include "rules/modes/word_boosts.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

// Whether the player may pay for another use of a boost in this turn. Free uses have no limit and don't
// count.
bool HasPaidUseLeft(
    const GameRulesDataParcel& game, const BoostsDataParcel& boosts, int userId, BoostType type);

// Boosts that players pay for one by one, some of them only a few times per turn. Before the first turn,
// players may also exchange their rack for a second one.
class LexaroBoostModule : public BaseBoostModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    bool ApplyBoost(const Ref<ActionBase>& boost);  // returns whether the boost had an effect

    std::optional<WordBoosts> _wordBoosts;
    std::optional<RackBoosts> _rackBoosts;
};

// The newer boosts. Games that AddBoosts has prepared (new_game.h) don't have them. The server decides how
// often a player can use them. This module handles only those that swap tiles or make blanks.
class LexaroBoostsV2Module : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<ClassicLexaroDataParcel> _game;
    Ref<LexaroBoostsV2DataParcel> _boosts;
    std::optional<RackBoosts> _rackBoosts;
};

}
