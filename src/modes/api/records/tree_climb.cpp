#include "modes/api/records/tree_climb.h"

#include "modes/api/enums/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType AlertSpotMetadataDto::record = RecordType::Of<AlertSpotMetadataDto>("AlertSpotMetadataDto", nullptr, {
    {1, "StyleId", &AlertSpotMetadataDto::StyleId},
    {2, "DynamicContentId", &AlertSpotMetadataDto::DynamicContentId},
});

const RecordType BoardDifficultyPercentile::record = RecordType::Of<BoardDifficultyPercentile>("BoardDifficultyPercentile", nullptr, {
    {1, "Difficulty", &BoardDifficultyPercentile::Difficulty},
    {2, "Percentile", &BoardDifficultyPercentile::Percentile},
});

const RecordType GauntletLevelDefinition::record = RecordType::Of<GauntletLevelDefinition>("GauntletLevelDefinition", nullptr, {
    {1, "NumberOfBoards", &GauntletLevelDefinition::NumberOfBoards},
    {2, "IsSafeZone", &GauntletLevelDefinition::IsSafeZone},
    {3, "IsHardLevel", &GauntletLevelDefinition::IsHardLevel},
    {4, "LossAversionCost", &GauntletLevelDefinition::LossAversionCost},
    {5, "LevelOrder", &GauntletLevelDefinition::LevelOrder},
});

const RecordType LexaroExpressEventDto::record = RecordType::Of<LexaroExpressEventDto>("LexaroExpressEventDto", nullptr, {
    {1, "Id", &LexaroExpressEventDto::Id},
    {2, "Key", &LexaroExpressEventDto::Key},
    {3, "Name", &LexaroExpressEventDto::Name},
    {4, "StartDate", &LexaroExpressEventDto::StartDate},
    {5, "EndDate", &LexaroExpressEventDto::EndDate},
    {6, "GracePeriod", &LexaroExpressEventDto::GracePeriod},
    {7, "Active", &LexaroExpressEventDto::Active},
    {8, "Turns", &LexaroExpressEventDto::Turns},
    {9, "Weight", &LexaroExpressEventDto::Weight},
    {10, "EligibilityRuleId", &LexaroExpressEventDto::EligibilityRuleId},
    {11, "BoardLayoutOverrideId", &LexaroExpressEventDto::BoardLayoutOverrideId},
    {12, "BurstTag", &LexaroExpressEventDto::BurstTag},
    {13, "BurstTagVisible", &LexaroExpressEventDto::BurstTagVisible},
    {14, "EligibilityRules", &LexaroExpressEventDto::EligibilityRules},
    {15, "BoardLayoutSize", &LexaroExpressEventDto::BoardLayoutSize},
});

const RecordType LexaroExpressResponse::record = RecordType::Of<LexaroExpressResponse>("LexaroExpressResponse", nullptr, {
    {1, "Events", &LexaroExpressResponse::Events},
    {2, "DefaultBoardLayoutSize", &LexaroExpressResponse::DefaultBoardLayoutSize},
});

const RecordType TreeClimbMatch::record = RecordType::Of<TreeClimbMatch>("TreeClimbMatch", nullptr, {
    {1, "OpponentId", &TreeClimbMatch::OpponentId},
    {2, "WinnerId", &TreeClimbMatch::WinnerId},
    {3, "MyScore", &TreeClimbMatch::MyScore},
    {4, "OpponentScore", &TreeClimbMatch::OpponentScore},
    {5, "GameId", &TreeClimbMatch::GameId},
});

const RecordType LexaroTreeClimbDto::record = RecordType::Of<LexaroTreeClimbDto>("LexaroTreeClimbDto", &TreeClimbDto::record, {
    {101, "WinningMatches", &LexaroTreeClimbDto::WinningMatches},
    {102, "StyleId", &LexaroTreeClimbDto::StyleId},
    {103, "EnableFullChat", &LexaroTreeClimbDto::EnableFullChat},
    {104, "Weight", &LexaroTreeClimbDto::Weight},
    {105, "EligibilityRules", &LexaroTreeClimbDto::EligibilityRules},
    {106, "ConfigOverride", &LexaroTreeClimbDto::ConfigOverride},
    {107, "BoostStoreOverride", &LexaroTreeClimbDto::BoostStoreOverride},
    {108, "CooldownStoreOverride", &LexaroTreeClimbDto::CooldownStoreOverride},
    {109, "AssetName", &LexaroTreeClimbDto::AssetName},
});

const RecordType LexaroTreeClimbAcknowledgeResponse::record = RecordType::Of<LexaroTreeClimbAcknowledgeResponse>("LexaroTreeClimbAcknowledgeResponse", nullptr, {
    {1, "Tree", &LexaroTreeClimbAcknowledgeResponse::Tree},
    {2, "LastAcknowledgedScore", &LexaroTreeClimbAcknowledgeResponse::LastAcknowledgedScore},
});

const RecordType LexaroTreeClimbAdventureWinningConditionsDto::record = RecordType::Of<LexaroTreeClimbAdventureWinningConditionsDto>("LexaroTreeClimbAdventureWinningConditionsDto", nullptr, {
    {1, "MovementsCount", &LexaroTreeClimbAdventureWinningConditionsDto::MovementsCount},
    {2, "ScoreGoal", &LexaroTreeClimbAdventureWinningConditionsDto::ScoreGoal},
    {3, "FinishLine", &LexaroTreeClimbAdventureWinningConditionsDto::FinishLine},
    {4, "CompleteAllConditions", &LexaroTreeClimbAdventureWinningConditionsDto::CompleteAllConditions},
    {5, "RunDifficultyUnmodifiable", &LexaroTreeClimbAdventureWinningConditionsDto::RunDifficultyUnmodifiable},
});

const RecordType LexaroTreeClimbAdventureSquareDto::record = RecordType::Of<LexaroTreeClimbAdventureSquareDto>("LexaroTreeClimbAdventureSquareDto", nullptr, {
    {1, "IsEnabled", &LexaroTreeClimbAdventureSquareDto::IsEnabled},
    {2, "PremiumType", &LexaroTreeClimbAdventureSquareDto::PremiumType},
});

const RecordType LexaroTreeClimbAdventureBoard::record = RecordType::Of<LexaroTreeClimbAdventureBoard>("LexaroTreeClimbAdventureBoard", nullptr, {
    {1, "Squares", &LexaroTreeClimbAdventureBoard::Squares, SkipAbsent},
    {2, "Disabled", &LexaroTreeClimbAdventureBoard::Disabled},
    {3, "Width", &LexaroTreeClimbAdventureBoard::Width},
    {4, "Height", &LexaroTreeClimbAdventureBoard::Height},
    {5, "ChangingMultipliers", &LexaroTreeClimbAdventureBoard::ChangingMultipliers},
    {6, "MultiplierGenerators", &LexaroTreeClimbAdventureBoard::MultiplierGenerators},
    {7, "GoldenTileSquares", &LexaroTreeClimbAdventureBoard::GoldenTileSquares},
    {8, "GeneratedMultipliersPerBonus", &LexaroTreeClimbAdventureBoard::GeneratedMultipliersPerBonus},
    {9, "FinishLineSquares", &LexaroTreeClimbAdventureBoard::FinishLineSquares},
});

const RecordType LexaroTreeClimbAdventureLevelDto::record = RecordType::Of<LexaroTreeClimbAdventureLevelDto>("LexaroTreeClimbAdventureLevelDto", nullptr, {
    {1, "Number", &LexaroTreeClimbAdventureLevelDto::Number},
    {2, "WinningConditions", &LexaroTreeClimbAdventureLevelDto::WinningConditions},
    {3, "Board", &LexaroTreeClimbAdventureLevelDto::Board},
    {4, "LevelId", &LexaroTreeClimbAdventureLevelDto::LevelId},
    {5, "BaseRackType", &LexaroTreeClimbAdventureLevelDto::BaseRackType},
    {6, "Difficulty", &LexaroTreeClimbAdventureLevelDto::Difficulty},
});

const RecordType TreeClimbGameResult::record = RecordType::Of<TreeClimbGameResult>("TreeClimbGameResult", nullptr, {
    {1, "Level", &TreeClimbGameResult::Level},
    {2, "HasWon", &TreeClimbGameResult::HasWon},
});

const RecordType LexaroTreeClimbAdventuresDto::record = RecordType::Of<LexaroTreeClimbAdventuresDto>("LexaroTreeClimbAdventuresDto", &TreeClimbDto::record, {
    {101, "StyleId", &LexaroTreeClimbAdventuresDto::StyleId},
    {102, "AssetName", &LexaroTreeClimbAdventuresDto::AssetName},
    {103, "CooldownStoreOverride", &LexaroTreeClimbAdventuresDto::CooldownStoreOverride},
    {104, "Weight", &LexaroTreeClimbAdventuresDto::Weight},
    {105, "Locale", &LexaroTreeClimbAdventuresDto::Locale},
    {106, "CurrentLevel", &LexaroTreeClimbAdventuresDto::CurrentLevel},
    {107, "Levels", &LexaroTreeClimbAdventuresDto::Levels},
    {108, "EligibilityRules", &LexaroTreeClimbAdventuresDto::EligibilityRules},
    {109, "CurrentRun", &LexaroTreeClimbAdventuresDto::CurrentRun},
    {110, "GamesResultHistory", &LexaroTreeClimbAdventuresDto::GamesResultHistory},
    {111, "MinAppVersionRequired", &LexaroTreeClimbAdventuresDto::MinAppVersionRequired},
    {112, "IsEventPlayed", &LexaroTreeClimbAdventuresDto::IsEventPlayed},
    {113, "AlertSpot", &LexaroTreeClimbAdventuresDto::AlertSpot},
});

const RecordType LexaroTreeClimbAdventureEnergy::record = RecordType::Of<LexaroTreeClimbAdventureEnergy>("LexaroTreeClimbAdventureEnergy", nullptr, {
    {1, "MaxHearts", &LexaroTreeClimbAdventureEnergy::MaxHearts},
    {2, "HeartsRefreshInterval", &LexaroTreeClimbAdventureEnergy::HeartsRefreshInterval},
    {3, "HeartsRechargeDate", &LexaroTreeClimbAdventureEnergy::HeartsRechargeDate},
});

const RecordType LexaroTreeClimbAdventureResponse::record = RecordType::Of<LexaroTreeClimbAdventureResponse>("LexaroTreeClimbAdventureResponse", nullptr, {
    {1, "Trees", &LexaroTreeClimbAdventureResponse::Trees},
    {101, "Energy", &LexaroTreeClimbAdventureResponse::Energy},
});

const RecordType LexaroTreeClimbGauntletDto::record = RecordType::Of<LexaroTreeClimbGauntletDto>("LexaroTreeClimbGauntletDto", &TreeClimbDto::record, {
    {102, "StyleId", &LexaroTreeClimbGauntletDto::StyleId},
    {104, "Weight", &LexaroTreeClimbGauntletDto::Weight},
    {105, "EligibilityRules", &LexaroTreeClimbGauntletDto::EligibilityRules},
    {106, "ConfigOverride", &LexaroTreeClimbGauntletDto::ConfigOverride},
    {108, "CooldownStoreOverride", &LexaroTreeClimbGauntletDto::CooldownStoreOverride},
    {109, "AssetName", &LexaroTreeClimbGauntletDto::AssetName},
    {110, "LevelDefinitions", &LexaroTreeClimbGauntletDto::LevelDefinitions},
    {111, "Locale", &LexaroTreeClimbGauntletDto::Locale},
    {112, "CurrentLevel", &LexaroTreeClimbGauntletDto::CurrentLevel},
    {113, "PlayerSegment", &LexaroTreeClimbGauntletDto::PlayerSegment},
    {114, "HasPendingLossAversion", &LexaroTreeClimbGauntletDto::HasPendingLossAversion},
});

const RecordType LexaroTreeClimbGauntletResponse::record = RecordType::Of<LexaroTreeClimbGauntletResponse>("LexaroTreeClimbGauntletResponse", nullptr, {
    {1, "Trees", &LexaroTreeClimbGauntletResponse::Trees},
});

const RecordType LexaroTreeClimbResponse::record = RecordType::Of<LexaroTreeClimbResponse>("LexaroTreeClimbResponse", nullptr, {
    {1, "Trees", &LexaroTreeClimbResponse::Trees},
});

const RecordType PayAheadRequest::record = RecordType::Of<PayAheadRequest>("PayAheadRequest", nullptr, {
    {1, "ListingId", &PayAheadRequest::ListingId},
    {2, "BypassCharmId", &PayAheadRequest::BypassCharmId},
});

const RecordType TreeClimbClaimMultipleRequest::record = RecordType::Of<TreeClimbClaimMultipleRequest>("TreeClimbClaimMultipleRequest", nullptr, {
    {1, "TreeId", &TreeClimbClaimMultipleRequest::TreeId},
    {2, "RewardKeys", &TreeClimbClaimMultipleRequest::RewardKeys},
    {3, "TreeLevel", &TreeClimbClaimMultipleRequest::TreeLevel},
    {4, "TreeStage", &TreeClimbClaimMultipleRequest::TreeStage},
});

}
