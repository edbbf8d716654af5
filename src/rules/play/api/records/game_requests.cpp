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

const RecordType ProcessEventsRequest::record = RecordType::Of<ProcessEventsRequest>("ProcessEventsRequest", nullptr, {
    {1, "Actions", &ProcessEventsRequest::Actions},
});

const RecordType GameLocaleResponse::record = RecordType::Of<GameLocaleResponse>("GameLocaleResponse", nullptr, {
    {1, "Language", &GameLocaleResponse::Language},
});

const RecordType GetOrCreateGameResponse::record = RecordType::Of<GetOrCreateGameResponse>("GetOrCreateGameResponse", nullptr, {
    {1, "Game", &GetOrCreateGameResponse::Game},
    {2, "IsNew", &GetOrCreateGameResponse::IsNew},
});

const RecordType WordDefinition::record = RecordType::Of<WordDefinition>("WordDefinition", nullptr, {
    {1, "Word", &WordDefinition::Word},
    {2, "Definition", &WordDefinition::Definition},
    {3, "Function", &WordDefinition::Function},
    {4, "Censured", &WordDefinition::Censured},
    {5, "Exists", &WordDefinition::Exists},
});

const RecordType WordDefinitionResponse::record = RecordType::Of<WordDefinitionResponse>("WordDefinitionResponse", nullptr, {
    {1, "Definitions", &WordDefinitionResponse::Definitions},
});

const RecordType TransportBot::record = RecordType::Of<TransportBot>("TransportBot", nullptr, {
    {1, "UserId", &TransportBot::UserId},
    {2, "Difficulty", &TransportBot::Difficulty},
    {3, "Identity", &TransportBot::Identity},
});

const RecordType BotGetResponse::record = RecordType::Of<BotGetResponse>("BotGetResponse", &Response::record, {
    {101, "Bots", &BotGetResponse::Bots},
});

const RecordType CommandEvent::record = RecordType::Of<CommandEvent>("CommandEvent", nullptr, {
    {1, "Key", &CommandEvent::Key},
    {3, "Arguments", &CommandEvent::Arguments, SkipAbsent},
});

const RecordType CommandInfo::record = RecordType::Of<CommandInfo>("CommandInfo", nullptr, {
    {1, "Key", &CommandInfo::Key},
    {2, "Description", &CommandInfo::Description},
});

const RecordType CommandInfoList::record = RecordType::Of<CommandInfoList>("CommandInfoList", nullptr, {
    {1, "Commands", &CommandInfoList::Commands, SkipAbsent},
});

const RecordType CommandResponse::record = RecordType::Of<CommandResponse>("CommandResponse", nullptr, {
    {1, "Message", &CommandResponse::Message},
});

const RecordType LexaroGameCreateOpponent::record = RecordType::Of<LexaroGameCreateOpponent>("LexaroGameCreateOpponent", nullptr, {
    {1, "OpponentName", &LexaroGameCreateOpponent::OpponentName},
    {2, "OpponentGameCenterPlayerName", &LexaroGameCreateOpponent::OpponentGameCenterPlayerName},
    {3, "OpponentUserId", &LexaroGameCreateOpponent::OpponentUserId},
});

const RecordType LexaroGameCreateRequest::record = RecordType::Of<LexaroGameCreateRequest>("LexaroGameCreateRequest", nullptr, {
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

const RecordType LexaroGameListRequest::record = RecordType::Of<LexaroGameListRequest>("LexaroGameListRequest", nullptr, {
    {1, "ExistingGames", &LexaroGameListRequest::ExistingGames},
    {2, "LastDateTime", &LexaroGameListRequest::LastDateTime},
}, {
    {100, &LexaroGameListPaginationRequest::record},
});

const RecordType LexaroGameListPaginationRequest::record = RecordType::Of<LexaroGameListPaginationRequest>("LexaroGameListPaginationRequest", &LexaroGameListRequest::record, {
    {101, "GameStatusFilter", &LexaroGameListPaginationRequest::GameStatusFilter},
    {102, "OpponentUserIdFilter", &LexaroGameListPaginationRequest::OpponentUserIdFilter},
    {103, "Descending", &LexaroGameListPaginationRequest::Descending},
    {104, "PageNumber", &LexaroGameListPaginationRequest::PageNumber},
    {105, "Take", &LexaroGameListPaginationRequest::Take},
    {106, "GameModeFilter", &LexaroGameListPaginationRequest::GameModeFilter},
    {107, "GameTypeFilter", &LexaroGameListPaginationRequest::GameTypeFilter},
});

}
