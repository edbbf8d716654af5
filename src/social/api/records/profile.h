// A player's profile with all statistics.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "sdk/ads/api/enums/ads.h"
#include "social/api/enums/players.h"

namespace Lexaro {

struct HeadToHeadStatsDto;
struct StatWordPlay;
struct SubscriberStats;
struct UserMetagameObjectDto;

struct ProfileStatsDTO : Record {
    // ProfileStats reads this map and WordStats by key. It has no function for RecentData, whose
    // values are lists of numbers.
    OrderedMap<Text, int> UserStats;
    OrderedMap<Text, Ref<StatWordPlay>> WordStats;
    OrderedMap<Text, std::vector<int>> RecentData;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds to BasePlayer what a full profile needs. The privacy settings among these fields are the
// ones that PrivacyRequest::ApplyTo overwrites, RestrictLivePVPGames included, although its name
// lacks the prefix.
struct ProfileDTO : BasePlayer {
    Ref<ProfileStatsDTO> Stats;
    std::vector<Ref<UserMetagameObjectDto>> UserMetagameObjects;
    Ref<HeadToHeadStatsDto> HeadToHead;
    DateTime LastDatePlayed;
    Text FtueTutorialState;
    OrderedMap<Text, DateTime> FtueTutorialStateHistory;
    DateTime NoAdsExpiration;
    ::Lexaro::OnlineStatus PrivacyOnlineStatus{};
    bool PrivacyHideFromSearches = false;
    bool PrivacyHideFromSocial = false;
    Ref<SubscriberStats> AdditionalStats;
    bool PrivacyHideSensitiveWords = false;
    AdsMopubGdprStatus AdsMopubGdpr{};
    bool WasAffectedByStreamlineKillswitch = false;
    // Empty if no mode is forced. A plain GameMode couldn't express that, since its zero value may
    // be a mode too.
    std::optional<GameMode> ForceDefaultGameMode;
    bool PrivacyChatGlobalMute = false;
    bool GameModeClientSwitchEnabled = false;
    std::optional<GameLocale> GameRoomsLanguage;
    bool SettingIsTileTrailEnabled = false;
    bool SettingIsAudioEnabled = false;
    bool RestrictLivePVPGames = false;
    bool IsRecentlyReengaged = false;
    // Empty and 0 are different here: 0 is a number of days, empty means that there is none.
    std::optional<int> DaysSinceReengagement;
    std::optional<DateTime> WPMExpiration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ProfileResponse : Record {
    Ref<ProfileDTO> Profile;
    // Evaluated anew for each object, so a response counts as fresh from the moment it is created,
    // unless the times are set afterwards. The two calls are separate, and their results can
    // differ slightly.
    DateTime LastRefresh = DateTime::UtcNow();
    DateTime LastPlayerRefresh = DateTime::UtcNow();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
