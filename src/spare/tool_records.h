// What the platform's services and tools hand to each other, and nobody sends.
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

// Asked for when an objective is evaluated.
struct ObjectiveStateChange {
    enum class ChangeType { Set = 1, Add = 2 };
    Text StateKey, Value;
    ChangeType Change = ChangeType::Set;
};

struct StoreListingStyle {  // colours
    Text BasicHeaderColor, BundleHeaderColor, PanelBackingColorOne, PanelBackingColorTwo, BorderColor;
};

struct BossChallengeBuffReward {
    struct BossChallengeReward {
        Text CommodityKey;
        int Quantity = 0;
    };
    std::vector<BossChallengeReward> RewardsPerTurn;
};

// ---- Archives that are built for a banner or a message ----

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
    int DPCRewardIndex = 0;  // of the day's chests, the one that it doubles
};
// For a server that pairs people with computer opponents: how long one seems to think in a duel, and how many of a new player's
// duels are against one.
struct PlaybackSpeed {
    int DuelsMinSeconds = 10, DuelsMaxSeconds = 20;
};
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
