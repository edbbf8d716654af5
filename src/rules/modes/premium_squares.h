// Premium squares that appear or change during a game. Client and server draw the same ones, because they
// apply the same actions.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct PlayTilesAction;

// When a player covers a generator, new premium squares appear elsewhere. If no plain square is left,
// existing premium squares become better.
class PremiumSquareGeneratorGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void GeneratePremiumSquares(const PlayTilesAction& play, std::span<const int> coveredGenerators);
    // The indexes of ordinary squares that are free after the play, and for which `isWanted` is true.
    std::vector<int> FreeSquares(const PlayTilesAction& play, Callee<bool(const Square&)> isWanted) const;

    Ref<ClassicLexaroDataParcel> _game;
    Ref<IRandom> _random;
    Ref<PremiumSquareGeneratorDataParcel> _generators;
};

// Some premium squares change their multiplier after each turn, until a tile covers them.
class RandomPremiumSquareGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<ClassicLexaroDataParcel> _game;
    Ref<IRandom> _random;
    Ref<RandomPremiumSquareDataParcel> _randomSquares;
};

// Returns DL, DW, TL or TW, but not `exclude`.
BoardSquareMultiplier GetRandomBoardSquareMultiplier(IRandom& random, BoardSquareMultiplier exclude);

}
