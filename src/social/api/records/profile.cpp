#include "social/api/records/profile.h"

#include "metagame/api/records/metagame_objects.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

const RecordType ProfileStatsDTO::record = RecordType::Of<ProfileStatsDTO>("ProfileStatsDTO", nullptr, {
    {1, "UserStats", &ProfileStatsDTO::UserStats},
    {2, "WordStats", &ProfileStatsDTO::WordStats},
    {3, "RecentData", &ProfileStatsDTO::RecentData},
});

const RecordType ProfileDTO::record = RecordType::Of<ProfileDTO>("ProfileDTO", &BasePlayer::record, {
    {101, "Stats", &ProfileDTO::Stats},
    {102, "UserMetagameObjects", &ProfileDTO::UserMetagameObjects},
    {103, "HeadToHead", &ProfileDTO::HeadToHead},
    {104, "LastDatePlayed", &ProfileDTO::LastDatePlayed},
    {105, "FtueTutorialState", &ProfileDTO::FtueTutorialState},
    {106, "FtueTutorialStateHistory", &ProfileDTO::FtueTutorialStateHistory},
    {107, "NoAdsExpiration", &ProfileDTO::NoAdsExpiration},
    {108, "PrivacyOnlineStatus", &ProfileDTO::PrivacyOnlineStatus},
    {109, "PrivacyHideFromSearches", &ProfileDTO::PrivacyHideFromSearches},
    {110, "PrivacyHideFromSocial", &ProfileDTO::PrivacyHideFromSocial},
    {111, "AdditionalStats", &ProfileDTO::AdditionalStats},
    {112, "PrivacyHideSensitiveWords", &ProfileDTO::PrivacyHideSensitiveWords},
    {113, "AdsMopubGdpr", &ProfileDTO::AdsMopubGdpr},
    {114, "DefaultGameMode", &ProfileDTO::DefaultGameMode},
    {115, "WasAffectedByStreamlineKillswitch", &ProfileDTO::WasAffectedByStreamlineKillswitch},
    {116, "ForceDefaultGameMode", &ProfileDTO::ForceDefaultGameMode},
    {117, "PrivacyChatGlobalMute", &ProfileDTO::PrivacyChatGlobalMute},
    {118, "GameModeClientSwitchEnabled", &ProfileDTO::GameModeClientSwitchEnabled},
    {119, "GameRoomsLanguage", &ProfileDTO::GameRoomsLanguage},
    {120, "SettingIsTileTrailEnabled", &ProfileDTO::SettingIsTileTrailEnabled},
    {121, "SettingIsAudioEnabled", &ProfileDTO::SettingIsAudioEnabled},
    {122, "RestrictLivePVPGames", &ProfileDTO::RestrictLivePVPGames},
    {123, "IsRecentlyReengaged", &ProfileDTO::IsRecentlyReengaged},
    {124, "DaysSinceReengagement", &ProfileDTO::DaysSinceReengagement},
    {126, "WPMExpiration", &ProfileDTO::WPMExpiration},
});

const RecordType ProfileResponse::record = RecordType::Of<ProfileResponse>("ProfileResponse", nullptr, {
    {1, "Profile", &ProfileResponse::Profile},
    {2, "LastRefresh", &ProfileResponse::LastRefresh},
    {3, "LastPlayerRefresh", &ProfileResponse::LastPlayerRefresh},
});

}
