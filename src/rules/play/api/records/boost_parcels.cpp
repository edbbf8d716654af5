/*
 * Numbers the fields of the boost parcels and of the small records that go with them, so that they
 * can be stored and sent. The parcels count from 101, while the types that derive straight from
 * Record count from 1.
 */
#include "rules/play/api/records/boost_parcels.h"

#include "rules/board/api/records/board.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

RECORD(BoostsDataParcel, BoostsUsed = 101, BoostsThisTurn = 102, FreebiesLeft = 103, BoostsAvailable = 104,
    UpgradeSpawnPremiumCount = 105, UpgradePremiumWeights = 106 | SkipAbsent, UniqueBoostsFromStart = 107, MaxUsesPerTurn = 108,
    PreGameBoostListings = 109, BoostStorefrontContext = 110, MinPercentOfAvgScoreQuickWord = 111,
    MaxPercentOfAvgScoreQuickWord = 112, AbsMinQuickWordScore = 113, PreGameSwapTiles = 114, AllowPreGameBoost = 115,
    FreeBoosts = 116, AbsMaxQuickWordScore = 117, MaxRackBlankTiles = 118, VideoAdUsagesLeft = 119, HintsAvailable = 120,
    BoostsAvailablePerUser = 121, HintsAvailablePerUser = 122, MaxUsesPerTurnPerUser = 123);
// The numbers may have gaps: 102 isn't used here. Some names also occur in BoostsDataParcel, but
// under other numbers; BoostsAvailable, for example, is 103 here and 104 there.
RECORD(LexaroBoostsV2DataParcel, BoostsUsagesLeft = 101, BoostsAvailable = 103, HintsAvailable = 104, BoostsUsedCurrentTurn = 105,
    MaxUsesPerTurn = 106, MaxRackBlankTiles = 107);
RECORD(WordPowerMeterData, Id = 1, Count = 2, Value = 3, Percent = 4);
RECORD(WordPowerMeterDataParcel, Data = 101, MaxPowerCount = 102);
RECORD(QuickWordV2DataParcel, SortedWordMoves = 101, Wheels = 102, UsesCounter = 103);
RECORD(QuickWordV3DataParcel, Tiles = 101);
RECORD(SwapTilesV2DataParcel, UserContexts = 101);
RECORD(WordSpyDataParcel, HighScoringWordMoves = 101, WordMoves = 102);
RECORD(SwapTilesProactiveHintConfig, TriggersPerTurn = 1, IntervalTime = 2);

}
