// A series of prepared boards for one player: a play on each, and the scores add up.
#pragma once
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

// Stands behind the classic rules.
class GauntletModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException when a board is needed and none is left.
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    const GauntletBoard& NextBoard();
    const GauntletBoard& NextExtraBoard();
    void Deal(const GauntletBoard& board);
    int* SwapLimit(int userId);  // null for a player without one

    Ref<GauntletDataParcel> _gauntlet;
    Ref<ClassicLexaroDataParcel> _game;
    Ref<BoostsDataParcel> _boosts;  // null in a game without them
};

}
