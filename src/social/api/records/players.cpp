#include "social/api/records/players.h"

#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"
#include "social/api/records/profile.h"

namespace Lexaro {

const RecordType AdsMopubGdprRequest::record = RecordType::Of<AdsMopubGdprRequest>("AdsMopubGdprRequest", nullptr, {
    {1, "Status", &AdsMopubGdprRequest::Status},
});

const RecordType FavoritesCountResponse::record = RecordType::Of<FavoritesCountResponse>("FavoritesCountResponse", nullptr, {
    {1, "Count", &FavoritesCountResponse::Count},
});

const RecordType ImageUploadResponse::record = RecordType::Of<ImageUploadResponse>("ImageUploadResponse", &Response::record, {
    {101, "Url", &ImageUploadResponse::Url},
});

const RecordType PlayerListRequest::record = RecordType::Of<PlayerListRequest>("PlayerListRequest", nullptr, {
    {1, "UserIds", &PlayerListRequest::UserIds},
    {2, "Skip", &PlayerListRequest::Skip},
    {3, "Take", &PlayerListRequest::Take},
});

const RecordType PlayerListResponse::record = RecordType::Of<PlayerListResponse>("PlayerListResponse", nullptr, {
    {1, "Players", &PlayerListResponse::Players},
});

const RecordType PlayerRandomRequest::record = RecordType::Of<PlayerRandomRequest>("PlayerRandomRequest", nullptr, {
    {1, "Rule", &PlayerRandomRequest::Rule},
    {2, "SessionTokenUserId", &PlayerRandomRequest::SessionTokenUserId},
    {3, "Take", &PlayerRandomRequest::Take},
});

const RecordType PlayerRequest::record = RecordType::Of<PlayerRequest>("PlayerRequest", nullptr, {
    {1, "UserId", &PlayerRequest::UserId},
});

const RecordType PlayerResponse::record = RecordType::Of<PlayerResponse>("PlayerResponse", nullptr, {
    {1, "Player", &PlayerResponse::Player},
});

const RecordType PlayerSearchRequest::record = RecordType::Of<PlayerSearchRequest>("PlayerSearchRequest", nullptr, {
    {1, "Query", &PlayerSearchRequest::Query},
    {2, "Skip", &PlayerSearchRequest::Skip},
    {3, "Take", &PlayerSearchRequest::Take},
    {4, "GameMode", &PlayerSearchRequest::GameMode},
    {5, "SkipBots", &PlayerSearchRequest::SkipBots},
    {6, "UseNewQuery", &PlayerSearchRequest::UseNewQuery},
});

const RecordType PlayerSettingsRequest::record = RecordType::Of<PlayerSettingsRequest>("PlayerSettingsRequest", nullptr, {
    {1, "TileTrailEnabled", &PlayerSettingsRequest::TileTrailEnabled},
    {2, "AudioEnabled", &PlayerSettingsRequest::AudioEnabled},
});

const RecordType PrivacyRequest::record = RecordType::Of<PrivacyRequest>("PrivacyRequest", nullptr, {
    {1, "OnlineStatus", &PrivacyRequest::OnlineStatus},
    {2, "HideFromSurfacedMatchs", &PrivacyRequest::HideFromSurfacedMatchs},
    {3, "HideFromSocial", &PrivacyRequest::HideFromSocial},
    {4, "HideSensitiveWords", &PrivacyRequest::HideSensitiveWords},
    {5, "ChatGlobalMute", &PrivacyRequest::ChatGlobalMute},
    {6, "RestrictLivePvpGames", &PrivacyRequest::RestrictLivePvpGames},
});

const RecordType SetDefaultGameModeRequest::record = RecordType::Of<SetDefaultGameModeRequest>("SetDefaultGameModeRequest", nullptr, {
    {1, "GameMode", &SetDefaultGameModeRequest::GameMode},
});

const RecordType LanguageRequest::record = RecordType::Of<LanguageRequest>("LanguageRequest", nullptr, {
    {1, "Language", &LanguageRequest::Language},
}, {
    {100, &EloRequest::record},
});

const RecordType EloRequest::record = RecordType::Of<EloRequest>("EloRequest", &LanguageRequest::record, {
    {101, "GameMode", &EloRequest::GameMode},
    {102, "GameType", &EloRequest::GameType},
});

const RecordType LanguageUpdateRequest::record = RecordType::Of<LanguageUpdateRequest>("LanguageUpdateRequest", nullptr, {
    {1, "PrimaryLanguage", &LanguageUpdateRequest::PrimaryLanguage},
    {2, "PlayedLanguages", &LanguageUpdateRequest::PlayedLanguages},
});

const RecordType SuggestedPlayersRequest::record = RecordType::Of<SuggestedPlayersRequest>("SuggestedPlayersRequest", nullptr, {
    {1, "Language", &SuggestedPlayersRequest::Language},
    {2, "Type", &SuggestedPlayersRequest::Type},
    {3, "RecommendationSize", &SuggestedPlayersRequest::RecommendationSize},
    {4, "Size", &SuggestedPlayersRequest::Size},
});

void PrivacyRequest::ApplyTo(ProfileDTO& profile) const {
    profile.PrivacyOnlineStatus = OnlineStatus;
    profile.PrivacyHideFromSearches = HideFromSurfacedMatchs;
    profile.PrivacyHideFromSocial = HideFromSocial;
    profile.PrivacyHideSensitiveWords = HideSensitiveWords;
    profile.PrivacyChatGlobalMute = ChatGlobalMute;
    profile.RestrictLivePVPGames = RestrictLivePvpGames;
}

}
