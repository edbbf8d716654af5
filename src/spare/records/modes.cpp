/*
 * Builds the static field tables for the game mode records, which cover adventures, challenges,
 * live events and tournaments, and also holds the one function with a body,
 * ArenaConfigDto::Default(). Larger records refer to smaller ones through Ref members, so each
 * table describes just one layer: an adventure leads to its levels, a level to its board, and a
 * board to its tiles. A change to a nested struct is therefore made in that struct's own line. The
 * nested namespace at the end has a separate table for a response whose name is also used in the
 * outer one.
 */
#include "spare/records/modes.h"

#include "metagame/api/records/dynamic_content.h"
#include "modes/api/enums/adventures.h"
#include "modes/api/enums/leagues.h"
#include "modes/api/enums/tournaments.h"
#include "modes/api/enums/tree_climb.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/leagues.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/live_tournaments.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/api/records/showdown.h"
#include "modes/api/records/tournaments.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/statistics.h"
#include "spare/records/metagame.h"
#include "spare/records/rules.h"

namespace Lexaro {

RECORD(AdventureCompletionRewardDto, CommodityKey = 1, Quantity = 2);
RECORD(AdventuresBoardConfig, BoardSizeX = 1, BoardSizeY = 2, IsScrollable = 3, VisibleSizeX = 4,
    VisibleSizeY = 5, VisiblePosX = 6, VisiblePosY = 7, RackType = 8);
RECORD(AdventuresWingsConfig, Id = 1, TileId = 2, Value = 3);
RECORD(AdventuresTileSettings, BonusAmount = 1, WingsConfig = 2);
RECORD(AdventuresWall, Left = 1, Right = 2, Top = 3, Bottom = 4);
RECORD(AdventuresTile, Id = 1, Type = 2, SecondaryType = 3, Value = 4, Walls = 5);
RECORD(AdventuresBoard, Tiles = 1);
RECORD(AdventureLevelDto, Url = 1, Name = 2, Date = 3, Language = 4, BoardConfig = 5, WinningConditions = 6,
    TileSettings = 7, Board = 8, Number = 9, Id = 10, Difficulty = 11);
RECORD(AdventureLevelRewardDto, LevelNumber = 1, CommodityKey = 2, Quantity = 3);
RECORD(AdventureVariantDto, LevelRewards = 1, CompletionReward = 2, Iteration = 3, IsRepeteable = 4);
// Tags is the only field in these tables that carries SkipAbsent. The flag is part of the same
// expression as the number 8, so edit them with care.
RECORD(AdventureDto, Key = 1, Name = 2, IsActive = 3, StartDate = 4, EndDate = 5, Levels = 6, Variants = 7,
    Tags = 8 | SkipAbsent, MinAppVersionRequired = 9);
RECORD(ArenaConfigDto, RetryIntervals = 1);
// Makes a new object on each call, so a caller can change its config without affecting anyone
// else's.
Ref<ArenaConfigDto> ArenaConfigDto::Default() {
    auto config = Make<ArenaConfigDto>();
    // Eight rising values, so valid indexes run from 0 to 7: index 3 gives 10 and index 7 gives
    // 120. Code that steps through them must stop or hold at the last one.
    config->RetryIntervals = {1, 2, 5, 10, 15, 30, 60, 120};
    return config;
}
// The struct derives from Response, and its own fields are numbered from 101 instead of 1.
// TournamentEntryFee, which also has a base with its own type, starts at 101 too.
RECORD(MultiChallengeDismissResponse, ChallengeInventoryAdjustments = 101, UpdatedChallenges = 102);
RECORD(ChallengeUpdatedBatchDomainEvent, Challenges = 1, Milestones = 2);
// A record with no fields still needs its line, which defines the static member that recordType()
// returns.
RECORD(GlobalStatsResponse);
RECORD(PeriodBestStat, PeriodType = 1, UserId = 2, Stat = 3, Value = 4, Locale = 5, PlayedWord = 6);
RECORD(LivePVPAnswerInviteResponse);
RECORD(LivePVPOpponentLeaveSessionEvent, InformedBy = 1, SessionId = 2);
RECORD(LiveTournamentPlayerEliminatedEvent, TournamentId = 1, UserId = 2, Version = 3, Round = 4);
// Number 3 is the bool IsReEntry here, but the int Version in LiveTournamentPlayerEliminatedEvent.
// Pick the table by event type before reading any field by number.
RECORD(LiveTournamentPlayerJoinedEvent, TournamentId = 1, UserId = 2, IsReEntry = 3, Version = 4);
RECORD(LiveTournamentRoundEndedEvent, TournamentId = 1, Round = 2, EndTime = 3);
RECORD(LiveTournamentRoundStartedEvent, TournamentId = 1, Round = 2, RoundEndTime = 3);
RECORD(LiveTournamentRoundTimeData, Round = 1, StartTime = 2, EndTime = 3);
RECORD(LiveTournamentRoundTimesUpdatedEvent, TournamentId = 1, RoundTimes = 2, Version = 3);
RECORD(LiveTournamentServerEvent, TournamentId = 1, Type = 2, Base64Data = 3);
RECORD(LiveTournamentStartedEvent, TournamentId = 1, FirstRoundStartTime = 2);
RECORD(GenerateShareTournamentImageRequest, TournamentId = 1, Brand = 2, Locale = 3);
RECORD(GenerateShareTournamentImageResponse, Location = 1);
RECORD(LexaroTournamentMatchServerEvent, TournamentId = 1, Type = 2, Base64Data = 3);
RECORD(TournamentResponse, Tournament = 1);
RECORD(ShowdownTournamentEndedEvent, TournamentId = 1);
RECORD(GetStandingsResponse, Standings = 1);
// The numbers skip 8, 9 and 13. Leave the gaps alone, as renumbering would give RankPrizes or
// MetaData a different identity.
RECORD(TournamentHeader, Id = 1, Name = 2, Type = 3, Start = 4, End = 5, LastEntry = 6, Status = 7,
    EntryCommodityKey = 10, EntryCosts = 11, RankPrizes = 12, MetaData = 14);
RECORD(LexaroTournamentPlayer, Rank = 1, Scores = 2, CumulativeScore = 3, HasEntered = 4);
RECORD(GetTournamentResponse, TournamentHeader = 1, EntryFee = 2, TournamentPlayer = 3);
RECORD(ListTournamentsRequest, Filters = 1, Locale = 2);
RECORD(ListTournamentsResponseItem, TournamentHeaders = 1, ReferenceId = 2);
RECORD(ListTournamentsResponse, Items = 1);
RECORD(TournamentWinResult, TournamentHeader = 1, TournamentPlayer = 2, PrizesWon = 3);
RECORD(PendingTournamentWinNotificationsResponse, TournamentResults = 1);
RECORD(TournamentEntryFee, TournamentType = 101);
RECORD(PrizeTier, TierLevel = 1, Type = 2, Threshold = 3, Prizes = 4);
RECORD(PrizeTierClaim, TierLevel = 1, ClaimedDate = 2);
RECORD(LexaroTreeClimbAdventureAcknowledgeResponse, Tree = 1, LastAcknowledgedScore = 2);
RECORD(LexaroTreeClimbGauntletAcknowledgeResponse, Tree = 1, LastAcknowledgedScore = 2);

}

namespace Lexaro::LexaroTournaments {

// A different type from the outer ListTournamentsResponse: number 1 holds LexaroTournamentDto
// objects here and ListTournamentsResponseItem objects there.
RECORD(ListTournamentsResponse, Tournaments = 1);

}
