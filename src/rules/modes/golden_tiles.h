// Golden squares: whoever covers one has a letter gilded that is drawn afterwards. It counts more when it is played.
#pragma once
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ClassicLexaroDataParcel;
struct GoldenTile;
struct PlayTilesAction;

// Stands behind the module that refills racks.
class GoldenTileGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException for golden tiles that the player does not have, or does not use now.
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    std::vector<Ref<GoldenTile>> LeftAfter(const Ref<ActionBase>& action) const;  // of the player's
    void Award(const PlayTilesAction& play);
    void Follow(int userId, std::span<const Text> newLetters);

    Ref<GoldenTileDataParcel> _golden;
    Ref<ClassicLexaroDataParcel> _classic;
    Ref<GameHeaderDataParcel> _header;
    Ref<IRandom> _random;
};

}
