// Golden squares and golden tiles. When a player covers a golden square, one of the letters drawn after the
// play becomes golden. A golden tile scores more when it is played.
#pragma once
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ClassicLexaroDataParcel;
struct GoldenTile;
struct PlayTilesAction;

// Must come after the module that refills the racks, because it makes some of the new letters golden.
class GoldenTileGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException if an action names golden tiles that the player doesn't have or doesn't use.
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    // Returns the player's golden tiles that the action doesn't use.
    std::vector<Ref<GoldenTile>> GoldenTilesLeftAfter(const Ref<ActionBase>& action) const;
    void AwardGoldenTiles(const PlayTilesAction& play);
    // After a reshuffle, the player's golden tiles have new letters.
    void UpdateLetters(int userId, std::span<const Text> newLetters);

    Ref<GoldenTileDataParcel> _goldenTiles;
    Ref<ClassicLexaroDataParcel> _game;
    Ref<GameHeaderDataParcel> _header;
    Ref<IRandom> _random;
};

}
