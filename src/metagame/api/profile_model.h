// All that is known of a player: statistics too, and of the one who plays on this device his purse and his settings.
#pragma once
#include "metagame/api/player_model.h"
#include "sdk/ads/api/enums/ads.h"

namespace Lexaro {

class MetagameObjectInventory;
struct HeadToHeadStatsDto;
struct ProfileDTO;
struct ProfileStatsDTO;
struct SubscriberStats;

struct LexaroProfileModel : LexaroPlayerModel {
    Ref<ProfileDTO> Dto;  // what it was filled from; none before that

    // Never null.
    Ref<ProfileStatsDTO> Stats;
    Ref<HeadToHeadStatsDto> HeadToHeadStats;  // against the one who plays on this device
    Ref<SubscriberStats> AdditionalStats;
    Ref<MetagameObjectInventory> MetagameInventory;

    int Coins = 0, Gems = 0, Tickets = 0;  // as the inventory has them
    DateTime NoAdsExpiration, WordPowerMeterExpiration;
    bool PrivacyAppearOffline = false, PrivacyHideFromSearches = false, PrivacyHideFromSocial = false;
    bool PrivacyHideSensitiveWords = false, PrivacyChatGlobalMute = false, RestrictLivePVPGames = false;
    bool SettingIsAudioEnabled = false, SettingIsTileTrailEnabled = false;
    bool IsRecentlyReengaged = false;
    std::optional<int> DaysSinceReengagement;
    AdsMopubGdprStatus AdsMopubGdpr{};
    GameLocale GameRoomsLanguage{};
    std::vector<Text> Segments;

    LexaroProfileModel();
    explicit LexaroProfileModel(Ref<ProfileDTO> dto) : LexaroProfileModel() { Hydrate(std::move(dto)); }
    void Hydrate(Ref<ProfileDTO> dto);
    void IncrementStats(const OrderedMap<Text, int>& updates);
    void LoadUserInventory();  // another player's objects, from his record

    bool CanBeFavorite() const { return !IsFavorite() && !IsBlocked && !HasBlockedMe; }
    bool NoAdsEnabled() const;
    bool HasAcceptedMopub() const { return AdsMopubGdpr == AdsMopubGdprStatus::Accepted; }
    int CountCollectedTiles() const;
};

struct LexaroProfileSettings {
    bool EnableAudio = false, EnableParticles = false;

    static LexaroProfileSettings Of(const LexaroProfileModel& profile) {
        return {profile.SettingIsAudioEnabled, profile.SettingIsTileTrailEnabled};
    }
};

// A profile has changed, nearly always the player's own.
struct LexaroProfileEvent : SingletonEvent<LexaroProfileEvent> {
    Ref<LexaroProfileModel> Model;
};
// The player's profile and inventory are loaded.
struct LexaroProfileInitEvent : SingletonEvent<LexaroProfileInitEvent> {
    Ref<LexaroProfileModel> Model;
};
// He plays in other languages now.
struct LexaroLanguageEvent : SingletonEvent<LexaroLanguageEvent> {
    Ref<LexaroProfileModel> Self;
};

}
