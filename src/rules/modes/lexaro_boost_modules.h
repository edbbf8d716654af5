// The boosts of the classic game.
#pragma once
#include "rules/modes/rack_boosts.h"
#include "rules/modes/word_boosts.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

// A turn allows only so many. Free uses are not limited, nor do they count.
bool HasPaidUseLeft(
    const GameRulesDataParcel& game, const BoostsDataParcel& boosts, int userId, BoostType type);

// Bought one by one, some by turn at most; and before the first turn a second rack to choose.
class LexaroBoostModule : public BaseBoostModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    bool Apply(const Ref<ActionBase>& boost) const;  // whether it had an effect

    std::optional<WordBoosts> _words;
    std::optional<RackBoosts> _racks;
};

// Counted by the server, for exchanges and blanks only.
class LexaroBoostsV2Module : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<ClassicLexaroDataParcel> _game;
    Ref<LexaroBoostsV2DataParcel> _boosts;
    std::optional<RackBoosts> _racks;
};

}
