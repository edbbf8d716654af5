/*
 * Defines the static record of each struct in the header, which the struct's recordType() then
 * returns. A RECORD line pairs the fields of one struct with numbers. The numbers count only
 * within that struct and aren't positions, since some lists skip values. Structs that derive from
 * Response number their own fields from 101, the others from 1. A field added to a struct needs a
 * pair here as well, with a number that no other field of the struct has.
 */
#include "modes/api/records/showdown.h"

#include "metagame/api/records/costs.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/enums/showdown.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/modes/api/enums/puzzles.h"
#include "rules/play/api/records/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(ShowdownClaimRewardsRequest, ExitType = 1, RewardsType = 2);
RECORD(ShowdownClaimRewardsResponse, Adjustments = 1, InboxRewards = 2);
RECORD(ShowdownDebugOpponentsScoreRequest, ExpectedResult = 1, PlayerScore = 2);
RECORD(ShowdownRoundDto, RoundIndex = 1, Rewards = 2, AllowsBuyback = 3, IsJackpot = 4, BuybackCost = 5, ExtraRewards = 6);
RECORD(ShowdownPlayerScoreDto, PlayerId = 1, Score = 2, Rank = 3);
// 102 to 104 and 111 aren't used. Don't close such gaps: whatever knows Status by the number 105
// would no longer find it there.
RECORD(ShowdownPlayerEventResponse, EventId = 101, Status = 105, Game = 106, BuyBacksAvailable = 107, Shard = 108,
    CurrentRound = 109, PlayerScore = 110, BuybackPeriodStartTime = 112, VideoAdsEntriesAvailable = 113, PusherChannel = 114,
    TournamentWaitExpirationTime = 115, TournamentStartTime = 116, ClaimRewardsStatus = 117);
RECORD(ShowdownEventResponse, EventId = 101, StartTime = 103, EndTime = 104, TotalRounds = 106, TotalPlayers = 107, Rounds = 110,
    EligibilityRules = 111, TicketsEntryFee = 112, GemsEntryFee = 113, RewardsForFirstRoundLose = 114, RoundGracePeriod = 115,
    BuyBackAndTopPlayersPhaseDurationSeconds = 116, DecompressionPhaseDurationSeconds = 117, RoundPreparationSeconds = 118,
    AckPending = 119, MinSecondsLeftToSkipSpectatorMode = 120, DelayAfterWaitTime = 121, PlayerData = 122, AssetName = 123,
    BundleName = 124);
RECORD(ShowdownPlayerDto, PlayerId = 1, Status = 2, DisplayName = 3, PictureUrl = 4, VanityItems = 5);
RECORD(LiveTournamentPlayerScoreData, UserId = 1, Score = 2, Rank = 3);
RECORD(ShowdownTournamentRoundStatus, Round = 1, StartTime = 2, EndTime = 3);
RECORD(ShowdownEventStatusResponse, EventId = 101, CurrentPlayers = 106, Version = 107, CurrentRoundWordHighScores = 108,
    CurrentRoundTotalHighScores = 109, CurrentRoundHasBeenProcessed = 110, CurrentRoundIndex = 111, Rounds = 112);
RECORD(ShowdownLevelDto, TimeLimit = 1, RackSize = 2, WordSize = 3, PremiumSquares = 4, TargetScore = 5, Key = 6);
RECORD(ShowdownPlayerPreferencesDto, Locale = 1);
RECORD(ShowdownOverviewResponse, Events = 101, PlayerPreferences = 102);
// The four events share field names but not numbers: Round is 4 here, 3 in
// ShowdownQuickReactionEvent and 2 in ShowdownRoundWordHighScoresEvent. A pair copied from one
// line to another can collide, as Round = 2 would with UserId here.
RECORD(ShowdownPlayerEliminatedEvent, TournamentId = 1, UserId = 2, Version = 3, Round = 4);
RECORD(ShowdownPlayerJoinedEvent, TournamentId = 1, UserId = 2, IsReEntry = 3, Version = 4, DisplayName = 5, PictureUrl = 6,
    VanityItems = 7);
RECORD(ShowdownQuickReactionEvent, TournamentId = 1, UserId = 2, Round = 3, ReactionId = 4);
RECORD(ShowdownRoundWordHighScoresEvent, TournamentId = 1, Round = 2, HighScores = 3);
RECORD(ShowdownSpecialTile, Score = 1, Probability = 2);
// The numbers pass from 3 to 5, so RoundIndex is the fourth field but has number 5.
RECORD(ShowdownStartRequest, EventId = 1, ExpectedEntryCost = 2, StartMode = 3, RoundIndex = 5, Locale = 6,
    GameCreationFunnel = 7);
RECORD(ShowdownUpdatePreferencesRequest, Locale = 1);

}
