#include "modes/api/records/adventures.h"

#include "modes/api/enums/adventures.h"
#include "modes/api/enums/tree_climb.h"

namespace Lexaro {

const RecordType AdventureCompletionRewardDto::record = RecordType::Of<AdventureCompletionRewardDto>("AdventureCompletionRewardDto", nullptr, {
    {1, "CommodityKey", &AdventureCompletionRewardDto::CommodityKey},
    {2, "Quantity", &AdventureCompletionRewardDto::Quantity},
});

const RecordType AdventuresBoardConfig::record = RecordType::Of<AdventuresBoardConfig>("AdventuresBoardConfig", nullptr, {
    {1, "BoardSizeX", &AdventuresBoardConfig::BoardSizeX},
    {2, "BoardSizeY", &AdventuresBoardConfig::BoardSizeY},
    {3, "IsScrollable", &AdventuresBoardConfig::IsScrollable},
    {4, "VisibleSizeX", &AdventuresBoardConfig::VisibleSizeX},
    {5, "VisibleSizeY", &AdventuresBoardConfig::VisibleSizeY},
    {6, "VisiblePosX", &AdventuresBoardConfig::VisiblePosX},
    {7, "VisiblePosY", &AdventuresBoardConfig::VisiblePosY},
    {8, "RackType", &AdventuresBoardConfig::RackType},
});

const RecordType AdventuresWinningConditions::record = RecordType::Of<AdventuresWinningConditions>("AdventuresWinningConditions", nullptr, {
    {1, "MovementsCount", &AdventuresWinningConditions::MovementsCount},
    {2, "ScoreGoal", &AdventuresWinningConditions::ScoreGoal},
    {3, "FinishLine", &AdventuresWinningConditions::FinishLine},
    {4, "CompleteAllConditions", &AdventuresWinningConditions::CompleteAllConditions},
    {5, "RunDifficultyUnmodifiable", &AdventuresWinningConditions::RunDifficultyUnmodifiable},
});

const RecordType AdventuresWingsConfig::record = RecordType::Of<AdventuresWingsConfig>("AdventuresWingsConfig", nullptr, {
    {1, "Id", &AdventuresWingsConfig::Id},
    {2, "TileId", &AdventuresWingsConfig::TileId},
    {3, "Value", &AdventuresWingsConfig::Value},
});

const RecordType AdventuresTileSettings::record = RecordType::Of<AdventuresTileSettings>("AdventuresTileSettings", nullptr, {
    {1, "BonusAmount", &AdventuresTileSettings::BonusAmount},
    {2, "WingsConfig", &AdventuresTileSettings::WingsConfig},
});

const RecordType AdventuresWall::record = RecordType::Of<AdventuresWall>("AdventuresWall", nullptr, {
    {1, "Left", &AdventuresWall::Left},
    {2, "Right", &AdventuresWall::Right},
    {3, "Top", &AdventuresWall::Top},
    {4, "Bottom", &AdventuresWall::Bottom},
});

const RecordType AdventuresTile::record = RecordType::Of<AdventuresTile>("AdventuresTile", nullptr, {
    {1, "Id", &AdventuresTile::Id},
    {2, "Type", &AdventuresTile::Type},
    {3, "SecondaryType", &AdventuresTile::SecondaryType},
    {4, "Value", &AdventuresTile::Value},
    {5, "Walls", &AdventuresTile::Walls},
});

const RecordType AdventuresBoard::record = RecordType::Of<AdventuresBoard>("AdventuresBoard", nullptr, {
    {1, "Tiles", &AdventuresBoard::Tiles},
});

const RecordType AdventureLevelDto::record = RecordType::Of<AdventureLevelDto>("AdventureLevelDto", nullptr, {
    {1, "Url", &AdventureLevelDto::Url},
    {2, "Name", &AdventureLevelDto::Name},
    {3, "Date", &AdventureLevelDto::Date},
    {4, "Language", &AdventureLevelDto::Language},
    {5, "BoardConfig", &AdventureLevelDto::BoardConfig},
    {6, "WinningConditions", &AdventureLevelDto::WinningConditions},
    {7, "TileSettings", &AdventureLevelDto::TileSettings},
    {8, "Board", &AdventureLevelDto::Board},
    {9, "Number", &AdventureLevelDto::Number},
    {10, "Id", &AdventureLevelDto::Id},
    {11, "Difficulty", &AdventureLevelDto::Difficulty},
});

const RecordType AdventureLevelRewardDto::record = RecordType::Of<AdventureLevelRewardDto>("AdventureLevelRewardDto", nullptr, {
    {1, "LevelNumber", &AdventureLevelRewardDto::LevelNumber},
    {2, "CommodityKey", &AdventureLevelRewardDto::CommodityKey},
    {3, "Quantity", &AdventureLevelRewardDto::Quantity},
});

const RecordType AdventureVariantDto::record = RecordType::Of<AdventureVariantDto>("AdventureVariantDto", nullptr, {
    {1, "LevelRewards", &AdventureVariantDto::LevelRewards},
    {2, "CompletionReward", &AdventureVariantDto::CompletionReward},
    {3, "Iteration", &AdventureVariantDto::Iteration},
    {4, "IsRepeteable", &AdventureVariantDto::IsRepeteable},
});

const RecordType AdventureDto::record = RecordType::Of<AdventureDto>("AdventureDto", nullptr, {
    {1, "Key", &AdventureDto::Key},
    {2, "Name", &AdventureDto::Name},
    {3, "IsActive", &AdventureDto::IsActive},
    {4, "StartDate", &AdventureDto::StartDate},
    {5, "EndDate", &AdventureDto::EndDate},
    {6, "Levels", &AdventureDto::Levels},
    {7, "Variants", &AdventureDto::Variants},
    {8, "Tags", &AdventureDto::Tags, SkipAbsent},
    {9, "MinAppVersionRequired", &AdventureDto::MinAppVersionRequired},
});

const RecordType AdventuresLivesResetRequest::record = RecordType::Of<AdventuresLivesResetRequest>("AdventuresLivesResetRequest", nullptr, {
    {1, "TreeKey", &AdventuresLivesResetRequest::TreeKey},
});

}
