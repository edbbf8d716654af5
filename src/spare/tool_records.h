// Structs that the platform's services and tools pass to each other. They are never sent.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/records/reward_inbox.h"

namespace Kindrel {

struct RewardInboxAddedEvent {
    int UserId = 0;
    Ref<::Kindrel::RewardInboxEntryDto> RewardInboxEntry;
};
struct CountryChangedEvent {
    int UserId = 0;
    Text OldCountryCode, NewCountryCode;
    bool OnlyClubUpdate = false;
};
struct LiveTournamentWaitTimeExpiredEvent {
    Text TournamentId;
};

// What an event changes in the state that a tracker keeps for an objective (see conditions.h).
struct ObjectiveStateChange {
    enum class ChangeType { Set = 1, Add = 2 };
    Text StateKey, Value;
    ChangeType Change = ChangeType::Set;
};

// The colours of an offer in the store.
struct StoreListingStyle {
    Text BasicHeaderColor, BundleHeaderColor, PanelBackingColorOne, PanelBackingColorTwo, BorderColor;
};

struct BossChallengeBuffReward {
    struct BossChallengeReward {
        Text CommodityKey;
        int Quantity = 0;
    };
    std::vector<BossChallengeReward> RewardsPerTurn;
};

// ---- Asset archives for banners and messages ----

struct AssetBundleConstruct {
    Text AssetBundleName;
    Base::Value::Map Metadata;
};
struct MarqueeAssetBundleConstruct : AssetBundleConstruct {
    Text ImageUrl, IconUrl;
};
struct AssetBundleImageResource {
    Text Name, Url, AtlasTag;
};
struct AssetBundleConstructImagePack : AssetBundleConstruct {
    std::vector<AssetBundleImageResource> ImageResources;
};
struct InAppMessagingAsset {
    Text Key, Url;
};
struct InAppMessagingAssetBundleConstruct : AssetBundleConstruct {
    std::vector<InAppMessagingAsset> Assets;
};
inline constexpr const char* GitBranchKey = "BRANCH";

// ---- Configuration ----

struct CreateKeyDefinition {
    Text Key, Type;
    bool UserDependent = false, SendToClient = false;
    Text Details;
    bool Sealed = false;
};
struct CreateKeyValue {
    int Id = 0;
    Text Key, Value, Type, User;
    std::vector<Text> Tags;
};
struct CalendarPuzzleDto {
    Text Key;
    int DPCRewardIndex = 0;  // the chest of that day whose reward the puzzle doubles
};
// For servers on which players meet computer opponents in duels: how long such an opponent seems to think.
struct PlaybackSpeed {
    int DuelsMinSeconds = 10, DuelsMaxSeconds = 20;
};
// For the same servers: how many of a new player's duels are against computer opponents.
struct FtueForceAiInDuelsStartConfig {
    int MaxTreeCount = 3;
    int BotProfileGroupId = 1;
};

struct ArenaViewConfig {
    int NumActive = 1, NumUpcoming = 2;
};

struct WordPowerConfig {
    int Id = 0, Count = 0, Value = 0;
    float Percent = 0;
};

struct TimeLength {
    int Days = 0, Hours = 0, Minutes = 0;
    TimeSpan ToTimeSpan() const {
        return TimeSpan((Days * 24 + Hours) * TimeSpan::PerHour + Minutes * TimeSpan::PerMinute);
    }
};

}
