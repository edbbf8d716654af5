#include "rules/play/api/records/ladder_parcels.h"

#include "modes/api/enums/tree_climb.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

const RecordType DuelModuleConfig::record = RecordType::Of<DuelModuleConfig>("DuelModuleConfig", nullptr, {
    {1, "TurnDuration", &DuelModuleConfig::TurnDuration},
    {2, "TurnCount", &DuelModuleConfig::TurnCount},
    {3, "PassOnExpireTurnLimit", &DuelModuleConfig::PassOnExpireTurnLimit},
});

const RecordType GauntletModuleConfig::record = RecordType::Of<GauntletModuleConfig>("GauntletModuleConfig", nullptr, {
    {1, "AvailablePurchases", &GauntletModuleConfig::AvailablePurchases},
    {2, "ScorePercentilePerBoardDifficulty", &GauntletModuleConfig::ScorePercentilePerBoardDifficulty},
    {3, "RemainingBoardBonus", &GauntletModuleConfig::RemainingBoardBonus},
});

const RecordType DisabledSquaresDataParcel::record = RecordType::Of<DisabledSquaresDataParcel>("DisabledSquaresDataParcel", &DataParcel::record, {
    {102, "BoardIndexes", &DisabledSquaresDataParcel::BoardIndexes},
});

const RecordType FinishLineDataParcel::record = RecordType::Of<FinishLineDataParcel>("FinishLineDataParcel", &DataParcel::record, {
    {101, "FinishLines", &FinishLineDataParcel::FinishLines},
});

const RecordType GauntletBoard::record = RecordType::Of<GauntletBoard>("GauntletBoard", nullptr, {
    {1, "BoardLayout", &GauntletBoard::BoardLayout},
    {2, "BoardState", &GauntletBoard::BoardState},
    {3, "Rack", &GauntletBoard::Rack},
    {4, "TileBag", &GauntletBoard::TileBag},
    {5, "BoardId", &GauntletBoard::BoardId},
    {6, "Difficulty", &GauntletBoard::Difficulty},
    {7, "ExpectedScore", &GauntletBoard::ExpectedScore},
});

const RecordType GauntletDataParcel::record = RecordType::Of<GauntletDataParcel>("GauntletDataParcel", &DataParcel::record, {
    {101, "TreeClimbKey", &GauntletDataParcel::TreeClimbKey},
    {102, "PlayerSegment", &GauntletDataParcel::PlayerSegment},
    {104, "CurrentLevel", &GauntletDataParcel::CurrentLevel},
    {105, "BoardIndex", &GauntletDataParcel::BoardIndex},
    {106, "ExtensionsRemaining", &GauntletDataParcel::ExtensionsRemaining},
    {107, "TargetScore", &GauntletDataParcel::TargetScore},
    {108, "Boards", &GauntletDataParcel::Boards},
    {109, "ExtraBoards", &GauntletDataParcel::ExtraBoards},
    {110, "ExtraBoardIndex", &GauntletDataParcel::ExtraBoardIndex},
    {111, "RemaininigBoardBonus", &GauntletDataParcel::RemaininigBoardBonus},
    {112, "BoardsPlayed", &GauntletDataParcel::BoardsPlayed},
    {113, "CurrentBoardId", &GauntletDataParcel::CurrentBoardId},
    {114, "BoardDistributionConfigId", &GauntletDataParcel::BoardDistributionConfigId},
    {115, "CurrentScore", &GauntletDataParcel::CurrentScore},
});

const RecordType GoldenTileDataParcel::record = RecordType::Of<GoldenTileDataParcel>("GoldenTileDataParcel", &DataParcel::record, {
    {101, "BoardIndexes", &GoldenTileDataParcel::BoardIndexes},
    {102, "GeneratedTilesPerPlayer", &GoldenTileDataParcel::GeneratedTilesPerPlayer},
    {103, "GoldenTileScore", &GoldenTileDataParcel::GoldenTileScore},
});

const RecordType PremiumSquareGeneratorDataParcel::record = RecordType::Of<PremiumSquareGeneratorDataParcel>("PremiumSquareGeneratorDataParcel", &DataParcel::record, {
    {101, "BoardIndexes", &PremiumSquareGeneratorDataParcel::BoardIndexes},
    {102, "BonusAmount", &PremiumSquareGeneratorDataParcel::BonusAmount},
    {104, "PlayerGenerated", &PremiumSquareGeneratorDataParcel::PlayerGenerated},
});

const RecordType RandomPremiumSquareDataParcel::record = RecordType::Of<RandomPremiumSquareDataParcel>("RandomPremiumSquareDataParcel", &DataParcel::record, {
    {101, "PremiumSquares", &RandomPremiumSquareDataParcel::PremiumSquares},
});

const RecordType TargetScoreDataParcel::record = RecordType::Of<TargetScoreDataParcel>("TargetScoreDataParcel", &DataParcel::record, {
    {101, "TargetScore", &TargetScoreDataParcel::TargetScore},
    {102, "StatusOnExpire", &TargetScoreDataParcel::StatusOnExpire},
});

const RecordType WinningConditionsDataParcel::record = RecordType::Of<WinningConditionsDataParcel>("WinningConditionsDataParcel", &DataParcel::record, {
    {101, "TargetConditions", &WinningConditionsDataParcel::TargetConditions},
    {102, "ReachedConditions", &WinningConditionsDataParcel::ReachedConditions},
    {103, "AllConditions", &WinningConditionsDataParcel::AllConditions},
});

}
