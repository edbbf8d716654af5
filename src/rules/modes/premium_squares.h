// Premium squares that come and change while a game runs. Everybody who applies the same actions draws the same ones.
#pragma once
#include "rules/board/api/records/board_layout.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct PlayTilesAction;

// Whoever covers one of certain squares makes new premium squares elsewhere, or better ones when no plain square is left.
class PremiumSquareGeneratorGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void Generate(const PlayTilesAction& play, std::span<const int> covered);
    // Squares that stay free, of the kind that `isWanted` says.
    std::vector<int> FreeSquares(const PlayTilesAction& play, Callee<bool(const Square&)> isWanted) const;

    Ref<ClassicLexaroDataParcel> _classic;
    Ref<IRandom> _random;
    Ref<PremiumSquareGeneratorDataParcel> _generators;
};

// Some squares multiply something else after each turn, until a tile lies on them.
class RandomPremiumSquareGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<ClassicLexaroDataParcel> _classic;
    Ref<IRandom> _random;
    Ref<RandomPremiumSquareDataParcel> _randomSquares;
};

// One of the four kinds, but not `exclude`.
BoardSquareMultiplier GetRandomBoardSquareMultiplier(IRandom& random, BoardSquareMultiplier exclude);

}
