// Everything that is known about a player, including statistics. Only the profile of the player on this
// device has currencies and settings.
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
    Ref<ProfileDTO> Dto;  // the record from which Hydrate has filled the model, or null

    // These are never null.
    Ref<ProfileStatsDTO> Stats;
    Ref<HeadToHeadStatsDto> HeadToHeadStats;  // from matches against the player on this device
    Ref<SubscriberStats> AdditionalStats;
    Ref<MetagameObjectInventory> MetagameInventory;

    int Coins = 0, Gems = 0, Tickets = 0;  // copied from the inventory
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
    void LoadUserInventory();  // fills MetagameInventory from Dto, for other players only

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

// Raised when a profile has changed. This is nearly always the player's own.
struct LexaroProfileEvent : SingletonEvent<LexaroProfileEvent> {
    Ref<LexaroProfileModel> Model;
};
// Raised when the player's own profile and inventory have been loaded.
struct LexaroProfileInitEvent : SingletonEvent<LexaroProfileInitEvent> {
    Ref<LexaroProfileModel> Model;
};
// Raised when the player has chosen other languages to play in.
struct LexaroLanguageEvent : SingletonEvent<LexaroLanguageEvent> {
    Ref<LexaroProfileModel> Self;
};

}
