#include "rules/play/api/records/game.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/action.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/records/invites.h"
#include "wire/api/enums/small_modules.h"

namespace Lexaro {

const RecordType GameModuleConfig::record = RecordType::Of<GameModuleConfig>("GameModuleConfig", nullptr, {
    {1, "Id", &GameModuleConfig::Id},
    {2, "MinClientVersion", &GameModuleConfig::MinClientVersion},
    {3, "Modules", &GameModuleConfig::Modules},
});

const RecordType BaseGameDto::record = RecordType::Of<BaseGameDto>("BaseGameDto", nullptr, {
    {1, "GameId", &BaseGameDto::GameId},
    {2, "Version", &BaseGameDto::Version},
    {3, "GameType", &BaseGameDto::GameType},
    {4, "GameMode", &BaseGameDto::GameMode},
    {5, "Status", &BaseGameDto::Status},
    {6, "CurrentPlayerId", &BaseGameDto::CurrentPlayerId},
    {7, "WinningPlayerId", &BaseGameDto::WinningPlayerId},
    {8, "ResigningPlayerId", &BaseGameDto::ResigningPlayerId},
    {9, "GameOverReason", &BaseGameDto::GameOverReason},
    {10, "Players", &BaseGameDto::Players},
    {11, "StartDate", &BaseGameDto::StartDate},
    {12, "NextNudgeDate", &BaseGameDto::NextNudgeDate},
    {13, "LastTurnDate", &BaseGameDto::LastTurnDate},
    {14, "Config", &BaseGameDto::Config},
    {15, "StartContext", &BaseGameDto::StartContext},
    {16, "IsAutoForfeit", &BaseGameDto::IsAutoForfeit},
    {17, "GameCreateFunnel", &BaseGameDto::GameCreateFunnel},
    {18, "DisconnectedPlayerId", &BaseGameDto::DisconnectedPlayerId},
});

const RecordType ClientCreateGameUpdateDto::record = RecordType::Of<ClientCreateGameUpdateDto>("ClientCreateGameUpdateDto", &DynamicActionBaseDto::record, {
    {101, "GameId", &ClientCreateGameUpdateDto::GameId},
});

const RecordType GameDetailDto::record = RecordType::Of<GameDetailDto>("GameDetailDto", &BaseGameDto::record, {
    {101, "Data", &GameDetailDto::Data},
    {102, "Expires", &GameDetailDto::Expires},
});

const RecordType GameSummaryDto::record = RecordType::Of<GameSummaryDto>("GameSummaryDto", &BaseGameDto::record, {
    {101, "SummaryData", &GameSummaryDto::SummaryData},
});

const RecordType HarbixGameHistory::record = RecordType::Of<HarbixGameHistory>("HarbixGameHistory", nullptr, {
    {1, "Games", &HarbixGameHistory::Games},
    {2, "RemovedGameIds", &HarbixGameHistory::RemovedGameIds},
    {3, "LastRefresh", &HarbixGameHistory::LastRefresh},
});

const RecordType HarbixGamesListResponse::record = RecordType::Of<HarbixGamesListResponse>("HarbixGamesListResponse", nullptr, {
    {1, "Games", &HarbixGamesListResponse::Games},
    {2, "RemovedGameIds", &HarbixGamesListResponse::RemovedGameIds},
});

const RecordType GameNudgeDomainEvent::record = RecordType::Of<GameNudgeDomainEvent>("GameNudgeDomainEvent", nullptr, {
    {1, "SenderId", &GameNudgeDomainEvent::SenderId},
    {2, "GameId", &GameNudgeDomainEvent::GameId},
});

const RecordType GameUpdateDomainEvent::record = RecordType::Of<GameUpdateDomainEvent>("GameUpdateDomainEvent", nullptr, {
    {1, "SenderId", &GameUpdateDomainEvent::SenderId},
    {2, "GameId", &GameUpdateDomainEvent::GameId},
    {3, "NextTurn", &GameUpdateDomainEvent::NextTurn},
});

const RecordType BasePlayer::record = RecordType::Of<BasePlayer>("BasePlayer", nullptr, {
    {1, "UserId", &BasePlayer::UserId},
    {2, "Name", &BasePlayer::Name},
    {3, "DisplayName", &BasePlayer::DisplayName},
    {4, "PictureUrl", &BasePlayer::PictureUrl},
    {5, "Level", &BasePlayer::Level},
    {6, "PlayerType", &BasePlayer::PlayerType},
    {7, "Traits", &BasePlayer::Traits},
    {8, "VanityItems", &BasePlayer::VanityItems},
    {9, "LastSeen", &BasePlayer::LastSeen},
    {10, "OnlineStatus", &BasePlayer::OnlineStatus},
    {11, "FacebookId", &BasePlayer::FacebookId},
    {13, "PrimaryLanguage", &BasePlayer::PrimaryLanguage},
    {14, "PlayedLanguages", &BasePlayer::PlayedLanguages},
    {15, "Xp", &BasePlayer::Xp},
    {16, "SpiritAnimal", &BasePlayer::SpiritAnimal},
    {17, "InviteToken", &BasePlayer::InviteToken},
    {18, "IsBlocked", &BasePlayer::IsBlocked},
    {19, "HasBlockedMe", &BasePlayer::HasBlockedMe},
    {20, "Created", &BasePlayer::Created},
    {21, "IsFavorite", &BasePlayer::IsFavorite},
    {22, "ProfilePictureApproved", &BasePlayer::ProfilePictureApproved},
    {23, "PlayerAttributes", &BasePlayer::PlayerAttributes},
    {24, "LeagueTierId", &BasePlayer::LeagueTierId},
    {25, "IsFbFriend", &BasePlayer::IsFbFriend},
    {26, "LastRefresh", &BasePlayer::LastRefresh},
    {27, "IsAddressBookConnected", &BasePlayer::IsAddressBookConnected},
    {28, "IsAddressBookFriend", &BasePlayer::IsAddressBookFriend},
    {29, "DefaultGameMode", &BasePlayer::DefaultGameMode},
    {30, "IsPhoneNumberVerified", &BasePlayer::IsPhoneNumberVerified},
    {31, "HighestClientVersion", &BasePlayer::HighestClientVersion},
    {32, "IsAvailableToLexaroDotComInvite", &BasePlayer::IsAvailableToLexaroDotComInvite},
    {33, "PictureSmallUrl", &BasePlayer::PictureSmallUrl},
    {34, "WebUsername", &BasePlayer::WebUsername},
});

const RecordType Prize::record = RecordType::Of<Prize>("Prize", nullptr, {
    {1, "CommodityKey", &Prize::CommodityKey},
    {2, "Quantity", &Prize::Quantity},
});

}
