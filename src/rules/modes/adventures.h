// The rules of adventures, in which one player plays on a designed board. Racks are dealt several times, to
// find one that suits the level. Letters return to the bag some turns after they were played.
#pragma once
#include "rules/board/move.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct PlayTilesAction;

// Runs after the module for the classic rules. If DelegateRackRefill is set, that module leaves the racks to
// this one.
class AdventuresGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void ReturnExpiredQuarantineTiles();
    void PutTilesToQuarantine(const PlayTilesAction& play);
    // These two return the letters that the player has received.
    std::vector<Text> RefillRack(int userId, bool inTurn);
    std::vector<Text> ReshuffleRack(int userId);
    void DealSuitableRacks(bool inTurn);
    std::vector<Move> FindMoves(const LexaroPlayerStateDataParcel& player, DawgType wordList) const;

    Ref<AdventureDataParcel> _adventure;
    Ref<ClassicLexaroDataParcel> _game;
    Ref<::Lexaro::DictionaryManager> _dictionary;
    Ref<IRandom> _random;
};

// How much the possible moves with a rack differ from what the level wants. A lower number is better.
int GetRackDistance(const AdventuresRackTypeConfig& rackType, std::span<const Move> moves);

// With each run through an adventure, players have to reach more points in fewer turns. Parts that are
// missing in the configuration change nothing.
int CalculateRunTargetScore(
    const Ref<AdventuresRunDifficultyConfig>& config, int baseScoreGoal, int currentRun);
int CalculateRunTurnsLimit(const Ref<AdventuresRunDifficultyConfig>& config, int baseTurns, int currentRun);

}
