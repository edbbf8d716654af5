/*
 * Gives the three profile types their field tables, where ProfileDTO, which extends BasePlayer,
 * numbers its fields from 101 and the other two, which extend Record, from 1.
 */
#include "social/api/records/profile.h"

#include "metagame/api/records/metagame_objects.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

RECORD(ProfileStatsDTO, UserStats = 1, WordStats = 2, RecentData = 3);
// DefaultGameMode isn't declared in ProfileDTO but inherited, and still has its number, 114, here.
// The numbers skip 125, so they don't follow from a field's position in the list.
RECORD(ProfileDTO, Stats = 101, UserMetagameObjects = 102, HeadToHead = 103, LastDatePlayed = 104, FtueTutorialState = 105,
    FtueTutorialStateHistory = 106, NoAdsExpiration = 107, PrivacyOnlineStatus = 108, PrivacyHideFromSearches = 109,
    PrivacyHideFromSocial = 110, AdditionalStats = 111, PrivacyHideSensitiveWords = 112, AdsMopubGdpr = 113,
    DefaultGameMode = 114, WasAffectedByStreamlineKillswitch = 115, ForceDefaultGameMode = 116, PrivacyChatGlobalMute = 117,
    GameModeClientSwitchEnabled = 118, GameRoomsLanguage = 119, SettingIsTileTrailEnabled = 120, SettingIsAudioEnabled = 121,
    RestrictLivePVPGames = 122, IsRecentlyReengaged = 123, DaysSinceReengagement = 124, WPMExpiration = 126);
RECORD(ProfileResponse, Profile = 1, LastRefresh = 2, LastPlayerRefresh = 3);

}
