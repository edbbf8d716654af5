/*
 * Lists the numbered fields of the requests about games and of their answers. Most records name
 * their members directly. The request that creates a game is different: some of its fields pass
 * through getters and setters, so that one private list of opponents serves both the fields for a
 * single opponent and the field for several. The headers included here define the types that the
 * records' own header only declares.
 */
#include "rules/play/api/records/game_requests.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/enums/bots.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

RECORD(ProcessEventsRequest, Actions = 1);
RECORD(GameLocaleResponse, Language = 1);
RECORD(GetOrCreateGameResponse, Game = 1, IsNew = 2);
RECORD(WordDefinition, Word = 1, Definition = 2, Function = 3, Censured = 4, Exists = 5);
RECORD(WordDefinitionResponse, Definitions = 1);
RECORD(TransportBot, UserId = 1, Difficulty = 2, Identity = 3);
// This record derives from Response and numbers its own field from 101, as the other derived
// record here does. Records that derive directly from Record start at 1.
RECORD(BotGetResponse, Bots = 101);
RECORD(CommandEvent, Key = 1, Arguments = 3 | SkipAbsent);
RECORD(CommandInfo, Key = 1, Description = 2);
RECORD(CommandInfoList, Commands = 1 | SkipAbsent);
RECORD(CommandResponse, Message = 1);
RECORD(LexaroGameCreateOpponent, OpponentName = 1, OpponentGameCenterPlayerName = 2, OpponentUserId = 3);

// Fields 1 to 3 and 22 are views of the same list. With one opponent whose id is 42, field 3 gives
// 42 and field 22 gives a list with that opponent. With two opponents, 1 to 3 are absent, and
// setting an absent value neither adds an opponent nor throws, so 22 alone fills the list. Values
// for 1 to 3 without 22 still make a list of one.
const RecordType LexaroGameCreateRequest::record = RecordType::Of<LexaroGameCreateRequest>("LexaroGameCreateRequest", {
    {1, "OpponentName", Computed<&LexaroGameCreateRequest::OpponentName, &LexaroGameCreateRequest::SetOpponentName>()},
    {2, "OpponentGameCenterPlayerName", Computed<&LexaroGameCreateRequest::OpponentGameCenterPlayerName, &LexaroGameCreateRequest::SetOpponentGameCenterPlayerName>()},
    {3, "OpponentUserId", Computed<&LexaroGameCreateRequest::OpponentUserId, &LexaroGameCreateRequest::SetOpponentUserId>()},
    {4, "StartContext", &LexaroGameCreateRequest::StartContext},
    {5, "Locale", &LexaroGameCreateRequest::Locale},
    {6, "TournamentId", &LexaroGameCreateRequest::TournamentId},
    {7, "GameMode", &LexaroGameCreateRequest::GameMode},
    {8, "SitAndGoTierId", &LexaroGameCreateRequest::SitAndGoTierId},
    {9, "GameType", &LexaroGameCreateRequest::GameType},
    {10, "GameConfigOverrideId", &LexaroGameCreateRequest::GameConfigOverrideId},
    {11, "GameIdToRematch", &LexaroGameCreateRequest::GameIdToRematch},
    {12, "GameCreationFunnel", &LexaroGameCreateRequest::GameCreationFunnel},
    {13, "SitAndGoRoomId", &LexaroGameCreateRequest::SitAndGoRoomId},
    {14, "ExpectedEntryCost", &LexaroGameCreateRequest::ExpectedEntryCost},
    {15, "TreeClimbKey", &LexaroGameCreateRequest::TreeClimbKey},
    {16, "PreGameBoostListings", &LexaroGameCreateRequest::PreGameBoostListings},
    {17, "ExpressKey", &LexaroGameCreateRequest::ExpressKey},
    {18, "DifficultyKey", &LexaroGameCreateRequest::DifficultyKey},
    {19, "DailyPuzzleKey", &LexaroGameCreateRequest::DailyPuzzleKey},
    {20, "ShowdownEventId", &LexaroGameCreateRequest::ShowdownEventId},
    {21, "Metadata", &LexaroGameCreateRequest::Metadata},
    {22, "Opponents", Computed<&LexaroGameCreateRequest::Opponents, &LexaroGameCreateRequest::SetOpponents>()},
    {23, "BotDifficultyKey", &LexaroGameCreateRequest::BotDifficultyKey},
});

// The request with pages is registered as subtype 100, so it can stand wherever a plain list
// request is expected.
const RecordType LexaroGameListRequest::record = RecordType::Of<LexaroGameListRequest>("LexaroGameListRequest", {
    RECORD_FIELDS(LexaroGameListRequest, ExistingGames = 1, LastDateTime = 2)
}, {
    {100, &LexaroGameListPaginationRequest::record},
});

// The base uses 1 and 2 for fields and 100 for the subtype, so these start at 101 to stay clear of
// them.
RECORD(LexaroGameListPaginationRequest, GameStatusFilter = 101, OpponentUserIdFilter = 102, Descending = 103, PageNumber = 104,
    Take = 105, GameModeFilter = 106, GameTypeFilter = 107);

}
