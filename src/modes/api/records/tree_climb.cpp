/*
 * Defines the static records for duels, gauntlets, adventures and express events by pairing their
 * fields with numbers. Responses refer to trees, adventure trees to levels, and levels to boards
 * and winning conditions; each struct in that chain has a RECORD line of its own, and a new nested
 * struct needs one too. Types built on TreeClimbDto number their own fields above 100, and their
 * lines don't repeat the fields of that base.
 */
#include "modes/api/records/tree_climb.h"

#include "modes/api/enums/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(AlertSpotMetadataDto, StyleId = 1, DynamicContentId = 2);
RECORD(BoardDifficultyPercentile, Difficulty = 1, Percentile = 2);
RECORD(GauntletLevelDefinition, NumberOfBoards = 1, IsSafeZone = 2, IsHardLevel = 3, LossAversionCost = 4, LevelOrder = 5);
RECORD(LexaroExpressEventDto, Id = 1, Key = 2, Name = 3, StartDate = 4, EndDate = 5, GracePeriod = 6, Active = 7, Turns = 8,
    Weight = 9, EligibilityRuleId = 10, BoardLayoutOverrideId = 11, BurstTag = 12, BurstTagVisible = 13, EligibilityRules = 14,
    BoardLayoutSize = 15);
RECORD(LexaroExpressResponse, Events = 1, DefaultBoardLayoutSize = 2);
RECORD(TreeClimbMatch, OpponentId = 1, WinnerId = 2, MyScore = 3, OpponentScore = 4, GameId = 5);
RECORD(LexaroTreeClimbDto, WinningMatches = 101, StyleId = 102, EnableFullChat = 103, Weight = 104, EligibilityRules = 105,
    ConfigOverride = 106, BoostStoreOverride = 107, CooldownStoreOverride = 108, AssetName = 109);
RECORD(LexaroTreeClimbAcknowledgeResponse, Tree = 1, LastAcknowledgedScore = 2);
RECORD(LexaroTreeClimbAdventureWinningConditionsDto, MovementsCount = 1, ScoreGoal = 2, FinishLine = 3, CompleteAllConditions = 4,
    RunDifficultyUnmodifiable = 5);
RECORD(LexaroTreeClimbAdventureSquareDto, IsEnabled = 1, PremiumType = 2);
// Squares is the one field here with a flag joined to its number. If you rewrite the pair, keep
// SkipAbsent along with the 1, or the field loses its special treatment.
RECORD(LexaroTreeClimbAdventureBoard, Squares = 1 | SkipAbsent, Disabled = 2, Width = 3, Height = 4, ChangingMultipliers = 5,
    MultiplierGenerators = 6, GoldenTileSquares = 7, GeneratedMultipliersPerBonus = 8, FinishLineSquares = 9);
RECORD(LexaroTreeClimbAdventureLevelDto, Number = 1, WinningConditions = 2, Board = 3, LevelId = 4, BaseRackType = 5,
    Difficulty = 6);
RECORD(TreeClimbGameResult, Level = 1, HasWon = 2);
RECORD(LexaroTreeClimbAdventuresDto, StyleId = 101, AssetName = 102, CooldownStoreOverride = 103, Weight = 104, Locale = 105,
    CurrentLevel = 106, Levels = 107, EligibilityRules = 108, CurrentRun = 109, GamesResultHistory = 110,
    MinAppVersionRequired = 111, IsEventPlayed = 112, AlertSpot = 113);
RECORD(LexaroTreeClimbAdventureEnergy, MaxHearts = 1, HeartsRefreshInterval = 2, HeartsRechargeDate = 3);
// Energy has number 101 although the struct derives straight from Record, so a number above 100
// doesn't prove that there is a base with fields of its own.
RECORD(LexaroTreeClimbAdventureResponse, Trees = 1, Energy = 101);
// 101, 103 and 107 aren't used. StyleId is 102 here and in LexaroTreeClimbDto but 101 in
// LexaroTreeClimbAdventuresDto, so don't copy numbers between the three trees.
RECORD(LexaroTreeClimbGauntletDto, StyleId = 102, Weight = 104, EligibilityRules = 105, ConfigOverride = 106,
    CooldownStoreOverride = 108, AssetName = 109, LevelDefinitions = 110, Locale = 111, CurrentLevel = 112, PlayerSegment = 113,
    HasPendingLossAversion = 114);
RECORD(LexaroTreeClimbGauntletResponse, Trees = 1);
RECORD(LexaroTreeClimbResponse, Trees = 1);
RECORD(PayAheadRequest, ListingId = 1, BypassCharmId = 2);
RECORD(TreeClimbClaimMultipleRequest, TreeId = 1, RewardKeys = 2, TreeLevel = 3, TreeStage = 4);

}
