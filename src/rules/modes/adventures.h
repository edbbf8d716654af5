// Levels for one player on a prepared board. Racks are drawn until they come near what the level wants of them, and letters
// that were played come back to the bag after some turns.
#pragma once
#include "rules/board/move.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct PlayTilesAction;

// Stands behind the classic rules, which leave the racks to it where DelegateRackRefill is set.
class AdventuresGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void ReturnExpiredQuarantineTiles();
    void PutTilesToQuarantine(const PlayTilesAction& play);
    // The letters that a player gets.
    std::vector<Text> Refill(int userId, bool inTurn);
    std::vector<Text> Reshuffle(int userId);
    void FindRacks(bool inTurn);
    std::vector<Move> Moves(const LexaroPlayerStateDataParcel& player, DawgType words) const;

    Ref<AdventureDataParcel> _adventure;
    Ref<ClassicLexaroDataParcel> _game;
    Ref<::Lexaro::DictionaryManager> _dictionary;
    Ref<IRandom> _random;
};

// How far the moves of a rack are from what a level wants; the less the better.
int GetRackDistance(const AdventuresRackTypeConfig& wanted, std::span<const Move> moves);

// Each run through an adventure asks for more. Absent parts of the configuration change nothing.
int CalculateRunTargetScore(
    const Ref<AdventuresRunDifficultyConfig>& config, int baseScoreGoal, int currentRun);
int CalculateRunTurnsLimit(const Ref<AdventuresRunDifficultyConfig>& config, int baseTurns, int currentRun);

}
