#include "rules/modes/api/records/daily_puzzle.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/enums/celebrations.h"
#include "social/api/records/celebrations.h"

namespace Lexaro {

const RecordType DailyPuzzleCalendarReward::record = RecordType::Of<DailyPuzzleCalendarReward>("DailyPuzzleCalendarReward", nullptr, {
    {1, "Commodities", &DailyPuzzleCalendarReward::Commodities},
    {2, "RequiredPieces", &DailyPuzzleCalendarReward::RequiredPieces},
});

const RecordType DailyPuzzleStartEndDates::record = RecordType::Of<DailyPuzzleStartEndDates>("DailyPuzzleStartEndDates", nullptr, {
    {1, "StartDate", &DailyPuzzleStartEndDates::StartDate},
    {2, "EndDate", &DailyPuzzleStartEndDates::EndDate},
});

const RecordType DailyPuzzleCalendarDto::record = RecordType::Of<DailyPuzzleCalendarDto>("DailyPuzzleCalendarDto", nullptr, {
    {1, "Rewards", &DailyPuzzleCalendarDto::Rewards},
    {2, "EndDateString", &DailyPuzzleCalendarDto::EndDateString},
    {3, "BackgroundAssetName", &DailyPuzzleCalendarDto::BackgroundAssetName},
    {4, "BackgroundAssetBundleName", &DailyPuzzleCalendarDto::BackgroundAssetBundleName},
    {5, "EndDate", &DailyPuzzleCalendarDto::EndDate},
    {6, "PuzzleSchedule", &DailyPuzzleCalendarDto::PuzzleSchedule},
});

const RecordType DailyPuzzleTileCollection::record = RecordType::Of<DailyPuzzleTileCollection>("DailyPuzzleTileCollection", nullptr, {
    {1, "Tiles", &DailyPuzzleTileCollection::Tiles},
});

const RecordType WordLengthWeightData::record = RecordType::Of<WordLengthWeightData>("WordLengthWeightData", nullptr, {
    {1, "WordLength", &WordLengthWeightData::WordLength},
    {2, "Weight", &WordLengthWeightData::Weight},
});

const RecordType PremiumTileGeneratorConfiguration::record = RecordType::Of<PremiumTileGeneratorConfiguration>("PremiumTileGeneratorConfiguration", nullptr, {
    {1, "PremiumWeights", &PremiumTileGeneratorConfiguration::PremiumWeights, SkipAbsent},
    {2, "WordLengthWeights", &PremiumTileGeneratorConfiguration::WordLengthWeights, SkipAbsent},
});

const RecordType VariablePrice::record = RecordType::Of<VariablePrice>("VariablePrice", nullptr, {
    {1, "CommodityKey", &VariablePrice::CommodityKey},
    {2, "Price", &VariablePrice::Price},
}, {
    {10, &VariableIncrementalPrice::record},
});

const RecordType VariableIncrementalPrice::record = RecordType::Of<VariableIncrementalPrice>("VariableIncrementalPrice", &VariablePrice::record, {
    {101, "PriceIncrement", &VariableIncrementalPrice::PriceIncrement},
    {102, "MaxUsages", &VariableIncrementalPrice::MaxUsages},
});

const RecordType DailyPuzzleBoostsDataParcel::record = RecordType::Of<DailyPuzzleBoostsDataParcel>("DailyPuzzleBoostsDataParcel", &DataParcel::record, {
    {101, "HintPrices", &DailyPuzzleBoostsDataParcel::HintPrices},
    {102, "BoostsData", &DailyPuzzleBoostsDataParcel::BoostsData},
});

const RecordType DailyPuzzleDataParcel::record = RecordType::Of<DailyPuzzleDataParcel>("DailyPuzzleDataParcel", &GameRulesDataParcel::record, {
    {201, "Actions", &DailyPuzzleDataParcel::Actions},
    {202, "Players", &DailyPuzzleDataParcel::Players},
    {204, "TilesCollection", &DailyPuzzleDataParcel::TilesCollection},
    {205, "NormalizedScoreMilestones", &DailyPuzzleDataParcel::NormalizedScoreMilestones},
    {206, "RequiredWords", &DailyPuzzleDataParcel::RequiredWords},
    {207, "ExpWhenNoDPC", &DailyPuzzleDataParcel::ExpWhenNoDPC},
    {208, "BaseScoreMinPercentageCompletion", &DailyPuzzleDataParcel::BaseScoreMinPercentageCompletion},
    {209, "FeedbackPhrases", &DailyPuzzleDataParcel::FeedbackPhrases},
    {210, "WordCelebrationsConfig", &DailyPuzzleDataParcel::WordCelebrationsConfig},
    {211, "ScoreMilestones", &DailyPuzzleDataParcel::ScoreMilestones},
    {212, "PremiumTileGeneratorConfiguration", &DailyPuzzleDataParcel::PremiumTileGeneratorConfiguration},
    {213, "BonusWordsMeterScore", &DailyPuzzleDataParcel::BonusWordsMeterScore},
    {214, "DailyPuzzleKey", &DailyPuzzleDataParcel::DailyPuzzleKey},
    {215, "RewardedDPCIndex", &DailyPuzzleDataParcel::RewardedDPCIndex},
    {216, "PuzzleDate", &DailyPuzzleDataParcel::PuzzleDate},
    {217, "CalendarKey", &DailyPuzzleDataParcel::CalendarKey},
    {218, "CalendarPuzzleIndex", &DailyPuzzleDataParcel::CalendarPuzzleIndex},
});

const RecordType DailyPuzzlePlayerStateDataParcel::record = RecordType::Of<DailyPuzzlePlayerStateDataParcel>("DailyPuzzlePlayerStateDataParcel", &BasePlayerStateDataParcel::record, {});

const RecordType DailyPuzzleClaimCalendarRewardRequest::record = RecordType::Of<DailyPuzzleClaimCalendarRewardRequest>("DailyPuzzleClaimCalendarRewardRequest", nullptr, {
    {1, "Index", &DailyPuzzleClaimCalendarRewardRequest::Index},
});

const RecordType CalendarResponse::record = RecordType::Of<CalendarResponse>("CalendarResponse", nullptr, {
    {1, "Calendar", &CalendarResponse::Calendar},
});

const RecordType CalendarUserProfile::record = RecordType::Of<CalendarUserProfile>("CalendarUserProfile", nullptr, {
    {1, "MonthlyPieces", &CalendarUserProfile::MonthlyPieces},
    {2, "ClaimedCalendarRewardIndices", &CalendarUserProfile::ClaimedCalendarRewardIndices},
});

const RecordType DailyPuzzleDto::record = RecordType::Of<DailyPuzzleDto>("DailyPuzzleDto", nullptr, {
    {1, "Id", &DailyPuzzleDto::Id},
    {2, "Key", &DailyPuzzleDto::Key},
    {3, "Name", &DailyPuzzleDto::Name},
    {4, "Locale", &DailyPuzzleDto::Locale},
    {5, "Tiles", &DailyPuzzleDto::Tiles},
    {6, "RequiredWords", &DailyPuzzleDto::RequiredWords},
});

const RecordType DailyPuzzleLanguageRequest::record = RecordType::Of<DailyPuzzleLanguageRequest>("DailyPuzzleLanguageRequest", nullptr, {
    {1, "Language", &DailyPuzzleLanguageRequest::Language},
});

}
