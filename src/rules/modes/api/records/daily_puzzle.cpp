/*
 * Numbers the fields of the daily puzzle records, from the calendar and its rewards to the data
 * parcels of a running game. Plain records count from 1, while the records that extend another one
 * start at 101 or 201, clear of the low numbers used by a base such as VariablePrice. The numbers
 * needn't follow the order of the members in the header.
 */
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

RECORD(DailyPuzzleCalendarReward, Commodities = 1, RequiredPieces = 2);
RECORD(DailyPuzzleStartEndDates, StartDate = 1, EndDate = 2);
RECORD(DailyPuzzleCalendarDto, Rewards = 1, EndDateString = 2, BackgroundAssetName = 3, BackgroundAssetBundleName = 4,
    EndDate = 5, PuzzleSchedule = 6);
RECORD(DailyPuzzleTileCollection, Tiles = 1);
RECORD(WordLengthWeightData, WordLength = 1, Weight = 2);
RECORD(PremiumTileGeneratorConfiguration, PremiumWeights = 1 | SkipAbsent, WordLengthWeights = 2 | SkipAbsent);

// Spelled out in full because it names a subclass besides its own fields. The subclass number 10
// stays apart from the field numbers 1 and 2. Taking the address is fine before
// VariableIncrementalPrice::record is initialised.
const RecordType VariablePrice::record = RecordType::Of<VariablePrice>("VariablePrice", {
    RECORD_FIELDS(VariablePrice, CommodityKey = 1, Price = 2)
}, {
    {10, &VariableIncrementalPrice::record},
});

RECORD(VariableIncrementalPrice, PriceIncrement = 101, MaxUsages = 102);
RECORD(DailyPuzzleBoostsDataParcel, HintPrices = 101, BoostsData = 102);
// Actions and Players are inherited, not declared in DailyPuzzleDataParcel itself. Progress has no
// number here, which keeps it out of the record.
RECORD(DailyPuzzleDataParcel, Actions = 201, Players = 202, TilesCollection = 204, NormalizedScoreMilestones = 205,
    RequiredWords = 206, ExpWhenNoDPC = 207, BaseScoreMinPercentageCompletion = 208, FeedbackPhrases = 209,
    WordCelebrationsConfig = 210, ScoreMilestones = 211, PremiumTileGeneratorConfiguration = 212, BonusWordsMeterScore = 213,
    DailyPuzzleKey = 214, RewardedDPCIndex = 215, PuzzleDate = 216, CalendarKey = 217, CalendarPuzzleIndex = 218);
// Lists no fields, as the type adds none to its base.
RECORD(DailyPuzzlePlayerStateDataParcel);
RECORD(DailyPuzzleClaimCalendarRewardRequest, Index = 1);
RECORD(CalendarResponse, Calendar = 1);
RECORD(CalendarUserProfile, MonthlyPieces = 1, ClaimedCalendarRewardIndices = 2);
RECORD(DailyPuzzleDto, Id = 1, Key = 2, Name = 3, Locale = 4, Tiles = 5, RequiredWords = 6);
RECORD(DailyPuzzleLanguageRequest, Language = 1);

}
