/*
 * Builds the tree of types by which a part of a game's state is identified. DataParcel is the
 * root, and GameRulesDataParcel and BasePlayerStateDataParcel have tables of their own for their
 * subclasses. The rules of a classic game are thus number 100 in the first table and 300 in the
 * next, and the state of a classic player is 101 and then 400.
 */
#include "rules/play/api/records/data_parcel.h"

#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/modes/api/records/word_find_and_tumbler.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/showdown_parcels.h"

namespace Lexaro {

// The numbers may have gaps: 106, 108, 109 and 135 have no entry. They stand for classes and may
// equal field numbers inside a parcel: 101 is BasePlayerStateDataParcel here, but Locale within
// GameHeaderDataParcel.
const RecordType DataParcel::record = RecordType::Of<DataParcel>("DataParcel", {}, {
    {99, &GameHeaderDataParcel::record},
    {100, &GameRulesDataParcel::record},
    {101, &BasePlayerStateDataParcel::record},
    {102, &TimeLimitDataParcel::record},
    {103, &TurnLimitDataParcel::record},
    {104, &TournamentDataParcel::record},
    {105, &SitNGoDataParcel::record},
    {107, &BoostsDataParcel::record},
    {110, &MetagameDataParcel::record},
    {111, &WordPowerMeterDataParcel::record},
    {112, &LexaroDuelDataParcel::record},
    {113, &PlayAFriendRewardsDataParcel::record},
    {114, &ThresholdRewardsDataParcel::record},
    {115, &DailyPointsDataParcel::record},
    {116, &LexaroExpressDataParcel::record},
    {117, &GauntletDataParcel::record},
    {118, &TargetScoreDataParcel::record},
    {119, &DailyPuzzleBoostsDataParcel::record},
    {120, &AdventureDataParcel::record},
    {121, &DisabledSquaresDataParcel::record},
    {122, &ShowdownBoostsDataParcel::record},
    {123, &PremiumSquareGeneratorDataParcel::record},
    {124, &GoldenTileDataParcel::record},
    {125, &RandomPremiumSquareDataParcel::record},
    {126, &FinishLineDataParcel::record},
    {127, &WinningConditionsDataParcel::record},
    {128, &BlitzTimerDataParcel::record},
    {129, &TurnChallengeDataParcel::record},
    {130, &OverTimeDataParcel::record},
    {131, &EloDataParcel::record},
    {132, &EducationDataParcel::record},
    {133, &WordSpyDataParcel::record},
    {134, &QuickWordV2DataParcel::record},
    {136, &SwapTilesV2DataParcel::record},
    {137, &LexaroBoostsV2DataParcel::record},
    {138, &QuickWordV3DataParcel::record},
});

// Keep three ranges apart: 101 to 103 for the fields that all players share, 201 and up for those
// of a subclass, as in LexaroPlayerStateDataParcel, and 400 and up for the subclasses themselves.
const RecordType BasePlayerStateDataParcel::record = RecordType::Of<BasePlayerStateDataParcel>("BasePlayerStateDataParcel", {
    RECORD_FIELDS(BasePlayerStateDataParcel, UserId = 101, SeenGameResults = 102, AvgTurnScore = 103)
}, {
    {400, &LexaroPlayerStateDataParcel::record},
    {401, &RaradidPlayerStateDataParcel::record},
    {402, &VadiRivePlayerStateDataParcel::record},
    {403, &DailyPuzzlePlayerStateDataParcel::record},
    {404, &ShowdownPlayerStateDataParcel::record},
});

// The first eight fields have the same names and numbers as in GameRulesDataParcel, but they are
// separate values: a change to RandomState in one parcel doesn't reach the other.
RECORD(GameHeaderDataParcel, Locale = 101, RandomSeed = 102, NudgeInterval = 103, RandomState = 104, IsFtueGame = 105,
    LastGameId = 106, NextGameId = 107, RematchStreak = 108, StartContext = 109, Metadata = 110, FirstGameContext = 111,
    GameMode = 112, GameType = 113);

// Actions and Players aren't listed here, which leaves them to the records of the subclasses;
// ClassicLexaroDataParcel gives them 204 and 205.
const RecordType GameRulesDataParcel::record = RecordType::Of<GameRulesDataParcel>("GameRulesDataParcel", {
    RECORD_FIELDS(GameRulesDataParcel, Locale = 101, RandomSeed = 102, NudgeInterval = 103, RandomState = 104, IsFtueGame = 105,
        LastGameId = 106, NextGameId = 107, RematchStreak = 108)
}, {
    {300, &ClassicLexaroDataParcel::record},
    {301, &RaradidDataParcel::record},
    {302, &VadiRiveDataParcel::record},
    {303, &DailyPuzzleDataParcel::record},
    {304, &ShowdownDataParcel::record},
});

}
