#include "rules/play/api/records/boost_parcels.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

const RecordType BoostsDataParcel::record = RecordType::Of<BoostsDataParcel>("BoostsDataParcel", &DataParcel::record, {
    {101, "BoostsUsed", &BoostsDataParcel::BoostsUsed},
    {102, "BoostsThisTurn", &BoostsDataParcel::BoostsThisTurn},
    {103, "FreebiesLeft", &BoostsDataParcel::FreebiesLeft},
    {104, "BoostsAvailable", &BoostsDataParcel::BoostsAvailable},
    {105, "UpgradeSpawnPremiumCount", &BoostsDataParcel::UpgradeSpawnPremiumCount},
    {106, "UpgradePremiumWeights", &BoostsDataParcel::UpgradePremiumWeights, SkipAbsent},
    {107, "UniqueBoostsFromStart", &BoostsDataParcel::UniqueBoostsFromStart},
    {108, "MaxUsesPerTurn", &BoostsDataParcel::MaxUsesPerTurn},
    {109, "PreGameBoostListings", &BoostsDataParcel::PreGameBoostListings},
    {110, "BoostStorefrontContext", &BoostsDataParcel::BoostStorefrontContext},
    {111, "MinPercentOfAvgScoreQuickWord", &BoostsDataParcel::MinPercentOfAvgScoreQuickWord},
    {112, "MaxPercentOfAvgScoreQuickWord", &BoostsDataParcel::MaxPercentOfAvgScoreQuickWord},
    {113, "AbsMinQuickWordScore", &BoostsDataParcel::AbsMinQuickWordScore},
    {114, "PreGameSwapTiles", &BoostsDataParcel::PreGameSwapTiles},
    {115, "AllowPreGameBoost", &BoostsDataParcel::AllowPreGameBoost},
    {116, "FreeBoosts", &BoostsDataParcel::FreeBoosts},
    {117, "AbsMaxQuickWordScore", &BoostsDataParcel::AbsMaxQuickWordScore},
    {118, "MaxRackBlankTiles", &BoostsDataParcel::MaxRackBlankTiles},
    {119, "VideoAdUsagesLeft", &BoostsDataParcel::VideoAdUsagesLeft},
    {120, "HintsAvailable", &BoostsDataParcel::HintsAvailable},
    {121, "BoostsAvailablePerUser", &BoostsDataParcel::BoostsAvailablePerUser},
    {122, "HintsAvailablePerUser", &BoostsDataParcel::HintsAvailablePerUser},
    {123, "MaxUsesPerTurnPerUser", &BoostsDataParcel::MaxUsesPerTurnPerUser},
});

const RecordType LexaroBoostsV2DataParcel::record = RecordType::Of<LexaroBoostsV2DataParcel>("LexaroBoostsV2DataParcel", &DataParcel::record, {
    {101, "BoostsUsagesLeft", &LexaroBoostsV2DataParcel::BoostsUsagesLeft},
    {103, "BoostsAvailable", &LexaroBoostsV2DataParcel::BoostsAvailable},
    {104, "HintsAvailable", &LexaroBoostsV2DataParcel::HintsAvailable},
    {105, "BoostsUsedCurrentTurn", &LexaroBoostsV2DataParcel::BoostsUsedCurrentTurn},
    {106, "MaxUsesPerTurn", &LexaroBoostsV2DataParcel::MaxUsesPerTurn},
    {107, "MaxRackBlankTiles", &LexaroBoostsV2DataParcel::MaxRackBlankTiles},
});

const RecordType WordPowerMeterData::record = RecordType::Of<WordPowerMeterData>("WordPowerMeterData", nullptr, {
    {1, "Id", &WordPowerMeterData::Id},
    {2, "Count", &WordPowerMeterData::Count},
    {3, "Value", &WordPowerMeterData::Value},
    {4, "Percent", &WordPowerMeterData::Percent},
});

const RecordType WordPowerMeterDataParcel::record = RecordType::Of<WordPowerMeterDataParcel>("WordPowerMeterDataParcel", &DataParcel::record, {
    {101, "Data", &WordPowerMeterDataParcel::Data},
    {102, "MaxPowerCount", &WordPowerMeterDataParcel::MaxPowerCount},
});

const RecordType QuickWordV2DataParcel::record = RecordType::Of<QuickWordV2DataParcel>("QuickWordV2DataParcel", &DataParcel::record, {
    {101, "SortedWordMoves", &QuickWordV2DataParcel::SortedWordMoves},
    {102, "Wheels", &QuickWordV2DataParcel::Wheels},
    {103, "UsesCounter", &QuickWordV2DataParcel::UsesCounter},
});

const RecordType QuickWordV3DataParcel::record = RecordType::Of<QuickWordV3DataParcel>("QuickWordV3DataParcel", &DataParcel::record, {
    {101, "Tiles", &QuickWordV3DataParcel::Tiles},
});

const RecordType SwapTilesV2DataParcel::record = RecordType::Of<SwapTilesV2DataParcel>("SwapTilesV2DataParcel", &DataParcel::record, {
    {101, "UserContexts", &SwapTilesV2DataParcel::UserContexts},
});

const RecordType WordSpyDataParcel::record = RecordType::Of<WordSpyDataParcel>("WordSpyDataParcel", &DataParcel::record, {
    {101, "HighScoringWordMoves", &WordSpyDataParcel::HighScoringWordMoves},
    {102, "WordMoves", &WordSpyDataParcel::WordMoves},
});

const RecordType SwapTilesProactiveHintConfig::record = RecordType::Of<SwapTilesProactiveHintConfig>("SwapTilesProactiveHintConfig", nullptr, {
    {1, "TriggersPerTurn", &SwapTilesProactiveHintConfig::TriggersPerTurn},
    {2, "IntervalTime", &SwapTilesProactiveHintConfig::IntervalTime},
});

}
