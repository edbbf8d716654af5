/*
 * Numbers the fields of a classic game's state and of the records inside it. Fields that a base
 * class has already numbered, such as Locale or UserId, aren't repeated, and the derived parcels
 * then count from 201. Parcels directly under DataParcel count from 101, and plain records from 1.
 */
#include "rules/play/api/records/classic_parcels.h"

#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/data_parcel.h"

namespace Lexaro {

RECORD(AdventuresRackTypeConfig, Label = 1, PossibleWords = 2, WordsAvgScore = 3, WordsAvgLength = 4);
RECORD(QuarantineTurnLetter, Letter = 1, Turn = 2);
RECORD(AdventuresRackModifiers, MaxRackRetries = 1, RackType = 2);
RECORD(AdventureDataParcel, TreeClimbKey = 101, PurchasedExtensions = 102, Run = 103, Level = 104, QuarantinedLetters = 105,
    AdventuresRackModifiers = 106, QuarantineTurns = 107, LevelId = 108, StageNumber = 110, RetryNumber = 111);
RECORD(RiggedRackConfig, Turns = 1, Vowels = 2, Consonants = 3, MaxRepeatLetters = 4, ExplicitRig = 5 | SkipAbsent,
    ExplicitPlayerRigs = 6 | SkipAbsent);
// Actions and Players are members of GameRulesDataParcel, but its record doesn't list them, so
// they need numbers here. Events has none because it is neither stored nor sent. BotDifficultyKey
// and BotDifficultyKeyEnum are separate fields, and setting one doesn't set the other.
RECORD(ClassicLexaroDataParcel, BoardLayout = 201, BoardState = 202, TileBag = 203, Actions = 204, Players = 205,
    PointsToXpMultiplier = 206, RiggedRack = 207, CloseGameScoreDeltaThreshold = 208, BotDifficultyKey = 209,
    DelegateRackRefill = 210, DoNotValidateWords = 212, IncludeInSummaryInternal = 213, BotDifficultyKeyEnum = 214);
RECORD(LexaroDuelDataParcel, TreeClimbKey = 101);
RECORD(LexaroExpressDataParcel, ExpressKey = 101);
RECORD(TurnRewardsModel, TurnRewards = 1, RewardsProcessed = 2);
RECORD(LexaroPlayerStateDataParcel, Rack = 201, RackTilesOffset = 202, TurnRewardsModel = 203, ReengagementAttempted = 204,
    SpecialBlankTiles = 205, Status = 206);
RECORD(PlayAFriendRewardsDataParcel, TurnRewards = 101, GameCreationRewards = 102);
RECORD(TurnChallengeDataParcel, TurnChallengeType = 101, TurnChallengeGameOverWaitingTimeSeconds = 102);

}
